#include "rooms/dao_dan_gui_plane.h"

#include "framework/framework.h"

namespace {

struct Size {
	std::string_view button;
	int type;  // of the room
};
constexpr Size sizes[] = {
    {"btn_xinshoujiaoxue", 29}, {"btn_gaojiejiaoxue", 30}, {"btn_mofaxunlian", 31}, {"btn_danrenlianxi", 32}};

}  // namespace

void DaoDanGuiPlane::Awake() {
	PATCHABLE(DaoDanGuiPlane::Awake, this);
	::onClick(object(), "return_btn", [this] { object().setActive(false); });
	for (auto& size : sizes) ::onClick(object(), size.button, [this, type = size.type] { Open(type); });
}

void DaoDanGuiPlane::Open(int type) {
	PATCHABLE(DaoDanGuiPlane::Open, this, type);
	UIPage::ShowPage("RoomUIPrepare", type);
	object().setActive(false);
}
