/*
 * Keeps the crystals and box items that lie on the map, and takes them away when somebody picks
 * them up. Awake lays out what is known at the start; later Eat and CloneNewSomething each take a
 * record from a queue in MapDataContent and turn it into new things or a pickup. Crystals are
 * found by id in exps, box items by their sending number in itemsGoods, and what still lies there
 * isn't made a second time. Pickups name things by number, so crystals must be numbered just as
 * the records say, and a mine's spill must come before its pickup.
 */
#include "map/exp_controller.h"

#include <nlohmann/json.hpp>

#include "engine/contacts/collider.h"
#include "framework/utils/message_values.h"
#include "framework/utils/text.h"
#include "map/boss_controller.h"
#include "map/crystal_mine_controller.h"
#include "map/crystal_scatter.h"
#include "map/exp_data_controller.h"
#include "match/game_controller.h"
#include "match/magic_item_controller.h"
#include "match/role_bar_controller.h"

using MessageValues::number;
using MessageValues::text;

namespace {

constexpr float dropRadius = 75;

// What a message about fallen crystals says; all of it, or it is none.
std::optional<CrystalData> readDrop(const JsonObject& message) {
	static constexpr std::pair<const char*, int CrystalData::*> fields[] = {
	    {"type", &CrystalData::type},
	    {"rid", &CrystalData::rId},
	    {"surIntegral", &CrystalData::surIntegral},
	    {"maxHold", &CrystalData::maxHold},
	    {"maxPhy", &CrystalData::maxPhy},
	    {"speed", &CrystalData::speed},
	    {"rSeed", &CrystalData::rSeed},
	    {"numStart", &CrystalData::numStart},
	    {"sNum", &CrystalData::sNum},
	    {"putDown", &CrystalData::putDown},
	};
	CrystalData drop;
	for (auto& [key, field] : fields) {
		auto value = number(message, key);
		if (!value) return {};
		drop.*field = *value;
	}
	constexpr int mostPoints = 65'535, mostItems = 255, lastNumber = 1 << 30;  // more would only choke the map
	// A negative sNum or putDown passes, as the loops then make nothing. 65,499 points make the
	// most crystals, 654 + 9 + 9 = 672, so with numStart below 2^30 no number overflows. The 64
	// bits are for the lowest int, whose absolute value doesn't fit in an int.
	bool isSound =
	    drop.sNum <= mostPoints && drop.putDown <= mostItems && std::abs(int64_t(drop.numStart)) < lastNumber;
	return isSound ? std::optional(drop) : std::nullopt;
}

// An angle from the seed that a box item got.
Vec2 besideBox(int seed) {
	// The seed counts half degrees: 180 gives 1.57, straight above the box.
	float angle = float(seed) * 3.14f / 360;
	return Vec2 {std::cos(angle), std::sin(angle)} * dropRadius;
}

}  // namespace

void ExpController::Awake() {
	PATCHABLE(ExpController::Awake, this);
	gameController = object().parent()->get<GameController>();
	// CloneSomething moves the glitter to the top after each new crystal, so it has to be there
	// before the first one.
	glitter = object().addChild("glitter").add<CrystalGlitter>();
	int wallType = MapDataContent::map ? MapDataContent::map->wallType : 1;
	for (size_t i = 0; i < crystalNames.size(); ++i)
		crystalNames[i] = fmt::format("maps_dh_jingyan_{}_{}", wallType, i + 1);

	for (auto& [id, at] : MapDataContent::crystal)
		CloneSomething(crystals, crystalOf(at.score), id, {at.x, at.y}, at.score);
	for (auto& [id, item] : MapDataContent::itemsGoods)
		if (auto sendId = parseInt(id))
			InsCloneGame(item.itemID, item.itemNum, {float(item.itemX), float(item.itemY)}, *sendId);
}

// --- crystals ---

const std::string& ExpController::crystalOf(int score) const {
	// A bound belongs to the lower level. If Integral began with 5, 20 and 80, a score of 20 would
	// take level 1, and 81 level 3, the last.
	size_t level = 0;
	while (level < 3 && score > MapDataContent::Integral[level]) ++level;
	return crystalNames[level];
}

void ExpController::CloneSomething(TemplateShelf& shelf, std::string_view name, std::string id, Vec2 at, int score) {
	// This makes an empty entry for a new id. If the copy fails it stays empty, so a later call
	// can still fill it, and pickUp passes over it.
	auto& known = exps[id];
	if (known) {
		logWarning("there is a crystal {} already", id);
		return;
	}
	Object* made = shelf.copy(name, object(), at);
	if (!made) return;
	known = *made;
	made->add<ExpDataController>().SetData(std::move(id), score);
	if (MapDataContent::gameInitOver) {  // it pops out of something
		made->setScale(.3f);
		Tween::scaleTo(*made, {1, 1}, .3f).ease(Ease::OutBack);
	}
	glitter->object().setAsLastSibling();
}

void ExpController::GetShuiJData(Vec2 at, int id, int score) {
	PATCHABLE(ExpController::GetShuiJData, this, at, id, score);
	CloneSomething(crystals, crystalOf(score), std::to_string(id), at, score);
}

void ExpController::GetDaoJuData(Vec2 at, int id) {
	PATCHABLE(ExpController::GetDaoJuData, this, at, id);
	CloneSomething(putDowns, "model_dh_bumieyan", std::to_string(id), at, 0);
}

// Crystals fell, or somebody picked some up.
void ExpController::Eat() {
	PATCHABLE(ExpController::Eat, this);
	// After a stall, a mine's spill and who picked it up come together.
	while (crystalMineController && MapDataContent::crystalMineList.number() < MapDataContent::crystalList.number())
		crystalMineController->Spill();
	auto message = parseObject(MapDataContent::crystalList.take());
	if (!message) {
		logWarning("a crystal message that is no JSON object");
		return;
	}
	// Only fallen crystals carry a type; a pickup has none.
	if (!message->contains("type"))
		pickUp(*message);
	else if (auto fallen = readDrop(*message))
		drop(*fallen);
	else
		logWarning("an incomplete or absurd message about fallen crystals");
}

void ExpController::drop(CrystalData data) {
	enum From { Role = 1, Boss, Box };
	Object* source = nullptr;
	if (data.type == Boss) {
		// The record must name the boss that is here now; between visits GetData is null and the
		// drop is ignored.
		auto* boss = gameController->boss ? gameController->boss->get<BossController>() : nullptr;
		if (boss && boss->GetData() && boss->GetData()->rId == data.rId) boss->DownCrystal(data);
		return;
	}
	if (data.type == Box) {
		auto box = gameController->boxList.find(data.rId);
		if (box != gameController->boxList.end()) source = box->second.get();
	} else if (data.type == Role)
		if (auto* role = gameController->GetRole(data.rId)) {
			role->Extra(data);
			source = &role->object();
		}
	if (!source) return;

	Vec2 from = source->localPosition();
	scatterCrystals(data.sNum, data, from, dropRadius,
	                [this](Vec2 at, int id, int score) { GetShuiJData(at, id, score); });
	// scatterCrystals has moved numStart on to the last crystal, so the items must come after it
	// to get free ids. With numStart 40, 121 points and putDown 2, the crystals are 41 to 44 and
	// the items 45 and 46.
	for (int i = 1; i <= data.putDown; ++i) GetDaoJuData(from + MapDataContent::footOffset * 100, data.numStart + i);
}

void ExpController::pickUp(const JsonObject& message) {
	auto ids = text(message, "crystal"), uid = text(message, "uid");
	auto score = number(message, "score");
	if (!ids || !uid || !score) {
		logWarning("an incomplete message about picked up crystals");
		return;
	}
	if (auto* role = pickerOf(*uid)) {
		auto& data = role->GetData();
		// The message may have named the role's id; SetUid below gets the player's uid in either
		// case.
		uid = data.uid;
		if (auto maxHp = number(message, "maxHp")) {
			data.maxHp = *maxHp;
			role->UpdateHp(0, *maxHp);
		}
		if (auto speed = number(message, "v")) role->RefreshSpeed(data.v = *speed);
		if (auto maxSpirit = number(message, "maxSpirit")) {
			data.maxSpirit = data.spirit = *maxSpirit;
			role->UpdateSp();
		}
		// The score is the role's new total, not what these crystals add, so the level is worked
		// out afresh.
		data.level = GlobalConfigureTable::GetLevel(*score);
		data.score = *score;
		role->ShowLevel();
	}

	auto& own = gameController->mainData;
	// The bonus counts only with the matching pet of the local player; otherwise, or when the text
	// is no number, it is 0.
	int bonus = own && own->pet == MapDataContent::PetId ? parseInt(MapDataContent::scorePetID).value_or(0) : 0;
	for (auto id : splitText(*ids, ',')) {
		auto known = exps.find(std::string(id));
		if (known == exps.end()) continue;
		Ref<Object> crystal = known->second;
		// Once the id is out of exps, a repeated message finds nothing. The object stays, soon
		// without its collider, and its ExpDataController gets the bonus and the uid.
		exps.erase(known);
		if (!crystal) continue;
		if (auto* collider = crystal->get<BoxCollider>()) crystal->remove(*collider);
		auto& data = *crystal->get<ExpDataController>();
		data.SetNewScore(bonus);
		data.SetUid(*uid);
	}
}

// By the player's uid or the role's id.
RoleBarController* ExpController::pickerOf(const std::string& uid) const {
	if (auto* role = gameController->GetRoleByUid(uid)) return role;
	auto id = parseInt(uid);
	return id ? gameController->GetRole(*id) : nullptr;
}

// --- box items ---

void ExpController::InsCloneGame(int goodsID, int num, Vec2 at, int sendID) {
	PATCHABLE(ExpController::InsCloneGame, this, goodsID, num, at, sendID);
	auto* row = GlobalConfigureTable::BattlefieldPropsHDic.find(goodsID);
	// Awake and CloneNewSomething both get here; an item that still lies under this number is
	// kept.
	if (!row || itemsGoods[sendID]) return;
	Object* made = screenParts.copy("OverlookItem", object(), at);
	if (!made) return;
	made->at<Image>("icon").setSprite(ABManager::LoadResSingle<Sprite>("rewards", row->icon));
	made->at<Text>("num").setText(fmt::format("+{}", num));
	made->setTag("items");
	auto& item = made->getOrAdd<MagicItemController>();
	item.SetBuildId(sendID);
	item.SetGoodsID(goodsID);
	item.SetGoodsIDNum(num);
	itemsGoods[sendID] = *made;
}

void ExpController::CloneNewSomething() {
	PATCHABLE(ExpController::CloneNewSomething, this);
	auto record = MapDataContent::newBoxDownList.take();
	enum { FellOut = 1, Taken };
	if (record.type == FellOut) {
		auto box = gameController->boxList.find(record.rId);
		if (box == gameController->boxList.end() || !box->second) return;
		Vec2 at = box->second->localPosition() + besideBox(record.randomLocation);
		InsCloneGame(record.goodsID, record.count, at, record.startID);
	} else if (record.type == Taken) {
		// Here goodsID holds the item's sending number, which a FellOut record has in startID, and
		// rId is the role that took it, not a box.
		auto known = itemsGoods.find(record.goodsID);
		if (known == itemsGoods.end()) return;
		Ref<Object> taken = known->second;
		itemsGoods.erase(known);
		if (!taken) return;
		auto& item = *taken->get<MagicItemController>();
		if (gameController->mainData && gameController->mainData->id == record.rId)
			countForWatcher(item.GetGoodsID(), item.GetGoodsIDNum());
		taken->destroy();
	}
}

// The watch mode's screen has a counter for some of them.
void ExpController::countForWatcher(int goodsId, int count) {
	auto* screen = gameController->GetScreen();
	auto* row = GlobalConfigureTable::OverlookList.find<&ValOverLook::key>("zhanShi");
	if (!screen || !row || SavedData::s_instance->room.type != MapDataContent::WatchRoom) return;
	// The place in the list is the counter's index: with second numbers 7 and 9, goods 9 go to
	// counter 1.
	auto counters = splitText(row->num, ';');
	for (size_t i = 0; i < counters.size(); ++i)
		if (secondNumber(std::string(counters[i])) == goodsId) screen->SetGoodsNum(int(i), count);
}

// --- mines ---

void ExpController::CrystalMine(Vec2 at) {
	PATCHABLE(ExpController::CrystalMine, this, at);
	Object* mine = MapDataContent::map ? mines.copy(MapDataContent::map->mineralPerfab, object(), at) : nullptr;
	if (!mine) return;
	mine->setScale(1);
	// The newest mine takes the place; an older one sees this in its Update and leaves the sign on
	// when it ends.
	crystalMineController = mine->add<CrystalMineController>();
	CrystalMineYj(true);
}

Object* ExpController::GetCrystalMine() const {
	return crystalMineController ? &crystalMineController->object() : nullptr;
}

void ExpController::CrystalMineYj(bool on) {
	PATCHABLE(ExpController::CrystalMineYj, this, on);
	if (auto* screen = gameController->GetScreen()) screen->ShowYj(on);
}

void ExpController::DestroyAll() {
	PATCHABLE(ExpController::DestroyAll, this);
	// The glitter is made only in Awake and the next CloneSomething needs it, so it has to stay.
	for (Object* child : object().children())
		if (child != gameController->lockEffect.get() && child != &glitter->object()) child->destroy();
}
