#pragma once

#include "engine/assets/asset.h"

// The templates of one bundle that a layer of the map makes its objects from. Each is read once and stays for as long
// as the layer: a fight makes hundreds of crystals.
class TemplateShelf {
public:
	explicit TemplateShelf(std::string bundle) : bundle(std::move(bundle)) {}

	// A copy below that parent, at a place of the parent's own space. None when the bundle has no such template.
	Object* copy(std::string_view name, Object& parent, Vec2 at);
	Object* copy(std::string_view name, Object& parent);  // where the template puts it

private:
	std::string bundle;
	std::map<std::string, AssetPtr<Template>, std::less<>> templates;
};
