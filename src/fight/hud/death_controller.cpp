/*
 * Fills the panel of a dead player: killer, best player, and the time until standing up is
 * possible. SetData clears the panel and asks the server, or in the tutorial makes up the answer
 * itself. OnDeath merely stores the answer; the panel's next Update takes it out and draws it
 * through UpdateInfo. The reviveTime that comes with it drives the countdown on the button.
 */
#include "hud/death_controller.h"

#include "framework/utils/text.h"
#include "hud/battle.h"
#include "match/format_util.h"
#include "pushes/room_records.h"
#include "widgets/item_cell.h"

using G = GlobalVariables;

namespace {

// Who beats one in the tutorial: a trap in the chapter about them, a mage after that.
std::vector<DeathData> tutorialDeath() {
	auto& user = SavedData::s_instance->m_user;
	// The three numbers are kills, deaths and assists: the player has died once, and the mage
	// below has one kill.
	std::vector<DeathData> info {{DeathData::Best, user.m_nickname, user.m_head, 0, 1, 0, user.m_uid}};
	if (G::currentguide == G::Traps) info.push_back({DeathData::Trap});
	if (G::currentguide >= G::Items && G::currentguide <= G::StrongerSpells)
		info.push_back({DeathData::Killer, G::ainickname, G::aihead, 1, 0, 0, ""});
	return info;
}

std::string trapName() {
	auto* trap = MapDataContent::map ? GlobalConfigureTable::builds.find(MapDataContent::map->trapBuildId) : nullptr;
	bool isTutorial = MapDataContent::isGuide && G::currentguide == G::Traps;
	// The tutorial's trap chapter, a match without a map and a trap missing from the table all get
	// the same fixed text.
	return trap && !isTutorial ? trap->name_ch : textOf("DeathController_125");
}

}  // namespace

void DeathController::Awake() {
	PATCHABLE(DeathController::Awake, this);
	static constexpr Label labels[] = {
	    {"bg_panel/panel_bgIn/silk/text", "fight_zhanjuyilan"},
	    {"bg_bestplayer/bg/text", "fight_dangqianzuijia"},
	    {"bg_killer/bg/text", "fight_killer"},
	    {"btn_relive/tx_info", "DeathController_124"},
	};
	fillLabels(object(), labels);
	onClick(object(), "btn_relive", this, &DeathController::Revive);
}

void DeathController::SetData() {
	PATCHABLE(DeathController::SetData, this);
	deathData.reset();  // an answer to the last death that came too late
	// Zero is long past, so CountDown shows no seconds until an answer brings a time.
	reviveTime = 0;
	for (auto part : {"bg_killer", "bg_bestplayer", "tx_message"}) object().at(part).setActive(false);
	// The made-up answer leaves reviveTime at 0, so the tutorial has no countdown.
	if (MapDataContent::isGuide) return OnDeath({tutorialDeath()});
	ask("area.playHandler.dead", ReqRoom {SavedData::s_instance->room.roomNum}, &DeathController::OnDeath)
	    .onRefused([](int) {});  // the panel does without
}

void DeathController::OnDeath(const DeathAnswer& answer) {
	PATCHABLE(DeathController::OnDeath, this, answer);
	deathData = answer;
}

void DeathController::Update() {
	// The exchange empties deathData, so an answer is drawn once and not again in every frame.
	if (auto answer = std::exchange(deathData, {})) UpdateInfo(*answer);
	CountDown();
}

// Whoever has tapped already stands up when the time has come.
void DeathController::CountDown() {
	PATCHABLE(DeathController::CountDown, this);
	// Rounds up to whole seconds: 2000 ms show 2, 2001 show 3, 1 shows 1. Zero comes up only when
	// the time is really over.
	auto left = int((std::max<Milliseconds>(reviveTime - TimeUtils::GetServerTime(), 0) + 999) / 1000);
	// The text is touched only when the second changes. The initial 0 agrees with the label that
	// Awake has put on the button.
	if (std::exchange(secondsShown, left) == left) return;
	setText(object(), "btn_relive/tx_info",
	        left ? fillIn(textOf("fight_standUpIn"), {std::to_string(left)}) : textOf("DeathController_124"));
}

void DeathController::UpdateInfo(const DeathAnswer& answer) {
	PATCHABLE(DeathController::UpdateInfo, this, answer);
	reviveTime = answer.reviveTime;
	std::string killer;
	for (auto& entry : answer.info) {
		switch (entry.type) {
			case DeathData::Best:
				ShowPlayer(object().at("bg_bestplayer"), entry);
				// Goes past the setActive below the switch. With break instead, a best player
				// listed after the killer would hide the killer's panel.
				continue;
			case DeathData::Killer:
				ShowPlayer(object().at("bg_killer"), entry);
				killer = entry.nickname;
				break;
			case DeathData::Trap:
				killer = trapName();
				break;
			case DeathData::Boss:
				if (auto* boss = GlobalConfigureTable::BossDic.find(1)) killer = boss->name;
				break;
			default:
				continue;
		}
		// A trap or a boss has just a name for the message; portrait and counts are for a killer
		// who is a player.
		object().at("bg_killer").setActive(entry.type == DeathData::Killer);
	}
	object().at("tx_message").setActive(!killer.empty());
	setText(object(), "tx_message/Text",
	        fillIn(textOf("fight_jibeijibaile"), {"<color=#FF9E99FF>", Text::asTyped(killer), "</color>"}));
}

void DeathController::ShowPlayer(Object& panel, const DeathData& player) {
	PATCHABLE(DeathController::ShowPlayer, this, panel, player);
	panel.setActive(true);
	showItemIcon(panel.at<Image>("bg_userhead/img_userhead"),
	             GlobalConfigureTable::GetGlobalById(ItemKind::Portraits, player.head));
	auto& name = panel.at<Text>("tx_userdata/tx_name");
	name.setPlain(true);
	name.setText(player.nickname);
	for (auto [path, count] :
	     {std::pair {"tx_kill", player.kill}, {"tx_death", player.killed}, {"tx_assit", player.assists}})
		setText(panel.at("tx_userdata"), path, std::to_string(count));
}

void DeathController::Revive() {
	PATCHABLE(DeathController::Revive, this);
	// The tutorial gets a flag in place of an action.
	if (MapDataContent::isGuide)
		G::isRevive = true;
	else
		sendAction(FormatUtil::FormatReceive(gameOf(object()).mainData->id));
}
