#include "rooms/rooms.h"

#include "framework/scene_switch.h"
#include "rooms/listen_looper_plane.h"
#include "rooms/public_ui_invite_page.h"

void registerRooms() {
	UIPage::registerPage<PublicUIInvitePage>();
	REGISTER_COMPONENT(ListenLooperPlane);
	REGISTER_COMPONENT(InviteUIPanel);
	REGISTER_COMPONENT(UIInviteItem);
	// The list lies over every scene: it may not stay there when a match begins.
	SceneSwitch::left.add([](int) {
		auto* invitations = UIPage::registered<PublicUIInvitePage>();
		if (!invitations || !invitations->gameObject) return;
		invitations->Hide();
		invitations->gameObject->destroy();
	});
}
