/*
 * Feeds the table loader from strings: set() stores a text under its asset name, and loadAny()
 * hands it out, or null for a name that isn't there.
 */
#pragma once

#include "framework/resources/ab_manager.h"

// A bundle of texts that were never in a file.
struct MemoryBundle : Bundle {
	std::map<std::string, std::shared_ptr<TextAsset>, std::less<>> texts;

	void set(const std::string& name, std::string text) {
		// A new asset each time, so one handed out before keeps its text.
		texts[name] = std::make_shared<TextAsset>();
		texts[name]->text = std::move(text);
	}
	std::shared_ptr<Asset> loadAny(std::string_view asset, AssetKind) override {
		auto found = texts.find(asset);
		return found == texts.end() ? nullptr : found->second;
	}
	std::vector<std::string> assetNames() const override {
		std::vector<std::string> names;
		for (auto& [name, text] : texts) names.push_back(name);
		return names;
	}
	std::map<std::string, std::vector<std::string>> dependencies() override { return {}; }
};
