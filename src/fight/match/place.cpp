/*
 * Puts a copy of a bundle's template below a parent, or a named empty child if there is none, so
 * callers get an object either way.
 */
#include "match/place.h"

#include "framework/framework.h"

Object& placeAsset(std::string_view bundle, std::string_view asset, Object& parent) {
	if (auto found = ABManager::LoadResSingle<Template>(bundle, asset)) return instantiate(*found->root, &parent);
	logError("the bundle {} has no {}", bundle, asset);
	return parent.addChild(std::string(asset) + "(Clone)");
}
