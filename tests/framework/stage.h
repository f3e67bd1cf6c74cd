#pragma once

#include <map>
#include <string>

#include "framework/framework.h"
#include "framework/looper/main_looper.h"

// A client without servers: the canvas with its scene roots, the UI roots and the looper. No time passes but by step.
struct Stage {
	App app;
	Object& canvas = app.root().addChild("Canvas");

	Stage() {
		Clock::useManual(1'700'000'000'000);
		registerFramework();
		canvas.setTag("MainCanvas");
		for (auto name : {"Camera", "Loading", "Home", "Game", "GuideGame"}) canvas.addChild(name);
		canvas.add<UIRoot>().InitRoot();
		MainLooper::checkSetup();
	}
	~Stage() { resetFramework(); }
	void frames(int count, double dt = 1 / 60.0) {
		while (count-- > 0) app.step(dt);
	}
};

// A bundle out of thin air.
struct FakeBundle : Bundle {
	std::map<std::string, std::shared_ptr<Asset>, std::less<>> assets;

	std::shared_ptr<Asset> loadAny(std::string_view name, AssetKind = AssetKind::Any) override {
		auto found = assets.find(name);
		return found == assets.end() ? nullptr : found->second;
	}
	std::vector<std::string> assetNames() const override { return {}; }
	std::map<std::string, std::vector<std::string>> dependencies() override { return {}; }
};
