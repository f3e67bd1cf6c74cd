#include "map/build_controller.h"

#include "engine/assets/names.h"
#include "map/see_through.h"
#include "match/build_data_controller.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"

namespace {

// They hang over the heads of those who walk below them.
bool isOverhead(int typeId) {
	return typeId == 4 || (typeId >= 21 && typeId <= 23);
}

// What the talents add to a flash. They are entries "item:level:value".
float flashTalent(std::string_view genius) {
	float more = 0;
	for (auto entry : split(genius, ';')) {
		auto fields = split(entry, ':');
		if (fields.size() > 2 && fields[0] == "100102") more += std::strtof(std::string(fields[2]).c_str(), nullptr);
	}
	return more;
}

bool isRole(const Object& object) {
	return object.tag() == "Player";
}

}  // namespace

void BuildController::Awake() {
	PATCHABLE(BuildController::Awake, this);
	gameController = object().parent()->get<GameController>();
	for (auto& player : MapDataContent::players) RoleClone(player);
	start(RefreshLevel(), "RefreshLevel");
}

Object* BuildController::BuildClone(const BuildMapEntity& placement, const BuildEntity& type) {
	PATCHABLE(BuildController::BuildClone, this, placement, type);
	Vec2 at = Vec2 {float(placement.x), float(placement.y)} * MapDataContent::size;
	Object& layer = isOverhead(type.typeid_) ? object().parent()->at("skillPanel") : object();
	Object* building = buildings.copy(type.name_nk, layer, at);
	if (!building) return nullptr;
	building->getOrAdd<BuildDataController>().SetData(placement, type);
	if (&layer == &object()) building->add<SeeThrough>().CoverBar();
	return building;
}

void BuildController::RoleClone(PlayerRecord player) {
	PATCHABLE(BuildController::RoleClone, this, player);
	auto& known = gameController->playersDic[player->id];
	bool isLocal = player->uid == SavedData::s_instance->m_user.m_uid;
	if (known && known == gameController->mainPlayer && !isLocal)
		return logError("{} has the local player's role {}", player->uid, player->id);
	Object* bar = roles.copy("roleBar", object(), {player->GetX(), player->GetY()});
	if (!bar) throw std::runtime_error("a fight needs the roleBar of bundle roles");
	player->mx = player->GetX();
	player->my = player->GetY();

	Object& body = bar->at("role");
	Object* shadow = shadows.copy("shadow_90000", body, {30, 10});
	if (auto* moves = shadow ? shadow->get<Animator>() : nullptr) moves->setEnabled(false);
	Object* model = cloneModel(player->skin, body);
	if (!model || !shadow) throw std::runtime_error("a role has neither its clothes nor any others");
	model->add("RoleController");

	auto& role =
	    attachAs<RoleBarController>(*bar, MapDataContent::isGuide ? "RoleBarControllerGuide" : "RoleBarController");
	bar->at("foot").add("RoleBarFootController");
	bar->at("body").add("RoleBarBodyController");
	if (isLocal) makeLocal(player, *bar);

	if (player->invincible == 1)
		if (Object* effect = skills.copy("Fight_dh_Invincible", *bar)) role.SetInvincible(*effect);
	role.SetRole(*model);
	role.SetData(player);
	role.SetShadow(*shadow);

	// After a newcomer with a known id nobody would move the earlier one any more.
	if (known) known->destroy();
	known = *bar;
	if (player->id == MapDataContent::specialRole) role.SetStrong();
}

// In the clothes that the server names, or in those of the first hero when this client doesn't have them.
Object* BuildController::cloneModel(int skin, Object& role) {
	for (int worn : {skin, 1})
		if (auto* row = GlobalConfigureTable::GetGlobalById(ItemKind::Collection, worn))
			if (Object* model = roles.copy(row->perfabs, role, {30, 43})) return model;
	return nullptr;
}

void BuildController::makeLocal(const PlayerRecord& player, Object& role) {
	auto& game = *gameController;
	game.mainData = player;
	game.mainPlayer = role;
	game.mainController = role.get<RoleBarController>();
	MapDataContent::flashDist += flashTalent(player->genius);
}

// Before the first building that is lower, and between roles by the same measure. Buildings are in order already.
void BuildController::SetTransIndex(Object& moved) {
	PATCHABLE(BuildController::SetTransIndex, this, moved);
	float height = moved.localPosition().y;
	size_t place = 0, own = moved.siblingIndex(), count = object().childCount();
	auto isLower = [&](size_t i) { return object().child(i)->localPosition().y < height; };
	while (place < count && (place == own || isRole(*object().child(place)) || !isLower(place))) ++place;
	while (place > 0 && (place - 1 == own || (isRole(*object().child(place - 1)) && isLower(place - 1)))) --place;
	if (place > own) --place;  // it leaves a gap
	if (place != own) moved.setSiblingIndex(place);
}

Routine BuildController::RefreshLevel() {
	PATCHABLE_ROUTINE(BuildController::RefreshLevel, this);
	for (;;) {
		for (auto& [id, role] : gameController->playersDic)
			if (role) SetTransIndex(*role);
		co_await seconds(.1);  // long enough to be cheap, too short to see somebody walk through a wall
	}
}

void BuildController::DestroyAll() {
	PATCHABLE(BuildController::DestroyAll, this);
	object().destroyChildren();
}
