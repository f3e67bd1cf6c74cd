#pragma once

#include <optional>
#include <string_view>

#include "engine/assets/template_reader.h"

// The text of a template that another one uses: a resource path, or "bundle/asset" of an opened or shipped bundle.
std::optional<TemplateText> findFragment(std::string_view path);
std::optional<TemplateText> findBundleFragment(std::string_view bundle, std::string_view asset);
