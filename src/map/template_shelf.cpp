/*
 * Loads a template at its first use and hands out active copies; a failed load is kept too, so it
 * isn't tried again.
 */
#include "map/template_shelf.h"

Object* TemplateShelf::copy(std::string_view name, Object& parent, Vec2 at) {
	auto known = templates.find(name);
	if (known == templates.end())
		known = templates.emplace(name, ABManager::LoadResSingle<Template>(bundle, name)).first;
	if (!known->second) return nullptr;
	Object& made = instantiate(*known->second->root, &parent);
	made.setLocalPosition(at);
	made.setActive(true);
	return &made;
}
