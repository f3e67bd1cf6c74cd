/*
 * Fetches the player's letters, lists them, opens one beside the list and claims what came with
 * them. CatchUp asks the server, and the answer goes through addItem into Items, the list that
 * mailOf searches and where a changed status is written. The open letter is remembered by its id
 * and not by a pointer, so it can be found again after the list has been replaced. Claims carry
 * their own copy of the letters to Received, which therefore works even when the list is gone.
 */
#include "social/email_ui_page.h"

#include "framework/framework.h"
#include "framework/utils/text.h"
#include "net/page_controller.h"
#include "social/email_ui_reward_page.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"
#include "widgets/public_ui_reward_page.h"
#include "widgets/reward_text.h"

// --- a letter in the list ---

void UIEmailItem::Awake() {
	PATCHABLE(UIEmailItem::Awake, this);
	object().at<Text>("tx_title").setPlain(true);
	::onClick(object(), "", [this] { UIPage::registered<EmailUIPage>()->OnClickItem(id); });
}

void UIEmailItem::Refresh(const JsonThirdEmail& mail, bool isChosen) {
	PATCHABLE(UIEmailItem::Refresh, this, mail, isChosen);
	id = mail.id;
	// Builds the picture's name from its state: "msg_tu_youjian" and true load
	// "msg_tu_youjian_on".
	auto look = [&](std::string_view path, std::string_view picture, bool isOn) {
		auto name = fmt::format("NoHotFix/privateRes/images/qz_page_msg/{}_{}", picture, isOn ? "on" : "off");
		object().at<Image>(path).setSprite(ResourceMgr::Instance().Load<Sprite>(name));
	};
	look("", "msg_ban_liebiao", isChosen);
	// The chosen letter counts as opened at once, because OnClickItem redraws the rows before the
	// server has confirmed the reading.
	look("msg_tu_youjian_off", "msg_tu_youjian", isChosen || mail.status != EmailUIPage::Unread);
	setText(object(), "tx_title", mail.title);
	setText(object(), "tx_time", mail.createDate);
	// The same condition as EmailUIPage::hasGifts. Change both together, or the gift sign would
	// disagree with what TakeAll claims.
	object().at("gift").setActive(!mail.rewards.empty() && mail.status != EmailUIPage::Taken &&
	                              mail.status != EmailUIPage::Spent);
}

// --- the server ---

class EmailUIPage::Controller : public PageController<EmailUIPage> {
public:
	using PageController::PageController;
	enum { TakeOne = 1, TakeEvery = 2, MarkRead = 3 };

	void reqThirdEmails() { request("/emails", ReqThirdEmails(), &Controller::OnMails, ++asked); }

	// The letters travel with the request, so the answer can be handled after the list has been
	// cleared or fetched anew.
	PageRequest& reqThirdEmailsReward(int type, const std::string& id, std::vector<JsonThirdEmail> letters) {
		return request("/emailreward", ReqThirdEmailsReward {.type = type, .emailID = id}, &Controller::OnReward, type,
		               std::move(letters));
	}

	void reqThirdEmailsDel(Button& button) {
		constexpr int someAreGone = 2071;
		request("/emaildel", ReqThirdEmailsDel {.type = 2}, &Controller::OnDeleted)
		    .lock(button)
		    .onRefused([this](int code) {
			    // After this refusal the list on the screen is out of date, so it is fetched again
			    // just as after a success.
			    if (code == someAreGone) m_iview->EmailDel();
			    NoticeUtils::PromptTip(*m_iview->gameObject, codeText(code));
		    });
	}

private:
	void OnMails(const RespThirdEmails& answer, int list) {
		// Each request has a number of its own. If lists 4 and 5 are both under way, the answer to
		// 4 is dropped, whichever comes first.
		if (list != asked || !m_iview->isActive()) return;
		m_iview->addItem(Utils::partOf<std::vector<JsonThirdEmail>>(answer.emailList));
	}
	void OnReward(const RespThirdEmails&, int type, const std::vector<JsonThirdEmail>& letters) {
		if (type != MarkRead) return m_iview->Received(letters, type == TakeEvery);
		// MarkRead is sent with exactly one letter, so the first is there. Only Unread turns into
		// Read: a letter taken in the meantime must not fall back from Taken.
		if (auto* mail = m_iview->mailOf(letters[0].id); mail && mail->status == Unread) mail->status = Read;
	}
	void OnDeleted(const RespThirdEmails&) { m_iview->EmailDel(); }

	int asked = 0;
};

// --- the page ---

EmailUIPage::EmailUIPage() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg) {
	uiPath = "NoHotFix/publicRes/prefabs/MsgUI/msg_panel";
	PATCHABLE_CONSTRUCTOR(EmailUIPage);
}
EmailUIPage::~EmailUIPage() = default;

void EmailUIPage::Awake(Object& go) {
	PATCHABLE(EmailUIPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	maotouyin = at("maotouying");
	Desc = at("ban_youjianxiangqing");
	Items.bind(at("haoyouliebiao/panel/Viewport/Content/item"));
	RewardList.bind(Desc->at("panel/Viewport/Content/obj"));
	for (auto path : {"tx_title", "tx_desc"}) Desc->at<Text>(path).setPlain(true);

	onClick("But_close", [this] {
		Hide();
		ShowPage("MainUIPage");
	});
	onClick("btn_getlrewards", this, &EmailUIPage::TakeAll);
	onClick("btn_del", [this] { m_controller->reqThirdEmailsDel(at<Button>("btn_del")); });
	::onClick(*Desc, "btn_get", this, &EmailUIPage::Take);
	static constexpr Label labels[] = {
	    {"Text", "PopupRoot_wenXin"},
	    {"maotouying/Text", "PopupRoot_zanShi"},
	    {"common_kuang_zs_biaoti/msg_text_youjian", "MainUIPanel_group_sidebar_bg_email_img_tx"}};
	fillLabels(go, labels);
}

void EmailUIPage::Refresh() {
	PATCHABLE(EmailUIPage::Refresh, this);
	GlobalVariables::isEmail = true;
	SavedData::s_instance->m_email.m_hasNewMsg = false;
	// Must come before CatchUp, or addItem would open the former letter again when the list
	// arrives.
	openId.clear();
	Desc->setActive(false);
	CatchUp();
}

void EmailUIPage::CatchUp() {
	PATCHABLE(EmailUIPage::CatchUp, this);
	m_controller->reqThirdEmails();
}

void EmailUIPage::Hide() {
	PATCHABLE(EmailUIPage::Hide, this);
	GlobalVariables::isEmail = false;
	// From here on mailOf finds nothing. A claim that is still under way brings its own letters.
	Items.clear();
	UIPage::Hide();
}

void EmailUIPage::addItem(std::vector<JsonThirdEmail> mails) {
	PATCHABLE(EmailUIPage::addItem, this, mails);
	maotouyin->setActive(mails.empty());
	at("choose").setActive(!mails.empty());  // the open letter covers it
	Items.show(
	    std::move(mails), [this](UIEmailItem& row, JsonThirdEmail& mail) { row.Refresh(mail, mail.id == openId); },
	    true);
	// If the open letter is missing from the new list, RefreshDesc hides its panel.
	if (!openId.empty()) RefreshDesc();
}

// The pointer leads into the list of Items, so use it at once and don't keep it past a new list or
// a clear. Null means that the letter is no longer there.
JsonThirdEmail* EmailUIPage::mailOf(const std::string& id) {
	auto mail = std::ranges::find(Items.list(), id, &JsonThirdEmail::id);
	return mail == Items.list().end() ? nullptr : &*mail;
}

bool EmailUIPage::hasGifts(const JsonThirdEmail& mail) {
	return !mail.rewards.empty() && mail.status != Spent && mail.status != Taken;
}

// --- an open letter ---

void EmailUIPage::OnClickItem(const std::string& id) {
	PATCHABLE(EmailUIPage::OnClickItem, this, id);
	auto* mail = mailOf(id);
	if (!mail) return;
	openId = id;
	RefreshDesc();
	Items.refresh();
	// Reading is reported for unread letters only. A refusal is ignored on purpose: the status
	// stays Unread, and the next tap reports it again.
	if (mail->status != Unread) return;
	emailId = id;
	m_controller->reqThirdEmailsReward(Controller::MarkRead, id, {*mail}).onRefused([](int) {});
}

void EmailUIPage::RefreshDesc() {
	PATCHABLE(EmailUIPage::RefreshDesc, this);
	auto* mail = mailOf(openId);
	Desc->setActive(mail);
	if (!mail) return;
	Object& desc = *Desc;
	::setText(desc, "tx_title", mail->title);
	::setText(desc, "tx_desc", mail->content);
	::setText(desc, "tx_losetime", validity(*mail, TimeUtils::GetUtcTime()));

	std::vector<std::string> gifts;
	for (auto& gift : readRewards(mail->rewards)) gifts.push_back(rewardReference(gift));
	bool isTaken = mail->status == Taken;
	desc.at("panel").setActive(!gifts.empty());
	desc.at("btn_get").setActive(!gifts.empty());
	desc.at<Image>("btn_get").setGrey(isTaken);
	::setText(desc, "btn_get/Text", textOf(isTaken ? "PublicUIactivityPage_yiLingQu" : "global_lingQu"));
	RewardList.show(std::move(gifts), [isTaken](ItemCell& cell, std::string& gift) {
		cell.Show(gift);
		for (auto* part : cell.object().children())
			if (auto* image = part->get<Image>()) image->setGrey(isTaken);
	});
}

std::string EmailUIPage::validity(const JsonThirdEmail& mail, Milliseconds now) {
	constexpr Milliseconds hour = 3'600'000, day = 24 * hour, usual = 15 * day;
	constexpr std::string_view noDate = "0000";
	// Without a date to go by, the letter expires 15 days after it was sent. A createDate that
	// can't be read counts as now, which gives the full 15 days.
	Milliseconds sent = TimeUtils::parseDateTime(mail.createDate).value_or(now), left = sent + usual - now;
	// A date that begins with "0000" stands for no date, just like an empty one.
	if (!mail.loseTime.empty() && !mail.loseTime.starts_with(noDate))
		left = TimeUtils::parseDateTime(mail.loseTime).value_or(sent) - sent;
	// A letter past its time shows 0 days and 0 hours, not negative numbers.
	left = std::max<Milliseconds>(0, left);
	// Whole days first, then the hours of what remains: 540,000,000 ms are 6 days, and the
	// remaining 21,600,000 ms are 6 hours. Minutes are dropped.
	return fmt::format("{}: {}{}", textOf("EmailUIPage_youXiaoQi"), counted(left / day, "EmailUIPage_youXiaoTian"),
	                   counted(left % day / hour, "EmailUIPage_youXiaoShi"));
}

// --- what came with the letters ---

// One claim after the other, or the same gifts would be shown by both.
bool EmailUIPage::isTaking() const {
	// No flag is kept for this: a claim locks the button it came from until it is answered, and a
	// locked button can't be interacted with. Both are looked at because either may have started
	// the claim.
	return !at<Button>("btn_getlrewards").isInteractable() || !Desc->at<Button>("btn_get").isInteractable();
}

void EmailUIPage::Take() {
	PATCHABLE(EmailUIPage::Take, this);
	auto* mail = mailOf(openId);
	if (!mail || mail->status == Taken || isTaking()) return;
	emailId = openId;
	m_controller->reqThirdEmailsReward(Controller::TakeOne, openId, {*mail}).lock(Desc->at<Button>("btn_get"));
}

void EmailUIPage::TakeAll() {
	PATCHABLE(EmailUIPage::TakeAll, this);
	if (isTaking()) return;
	std::vector<JsonThirdEmail> letters;
	// Chosen at the moment of asking, so Received shows the gifts of these letters and not of any
	// that arrive later. With none to claim, the request still goes out, and Received ends early.
	std::ranges::copy_if(Items.list(), std::back_inserter(letters), hasGifts);
	m_controller->reqThirdEmailsReward(Controller::TakeEvery, emailId, std::move(letters))
	    .lock(at<Button>("btn_getlrewards"));
}

// The mailbox may have been closed, or opened anew, since they were asked for: they are his all the same.
void EmailUIPage::Received(const std::vector<JsonThirdEmail>& letters, bool isEverything) {
	PATCHABLE(EmailUIPage::Received, this, letters, isEverything);
	std::vector<ValReward> gifts;
	for (auto& letter : letters) {
		// The letter may be missing from the list by now. Its gifts are collected all the same.
		if (auto* mail = mailOf(letter.id)) mail->status = Taken;
		std::ranges::copy(readRewards(letter.rewards), std::back_inserter(gifts));
	}
	if (gifts.empty()) return;
	if (!openId.empty()) RefreshDesc();
	Items.refresh();
	// That page fetches the balances.
	if (!isEverything || !isActive()) return void(ShowPage<PublicUIRewardPage>(rewardText(gifts)));
	// EmailUIRewardPage doesn't fetch the balances itself, so they are changed here, gift by gift.
	for (auto& gift : gifts) OwnPlayer::change(gift.id, gift.m_count);
	ShowPage<EmailUIRewardPage>(rewardText(gifts));
}

void EmailUIPage::EmailDel() {
	PATCHABLE(EmailUIPage::EmailDel, this);
	Items.clear();
	// A hidden page just drops its rows. Refresh would set isEmail although the mailbox is closed,
	// and the next opening fetches the list anyway.
	if (isActive()) Refresh();
}
