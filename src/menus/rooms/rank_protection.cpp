/*
 * Turns rank protection on or off and keeps the number of protection cards on screen up to date.
 * Both buttons lead to Switch, which shows the wanted state at once and sends it to the server;
 * the answer goes into the player's record, from which Refresh draws. Without a card, turning it
 * on leads to the shop counter, and SetData takes up the switch from there.
 */
#include "rooms/rank_protection.h"

#include "framework/framework.h"
#include "net/page_controller.h"
#include "net/records/social.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"
#include "widgets/store_fast_panel.h"

namespace {

enum { off = 1, on = 2 };  // as the server counts

}  // namespace

class RankProtection::Controller : public PageController<RankProtection> {
public:
	using PageController::PageController;

	void reqThirdprotect(int isclose) {
		// The record changes in OnSwitched, not before, so drawing from it again takes back what
		// Switch has shown too early.
		auto undo = [this] { m_iview->Refresh(); };
		request("/protect", ReqThirdProtect {.isclose = isclose}, &Controller::OnSwitched, isclose)
		    .onRefused([this, undo](int code) {
			    NoticeUtils::PromptTip(m_iview->object(), codeText(code));
			    undo();
		    })
		    .onLost(undo);
	}

private:
	void OnSwitched(const RespThirdBase&, int isclose) {
		user().isProtection = isclose;
		m_iview->Refresh();
	}
};

void RankProtection::Awake() {
	PATCHABLE(RankProtection::Awake, this);
	m_controller = std::make_shared<Controller>(this);
	::onClick(object(), "btn_kaiguan_on/btn", this, &RankProtection::SwitchOff);
	::onClick(object(), "btn_kaiguan_off/btn", this, &RankProtection::SwitchOn);
	int card = SavedData::s_instance->saveIDk;
	object().at<ItemCell>("group_type").Show(fmt::format("1:{}:0", card));
	if (auto* item = GlobalConfigureTable::GetGlobalById(ItemKind::Items, card))
		setText(object(), "text_duanweibaohu", item->name);
}

void RankProtection::Update() {
	PATCHABLE(RankProtection::Update, this);
	// The shown count starts at -1, so a count of 0 is written in the first frame, too; later the
	// text is touched just when the count changes.
	if (std::exchange(cards, user().ProtectionCard) == user().ProtectionCard) return;
	setText(object(), "group_type/tx_count", std::to_string(cards));
}

void RankProtection::Refresh() {
	PATCHABLE(RankProtection::Refresh, this);
	// A value that is neither of the two, such as 0, leaves it to the cards: with 2 of them it
	// shows on, with none off.
	Show(user().isProtection == on || (user().isProtection != off && user().ProtectionCard > 0));
}

void RankProtection::Show(bool isOn) {
	PATCHABLE(RankProtection::Show, this, isOn);
	object().at("btn_kaiguan_on").setActive(isOn);
	object().at("btn_kaiguan_off").setActive(!isOn);
}

void RankProtection::Switch(bool wanted) {
	PATCHABLE(RankProtection::Switch, this, wanted);
	if (wanted && user().ProtectionCard <= 0) return Offer({this, &RankProtection::SetData});
	Show(wanted);
	m_controller->reqThirdprotect(wanted ? on : off);
}

void RankProtection::SetData() {
	PATCHABLE(RankProtection::SetData, this);
	// Checked again, since Switch without a card would open the counter once more.
	if (user().ProtectionCard > 0) Switch(true);
}

void RankProtection::Offer(Delegate<> then) {
	PATCHABLE(RankProtection::Offer, then);
	constexpr int protectionCards = 1;
	StoreFastPanel::Offer(protectionCards, std::move(then));
}
