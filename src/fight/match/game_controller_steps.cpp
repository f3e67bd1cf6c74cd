// The physics step, and what this client tells the server of the roles that it runs.

#include <fmt/ranges.h>

#include <nlohmann/json.hpp>

#include "engine/canvas/keys.h"
#include "framework/looper/main_looper.h"
#include "match/format_util.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"
#include "match/skill_controller.h"

using Match = MapDataContent;

// Passes one direction to the own role, then steps the skill objects. Both rest while isGame is
// off or reConnect is set, so nothing runs ahead during a reconnect.
void GameController::FixedUpdate() {
	PATCHABLE(GameController::FixedUpdate, this);
	if (!Match::isGame || MainLooper::instance()->reConnect) return;
	Vec2 way = joyController ? Vec2 {joyController->horizontal, joyController->vertical} : Vec2();
	// Keys count as long as they are held; the joystick stays as it is.
	Vec2 keys {Keys::axis("Horizontal"), Keys::axis("Vertical")};
	// Held keys replace the joystick's direction instead of adding to it. Normalizing turns right
	// and up together, (1, 1), into about (0.71, 0.71), so a diagonal isn't faster than a straight
	// line.
	if (keys != Vec2()) way = keys.normalized();
	if (mainController) mainController->Move(way.x, way.y);
	if (skillController) skillController->StepObjects();
}

// Every 0.05 seconds the positions of this client's own roles go out in one message. The routine
// ends once gameInitOver is false, as MatchPushes::GameOver makes it, and must be started anew for
// another match.
Routine GameController::SyncCoordinate() {
	PATCHABLE_ROUTINE(GameController::SyncCoordinate, this);
	for (; Match::gameInitOver; co_await seconds(.05)) {
		std::string entries;
		for (auto& [id, object] : playersDic) {
			if (Match::isGuide || !object || !isOwn(id)) continue;
			auto* role = object->get<RoleBarController>();
			if (role && role->GetData().hp > 0 && role->IsCanMove())
				entries += FormatUtil::FormatSyncPos(id, object->localPosition());
		}
		// Sent even when no role qualified, for instance in the guide, where the loop above skips
		// everyone.
		sendAction(FormatUtil::packPositions(entries));
	}
}

// --- crystals ---

struct SkillLevel {
	std::string uid;
	int magicLev = 0;
	FIELDS(SkillLevel, NoBase, uid, magicLev)
};
struct PickUpAnswer : SocketAnswer {
	std::vector<SkillLevel> crystalItem;
	FIELDS(PickUpAnswer, SocketAnswer, crystalItem)
};

// Collects what the own roles picked up in the last 0.2 seconds, keyed by role uid: the ids 7 and
// 9 become the text "7,9".
Routine GameController::SendPickUpExp() {
	PATCHABLE_ROUTINE(GameController::SendPickUpExp, this);
	for (; Match::gameInitOver; co_await seconds(.2)) {
		auto picked = JsonObject::object();
		for (auto& [id, object] : playersDic) {
			auto* role = object && isOwn(id) ? object->get<RoleBarController>() : nullptr;
			if (!role || role->GetExpList().empty()) continue;
			if (role == mainController.get()) SoundPlay::fight_score();
			picked[role->GetData().uid] = fmt::format("{}", fmt::join(role->GetExpList(), ","));
			// Emptied once its ids are in the message, so the next round doesn't report them
			// again.
			role->GetExpList().clear();
		}
		// The wait sits in the loop's step expression, so this continue still pauses 0.2 seconds
		// rather than spinning.
		if (picked.empty()) continue;
		picked["roomNum"] = SavedData::s_instance->room.roomNum;
		ask("area.playHandler.crystal", picked, &GameController::OnPickedUp).onRefused([](int) {});
	}
}

// Some crystals recharge the skill that is held.
void GameController::OnPickedUp(const PickUpAnswer& answer) {
	PATCHABLE(GameController::OnPickedUp, this, answer);
	for (auto& skill : answer.crystalItem)
		for (auto& player : Match::players)
			if (player->uid == skill.uid && player->magicCount) {
				// A player whose magicCount has run down to 0 is passed over and keeps the old
				// level as well.
				player->magicLev = skill.magicLev;
				player->magicCount = 5;
			}
}

void GameController::onTamberEvent_Send(const std::string& content, int type) {
	PATCHABLE(GameController::onTamberEvent_Send, this, content, type);
	auto* client = static_cast<TamberClient*>(SavedContext::s_client.get());
	if (!client || content.empty()) return;
	client->request(
	    "area.gloryHandler.send",
	    {{"roomNum", SavedData::s_instance->room.roomNum}, {"scope", "group"}, {"content", content}, {"type", type}},
	    [](const JsonObject&) {});
}
