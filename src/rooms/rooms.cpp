#include "rooms/rooms.h"

#include "rooms/listen_looper_plane.h"
#include "rooms/public_ui_invite_page.h"

void registerRooms() {
	UIPage::registerPage<PublicUIInvitePage>();
	REGISTER_COMPONENT(ListenLooperPlane);
	REGISTER_COMPONENT(InviteUIPanel);
	REGISTER_COMPONENT(UIInviteItem);
}
