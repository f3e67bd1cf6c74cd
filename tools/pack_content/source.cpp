/*
 * Lists the files of a content folder and checks that they can be read. The constructor collects
 * the resources first, then the bundles, and enters every template in one index by name; check()
 * parses the files and resolves templates through that index. Mistakes found on the way are
 * collected in `mistakes`, so one bad file doesn't hide those in the next. The index points at
 * entries of the file lists, so these must not change once it is built.
 */
#include "source.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>
#include <pugixml.hpp>

#include "engine/assets/decode.h"
#include "engine/assets/names.h"
#include "engine/platform/paths.h"

namespace {

// A missing folder gives an empty list. With `flat` the subfolders drop out of the entry, so
// a/x.xml becomes x.xml.
std::vector<Source::File> filesBelow(const fs::path& folder, bool flat) {
	std::vector<Source::File> out;
	if (!fs::exists(folder)) return out;
	for (auto& entry : fs::recursive_directory_iterator(folder))
		if (entry.is_regular_file() && kindOfFile(entry.path().string()) != AssetKind::Any)
			out.push_back({entry.path(), flat ? entry.path().filename().string()
			                                  : fs::relative(entry.path(), folder).generic_string()});
	// Folders are walked in no fixed order; sorting keeps the results repeatable.
	std::sort(out.begin(), out.end(), [](auto& a, auto& b) { return a.entry < b.entry; });
	return out;
}

std::string mistakeIn(const fs::path& file, std::string_view text, size_t at, std::string_view reason) {
	auto before = text.substr(0, at);
	return fmt::format("{}:{}: {}", file.string(), 1 + std::count(before.begin(), before.end(), '\n'), reason);
}

}  // namespace

Source::Source(fs::path folder) : folder(std::move(folder)) {
	resources = filesBelow(this->folder / "resources", false);
	readBundles();
	for (auto& file : resources) note(file, "");
	for (auto& [name, bundle] : bundles)
		for (auto& file : bundle.files) note(file, name);
}

void Source::readBundles() {
	fs::path list = folder / "bundles" / "bundles.xml";
	std::string text = Paths::readWhole(list);
	pugi::xml_document document;
	if (auto result = document.load_string(text.c_str()); !result)
		mistakes.push_back(mistakeIn(list, text, size_t(result.offset), result.description()));
	for (auto b : document.document_element().children("bundle")) {
		std::string name = b.attribute("name").value();
		// A name listed twice keeps only its later entry.
		bundles[name] = {b.child_value(), filesBelow(folder / "bundles" / name, true)};
	}
	for (auto& entry : fs::directory_iterator(folder / "bundles"))
		if (entry.is_directory() && !bundles.contains(entry.path().filename()))
			mistakes.push_back(mistakeIn(list, {}, 0, entry.path().filename().string() + " isn't listed"));
}

// The first file to claim a name keeps it, and the later one is reported. Resources are noted
// before bundles, so they win.
void Source::note(const File& file, const std::string& bundle) {
	if (kindOfFile(file.entry) != AssetKind::Template) return;
	std::string name = (bundle.empty() ? "" : bundle + "/") + std::string(withoutExtension(file.entry));
	auto [known, fresh] = templates.emplace(lowered(name), Known {&file, bundle});
	if (!fresh)
		mistakes.push_back(mistakeIn(file.path, {}, 0, known->second.file->path.string() + " has the same name"));
}

std::map<std::string, std::set<std::string>> Source::check() {
	std::map<std::string, std::set<std::string>> needs;
	for (auto& file : resources) check(file, nullptr);
	for (auto& [name, bundle] : bundles) {
		for (auto& file : bundle.files) check(file, &needs[name]);
		// Using its own templates doesn't make a bundle need itself.
		needs[name].erase(name);
	}
	return needs;
}

void Source::check(const File& file, std::set<std::string>* needs) {
	std::string text = Paths::readWhole(file.path);
	// Looking up a template also records its bundle as needed. Built-in ones have no bundle and
	// add nothing.
	auto find = [&](std::string_view path) -> std::optional<TemplateText> {
		auto found = templates.find(lowered(path));
		if (found == templates.end()) return {};
		auto& [used, bundle] = found->second;
		if (needs && !bundle.empty()) needs->insert(bundle);
		return TemplateText {Paths::readWhole(used->path), used->path};
	};
	try {
		TemplateUse use;
		if (file.entry.ends_with(".json")) std::ignore = nlohmann::json::parse(text);
		if (file.entry.ends_with(".xml")) readTemplate(text, file.entry, file.path, find, use);
	} catch (const nlohmann::json::parse_error& e) {
		mistakes.push_back(mistakeIn(file.path, text, e.byte, e.what()));
	} catch (const std::exception& e) {
		mistakes.push_back(e.what());
	}
}

// verName=1.0 with resVer=7 gives "1.0.7".
std::string Source::version() const {
	std::string text = Paths::readWhole(folder / "resources/game_Data/data/Version.txt"), name, content;
	for (auto line : split(text, '\n')) {
		if (line.starts_with("verName=")) name = line.substr(8);
		if (line.starts_with("resVer=")) content = line.substr(7);
	}
	return name + "." + content;
}
