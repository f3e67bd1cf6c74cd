#include "framework/utils/app_utils.h"

#include <stdexcept>

#include "engine/canvas/screen.h"
#include "engine/core/patch.h"
#include "framework/resources/resource_mgr.h"
#include "framework/state/saved_context.h"
#include "framework/utils/text.h"
#include "framework/utils/utils.h"

namespace {
constexpr std::string_view versionFile = "game_Data/data/Version";

// Lines of key=value; # begins a comment.
template <class F>
void forEachSetting(std::string_view text, F&& apply) {
	for (auto line : splitText(text, '\n')) {
		line = trimmed(line);
		size_t cut = line.find('=');
		if (line.starts_with('#') || cut == line.npos) continue;
		apply(line.substr(0, cut), line.substr(cut + 1));
	}
}
}  // namespace

std::string AppUtils::apiCheckID(std::string_view apiName) {
	PATCHABLE(AppUtils::apiCheckID, apiName);
	return fmt::format("{}_{}", apiName, Utils::uuid());
}

Vec2 AppUtils::screenPosToCanvasPos(float x, float y) {
	Vec2 screen = Screen::current() ? Screen::current()->size() : Vec2 {Canvas_Width, Canvas_Height};
	return {x * Canvas_Width / screen.x, y * Canvas_Height / screen.y};
}

Version AppUtils::parseVersionFileOrThrow() {
	auto file = ResourceMgr::Instance().Load<TextAsset>(versionFile);
	if (!file) throw std::runtime_error("Version File not exists");
	Version version;
	int missing = 3;
	forEachSetting(file->text, [&](std::string_view key, std::string_view value) {
		if (key == "verName")
			version.m_verName = value;
		else if (key == "resVer")
			version.m_resVer = value;
		else if (auto code = parseInt(value); key == "verCode" && code)
			version.m_verCode = *code;
		else
			return;
		--missing;
	});
	if (missing != 0) version.m_verName = "unknown";
	return version;
}

std::string AppUtils::GetVerStr() {
	PATCHABLE(AppUtils::GetVerStr);
	static constexpr std::string_view servers[] = {"正式", "测试外网", "测试内网"};
	if (!ResourceMgr::Instance().Load<TextAsset>(versionFile)) return {};
	Version version = parseVersionFileOrThrow();
	std::string text = version.m_verName;
	if (!version.m_resVer.empty()) text += "-" + version.m_resVer;
	auto& config = SavedContext::s_config;
	if (config.m_serverType == 1 || config.m_serverType == 2) text.append("-").append(servers[config.m_serverType]);
	if (config.m_devLog) text += "-devLog";
	return text;
}

void AppUtils::parseConfig(std::string_view configText, Config& outConfig) {
	struct Switch {
		std::string_view key;
		bool Config::*field;
	};
	static constexpr Switch switches[] = {{"devLog", &Config::m_devLog},
	                                      {"fps", &Config::m_fps},
	                                      {"noGuide", &Config::m_noGuide},
	                                      {"noUpdate", &Config::m_noUpdate},
	                                      {"noApkUpdate", &Config::m_noApkUpdate}};
	forEachSetting(configText, [&](std::string_view key, std::string_view value) {
		auto number = parseInt(value);
		if (key == "uid") outConfig.m_uid = value;
		if (key == "server" && number && *number >= 0 && *number <= 2) outConfig.m_serverType = *number;
		for (auto& s : switches)
			if (key == s.key && number) outConfig.*s.field = *number != 0;
	});
}
