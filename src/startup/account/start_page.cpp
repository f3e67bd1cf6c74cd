/*
 * Takes a player from a panel's login form to the game servers. SendLoginPost starts Login, which
 * on success stores token and guide state through LoginSuccess, then either shows the name panel
 * or awaits Enter. Enter loads the player's data and ends in ready(), where the builds part:
 * StartUIPanel connects at once, StartUIPanel2 shows the start button. What is remembered and how
 * a refusal is handled also depend on the build. The answers fill SavedData::s_instance, which is
 * replaced whole when another uid signs in, so no reference into it may be kept across a login.
 */
#include "startup/account/start_page.h"

#include "engine/core/random.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "framework/framework.h"
#include "framework/scene_switch.h"
#include "framework/state/pref_val_set.h"
#include "framework/utils/info_util.h"
#include "framework/utils/text.h"
#include "match_state/map_data_content.h"
#include "net/http_client.h"
#include "phone/analytics.h"
#include "startup/account/notice_panel.h"
#include "startup/updatatable_scene_controller.h"
#include "tables/global_configure_table.h"
#include "widgets/league_rank.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"

namespace {

// The order matters as well as the values: StartUIPanel::refused compares with SignInAgain by >=,
// so Frozen would count there too.
enum Code { Success = 200, SignInAgain = 1000, Frozen = 2091 };

// Records inside an answer come as texts; one that can't be read counts as empty.
template <class T>
T inside(std::string_view what, const std::string& json) {
	T value;
	if (!json.empty() && !readJson(json, value)) logWarning("the player's {} can't be read", what);
	return value;
}

// Creates the record on first use, so callers need no null check. The reference dies when
// forgetPlayer replaces the record.
User& player() {
	if (!SavedData::s_instance) SavedData::s_instance = std::make_unique<SavedData>();
	return SavedData::s_instance->m_user;
}

// Somebody else played here before: nothing that was theirs may show, or be reported, as the new one's.
void forgetPlayer() {
	SavedData::s_instance = std::make_unique<SavedData>();
	MapDataContent::comboNumMax = 0;
	LeagueRank::change = LeagueRank::None;
}

// Where the device is, or else somewhere in the country that the build is for.
void addPlace(ReqThirdGetData& request) {
	GPSVal here;
	InfoUtil::GetGPS(here);
	request.Lng = here.longitude;
	request.Lat = here.latitude;
	// A zero in either coordinate counts as no position, and then both are replaced: 139 and 35
	// when platform is not 0, otherwise 120 and 31. A real longitude is never paired with a
	// substitute latitude.
	if (request.Lng != 0 && request.Lat != 0) return;
	bool abroad = GlobalVariables::platform != 0;
	request.Lng = abroad ? 139 : 120;
	request.Lat = abroad ? 35 : 31;
}

// The column of names before the first empty one.
size_t lengthOf(const std::vector<ValName>& list, std::string ValName::*column) {
	// Only the unbroken run from the top counts: a column of "A", "B", "", "C" gives 2, and "C" is
	// never drawn. A column without gaps gives the size of the list.
	auto end = std::find_if(list.begin(), list.end(), [&](auto& row) { return (row.*column).empty(); });
	return size_t(end - list.begin());
}

}  // namespace

void StartPage::Awake() {
	PATCHABLE(StartPage::Awake, this);
	static constexpr Label labels[] = {
	    {"ban_notice/text_notice", "gongGao"},
	    {"startPanel/btn_help/Text", "startPanel_bangZhu"},
	    {"startPanel/btn_zhuanyi/Text", "startPanel_shuJuZhuanYi"},
	    {"Tourist_landingPanel/btn_register/Text", "LoginPanel_youKe"},
	    {"Tourist_landingPanel/bg/login_text_zhuce (3)", "StartUIPanel_welcomeby"},
	    {"loginModelPanel/bg/Text", "StartUIPage_qingXuan"},
	    {"loginModelPanel/btn_uidlogin/Text", "StartUIPage_zhangHao"},
	    {"loginModelPanel/bg/login_text_zhuce (2)", "StartUIPanel_welcomeby"},
	    {"loginPanel/bg/login_text_zhuce (1)", "startPanel_denglu"},
	    {"loginPanel/bg/Text", "StartUIPage_dengLu"},
	    {"loginPanel/bg/Text (1)", "StartUIPage_miMa"},
	    {"loginPanel/btn_login/Text", "StartUIPage_kaiShi"},
	    {"registerPanel/bg/login_text_zhuce", "startPanel_zhuce"},
	    {"registerPanel/bg/Text", "StartUIPage_dengLu"},
	    {"registerPanel/bg/Text (1)", "StartUIPage_miMa"},
	    {"registerPanel/btn_register/Text", "StartUIPage_wanCheng"},
	    {"createNamePanel/msg_text_nichen", "AstrologyUIMain_shuRu"},
	    {"createNamePanel/btn_confim/Text", "StartUIPage_queRen"},
	    {"migrationMain/bg/text", "migrationMain_shuoMing"},
	    {"migrationMain/btn_zhuanyi/Text", "migrationPanel_shengCheng"},
	    {"migrationMain/btn_zhuanru/Text", "transferPanel_shuJUZhuanRu"},
	    {"migrationPanel/bg/login_text_zhuce (1)", "migrationPanel_shengCheng"},
	    {"migrationPanel/bg/Text", "migrationPanel_yiXingMa"},
	    {"migrationPanel/bg/Text (1)", "StartUIPage_miMa"},
	    {"migrationPanel/text_ban/text", "migrationPanel_shuoMing"},
	    {"migrationPanel/btn_uidlogin/Text", "TuningUIPanel_queren"},
	    {"migrationPanel/btn_nologin/Text", "PopupRoot_guanBi"},
	    {"data_transferPanel/bg/login_text_zhuce (1)", "transferPanel_shuJUZhuanRu"},
	    {"data_transferPanel/bg/Text", "migrationPanel_yiXingMa"},
	    {"data_transferPanel/bg/Text (1)", "StartUIPage_miMa"},
	    {"data_transferPanel/text_ban/text", "transferPanel_shuoMing"},
	    {"data_transferPanel/btn_uidlogin/Text", "transferPanel_shuJUZhuanRu"},
	    {"data_transferPanel/btn_nologin/Text", "PopupRoot_guanBi"},
	    {"PolicyPanel/bg/text", "PolicyPanel_tiaoKuan"},
	    {"PolicyPanel/btn_guizhang/Text", "PolicyPanel_shiYong"},
	    {"PolicyPanel/btn_yinsi/Text", "PolicyPanel_yingSi"},
	    {"PolicyPanel/btn_nologin/Text", "PolicyPanel_juJue"},
	    {"PolicyPanel/btn_uidlogin/Text", "PolicyPanel_tongYi"},
	    {"FrozenPanel/btn_nologin/Text", "FrozenPanel_guanbiyouxi"},
	};
	fillLabels(object(), labels);
	setText(object(), "ver", UpdatatableSceneController::version);
	onClick(object(), "ban_notice", this, &StartPage::openNotices);
	guarded("random names", [&] { list = GlobalConfigureTable::LoadResource<ValName>("val_name"); });
	// Counted once here, since boys' and girls' names share rows but their columns may end at
	// different heights. With an empty list both lengths are 0, and RandomName then returns an
	// empty string.
	boyNameLength = lengthOf(list, &ValName::boy);
	girlNameLength = lengthOf(list, &ValName::girl);
	MusicPlay::main_login();
}

void StartPage::openNotices() {
	PATCHABLE(StartPage::openNotices, this);
	auto board = ABManager::LoadResSingle<Template>("activityui", "ActivityUIPage");
	// The board becomes a sibling of this page, not its child, so hiding or switching panels here
	// does not touch it. When the template isn't found, the click does nothing.
	if (board) instantiate(*board->root, object().parent()).add<NoticePanel>();
}

void StartPage::Show(std::string_view panel, std::initializer_list<std::string_view> insteadOf) {
	// Hiding comes before showing, so a panel named in both places ends up visible. askForPassword
	// depends on this: in the guest build it shows guestPanel, which is also in its list of panels
	// to hide.
	for (auto other : insteadOf) object().at(other).setActive(false);
	object().at(panel).setActive(true);
}

void StartPage::Prompt(std::string_view text) {
	PATCHABLE(StartPage::Prompt, this, text);
	NoticeUtils::PromptTip(object(), text);
}

void StartPage::fail(int code) {
	Prompt(codeText(code));
	// Code 1000 is the only one that changes the panel here; after others the player stays where
	// they were, with the message.
	if (code == SignInAgain) askForPassword();
}

void StartPage::askForPassword() {
	Show(isGuestBuild() ? guestPanel : loginPanel,
	     {startPanel, registerPanel, createNamePanel, guestPanel, transferPanel});
}

// --- signing in ---

// No patch sees the form: with what is in it, anybody can sign in.
void StartPage::SendLoginPost(Object& go, const ReqThirdLogin& form) {
	start(Login(go, form));
}

// The form is taken by value because the coroutine outlives the caller's temporary. The object is
// only referenced, so it has to exist until the answer has been handled.
Routine StartPage::Login(Object& go, ReqThirdLogin form) {
	auto answer = co_await HttpClient::Call<RespThirdLogin>("/login", form);
	if (answer.code != Success) {
		refused(answer);
		co_return;
	}
	// Has to come before Enter: it may replace the whole record, and would wipe out data that
	// fillPlayer had already written.
	LoginSuccess(answer);
	// A first login stops at the name panel, and the data isn't loaded from here. The calling
	// panel is hidden by its object's name, which therefore has to be its path below the page.
	if (answer.isFirst == 1)
		Show(createNamePanel, {go.name()});
	else
		co_await Enter();
}

void StartPage::refused(const RespThirdLogin& answer) {
	PATCHABLE(StartPage::refused, this, answer);
	logInfo("signing in was refused with {}", answer.code);
	fail(answer.code);
}

void StartPage::LoginSuccess(const RespThirdLogin& answer) {
	PATCHABLE(StartPage::LoginSuccess, this, answer);
	// Compared before the new uid is written, or a change of player would go unnoticed. The same
	// player signing in again keeps the record.
	if (player().m_uid != answer.uid) forgetPlayer();
	player().m_uid = answer.uid;
	player().m_token = answer.token;
	// StartPanel::GoLogin uses a remembered account only while this is 0, and BGPanel opens the
	// login panel when it is 1.
	GlobalVariables::quite = 0;
	GlobalVariables::guidetype = answer.isguide;
	// Just one of the two guide values is filled: isguide 1 takes the text and sets the number to
	// 0, anything else takes the number and empties the text.
	bool isSkipped = answer.isguide == 1;
	GlobalVariables::guides = isSkipped ? answer.guideStr : "";
	GlobalVariables::guide = isSkipped ? 0 : answer.guide;
	// Goes to the build's own version, which for accounts stores the page's m_uid and m_passwd and
	// for guests the device's id.
	remember(answer);
	ConvertDateTimeInt(answer.Countdown);
	if (AnalyticsReporter::instance) AnalyticsReporter::instance->Logins();
}

// The countdown to the lobby's next gift begins here and is taken over there.
void StartPage::ConvertDateTimeInt(const std::string& countdown) {
	PATCHABLE(StartPage::ConvertDateTimeInt, this, countdown);
	auto entries = inside<std::vector<CountdownLogin>>("countdown", countdown);
	// Both values are divided by 1000 before subtracting: a timeslot of 3600000 and a Duration of
	// 600000 leave 3000. A Duration beyond the timeslot gives 0 instead of a negative rest, as
	// does an empty list. Only the first entry counts.
	GlobalVariables::timeLt =
	    entries.empty() ? 0 : std::max(0, int(entries[0].timeslot / 1000 - entries[0].Duration / 1000));
	// The push listener of an earlier login outlives scenes.
	if (Object* listener = App::instance().findByTag("Looper")) listener->destroy();
}

// --- the player's data ---

Routine StartPage::Enter() {
	PATCHABLE_ROUTINE(StartPage::Enter, this);
	co_await LoginGetData();
	ready();
}

Routine StartPage::LoginGetData() {
	PATCHABLE_ROUTINE(StartPage::LoginGetData, this);
	ReqThirdGetData request {.user = 1, .hero = 1};
	addPlace(request);
	auto answer = co_await HttpClient::Call<RespThirdGetData>("/getdata", request);
	if (answer.code == Success)
		fillPlayer(answer);
	else
		fail(answer.code);
}

void StartPage::fillPlayer(const RespThirdGetData& answer) {
	PATCHABLE(StartPage::fillPlayer, this, answer);
	// player() comes first because it creates the record if there is none; the next line
	// dereferences the pointer without a check.
	User& user = player();
	SavedData& saved = *SavedData::s_instance;
	saved.heroesList = inside<std::vector<HeroData>>("heroes", answer.heroData);
	saved.lineupDatas = inside<std::vector<LineupData>>("lineups", answer.lineupData);
	saved.GiftCards = inside<std::vector<GiftCard>>("cards", answer.giftCard);
	// Only the first entry is used. Without one the earlier number stays, unlike the lists above,
	// which are overwritten each time.
	if (auto boxes = inside<std::vector<MflsBox>>("boxes", answer.mflsbox); !boxes.empty())
		user.m_mflsbox = boxes[0].boxnum;
	saved.m_email.m_hasNewMsg = answer.emailData == 1;
	if (answer.emailData == 1) saved.m_email.reloadOk();

	JsonThirdUserData data;
	// Without readable user data the routine ends here: lists, cards and mail are already new,
	// while balances and profile keep their former values.
	if (answer.userData.empty() || !readJson(answer.userData, data)) return;
	OwnPlayer::setBalances(data);
	user.m_head = data.head;
	user.m_headframe = data.headframe;
	user.m_nickname = data.nickname;
	user.m_level = data.level;
	user.section = data.section;
	user.m_fans = data.fans;
	user.m_follow = data.follow;
	user.m_like = data.like;
	user.m_signature = data.signature;
	user.m_createDate = data.createDate;
	user.m_exp = data.exp;
	user.m_relname = data.relname;
	user.test = data.test;
	user.Stronger = data.isStrong;
}

void StartPage::Connect() {
	PATCHABLE(StartPage::Connect, this);
	// The loading page connects when it sees where the player comes from.
	GlobalVariables::loadFromSceneId = 3;
	// Both scene ids are set before the switch, since the page that loads next reads them to learn
	// what to do.
	GlobalVariables::loadToSceneId = SceneSwitch::Login;
	if (SceneSwitch::Load) SceneSwitch::Load(SceneSwitch::Login, SceneSwitch::Connecting);
}

std::string StartPage::RandomName(bool boy) const {
	PATCHABLE(StartPage::RandomName, this, boy);
	// The given name comes from the filled top of its column, the family name from a second draw
	// over all rows. With 100 rows and 60 boys' names, a boy's given name comes from the first 60
	// and the family name from the whole 100. A length above 0 also means that the list isn't
	// empty, so the second draw has something to choose from.
	size_t names = boy ? boyNameLength : girlNameLength;
	if (names == 0) return {};
	auto& given = list[Random::below(names)];
	return list[Random::below(list.size())].familyName + (boy ? given.boy : given.girl);
}

// --- the account build ---

void StartUIPanel::remember(const RespThirdLogin& answer) {
	PATCHABLE(StartUIPanel::remember, this, answer);
	// Saves what the page holds, not what the answer says, so a panel has to set m_uid and
	// m_passwd before it calls SendLoginPost. The password is kept unhashed because
	// StartPanel::Login hashes it anew each time.
	PrefValSet::saveUid(m_uid);
	PrefValSet::savePasswd(m_passwd);
}

// Whatever the server has against a remembered account, another name or password may help.
void StartUIPanel::refused(const RespThirdLogin& answer) {
	PATCHABLE(StartUIPanel::refused, this, answer);
	StartPage::refused(answer);
	// The base class has already asked at exactly 1000; this widens it to the codes above. Thus
	// 1001 leads to the login panel, while 500 only shows its message. At 1000 the panel is set
	// twice, with the same result.
	if (answer.code >= SignInAgain) askForPassword();  // below are those of a server out of order
}

void StartUIPanel::ready() {
	PATCHABLE(StartUIPanel::ready, this);
	Connect();
}

// --- the guest build ---

void StartUIPanel2::Awake() {
	PATCHABLE(StartUIPanel2::Awake, this);
	// The override replaces the base version, so labels, version, notices and random names depend
	// on this call.
	StartPage::Awake();
	onClick(object(), "FrozenPanel/btn_nologin", [] { Device::quit(); });
	ShowLuaCallCS();
}

// Nothing happens here: it is where patches join in once the page is there.
void StartUIPanel2::ShowLuaCallCS() {
	PATCHABLE(StartUIPanel2::ShowLuaCallCS, this);
	logInfo("****");
}

void StartUIPanel2::remember(const RespThirdLogin& answer) {
	PATCHABLE(StartUIPanel2::remember, this, answer);
	// Guides of the lobby that this player has seen on another device.
	for (auto [guide, seen] : {std::pair("202", "qh_"), std::pair("201", "jx_")})
		if (answer.menuguide.find(guide) != std::string::npos) Preferences::setInt(seen + answer.uid, 1);
	Preferences::saveSoon();
	if (!answer.thirdId.empty()) PrefValSet::saveMac(answer.thirdId);
	// Read back from the preferences rather than taken from the answer, so that an empty thirdId
	// falls back on the id stored earlier.
	player().m_thirdId = PrefValSet::getmac();
}

void StartUIPanel2::refused(const RespThirdLogin& answer) {
	PATCHABLE(StartUIPanel2::refused, this, answer);
	// Any other code takes the common way with a message. A frozen account gets its own panel
	// instead, and no new request to sign in.
	if (answer.code != Frozen) return StartPage::refused(answer);
	Show("FrozenPanel", {guestPanel, transferPanel});
	// The "g" format drops needless zeros: 7.0 appears as "7" and 1.5 as "1.5". The reason is
	// itself a code and gets its text from the same source as the answers' codes.
	setText(object(), "FrozenPanel/tips", fillIn(textOf("LoginPanel_fenjing"), {fmt::format("{:g}", answer.time)}));
	setText(object(), "FrozenPanel/bg/text", codeText(answer.reason));
}

void StartUIPanel2::ready() {
	PATCHABLE(StartUIPanel2::ready, this);
	// Connecting waits for the start button here: StartPanel::Begin calls Connect in this build.
	Show(startPanel, {guestPanel, transferPanel, createNamePanel});
}
