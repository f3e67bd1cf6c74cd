/*
 * Binds a name and a password to a guest's account. Bind reads the inputs and checks them in
 * order, showing a toast for the first failure; only input that passes reaches the controller,
 * which posts it to "/register". OnBound then marks the account as bound and remembers both values
 * on the device.
 */
#include "startup/account/bind_user_ui_page.h"

#include "framework/state/pref_val_set.h"
#include "framework/utils/hash_utils.h"
#include "framework/utils/text.h"
#include "net/page_controller.h"
#include "net/records/account.h"

class BindUserUIPage::Controller : public PageController<BindUserUIPage> {
public:
	using PageController::PageController;

	// No patch sees a typed password: what takes one has no slot.
	void reqThirdRegister(const std::string& account, const std::string& password) {
		// Type 2 sends the player's own choice, while LoginPanel::Register sends type 1 alone and
		// reads a proposed account from the answer.
		ReqThirdRegister record {.type = 2, .account = account, .password = Md5Util::GetMd5FromStr(password)};
		// Both go along as typed because OnBound stores them, and the record holds only the
		// password's hash.
		request("/register", record, &Controller::OnBound, account, password);
	}

private:
	void OnBound(const RespThirdRegister&, const std::string& account, const std::string& password) {
		showText(textOf("InfoUIPage_bangDingChengGong"));
		SavedData::s_instance->m_bind = 1;
		PrefValSet::saveUid(account);
		PrefValSet::savePasswd(password);
	}
};

BindUserUIPage::BindUserUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "Prefabs/UI/InfoUI/BindUserUIPage";
	PATCHABLE_CONSTRUCTOR(BindUserUIPage);
}

void BindUserUIPage::Awake(Object& go) {
	PATCHABLE(BindUserUIPage::Awake, this, go);
	toast().InitToast(go);
	m_controller = std::make_shared<Controller>(this);
	onClick("btn_bind", this, &BindUserUIPage::Bind);
	onClick("btn_back", [] { ClosePage(); });
}

void BindUserUIPage::Bind() {
	PATCHABLE(BindUserUIPage::Bind, this);
	m_uid = at<InputField>("input_user").text();
	m_passwd = at<InputField>("input_passwd1").text();
	m_passwd2 = at<InputField>("input_passwd2").text();
	size_t length = letterCount(m_passwd);
	// Trimmed for this test only: " bob " is sent with its blanks, while a name of nothing but
	// blanks is refused.
	if (trimmed(m_uid).empty())
		toast().showToast(textOf("LoginPanel_noName"));
	else if (m_passwd != m_passwd2)
		toast().showToast(textOf("BindUserUIPage_miMaBuTong"));
	else if (length < 6 || length > 12)
		toast().showToast(textOf("BindUserUIPage_miMaBuHeFa"));
	else
		m_controller->reqThirdRegister(m_uid, m_passwd);
}
