/*
 * Asks the server for its state and branches on the answer's code. Awake stores the camera's pixel
 * size and starts Maintain after a short delay; Maintain hands over to Open, Closed or Failed.
 * Failed offers another try, which starts Maintain anew, so the panel has to stay alive until one
 * of the other two is reached.
 */
#include "startup/load_notice_panel.h"

#include "engine/platform/device.h"
#include "framework/framework.h"
#include "framework/scene_switch.h"
#include "net/http_client.h"
#include "net/records/account.h"
#include "startup/load_scene_controller.h"
#include "startup/start_cs.h"
#include "startup/start_dialog.h"
#include "tables/global_configure_table.h"

void LoadNoticePanel::Awake() {
	PATCHABLE(LoadNoticePanel::Awake, this);
	if (auto* camera = Camera::main()) {
		GlobalVariables::screenWidth = camera->pixelSize().x;
		GlobalVariables::screenHeight = camera->pixelSize().y;
	}
	object().delay(1, [this] { start(Maintain()); });
}

Routine LoadNoticePanel::Maintain() {
	PATCHABLE_ROUTINE(LoadNoticePanel::Maintain, this);
	constexpr int repairs = 1008, closed = 2077;
	ReqThirdMaintain request;
	auto answer = co_await HttpClient::Call<RespThirdMaintain>("/maintain", request);
	logInfo("/maintain answers {}", answer.code);
	// 200 opens the game, 1008 and 2077 show the server's text, and any other code, 404 for
	// example, ends in the dialog with a retry.
	if (answer.code == 200)
		Open();
	else if (answer.code == repairs || answer.code == closed)
		Closed(answer.content);
	else
		Failed(answer.code);
}

void LoadNoticePanel::Open() {
	PATCHABLE(LoadNoticePanel::Open, this);
	// CreatGame comes before the switch because Load skips a page that doesn't exist: the update
	// would start with nothing on screen.
	object().getInParents<StartCS>()->loadSceneController->CreatGame();
	SceneSwitch::Load(SceneSwitch::Logo, SceneSwitch::UpdateTable);
}

void LoadNoticePanel::Closed(const std::string& content) {
	PATCHABLE(LoadNoticePanel::Closed, this, content);
	Object* page = ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/LoginUI/MaintainPanel",
	                                                        *object().parent());
	if (!page) return;
	page->setActive(true);
	setText(*page, "bg/text", content);
	setText(*page, "bg/login_text", textOf("weiHuZhong"));
	onClick(*page, "btn_uidlogin", [] { Device::quit(); });
}

void LoadNoticePanel::Failed(int code) {
	PATCHABLE(LoadNoticePanel::Failed, this, code);
	constexpr int noAnswer = 500;
	// The dialog can outlast this panel; the Ref turns a late retry into nothing instead of a call
	// on a destroyed object.
	auto again = [self = Ref(this)] {
		if (self) self->start(self->Maintain());
	};
	// Code 500 gets the offline dialog; others get one that spells out the code. Both retry in the
	// same way.
	if (code == noAnswer) return StartDialog::showOffline(*object().parent(), again);
	StartDialog {textOf("LoadNoticePanel_failed", "The gate is stuck"), codeText(code),
	             textOf("UpdatatableSceneController_114", "Try again"),
	             textOf("UpdatatableSceneController_115", "Quit")}
	    .show(*object().parent(), again);
}
