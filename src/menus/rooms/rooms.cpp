/*
 * Registers the pages and components of the rooms, so that they can be found by name, and adds a
 * handler that puts the invitation list away when a scene is left. It has to run before the first
 * of these names is looked up, and once only, because a second call would add the handler again.
 */
#include "rooms/rooms.h"

#include "framework/scene_switch.h"
#include "rooms/begin_game_btn.h"
#include "rooms/change_skin_ui_page.h"
#include "rooms/dao_dan_gui_plane.h"
#include "rooms/friend_tab_control.h"
#include "rooms/listen_looper_plane.h"
#include "rooms/magic_lobby.h"
#include "rooms/public_ui_invite_page.h"
#include "rooms/rank_protection.h"
#include "rooms/room_ui_match.h"
#include "rooms/room_ui_match_panel.h"
#include "rooms/room_ui_player_info.h"
#include "rooms/room_ui_prepare.h"
#include "rooms/team_item.h"
#include "rooms/user_item.h"
#include "rooms/voice_bridge.h"
#include "rooms/vs_cpu.h"

void registerRooms() {
	UIPage::registerPage<PublicUIInvitePage>();
	UIPage::registerPage<RoomUIPrepare>();
	UIPage::registerPage<RoomUIMatch>();
	UIPage::registerPage<BeginGameBtn>();
	UIPage::registerPage<MagicGhostCabin>();
	UIPage::registerPage<MagicWatchmaMode>();
	REGISTER_COMPONENT(ListenLooperPlane);
	REGISTER_COMPONENT(InviteUIPanel);
	REGISTER_COMPONENT(UIInviteItem);
	REGISTER_COMPONENT(TeamItem);
	REGISTER_COMPONENT(TeamMsg);
	REGISTER_COMPONENT(ChangeSkinItems);
	REGISTER_COMPONENT(FriendItem);
	REGISTER_COMPONENT(FriendTabControl);
	REGISTER_COMPONENT(RankProtection);
	REGISTER_COMPONENT(RoomUIPlayerInfo);
	REGISTER_COMPONENT(RoomUIMatchPanel);
	REGISTER_COMPONENT(UserItem);
	REGISTER_COMPONENT(PlayVoice);
	REGISTER_COMPONENT(DaoDanGuiPlane);
	REGISTER_COMPONENT(VSCPU);
	// The list lies over every scene: it may not stay there when a match begins.
	SceneSwitch::left.add([](int) {
		// Looked up when the scene is left, not at registration, when the page may have no object
		// yet. If it has none, nothing needs to be put away.
		auto* invitations = UIPage::registered<PublicUIInvitePage>();
		if (!invitations || !invitations->gameObject) return;
		// Hidden first, while its object still exists.
		invitations->Hide();
		invitations->gameObject->destroy();
	});
}
