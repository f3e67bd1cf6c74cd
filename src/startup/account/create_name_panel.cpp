/*
 * Lets a new player choose a boy or a girl and a name, and sends both to the server. The choice
 * lives in isBoy, which decides the pictures' look, the kind of random name and the gender that is
 * sent. Code 200 leads on into the game through the page; other codes go to its fail method.
 */
#include "startup/account/create_name_panel.h"

#include "framework/utils/text.h"
#include "net/http_client.h"
#include "startup/account/login_panels.h"
#include "tables/global_configure_table.h"

void CreateNamePanel::Awake() {
	PATCHABLE(CreateNamePanel::Awake, this);
	::onClick(object(), "boy", [this] { Choose(true); });
	::onClick(object(), "girl", [this] { Choose(false); });
	::onClick(object(), "btn_confim", [this] { start(CreateName()); });
	onClick("btn_random", &CreateNamePanel::RandomName);
	CheckBoyImg();
	// Called by hand so that the confirm button fits the input from the start.
	Update();
}

void CreateNamePanel::Update() {
	object().at<Button>("btn_confim").setInteractable(!input("input_name").text().empty());
}

void CreateNamePanel::Choose(bool boy) {
	PATCHABLE(CreateNamePanel::Choose, this, boy);
	isBoy = boy;
	CheckBoyImg();
	input("input_name").focus();
}

void CreateNamePanel::CheckBoyImg() {
	PATCHABLE(CreateNamePanel::CheckBoyImg, this);
	object().at<Image>("boy").setGrey(!isBoy);
	object().at<Image>("girl").setGrey(isBoy);
}

void CreateNamePanel::RandomName() {
	PATCHABLE(CreateNamePanel::RandomName, this);
	input("input_name").setText(page().RandomName(isBoy));
}

Routine CreateNamePanel::CreateName() {
	PATCHABLE_ROUTINE(CreateNamePanel::CreateName, this);
	// " Ann " is sent as "Ann".
	ReqThirdCreateName request {.name = std::string(trimmed(input("input_name").text())), .gender = isBoy ? 0 : 1};
	// The button only asks for input that isn't empty, so a name of blanks gets this far and is
	// stopped here.
	if (!checkName(page(), request.name)) co_return;
	auto answer = co_await HttpClient::Call<RespThirdCreateName>("/createname", request);
	if (answer.code == 200)
		co_await page().Enter();
	else
		page().fail(answer.code);
}
