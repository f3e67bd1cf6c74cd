#pragma once

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"
#include "engine/core/json.h"
#include "engine/core/object.h"
#include "framework/state/player_records.h"

struct Utils {
	static constexpr std::string_view iconPath = "NoHotFix/privateRes/images/achievement/";
	static constexpr std::string_view headPath = "images/icon/head/";

	static std::string uuid();  // 32 lower-case hexadecimal digits

	// Reads an answer or one of the records inside it. Throws when the text isn't JSON.
	template <class T>
	static T StringToT(std::string_view json) {
		T record;
		std::string error;
		if (!readJson(json, record, &error)) throw std::runtime_error("not JSON: " + error);
		return record;
	}
	// Parts of an answer are JSON texts; one that was left out stands for nothing.
	template <class T>
	static T partOf(const std::string& json) {
		return json.empty() ? T() : StringToT<T>(json);
	}
	// How much a record counts for in a cache.
	template <class T>
	static int64_t memoryBytes(const T& record) {
		return int64_t(writeJson(record).size());
	}

	static SpritePtr loadSprite(std::string_view texPath, std::string_view spName);  // one of a sheet
	static SpritePtr loadSprite(std::string_view texPath);
	static void setImageSprite(Object& gameObj, std::string_view pathInRes);
	static void setTag(Object& gameObj, std::string tag) { gameObj.setTag(std::move(tag)); }
	static std::string bytesToReadableUnit(int64_t bytes);  // "1.50KB"

	// The player as a room member.
	static TeamUser InitTeamUser(bool isMaster);
	// A member out of a room message; none when the message lacks something.
	static std::optional<TeamUser> InitTeamUser(const nlohmann::json& data);

	// Where the icon of an item row lies (ValGlobal: anything with `type` and `icon`).
	template <class Row>
	static std::string GetIconPath(const Row& global) {
		return std::string(global.type == 22 ? headPath : iconPath) + global.icon;
	}
};
