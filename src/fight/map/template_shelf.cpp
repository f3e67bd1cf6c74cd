/*
 * Loads a template at its first use, keeps it by name and makes active copies of it. An empty
 * result is kept too, so a missing template is asked for only once.
 */
#include "map/template_shelf.h"

Object* TemplateShelf::copy(std::string_view name, Object& parent) {
	auto known = templates.find(name);
	if (known == templates.end())
		known = templates.emplace(name, ABManager::LoadResSingle<Template>(bundle, name)).first;
	if (!known->second) return nullptr;
	Object& made = instantiate(*known->second->root, &parent);
	made.setActive(true);
	return &made;
}

Object* TemplateShelf::copy(std::string_view name, Object& parent, Vec2 at) {
	Object* made = copy(name, parent);
	if (made) made->setLocalPosition(at);
	return made;
}
