/*
 * Asks whether the player wants the tutorial. Play opens the story without telling the server;
 * Skip starts Guide, which reports the choice, and the lobby opens only once the server has
 * accepted it.
 */
#include "tutorial/choose_guide_page.h"

#include "net/http_client.h"
#include "net/records/player.h"
#include "widgets/notices.h"

ChooseGuidePage::ChooseGuidePage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/Prefabs/GuideUI/GuideUiChangeSwitch";
	PATCHABLE_CONSTRUCTOR(ChooseGuidePage);
}

void ChooseGuidePage::Awake(Object& go) {
	PATCHABLE(ChooseGuidePage::Awake, this, go);
	static constexpr Label labels[] = {{"text_01", "ChooseGuide_qgjzs"},
	                                   {"text_02", "ChooseGuide_wytg"},
	                                   {"text_03", "ChooseGuide_bxsjx"},
	                                   {"button_jiaoxueon/text", "ChooseGuide_xsjx"},
	                                   {"button_rukouoff/text", "ChooseGuide_zsrk"}};
	fillLabels(go, labels);
	setText("text_04", "");
	onClick("button_jiaoxueon/ban", this, &ChooseGuidePage::Play);
	onClick("button_rukouoff/ban", this, &ChooseGuidePage::Skip);
}

void ChooseGuidePage::Play() {
	PATCHABLE(ChooseGuidePage::Play, this);
	ShowPage("GuideUIPage");
}

void ChooseGuidePage::Skip() {
	PATCHABLE(ChooseGuidePage::Skip, this);
	start(Guide());
}

// Skipped is what the server knows to be skipped.
Routine ChooseGuidePage::Guide() {
	PATCHABLE_ROUTINE(ChooseGuidePage::Guide, this);
	ReqThirdGuide request {.type = GlobalVariables::skipped};
	auto answer = co_await HttpClient::Call<RespThirdGuide>("/guide", request);
	// After a refusal nothing has been changed and this page stays open, so the player can choose
	// again.
	if (answer.code != 200) {
		constexpr int signedOut = 1000;  // nothing else would be answered: the notice leads back to the title
		if (answer.code == signedOut)
			ShowPage("PublicUINotice", signedOut);
		else
			NoticeUtils::PromptTip(*gameObject, codeText(answer.code));
		co_return;
	}
	// Both are set together and only after the server's yes: for a player who has skipped,
	// finishedLessons reads the done chapters from guides, a list with commas, and no longer from
	// the stage number.
	GlobalVariables::guidetype = GlobalVariables::skipped;
	GlobalVariables::guides = answer.guide;
	ShowPage("MainUIPage");
}
