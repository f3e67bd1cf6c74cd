/*
 * Moves a guest's account between devices by a code and a password. Both directions share
 * TransferPanel: Confirm checks the lengths, Transfer sends the request, and the subclasses supply
 * its type through complete() and the follow-up through accepted(). The old device only shows a
 * message, whereas the new one signs in with its own id, the same that complete() sent.
 */
#include "startup/account/transfer_panels.h"

#include "framework/state/pref_val_set.h"
#include "framework/utils/text.h"
#include "net/http_client.h"
#include "tables/global_configure_table.h"

void MigrationMainPanel::Awake() {
	PATCHABLE(MigrationMainPanel::Awake, this);
	onClick("btn_zhuanyi", "migrationPanel");
	onClick("btn_zhuanru", StartPage::transferPanel);
	onClick("btn_close", StartPage::startPanel);
}

void TransferPanel::Awake() {
	PATCHABLE(TransferPanel::Awake, this);
	onClick("btn_uidlogin", &TransferPanel::Confirm);
	onClick("btn_nologin", &TransferPanel::Cancel);
}

void TransferPanel::Confirm() {
	PATCHABLE(TransferPanel::Confirm, this);
	auto fits = [this](std::string_view field) {
		size_t length = letterCount(input(field).text());
		// Both ends are allowed: 6 and 14 letters pass, 5 and 15 don't.
		return length >= 6 && length <= 14;
	};
	if (!fits("input_uid"))
		page().Prompt(textOf("LoginPanel_yiXing"));
	else if (!fits("input_passwd"))
		page().Prompt(textOf("LoginPanel_xiXingMiMa"));
	else
		start(Transfer());
}

void TransferPanel::Cancel() {
	PATCHABLE(TransferPanel::Cancel, this);
	clear();
	turnTo(StartPage::startPanel);
}

void TransferPanel::clear() {
	for (auto field : {"input_uid", "input_passwd"}) input(field).setText("");
}

Routine TransferPanel::Transfer() {
	PATCHABLE_ROUTINE(TransferPanel::Transfer, this);
	ReqThirdTransfer request {.account = input("input_uid").text(), .password = input("input_passwd").text()};
	complete(request);
	// The same code and password as in the request with an unknown outcome make this a repeat, and
	// the kept request is sent again, marked as one.
	bool isAgain = unsure.account == request.account && unsure.password == request.password;
	if (isAgain) request = unsure;
	auto answer = co_await HttpClient::Call<RespThirdTransfer>("/transfer", request, isAgain);
	if (HttpClient::isUnsure(answer.code))
		unsure = request;
	else if (isAgain)
		unsure = {};
	if (answer.code == 200)
		accepted();
	else
		page().Prompt(codeText(answer.code));
}

void MigrationPanel::complete(ReqThirdTransfer& request) {
	request.type = 1;
}

void MigrationPanel::accepted() {
	PATCHABLE(MigrationPanel::accepted, this);
	page().Prompt(codeText(200));
}

void DataTransferPanel::complete(ReqThirdTransfer& request) {
	request.type = 2;
	request.thirdId = PrefValSet::getmac();
}

void DataTransferPanel::accepted() {
	PATCHABLE(DataTransferPanel::accepted, this);
	clear();
	turnTo(StartPage::guestPanel);  // should the next answer get lost, he signs in from there
	Login();
}

void DataTransferPanel::Login() {
	PATCHABLE(DataTransferPanel::Login, this);
	page().SendLoginPost(object(), {.thirdId = PrefValSet::getmac(), .platform = GlobalVariables::platformOL});
}
