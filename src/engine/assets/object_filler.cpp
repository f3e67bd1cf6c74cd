/*
 * Applies attributes, given as name and text, to objects and their components. set() tries the
 * object's own attributes, then the fields of its components, then the text inside if one is
 * expected. For other objects a name that nobody takes is an error, unless a component of an
 * unknown class may have wanted it. Fields that refer to other objects are queued by setField and
 * written by resolveReferences, which has to run once the whole tree is built and before any of
 * its objects go away. The caller keeps `where` up to date, since fail() takes file and line from
 * it.
 */
#include "engine/assets/object_filler.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "engine/assets/field_text.h"
#include "engine/assets/names.h"
#include "engine/canvas/widgets.h"

namespace {

// Shorter names that templates use for fields.
constexpr std::pair<std::string_view, std::string_view> aliases[] {
    {"text", "content"},  {"color", "tint"}, {"sprite", "picture"}, {"material", "surface.name"},
    {"dir", "direction"}, {"min", "low"},    {"max", "high"},       {"value", "current"},
};

struct Anchors {
	Vec2 low {.5f, .5f}, high {.5f, .5f};
};

// "top", "left bottom", "top wide", "stretch".
std::optional<Anchors> readAnchors(std::string_view text) {
	struct Word {
		std::string_view name;
		float Vec2::*axis;
		float low, high;
	};
	static constexpr Word words[] {{"left", &Vec2::x, 0, 0},   {"center", &Vec2::x, .5f, .5f},
	                               {"right", &Vec2::x, 1, 1},  {"wide", &Vec2::x, 0, 1},
	                               {"bottom", &Vec2::y, 0, 0}, {"middle", &Vec2::y, .5f, .5f},
	                               {"top", &Vec2::y, 1, 1},    {"tall", &Vec2::y, 0, 1}};
	if (text == "stretch") return Anchors {{0, 0}, {1, 1}};
	// An axis that no word names stays in the middle: "top" puts both anchors at .5,1, and "top
	// wide" spreads them from 0,1 to 1,1.
	Anchors out;
	for (auto part : split(text, ' ')) {
		auto* word = std::find_if(std::begin(words), std::end(words), [&](auto& w) { return w.name == part; });
		if (word == std::end(words)) return {};
		out.low.*word->axis = word->low;
		out.high.*word->axis = word->high;
	}
	return out;
}

bool setAnchor(Object& object, std::string_view text) {
	auto anchors = readAnchors(text);
	if (!anchors) return false;
	object.setAnchors(anchors->low, anchors->high);
	Vec2 size = object.sizeDelta();  // what stretches begins without margins
	if (anchors->low.x != anchors->high.x) size.x = 0;
	if (anchors->low.y != anchors->high.y) size.y = 0;
	object.setSizeDelta(size);
	return true;
}

// "20" all around, "40,20" at the sides and above and below, or "left,top,right,bottom". Counts for the directions
// in which the object stretches.
bool setMargin(Object& object, std::string_view text) {
	auto parts = split(text, ',');
	if (parts.size() != 1 && parts.size() != 2 && parts.size() != 4) return false;
	float m[4];
	// The index wraps, so "40,20" becomes 40,20,40,20. The check of the size above also keeps an
	// empty text from dividing by zero here.
	for (size_t i = 0; i < 4; ++i)
		if (!readNumber(parts[i % parts.size()], m[i])) return false;
	// low is the offset of the lower left corner, span the size relative to the space between the
	// anchors. With "40,20" low is 40,20 and span is -80,-40; at a pivot of .5 the position across
	// becomes 40 - 80 * .5 = 0.
	Vec2 low {m[0], m[3]}, span = Vec2 {-m[2], -m[1]} - low;
	Vec2 size = object.sizeDelta(), at = object.position();
	for (auto axis : {&Vec2::x, &Vec2::y}) {
		// Where both anchors are equal the size is absolute and a margin has no meaning, so size
		// and position stay. The anchors must therefore be set before the margin.
		if (object.anchorMin().*axis == object.anchorMax().*axis) continue;
		size.*axis = span.*axis;
		at.*axis = low.*axis + span.*axis * object.pivot().*axis;
	}
	object.setSizeDelta(size);
	object.setPosition(at);
	return true;
}

using Setter = bool (*)(Object&, std::string_view);

template <auto Method>
bool vector(Object& object, std::string_view text) {
	Vec2 v;
	return readVector(text, v) && ((object.*Method)(v), true);
}
template <auto Method>
bool words(Object& object, std::string_view text) {
	return (object.*Method)(std::string(text)), true;
}

// Attributes of the object itself.
constexpr std::pair<std::string_view, Setter> ownAttributes[] {
    {"name", words<&Object::setName>},
    {"tag", words<&Object::setTag>},
    {"layer", words<&Object::setLayer>},
    {"anchor", setAnchor},
    {"pivot", vector<&Object::setPivot>},
    {"at", vector<&Object::setPosition>},
    {"size", vector<&Object::setSizeDelta>},
    {"margin", setMargin},
    {"scale", vector<static_cast<void (Object::*)(Vec2)>(&Object::setScale)>},
    {"rotation",
     [](Object& object, std::string_view text) {
	     float degrees;
	     return readNumber(text, degrees) && (object.setRotation(degrees), true);
     }},
    {"hidden",
     [](Object& object, std::string_view text) {
	     bool hidden;
	     return readBool(text, hidden) && (object.setActive(!hidden), true);
     }},
};

}  // namespace

void ObjectFiller::fail(std::string_view reason) const {
	auto before = where.xml.substr(0, size_t(std::max<ptrdiff_t>(where.offset, 0)));
	auto line = 1 + std::count(before.begin(), before.end(), '\n');
	throw std::runtime_error(fmt::format("{}:{}: {}", where.file, line, reason));
}

void ObjectFiller::set(Object& object, std::string_view name, std::string_view text) {
	if (setOwn(object, name, text) || setOnComponents(object, name, text)) return;
	// The text inside is made on first use. A "label" that no component took is the name for it,
	// and so has to come before attributes that would create it under its default name.
	if (labels.contains(&object)) {
		if (name == "label")
			labelOf(object, text);
		else
			set(labelOf(object), name, text);
		return;
	}
	if (!incomplete.contains(&object)) fail(fmt::format("{} has no attribute \"{}\"", object.name(), name));
}

bool ObjectFiller::setOwn(Object& object, std::string_view name, std::string_view text) {
	if (name == "class") {
		for (auto c : split(text, ' ')) addComponent(object, c);
		return true;
	}
	if (name == "click") {
		if (text.find('.') == text.npos) fail("click is \"Class.Method\"");
		setField(*addComponent(object, "ClickBinding"), "method", text);
		return true;
	}
	for (auto& [own, setter] : ownAttributes) {
		if (own != name) continue;
		if (!setter(object, text)) fail(fmt::format("{}=\"{}\" isn't understood", name, text));
		return true;
	}
	return false;
}

bool ObjectFiller::setOnComponents(Object& object, std::string_view name, std::string_view text) {
	// Each component is asked for the name itself and then for its alias; the first that has the
	// field takes it alone.
	for (auto& c : object.components()) {
		if (setField(*c, name, text)) return true;
		for (auto& [brief, field] : aliases)
			if (brief == name && setField(*c, field, text)) return true;
	}
	return false;
}

Component* ObjectFiller::addComponent(Object& object, std::string_view className) {
	if (ComponentClass::find(className)) return object.add(className);
	unknownClasses.emplace(className);
	incomplete.insert(&object);
	return nullptr;
}

bool ObjectFiller::setField(Component& component, std::string_view name, std::string_view text) {
	if (name == "enabled") {
		component.setEnabled(text != "false");
		return true;
	}
	const RecordType* type = ComponentClass::ofObject(component).record;
	const FieldInfo* field = nullptr;
	char* value = reinterpret_cast<char*>(&component);
	// Walks from record to record and adds up the offsets: "surface.name" goes to the field
	// surface, then to name within its record. After a field that is no record, a further part
	// finds nothing and the answer is false.
	for (auto part : split(name, '.')) {
		field = type ? type->find(part) : nullptr;
		if (!field) return false;
		value += field->offset;
		type = field->record ? field->record() : nullptr;
	}
	// The other object may not exist yet, so only the request is kept, with its own copy of the
	// text. It counts as set; a wrong path shows up in resolveReferences.
	bool refers = field->kind == FieldKind::ObjectRef || field->kind == FieldKind::ComponentRef ||
	              (field->kind == FieldKind::List && field->list->kind == FieldKind::ObjectRef);
	if (refers)
		references.push_back({&component, value, field, std::string(text), where});
	else if (!setFromText(value, *field, text))
		fail(fmt::format("{}=\"{}\" isn't understood", name, text));
	return true;
}

Object& ObjectFiller::labelOf(Object& object, std::string_view name) {
	// A reference into the map, so assigning it below also records the child for later calls. The
	// name counts only in the call that creates it.
	Object*& label = labels[&object];
	if (label) return *label;
	label = &object.addChild(std::string(name));
	addComponent(*label, "Text");
	// Stretching comes first, since setMargin skips an axis that doesn't stretch.
	setAnchor(*label, "stretch");
	setMargin(*label, "16,6");
	setOnComponents(*label, "hit", "false");
	if (object.get<InputField>())
		setOnComponents(*label, "align", "left");
	else
		setOnComponents(*label, "outline", "true"), setOnComponents(*label, "fontSize", "30");
	return *label;
}

// --- references ---

namespace {
// From an object by slash path; ".." is the parent, "." the object itself.
Object* follow(Object* from, std::string_view path) {
	for (auto part : split(path, '/')) {
		if (part == "." || part.empty()) continue;
		from = part == ".." ? from->parent() : from->find(part);
		if (!from) return nullptr;
	}
	return from;
}
}  // namespace

void ObjectFiller::resolveReferences() {
	// Each request brings back the place of its attribute, so that fail() names that line and not
	// the last one read.
	for (auto& r : references) {
		where = r.where;
		if (r.field->kind != FieldKind::List) {
			point(r, r.path, r.value, r.field->kind);
			continue;
		}
		for (auto path : split(r.path, ',')) point(r, path, r.field->list->append(r.value), FieldKind::ObjectRef);
	}
	references.clear();
}

void ObjectFiller::point(const Reference& r, std::string_view path, void* value, FieldKind kind) {
	Object* target = follow(&r.from->object(), path);
	if (!target) fail(fmt::format("{} has nothing at \"{}\"", r.from->object().name(), path));
	if (kind == FieldKind::ObjectRef) {
		*static_cast<Ref<Object>*>(value) = target;
		return;
	}
	// The first component that the field accepts is taken. If none fits but the target has a
	// component of an unknown class, that one may have been meant, so the field stays as it was.
	for (auto& c : target->components())
		if (r.field->component->set(value, c.get())) return;
	if (!incomplete.contains(target)) fail(fmt::format("\"{}\" isn't what {} wants", path, r.field->name));
}
