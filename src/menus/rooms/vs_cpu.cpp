/*
 * Wires three buttons to one request for a duel with the computer, passing the level as text, and
 * a fourth button that just hides the object.
 */
#include "rooms/vs_cpu.h"

#include "framework/framework.h"
#include "pushes/room_records.h"
#include "widgets/own_player.h"

void VSCPU::Awake() {
	PATCHABLE(VSCPU::Awake, this);
	::onClick(object(), "return_btn", [this] { object().setActive(false); });
	::onClick(object(), "btn_easy", [this] { StartGame("1"); });
	::onClick(object(), "btn_normal", [this] { StartGame("2"); });
	::onClick(object(), "btn_hard", [this] { StartGame("3"); });
	Language();
}

void VSCPU::Language() {
	PATCHABLE(VSCPU::Language, this);
	constexpr Label labels[] = {{"achievement_text_chengjiu", "VSCPU_NanDuXuanZe"},
	                            {"text_tips", "VSCPU_Tps"},
	                            {"btn_easy/text_ban", "PopupRoot_jiandan"},
	                            {"btn_normal/text_ban", "PopupRoot_puTong"},
	                            {"btn_hard/text_ban", "PopupRoot_kunnan"}};
	fillLabels(object(), labels);
}

// The "match" push that follows goes by the room's type.
void VSCPU::StartGame(const std::string& hurt) {
	PATCHABLE(VSCPU::StartGame, this, hurt);
	constexpr int practice = 2;
	object().setActive(false);
	// Set before the request goes out, so that the type is in place when the push comes. Without a
	// client the type is still set and the object hidden, but nothing is asked.
	OwnPlayer::room().type = practice;
	if (SavedContext::s_client) ask("area.gloryHandler.match", ReqMatchComputer {hurt}, &VSCPU::OnSearching);
}
