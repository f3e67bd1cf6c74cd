/*
 * Places the magic stages, puts a spell on a stage when the map's data or a message names one, and
 * takes it off again when a message says so. BuildClone files each stage under its placement id,
 * and AddMagic can fill only stages filed there. DestoryMagic also passes on to a role the values
 * that came with the message.
 */
#include "map/magic_controller.h"

#include <nlohmann/json.hpp>

#include "framework/utils/message_values.h"
#include "framework/utils/text.h"
#include "match/build_data_controller.h"
#include "match/game_controller.h"
#include "match/magic_item_controller.h"
#include "match/role_bar_controller.h"
#include "net/json_object.h"

using MessageValues::number;
using MessageValues::text;

void MagicController::Awake() {
	PATCHABLE(MagicController::Awake, this);
	gameController = object().parent()->get<GameController>();
}

Object* MagicController::BuildClone(const BuildMapEntity& placement, const BuildEntity& type) {
	PATCHABLE(MagicController::BuildClone, this, placement, type);
	Vec2 at = Vec2 {float(placement.x), float(placement.y)} * MapDataContent::size;
	Object* stage = stages.copy(type.name_nk, object(), at);
	if (!stage) return nullptr;
	stage->getOrAdd<BuildDataController>().SetData(placement, type);
	builds[placement.id] = *stage;
	// The map's data may already hold a spell for this stage; its keys are placement ids written
	// as text.
	auto item = MapDataContent::magicStage.find(std::to_string(placement.id));
	if (item != MapDataContent::magicStage.end()) MagicClone(placement.id, item->second, *stage);
	return stage;
}

void MagicController::MagicClone(int id, int magicCaltarId, Object& stage) {
	PATCHABLE(MagicController::MagicClone, this, id, magicCaltarId, stage);
	auto* row = GlobalConfigureTable::magicCaltars.find(magicCaltarId);
	// An icon of "0" stands for no item. A stage carries one item at a time, so a second is
	// ignored while the first is still there.
	if (!row || row->icon == "0" || magicItems[id]) return;
	constexpr Vec2 middle {MapDataContent::size / 2.f, MapDataContent::size / 2.f};
	Object* item = items.copy(row->icon, stage, middle);
	if (!item) return;
	item->getOrAdd<MagicItemController>().SetBuildId(id);
	magicItems[id] = *item;
}

void MagicController::DestoryMagic() {
	PATCHABLE(MagicController::DestoryMagic, this);
	auto message = parseObject(MapDataContent::magicList.take());
	auto stage = message ? number(*message, "magic") : std::nullopt;
	auto uid = message ? text(*message, "uid") : std::nullopt;
	if (!stage || !uid) {
		logWarning("an incomplete message about a magic stage");
		return;
	}
	// This comes before the search for the role, so the stage is cleared even when that player has
	// no role here.
	if (auto item = magicItems.find(*stage); item != magicItems.end()) {
		if (item->second) item->second->destroy();
		magicItems.erase(item);
	}
	auto* role = gameController->GetRoleByUid(*uid);
	if (!role) return;
	auto& data = role->GetData();
	// Each of the three values may be absent, and the role then keeps the one it has.
	if (auto hp = number(*message, "hp")) role->UpdateHp(0, *hp);
	if (auto speed = number(*message, "v")) role->RefreshSpeed(data.v = *speed);
	if (auto spirit = number(*message, "spirit")) data.spirit = *spirit;
	role->UpdateSp();
}

void MagicController::AddMagic() {
	PATCHABLE(MagicController::AddMagic, this);
	auto message = parseObject(MapDataContent::addMagic.take());
	if (!message) {
		logWarning("a message about new items on magic stages that is no JSON object");
		return;
	}
	for (auto& [id, value] : message->items()) {
		// The message maps stages to rows of magicCaltars: {"2005": 3} puts the item of row 3 on
		// stage 2005. An entry that can't be read, or whose stage is unknown or gone, is skipped
		// without stopping the rest.
		auto stageId = parseInt(id);
		auto altar = number(*message, id.c_str());
		auto stage = stageId ? builds.find(*stageId) : builds.end();
		if (altar && stage != builds.end() && stage->second) MagicClone(*stageId, *altar, *stage->second);
	}
}

void MagicController::DestroyAll() {
	PATCHABLE(MagicController::DestroyAll, this);
	object().destroyChildren();
}
