#include "framework/utils/utils.h"

#include <openssl/rand.h>

#include <nlohmann/json.hpp>

#include "engine/canvas/graphic.h"
#include "framework/resources/resource_mgr.h"
#include "framework/state/saved_data.h"
#include "framework/utils/message_values.h"

std::string Utils::uuid() {
	std::array<unsigned char, 16> bytes;
	if (RAND_bytes(bytes.data(), int(bytes.size())) != 1) throw std::runtime_error("no random numbers");
	bytes[6] = (bytes[6] & 0x0f) | 0x40;  // a random uuid
	bytes[8] = (bytes[8] & 0x3f) | 0x80;
	std::string text;
	for (auto byte : bytes) text += fmt::format("{:02x}", byte);
	return text;
}

SpritePtr Utils::loadSprite(std::string_view texPath, std::string_view spName) {
	for (auto& sprite : Assets::spritesOf(texPath))
		if (sprite->name == spName) return sprite;
	return nullptr;
}

SpritePtr Utils::loadSprite(std::string_view texPath) {
	return ResourceMgr::Instance().Load<Sprite>(texPath);
}

void Utils::setImageSprite(Object& gameObj, std::string_view pathInRes) {
	if (auto* image = gameObj.get<Image>()) image->setSprite(loadSprite(pathInRes));
}

std::string Utils::bytesToReadableUnit(int64_t bytes) {
	static constexpr const char* units[] = {"B", "KB", "MB", "GB", "TB", "PB"};
	float value = float(bytes);
	size_t unit = 0;
	for (; value >= 1024 && unit + 1 < std::size(units); ++unit) value /= 1024;
	return fmt::format("{:.2f}{}", value, units[unit]);
}

// --- room members ---

TeamUser Utils::InitTeamUser(bool isMaster) {
	TeamUser member;
	member.isMaster = member.isReady = isMaster;
	auto* player = SavedData::s_instance.get();
	if (!player) return member;

	const User& user = player->m_user;
	member.uid = user.m_uid;
	member.nickname = user.m_nickname;
	member.head = user.m_head;
	member.headframe = user.m_headframe;
	member.level = user.m_level;
	for (auto& lineup : player->lineupDatas) {
		if (lineup.flag != 1) continue;
		member.skin = lineup.sid;  // ownMember() knows what his hero wears
		member.pet = lineup.pet;
		member.magicBook = lineup.magicBook;
		member.attackSkin = lineup.attackSkin;
	}
	return member;
}

std::optional<TeamUser> Utils::InitTeamUser(const nlohmann::json& data) {
	struct Number {
		const char* key;
		int TeamUser::*field;
	};
	static constexpr Number numbers[] = {{"head", &TeamUser::head},
	                                     {"headframe", &TeamUser::headframe},
	                                     {"skin", &TeamUser::skin},
	                                     {"pet", &TeamUser::pet},
	                                     {"magicBook", &TeamUser::magicBook},
	                                     {"attackSkin", &TeamUser::attackSkin},
	                                     {"awakeSkills", &TeamUser::awakeSkills},
	                                     {"mmr", &TeamUser::mmr},
	                                     {"isMaster", &TeamUser::isMaster}};
	auto uid = MessageValues::text(data, "uid"), nickname = MessageValues::text(data, "nickname");
	if (!uid || !nickname) return {};
	TeamUser member;
	member.uid = *uid;
	member.nickname = *nickname;
	for (auto& number : numbers) {
		auto value = MessageValues::number(data, number.key);
		if (!value) return {};
		member.*number.field = *value;
	}
	if (auto seat = MessageValues::text(data, "order")) {
		auto group = MessageValues::number(data, "group");
		if (!group) return {};
		member.order = *seat;
		member.group = *group;
	}
	return member;
}
