/*
 * A form of six categories to tick and a text field, sent to the server as one message. Submit
 * gathers both and hands them to the controller, whose answer comes back to Sent or NotSent. The
 * form is emptied once its text has arrived and kept when sending fails. Whether a message is
 * under way is read from the send button, which is locked for that time.
 */
#include "social/feedback_ui_page.h"

#include "engine/platform/device.h"
#include "framework/framework.h"
#include "framework/state/game_version.h"
#include "framework/utils/text.h"
#include "net/page_controller.h"
#include "net/records/social.h"
#include "widgets/notices.h"

namespace {

constexpr std::string_view field = "common_ban_haoyouliebiao/common_ban_fashineirong/InputField";

struct Category {
	std::string_view button, key;
};
// The place in this table is the index into isClicked. Both must have the same length, six,
// because the loops run over isClicked and read this table.
constexpr Category categories[] = {{"Button2", "PopupRoot_youXi"},    {"Button3", "PopupRoot_jingChang"},
                                   {"Button4", "PopupRoot_chongZhi"}, {"Button5", "PopupRoot_gengXin"},
                                   {"Button6", "PopupRoot_fuLi"},     {"Button7", "PopupRoot_wanFa"}};

}  // namespace

// --- the server ---

class FeedbackUIPage::Controller : public PageController<FeedbackUIPage> {
public:
	using PageController::PageController;

	void reqThirdFeedBack(const std::string& content, const std::string& about) {
		// The content is also passed on to OnSent, where it is compared with what the field holds
		// by then. A refusal and a lost connection end the same way, with the form untouched.
		request("/feedback", ReqThirdFeedBack {.content = content, .type = about}, &Controller::OnSent, content)
		    .lock(m_iview->at<Button>("Button8"))
		    .onRefused([this](int) { m_iview->NotSent(); })
		    .onLost([this] { m_iview->NotSent(); });
	}

private:
	void OnSent(const RespThirdBase&, const std::string& content) { m_iview->Sent(content); }
};

// --- the page ---

FeedbackUIPage::FeedbackUIPage() : UIPage(UIType::PopUp, UIMode::NoNeedBack, UICollider::None) {
	uiPath = "NoHotFix/privateRes/Prefabs/SetingsUI/set_fankui";
	PATCHABLE_CONSTRUCTOR(FeedbackUIPage);
}
FeedbackUIPage::~FeedbackUIPage() = default;

void FeedbackUIPage::Awake(Object& go) {
	PATCHABLE(FeedbackUIPage::Awake, this, go);
	controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	static constexpr Label labels[] = {
	    {"common_ban_haoyouliebiao/common_kuang_zs_biaoti/msg_text_youjian", "SetingUIPage_yijianfankui"},
	    {"Button8/Text", "PopupRoot_tiJiao"},
	    {"Button/set_text_tuichuyouxi", "SetingUIPage_tuichuyouxi"},
	    {"Button1/set_text_xitongshezhi02", "SetingUIPage_xitongshez"}};
	fillLabels(go, labels);
	setText("Text", textOf("PopupRoot_banBen") + GameVersion::text);
	for (size_t i = 0; i < isClicked.size(); ++i) {
		setText(fmt::format("{}/Text", categories[i].button), textOf(categories[i].key));
		at<Button>(categories[i].button).onClick([this, i] { Toggle(i); });  // with sounds of their own
	}
	onClick("common_ban_haoyouliebiao/Button", [this] {
		Hide();
		// With nothing under way the form is emptied on closing. Otherwise the words stay until
		// the answer: Sent clears them, NotSent leaves them for another try.
		if (at<Button>("Button8").isInteractable()) Initialize();  // what is on its way may come back
	});
	onClick("Button", [] { Device::quit(); });
	onClick("Button1", [this] { Hide(); });  // the settings lie below
	onClick("Button8", this, &FeedbackUIPage::Submit);
	at<InputField>(field).submitted.add([&words = at<InputField>(field)](auto&) {
		words.focus();  // a line is over, and not the letter
		words.typed(" ");
	});
	Initialize();
}

void FeedbackUIPage::Initialize() {
	PATCHABLE(FeedbackUIPage::Initialize, this);
	isClicked.fill(false);
	at<InputField>(field).setText("");
	Show();
}

void FeedbackUIPage::Show() {
	for (size_t i = 0; i < isClicked.size(); ++i)
		at<Image>(categories[i].button).setStyle(isClicked[i] ? "go" : "secondary");
}

void FeedbackUIPage::Toggle(size_t category) {
	PATCHABLE(FeedbackUIPage::Toggle, this, category);
	isClicked[category] = !isClicked[category];
	// Chosen after the flip, so it is the new state that picks the sound.
	isClicked[category] ? SoundPlay::share_cancelCheck() : SoundPlay::share_check();
	Show();
}

void FeedbackUIPage::Submit() {
	PATCHABLE(FeedbackUIPage::Submit, this);
	std::string content = at<InputField>(field).text(), about;
	// The names of the ticked categories are joined in the order of the table with nothing between
	// them. They are the words in the player's language, not the keys.
	for (size_t i = 0; i < isClicked.size(); ++i)
		if (isClicked[i]) about += textOf(categories[i].key);
	// Either part is enough: a ticked category without words is sent, and so are words without a
	// category. Trimming serves this test alone; the text goes out as typed, so that Sent can find
	// it equal to the field.
	if (trimmed(content).empty() && trimmed(about).empty()) return toast().showToast(textOf("FeedbackUIPage_190"));
	controller->reqThirdFeedBack(content, about);
}

void FeedbackUIPage::Sent(const std::string& content) {
	PATCHABLE(FeedbackUIPage::Sent, this, content);
	// If "abc" was sent and the field now holds "abcd", the form is left alone.
	if (at<InputField>(field).text() == content) Initialize();  // or the player is writing the next one
	// The player has closed the form and may be elsewhere, so a notice has to do and the settings
	// aren't opened.
	if (!isActive()) return NoticeUtils::PromptTip(*gameObject, textOf("FeedbackUIPage_tiJiaoChengGong"));
	Hide();
	ShowPage("SetingUIPage", textOf("FeedbackUIPage_tiJiaoChengGong"));
}

// What the player wrote is still there.
void FeedbackUIPage::NotSent() {
	PATCHABLE(FeedbackUIPage::NotSent, this);
	NoticeUtils::PromptTip(*gameObject, textOf("FeedbackUIPage_tiJiaoShiBai"));
}
