#pragma once

#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/object.h"

// Gives the objects of a template what its attributes say: places, components and their fields. Component classes
// that this program doesn't have are noted and passed over, with the attributes that may have been theirs.
class ObjectFiller {
public:
	// Where in the XML the work is, for messages.
	struct Where {
		std::string_view file, xml;
		ptrdiff_t offset = 0;
	} where;
	std::set<std::string> unknownClasses;

	[[noreturn]] void fail(std::string_view reason) const;

	void set(Object& object, std::string_view name, std::string_view text);
	Component* addComponent(Object& object, std::string_view className);  // none when there is no such class
	// False when it has no such field. "surface.name" reaches into a record.
	bool setField(Component& component, std::string_view name, std::string_view text);
	// Buttons and input fields show their words on a text inside, which takes the attributes that they don't have.
	void expectLabel(const Object& object) { labels[&object] = nullptr; }
	Object& labelOf(Object& object, std::string_view name = "text");
	// Fields that point at other objects, once all objects are there.
	void resolveReferences();

private:
	struct Reference {
		Component* from;
		void* value;
		const FieldInfo* field;
		std::string path;
		Where where;
	};
	bool setOwn(Object& object, std::string_view name, std::string_view text);
	bool setOnComponents(Object& object, std::string_view name, std::string_view text);
	void point(const Reference& reference, std::string_view path, void* value, FieldKind kind);

	std::vector<Reference> references;
	std::unordered_map<const Object*, Object*> labels;
	std::set<const Object*> incomplete;  // objects with a component of an unknown class
};
