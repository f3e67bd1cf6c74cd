#pragma once

#include <string>
#include <string_view>

#include "engine/core/math.h"
#include "framework/state/config.h"

struct AppUtils {
	static constexpr float Canvas_Width = 1280, Canvas_Height = 720;

	// Names one request, so that the server knows a repeated one: "/login_" and a uuid.
	static std::string apiCheckID(std::string_view apiName);
	static Vec2 screenPosToCanvasPos(float x, float y);

	static Version parseVersionFileOrThrow();
	static std::string GetVerStr();  // as the player sees it; empty without a version file
	static void parseConfig(std::string_view configText, Config& outConfig);
};
