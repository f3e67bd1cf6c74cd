/*
 * Holding the icon for half a second puts up a card beside it with the reward's coloured name and
 * amount. Each pointer step that arrives, and disabling too, first goes through Release, so a
 * short tap never gets as far as the card.
 */
#include "profile/down_box.h"

#include "framework/framework.h"

namespace {

struct Purse {
	std::string_view button, color, name;
};
constexpr Purse purses[] = {
    {"btn_gold", "#ec96fe", "StoreUIMain_moFaBi"},
    {"btn_stone", "#a9cdff", "StoreUIMain_moFaShi"},
    {"btn_grail", "#ec96fe", "DownBox_moFaShengBei"},
};

}  // namespace

void DownBox::feel(PointerStep step, const PointerEvent& event) {
	constexpr double longPress = 0.5;
	Release();
	if (step != PointerStep::Down) return;
	posX = event.screen.x;
	press = object().delay(longPress, [this] { ShowCard(); });
}

void DownBox::ShowCard() {
	PATCHABLE(DownBox::ShowCard, this);
	constexpr float aside = 1.5f, below = 1.2f;  // world units
	Object& button = *object().parent();
	go = ResourceMgr::Instance().CreateGameObject("prefabs/ui/StoreUI/RewardsOfpackage", button);
	if (!go) return;
	// The card opens towards the middle of the screen: with posX at -200 it lies 1.5 to the right,
	// with posX at 200 it lies 1.5 to the left.
	go->setWorldPosition(button.worldPosition() + Vec2 {posX < 0 ? aside : -aside, -below});
	auto kind = std::ranges::find(purses, button.name(), &Purse::button);
	if (kind == std::end(purses)) return;
	auto* count = button.child(1)->get<Text>();
	go->child(1)->get<Text>()->setText(
	    fmt::format("<color={}>{} x {}</color>", kind->color, textOf(kind->name), count ? count->text() : ""));
}

void DownBox::Release() {
	object().cancelDelay(press);
	if (go) go->destroy();
}
