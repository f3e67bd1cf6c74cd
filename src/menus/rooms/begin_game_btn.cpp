#include "rooms/begin_game_btn.h"

#include "framework/framework.h"
#include "tables/global_configure_table.h"
#include "widgets/home_guide.h"
#include "widgets/own_player.h"

struct BeginGameBtn::Mode {
	std::string_view button, key;
	int introduction;  // a row of the table
	int level;         // from which on it is open
	std::string_view page;
	int data;
};
const BeginGameBtn::Mode BeginGameBtn::modes[4] = {
    {"btn_mofaliansai", "BeginGameBtn_143", 2, 0, "RoomUIPrepare", 1},
    {"btn_yishidechuancang", "BeginGameBtn_144", 3, 0, "RoomUIPrepare", 4},
    {"btn_xunlianchang", "BeginGameBtn_145", 4, 5, "MagicWatchmaMode", 33},
    {"btn_kuanghuanshenyan", "BeginGameBtn_146", 5, 0, "RoomUIPrepare", 5}};

BeginGameBtn::BeginGameBtn() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/HeroUI/HeroUIChange";
	PATCHABLE_CONSTRUCTOR(BeginGameBtn);
}

void BeginGameBtn::Awake(Object& go) {
	PATCHABLE(BeginGameBtn::Awake, this, go);
	for (auto& mode : modes) onClick(mode.button, [this, &mode] { Choose(mode); });
	onClick("btn_kaishi", this, &BeginGameBtn::BeginBtn);
	onClick("return_btn", [this] { ClosePage(this); });
	Language();
}

void BeginGameBtn::Language() {
	PATCHABLE(BeginGameBtn::Language, this);
	setText("text_change", textOf("BeginGameBtn_141"));
	setText("btn_kaishi/text_kaishizhandou", textOf("PackageUIPage_kaishizhand"));
	for (auto& mode : modes) setText(std::string(mode.button) + "/text", textOf(mode.key));
}

void BeginGameBtn::Refresh() {
	PATCHABLE(BeginGameBtn::Refresh, this);
	constexpr int welcome = 1;
	Mark(modes[0], welcome);
	PointAt(modes[0].button);
	CatchUp();
}

void BeginGameBtn::CatchUp() {
	PATCHABLE(BeginGameBtn::CatchUp, this);
	for (auto& mode : modes) {
		bool isOpen = OwnPlayer::user().m_level >= mode.level;
		at(mode.button).at("suo").setActive(!isOpen);
		at<Button>(mode.button).setInteractable(isOpen);
	}
}

void BeginGameBtn::Choose(const Mode& mode) {
	Mark(mode, mode.introduction);
	if (&mode == modes) PointAt("btn_kaishi");
}

void BeginGameBtn::Mark(const Mode& mode, int introduction) {
	chosen = &mode;
	for (auto& other : modes) at(other.button).at("xuanzhong").setActive(&other == chosen);
	if (auto* row = GlobalConfigureTable::introduceDic.find(introduction)) setText("text_Introduction", row->text);
}

void BeginGameBtn::PointAt(std::string_view button) {
	auto* guide = gameObject->parent()->get<HomeGuide>();
	if (guide && GlobalVariables::guide == HomeGuide::Stronger) guide->PointAt(at(button));
}

void BeginGameBtn::BeginBtn() {
	PATCHABLE(BeginGameBtn::BeginBtn, this);
	ShowPage(chosen->page, chosen->data);
}
