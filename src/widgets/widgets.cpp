/*
 * Makes the shared widgets known to the framework: the pages are registered with UIPage, the
 * component classes through REGISTER_COMPONENT, and Changes gets its hook for catching up. It has
 * to run before one of these pages is shown by its name or a template that names one of these
 * classes is instantiated.
 */
#include "widgets/widgets.h"

void registerWidgets() {
	// Only stored here, not called: Changes holds it as something to call later.
	Changes::catchUp = CatchUp::Begin;
	UIPage::registerPage<PublicUIRewardPage>();
	UIPage::registerPage<ItemMsgPage>();
	UIPage::registerPage<PublicUINotice>();
	UIPage::registerPage<StoreUIFastPage>();
	REGISTER_COMPONENT(ItemCell);
	REGISTER_COMPONENT(ItemDetails);
	REGISTER_COMPONENT(GameItemMsg);
	REGISTER_COMPONENT(ShowItemMsg);
	REGISTER_COMPONENT(ShowHeadMsg);
	REGISTER_COMPONENT(UIRewardItem);
	REGISTER_COMPONENT(RankBadge);
	REGISTER_COMPONENT(CurrencyBar);
	REGISTER_COMPONENT(UIHeadAdd);
	REGISTER_COMPONENT(HeroPreview);
	REGISTER_COMPONENT(LineupBar);
	REGISTER_COMPONENT(CollectLvMove);
	REGISTER_COMPONENT(UpLevelPage);
	REGISTER_COMPONENT(JingYanTX);
	REGISTER_COMPONENT(HelpUIPanel);
	REGISTER_COMPONENT(HelpNote);
	REGISTER_COMPONENT(StoreFastPanel);
	REGISTER_COMPONENT(StoreUIFastPagePanel);
	REGISTER_COMPONENT(ShowPublicUITips);
	REGISTER_COMPONENT(ToastAlpha);
	REGISTER_COMPONENT(UIPageShake);
	REGISTER_COMPONENT(HoleMask);
	REGISTER_COMPONENT(ClaimButton);
	REGISTER_COMPONENT(RarityFilter);
	REGISTER_COMPONENT(DialogueView);
	REGISTER_COMPONENT(GuideTalk);
	REGISTER_COMPONENT(Spotlight);
	REGISTER_COMPONENT(RewardReveal);
	REGISTER_COMPONENT(SetingUIPanel);
	REGISTER_COMPONENT(KeyTaps);
	REGISTER_COMPONENT(NameField);
}
