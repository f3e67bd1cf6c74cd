/*
 * Runs the player's own page: it shows his account, takes a new name or signature, and leads to
 * the store, the settings and the way out. Awake creates the tabs before BindAccount, which looks
 * up the first panel among them and keeps it for the other methods. CatchUp shows what the user
 * record holds and then asks for fresh data. A change runs from an Edit method over its Confirm
 * method to reqThirdUpdateUser and, once accepted, ends in Changed, which writes the record and
 * redraws the page.
 */
#include "profile/info_ui_page.h"

#include "framework/controls/effects.h"
#include "framework/controls/tab_control.h"
#include "framework/framework.h"
#include "framework/state/pref_val_set.h"
#include "framework/utils/text.h"
#include "net/page_controller.h"
#include "net/records/player.h"
#include "net/server_link.h"
#include "profile/motto.h"
#include "widgets/help_ui_panel.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"
#include "widgets/player_refresh.h"
#include "widgets/ui_head_add.h"

namespace {

constexpr std::string_view answerField = "text_info/input_uid";

}  // namespace

// --- the server ---

class InfoUIPage::Controller : public PageController<InfoUIPage> {
public:
	using PageController::PageController;

	// For the renaming cards alone.
	void reqThirdGetData() {
		PATCHABLE(InfoUIPage::Controller::reqThirdGetData, this);
		request("/getdata", ReqThirdGetData {.user = 1}, &Controller::OnData).noticeOnRefusal();
	}

	// The kind of change goes out as the type and also decides which of the two texts is filled.
	// The request is returned so that the caller can add to it, as ConfirmName does when it locks
	// its button. A refusal redraws the page from the record, which still holds the old text.
	PageRequest& reqThirdUpdateUser(int what, const std::string& text) {
		ReqThirdNewUser change {.type = what};
		(what == Nickname ? change.name : change.signature) = text;
		return request("/newuser", change, &Controller::OnChanged, what, text).onRefused([this](int code) {
			showRefusal(code);
			m_iview->ShowPlayer();
		});
	}

private:
	void OnData(const RespThirdGetData& answer) {
		PATCHABLE(InfoUIPage::Controller::OnData, this, answer);
		PlayerRefresh::Take(answer);
	}
	void OnChanged(const RespThirdNewUser&, int what, std::string text) {
		m_iview->Changed(what, text);
		// EditName decides by the number of cards, so it is fetched again after a renaming.
		// Signatures don't depend on cards.
		if (what == Nickname) reqThirdGetData();
	}
};

// --- the page ---

InfoUIPage::InfoUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/publicRes/Prefabs/InfoUI/InfoUIPage";
	PATCHABLE_CONSTRUCTOR(InfoUIPage);
}
InfoUIPage::~InfoUIPage() = default;

void InfoUIPage::Awake(Object& go) {
	PATCHABLE(InfoUIPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);

	auto& tabs = at<TabControl>("tabcontrol");
	int id = 0;
	for (auto key : {"InfoUIPage_zhangHao", "InfoUIPage_duanWei", "InfoUIPage_shuJu"})
		tabs.CreateTab({id++, textOf(key), "NoHotFix/publicRes/Prefabs/TabUI/info/panel/Panel"});
	BindAccount();

	onClick("btn_help", this, &InfoUIPage::Helps);
	onClick("btn_back", [] { UIPage::ClosePage(); });
	onClick("tx_jewel/btn_", [] { UIPage::ShowPage("StoreUIPage", 0); });
	onClick("tx_gold/btn_", [] { UIPage::ShowPage("StoreUIPage", 1); });
	onClick("setbutton", [] { UIPage::ShowPage("SetingUIPage"); });
	for (auto icon : {"tx_jewel/icon", "tx_gold/icon", "tx_reputation/icon"})
		at(icon).add<SetFlowTexMaterial>().SetPower(0.1f, {1, 1, 1, 1}, 8);
}

void InfoUIPage::BindAccount() {
	PATCHABLE(InfoUIPage::BindAccount, this);
	account = at("tabcontrol/Panels/panel0");
	ChangeName = account->at("ChangeName");
	InputName = account->at("InputName");
	InputAutograph = account->at("InputAutograph");
	for (auto typed : {"input_name/Text", "input_signature/Text"}) account->at<Text>(typed).setPlain(true);

	::onClick(*account, "ChangeFrameIcon", [] { UIPage::ShowPage("PublicUIHeadEdit"); });
	::onClick(*account, "btn_nameedit", this, &InfoUIPage::EditName);
	::onClick(*account, "btn_signature", this, &InfoUIPage::EditSignature);
	::onClick(*account, "btn_quit", this, &InfoUIPage::LogOut);
	for (auto button : {"btn_binduser", "btn_bindchat1", "btn_bindchat2"}) ::onClick(*account, button, [] {});

	::onClick(*InputName, "btn_goumai", this, &InfoUIPage::ConfirmName);
	::onClick(*InputAutograph, "btn_goumai", this, &InfoUIPage::ConfirmSignature);
	// The confirm button follows the field: it is off while the field is empty and on as soon as
	// it holds a character.
	InputAutograph->at<InputField>(answerField).changed.add([this](const std::string& typed) {
		InputAutograph->at<Button>("btn_goumai").setInteractable(!typed.empty());
	});
	::onClick(*ChangeName, "btn_goumai", [this] {
		ChangeName->setActive(false);
		UIPage::ShowPage("GiftUIPage");
	});
	// Each handler keeps its own copy of the Ref. The braced list is gone after the loop, so a
	// captured reference would dangle by the time of the click.
	for (auto& panel : {ChangeName, InputName, InputAutograph})
		::onClick(*panel, "btn_cancel", [panel] { panel->setActive(false); });
}

void InfoUIPage::Refresh() {
	PATCHABLE(InfoUIPage::Refresh, this);
	auto& tabs = at<TabControl>("tabcontrol");
	// With data, 1 selects the second tab and any other number the first, and panels left open are
	// closed. Without data the tab and the panels stay as they were, so text being typed isn't
	// lost.
	if (data()) {
		tabs.SelectTab(tabs.entries[data().number() == 1 ? 1 : 0]);
		for (auto& panel : {ChangeName, InputName, InputAutograph}) panel->setActive(false);
	}
	CatchUp();
	// Comes last because Helps selects the first tab: on a first visit the help wins over data
	// that asked for the ranks.
	if (HelpUIPanel::isFirstVisit(PrefValSet::getInfo, PrefValSet::saveInfo)) Helps();
}

// Panels are compared without the blanks at either end, since ConfirmName sends the name trimmed
// but leaves the field as typed: " Ann " in the field matches "Ann" in the record. An empty record
// is passed over, or a signature panel just opened by somebody without a signature would close
// again.
void InfoUIPage::CatchUp() {
	PATCHABLE(InfoUIPage::CatchUp, this);
	ShowPlayer();
	m_controller->reqThirdGetData();
	// What he has typed is his by now: only the answer got lost.
	for (auto& [panel, own] : {std::pair(InputName, user().m_nickname), {InputAutograph, user().m_signature}})
		if (!own.empty() && trimmed(panel->at<InputField>(answerField).text()) == trimmed(own)) panel->setActive(false);
}

void InfoUIPage::ShowPlayer() {
	PATCHABLE(InfoUIPage::ShowPlayer, this);
	publicUIHeadEdit();
	::setText(*account, "input_name/Text", user().m_nickname);
	showMotto(account->at<Text>("input_signature/Text"), user().m_signature);
	bool isBound = SavedData::s_instance->m_bind == 1;
	::setText(*account, "btn_binduser/Text", textOf(isBound ? "infoUIpage_yiBangDing" : "InfoUIPage_bangDing"));
}

// Can be called on its own, without redrawing the texts. The component is added the first time and
// reused after that, so repeated calls don't pile up.
void InfoUIPage::publicUIHeadEdit() {
	PATCHABLE(InfoUIPage::publicUIHeadEdit, this);
	account->at("ChangeFrameIcon").getOrAdd<UIHeadAdd>().SetDate(user().m_headframe, user().m_head);
}

void InfoUIPage::Helps() {
	PATCHABLE(InfoUIPage::Helps, this);
	auto& tabs = at<TabControl>("tabcontrol");
	tabs.SelectTab(tabs.entries[0]);  // which it points at
	HelpUIPanel::over(*gameObject, "info");
}

// --- a new name, a new signature ---

void InfoUIPage::EditName() {
	PATCHABLE(InfoUIPage::EditName, this);
	constexpr int renaming = 1;
	auto& cards = SavedData::s_instance->GiftCards;
	// An entry with none left counts as no card at all. Afterwards one of the two panels is open
	// and the other closed, whichever was open before.
	auto card = std::ranges::find_if(cards, [](auto& one) { return one.type == renaming && one.num > 0; });
	ChangeName->setActive(card == cards.end());
	InputName->setActive(card != cards.end());
	if (card == cards.end()) return;
	::setText(*InputName, "text_info/text_02", fmt::format("{} {}", textOf("InfoUIPage_shengYu"), card->num));
	InputName->at<InputField>(answerField).setText("");
	InputName->at<InputField>(answerField).focus();
}

void InfoUIPage::ConfirmName() {
	PATCHABLE(InfoUIPage::ConfirmName, this);
	// Blanks alone trim down to nothing and bring the notice instead of a request.
	std::string name(trimmed(InputName->at<InputField>(answerField).text()));
	if (name.empty()) return toast().showToast(textOf("LoginPanel_noName"));
	m_controller->reqThirdUpdateUser(Nickname, name).lock(InputName->at<Button>("btn_goumai"));
}

void InfoUIPage::EditSignature() {
	PATCHABLE(InfoUIPage::EditSignature, this);
	InputAutograph->setActive(true);
	InputAutograph->at<InputField>(answerField).setText("");
	InputAutograph->at<InputField>(answerField).focus();
}

void InfoUIPage::ConfirmSignature() {
	PATCHABLE(InfoUIPage::ConfirmSignature, this);
	constexpr double pause = 2;
	double now = App::instance().time();
	// The starting value of -2 lets an early first confirmation through: at 0.5 seconds the
	// difference is 2.5. A second one at 2.5 seconds is exactly 2 later and still refused; a
	// refused one doesn't restart the pause.
	if (now - time_refresh <= pause) return toast().showToast(textOf("FriendUIPage_dianJiTaiPin"));
	time_refresh = now;
	auto& signature = InputAutograph->at<InputField>(answerField).text();
	if (!signature.empty()) m_controller->reqThirdUpdateUser(Signature, signature);
}

// The record is written first because ShowPlayer reads the texts from there.
void InfoUIPage::Changed(int what, const std::string& text) {
	PATCHABLE(InfoUIPage::Changed, this, what, text);
	(what == Nickname ? user().m_nickname : user().m_signature) = text;
	(what == Nickname ? InputName : InputAutograph)->setActive(false);
	ShowPlayer();
	toast().showToast(textOf("InfoUIPage_xiuGai"));
}

// --- the way out ---

void InfoUIPage::LogOut() {
	PATCHABLE(InfoUIPage::LogOut, this);
	ServerLink::signOut();
}
