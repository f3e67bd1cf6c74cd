#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"

// Builds templates from their XML. What the elements and attributes mean is told in docs/content.md.

// The text of a template that another one uses, by the path written there, and how to call it in messages.
struct TemplateText {
	std::string text, file;
};
using FindFragment = std::function<std::optional<TemplateText>(std::string_view path)>;

struct TemplateUse {
	std::set<std::string> fragments;       // as written
	std::set<std::string> unknownClasses;  // component classes that this program doesn't have
};

// Answers a Template, or an AnimationTable when the outermost element is <animator>. Throws "file:line: reason" on
// a mistake.
std::shared_ptr<Asset> readTemplate(std::string_view xml, const std::string& name, const std::string& file,
                                    const FindFragment& find, TemplateUse& use);
