/*
 * Tests two ways of sending requests: NetHttp, which reports to a callback, and page controllers,
 * which bind an answer to a method along with what was tapped. The later tests are about changes
 * whose answer gets lost: Changes sends them again under the same check id, and the server must
 * act once. Tests script the server's failures, step frames with wait() and compare what the page
 * has seen with what the server has counted. Server and Changes outlive a single test, so many
 * counts are compared with one taken before.
 */
#include <malloc.h>

#include "net/http_client.h"
#include "net/page_controller.h"
#include "net/records/account.h"
#include "net/records/heroes.h"
#include "net/records/player.h"
#include "net/records/social.h"
#include "tables/global_configure_table.h"
#include "tests/net/http_fixture.h"

namespace {

// Writes down each callback as one line, in the order in which they come. Seven characters of the
// body, {"code", are enough to know an answer by.
struct Receiver : NetHttp::INetCallback {
	std::vector<std::string> calls;
	bool fail = false;
	void onHttpOk(const DataNeedOnResponse& data, const ResponseData& respData) override {
		calls.push_back(fmt::format("{} ok {}", data.m_reqTag, respData.m_json.substr(0, 7)));
		// After the line has been written, so that a failing page leaves both its "ok" and the
		// error that follows from it.
		if (fail) throw std::runtime_error("as it should");
	}
	void onHttpErr(const DataNeedOnResponse& data, int statusCode, const std::string& errMsg) override {
		calls.push_back(fmt::format("{} status {}{}", data.m_reqTag, statusCode, errMsg));
	}
	void onOtherErr(const DataNeedOnResponse& data, int type) override {
		calls.push_back(fmt::format("{} error {}", data.m_reqTag, type));
	}
};

class NetHttpTest : public HttpTest {
protected:
	NetHttpTest() { http.setPageNetCallback(&page); }
	template <class T>
	void post(const std::string& api, T record, int tag) {
		// A repeated request skips this and so keeps the check id it got the first time, by which
		// the server recognises it.
		if (record.isRetry == 0) ApiRequests::begin(api, record);
		// Has to be read before the record is moved into the call below.
		std::string id = ApiRequests::checkIdOf(record);
		size_t before = page.calls.size();
		http.postParamsValAsync(ServerAddress::getApiUrl(api), std::move(record), tag, id);
		ASSERT_TRUE(wait([&] { return page.calls.size() > before; }));
	}
	// Declared before http, which holds a pointer to it, and therefore destroyed after it.
	Receiver page;
	NetHttp http;
};

TEST_F(NetHttpTest, EveryOutcomeReachesThePageInItsOwnWay) {
	post("/maintain", ReqThirdMaintain(), 1);
	server().script("/maintain", {.status = 204});
	post("/maintain", ReqThirdMaintain(), 2);
	server().script("/maintain", {.drop = true});
	post("/maintain", ReqThirdMaintain(), 3);
	server().script("/maintain", {.raw = "\""});
	post("/maintain", ReqThirdMaintain(), 4);
	// A script without a number of times stays in force, so the unreadable answer has to be taken
	// back before the next post.
	server().clearScripts();
	page.fail = true;
	// One request, two lines: the callback throws, and the exception comes back to the page as
	// error type 1.
	post("/maintain", ReqThirdMaintain(), 5);
	EXPECT_EQ(page.calls, (std::vector<std::string> {"1 ok {\"code\"", "2 status 204", "3 error 0", "4 error 0",
	                                                 "5 ok {\"code\"", "5 error 1"}));
}

TEST_F(NetHttpTest, AFailedRequestIsSentAgainUnderItsCheckId) {
	signIn();
	auto buy = [](int item) { return ReqThirdEquipment {.gsid = item}; };
	int made = 0;
	server().route("/trial", [&](const nlohmann::json&, Player*) { return nlohmann::json {{"made", ++made}}; });
	// Both purchases are carried out and only their answers are cut, so made is 2 before anything
	// is repeated.
	server().script("/trial", {.drop = true, .times = 2});
	post("/trial", buy(7), 1);
	post("/trial", buy(8), 1);
	server().script("/collect", {.status = 500});
	post("/collect", ReqThirdCollect {.type = 3}, 2);

	auto again = http.peekTopReqParamsValObj<ReqThirdEquipment>();
	ASSERT_TRUE(again);
	EXPECT_EQ(again->gsid, 8) << "the newest of its kind, though another API failed since";
	// The copy still has the check id of the lost request. Without this mark post() would begin it
	// anew, and the server would buy a third time.
	again->isRetry = 1;
	post("/trial", *again, 1);
	EXPECT_EQ(server().lastRequest("/trial")["isRetry"], 1);
	EXPECT_EQ(made, 2) << "the server knows it by its check id";

	auto collect = http.peekTopReqParamsValObj<ReqThirdCollect>();
	ASSERT_TRUE(collect);
	EXPECT_EQ(collect->check.substr(0, 9), "/collect_");
	// After this not even the purchase of 7, which was never repeated, can be found.
	http.popTopReqPramsValObj();
	EXPECT_FALSE(http.peekTopReqParamsValObj<ReqThirdEquipment>()) << "forgotten";
}

#ifdef __SANITIZE_ADDRESS__
constexpr int many = 500;
#else
constexpr int many = 10000;
#endif

TEST_F(NetHttpTest, ManyRequestsLeaveNothingBehind) {
	auto requests = [&](int count) {
		for (int i = 0; i < count; ++i) {
			// Otherwise the test's own list would grow and look like a leak.
			page.calls.clear();
			post("/maintain", ReqThirdMaintain(), 1);
		}
		ASSERT_EQ(page.calls, std::vector<std::string> {"1 ok {\"code\""});
		malloc_trim(0);
	};
	// Lets caches and pools fill up first, so that they are part of the starting value.
	requests(200);
	auto before = mallinfo2().uordblks;
	requests(many);
	// With 10000 requests this leaves 10 bytes for each: a forgotten block of 16 bytes per request
	// would add 160,000 and fail.
	EXPECT_LT(mallinfo2().uordblks, before + 100'000);
}

// --- page controllers ---

struct TestPage : UIPage {
	struct Controller;
	TestPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {}
};

// Each sending method names the method that takes the answer and the arguments that are kept for
// it until then. What arrives is noted in seen, which the tests compare.
struct TestPage::Controller : PageController<TestPage> {
	using PageController::PageController;
	std::vector<std::string> seen;

	// The item comes back with the answer. The row is also a condition: if it has been destroyed
	// meanwhile, OnEquipped isn't called.
	PageRequest& Equip(int item, Ref<Object> row) {
		return request("/trial", ReqThirdEquipment {.gsid = item}, &Controller::OnEquipped, item, row);
	}
	PageRequest& Count(std::string item) {
		return request("/publictip", ReqThirdNumHave {.formtype = item}, &Controller::OnCounted, item);
	}
	void State() { request("/getdata", ReqThirdGetData {.user = 1}, &Controller::OnState); }
	void Tell() { request("/guide", ReqThirdGuide {.guide = 1}, &Controller::OnTold); }
	bool Retry() { return retry<ReqThirdNumHave>(); }
	void OnEquipped(const RespThirdEquipment&, int item, Ref<Object>) { seen.push_back(fmt::format("on {}", item)); }
	void OnCounted(const RespThirdNumHave& answer, const std::string& item) {
		seen.push_back(fmt::format("{} of {}", answer.num, item));
	}
	void OnState(const RespThirdGetData&) { seen.push_back("state"); }
	// Notes nothing; for this request the tests look at the server's count.
	void OnTold(const RespThirdGuide&) {}
	// Catches the text for a refused request, so that it can be compared like an answer.
	void showText(const std::string& text) override { seen.push_back("toast " + text); }
};

class PageControllerTest : public HttpTest {
protected:
	PageControllerTest() {
		signIn();
		// The server is shared, so this also replaces what an earlier test has made of "/trial".
		server().route("/trial", [](const nlohmann::json&, Player*) { return nlohmann::json::object(); });
		page->gameObject = app->root().addChild("page");
	}
	// The frames are counted only once the server has all the requests. The 20 after that give an
	// unwanted answer time to show up, without which its absence would prove nothing.
	bool answered(const std::string& api, int requests) {
		int frames = 0;
		return wait([&] { return server().count(api) >= requests && ++frames > 20; });
	}
	std::shared_ptr<TestPage> page = std::make_shared<TestPage>();
	// Holds a plain pointer to the page, so it is declared after it and goes first.
	std::unique_ptr<TestPage::Controller> controller = std::make_unique<TestPage::Controller>(page.get());
	// Refers into the controller and must not be used after controller.reset().
	std::vector<std::string>& seen = controller->seen;
};

TEST_F(PageControllerTest, WhatWasTappedComesBackWithItsOwnAnswer) {
	server().script("/publictip", {.delay = 0.3, .times = 1});
	controller->Count("1:100042");
	// The delay is meant for one request. Waiting until the first has arrived makes sure that it
	// is the one that gets it.
	ASSERT_TRUE(wait([&] { return server().count("/publictip") == 1; }));
	controller->Count("1:100044");
	ASSERT_TRUE(wait([&] { return seen.size() == 2; }));
	// The later question is answered first, and still each number stands beside its own item.
	EXPECT_EQ(seen, (std::vector<std::string> {"26 of 1:100044", "380 of 1:100042"}));
}

TEST_F(PageControllerTest, AButtonIsFreeAgainAfterEveryOutcome) {
	auto& button = page->gameObject->addChild("button").add<Button>();
	struct Case {
		HttpServer::Script script;
		std::string seen;
	};
	const Case cases[] = {{{}, "380 of 1:100042"},
	                      {{.answer = {{"code", 1021}}}, "toast " + codeText(1021)},
	                      {{.status = 500}, ""},
	                      {{.drop = true}, ""},
	                      {{.raw = "nonsense"}, ""}};
	for (auto& c : cases) {
		seen.clear();
		server().script("/publictip", c.script);
		// The button is locked until the request is over, whichever way it ends.
		controller->Count("1:100042").lock(button);
		EXPECT_FALSE(button.isInteractable());
		ASSERT_TRUE(wait([&] { return button.isInteractable(); }));
		EXPECT_EQ(seen.empty() ? "" : seen.back(), c.seen);
	}
	controller->Count("1:100042").lock(button);
	// The request is still under way; the lock has to go with the controller, as no answer will
	// reach it any more.
	controller.reset();
	EXPECT_TRUE(button.isInteractable());
}

TEST_F(PageControllerTest, AnAnswerNobodyWaitsForIsDropped) {
	Object& row = page->gameObject->addChild("row");
	Object& tab = page->gameObject->addChild("tab");
	int before = server().count("/trial");
	server().script("/trial", {.delay = 0.05});  // the frame of the destruction is over by then
	// Three requests that differ in what they depend on: a row that is destroyed, a tab that is
	// hidden, and the page, which stays. Only the third may be heard of.
	controller->Equip(1, row);
	controller->Equip(2, page->gameObject).whileShown(tab);
	controller->Equip(3, page->gameObject);
	row.destroy();
	tab.setActive(false);
	ASSERT_TRUE(wait([&] { return !seen.empty(); }) && answered("/trial", before + 3));
	EXPECT_EQ(seen, std::vector<std::string> {"on 3"});

	// This object lives on, but the page that asked doesn't, and that is enough to drop the
	// answer.
	controller->Equip(4, app->root().addChild("elsewhere"));
	page->gameObject->destroy();
	ASSERT_TRUE(answered("/trial", before + 4));
	EXPECT_EQ(seen.size(), 1u);
}

TEST_F(PageControllerTest, APageMayAnswerRefusalsItselfAndTryLostRequestsAgain) {
	int code = 0;
	server().script("/publictip", {.answer = {{"code", 2076}}});
	// With a handler of its own the page gets the code, and no text is shown.
	controller->Count("1:100042").onRefused([&](int c) { code = c; });
	ASSERT_TRUE(wait([&] { return code != 0; }));
	EXPECT_EQ(code, 2076);
	EXPECT_TRUE(seen.empty());

	EXPECT_FALSE(controller->Retry()) << "nothing was lost";
	// Two answers are lost, so onLost has to be called for the repeated request as well: lost,
	// Retry, lost, Retry, answered.
	server().script("/publictip", {.drop = true, .times = 2});
	controller->Count("1:100044").onLost([&] { EXPECT_TRUE(controller->Retry()); });
	ASSERT_TRUE(wait([&] { return !seen.empty(); }));
	EXPECT_EQ(seen.back(), "26 of 1:100044");
	EXPECT_EQ(server().lastRequest("/publictip")["isRetry"], 1);
}

// What counts is how often the server has acted, and whether the page knows.
class LostAnswerTest : public PageControllerTest {
protected:
	LostAnswerTest() {
		settle();  // what the last test has still asked
		server().route("/trial", [this](const nlohmann::json&, Player*) { return nlohmann::json {{"made", ++made}}; });
		Changes::catchUp = [this] { ++caughtUp; };
	}
	~LostAnswerTest() override {
		// Both functions hold a pointer to this test and would otherwise be called after its end.
		Changes::catchUp = [] {};
		server().route("/trial", [](const nlohmann::json&, Player*) { return nlohmann::json::object(); });
	}
	bool isSeen(const std::string& what) { return std::ranges::count(seen, what) > 0; }
	// Atomic because the route runs in the server's threads while the test reads it.
	std::atomic<int> made = 0;
	int caughtUp = 0;
};

TEST_F(LostAnswerTest, AChangeIsSentUntilItIsAnsweredAndDoneOnce) {
	auto& button = page->gameObject->addChild("button").add<Button>();
	struct Case {
		const char* what;
		HttpServer::Script script;
		int posts, made;
		std::string seen;
		int caughtUp;
	};
	// Every row is one tap. With five answers cut there are 5 + 1 = 6 posts, but the server acts
	// once, because all of them carry one check id. A 404 or a refusal is a definite answer and
	// isn't sent again: the first ends as lost, the second with its text. The last number says
	// whether the player's state has to be fetched anew, as it does after a change that needed
	// several posts.
	const Case cases[] = {{"cut", {.drop = true, .times = 1}, 2, 1, "on 7", 1},
	                      {"nonsense", {.raw = "<html>", .times = 1}, 2, 1, "on 7", 1},
	                      {"no code", {.raw = "{}", .times = 1}, 2, 1, "on 7", 1},
	                      {"a gateway's time-out", {.status = 504, .times = 3}, 4, 1, "on 7", 1},
	                      {"cut many times", {.drop = true, .times = 5}, 6, 1, "on 7", 1},
	                      {"turned away", {.status = 404, .times = 1}, 1, 0, "lost", 0},
	                      {"refused", {.answer = {{"code", 1038}}, .times = 1}, 1, 1, "toast " + codeText(1038), 0}};
	for (auto& c : cases) {
		seen.clear();
		made = caughtUp = 0;
		int before = server().count("/trial"), unlocked = 0;
		server().script("/trial", c.script);
		controller->Equip(7, *page->gameObject).lock(button).onLost([&] { seen.push_back("lost"); });
		ASSERT_TRUE(wait([&] {
			// Counts the frames in which the button was free though nothing had been heard yet.
			// One such frame would allow a second tap between two posts.
			unlocked += button.isInteractable() && seen.empty();
			return !seen.empty();
		})) << c.what;
		// A post too many or a second answer would come only now, so the counts are taken after
		// it.
		settle();
		EXPECT_EQ(server().count("/trial") - before, c.posts) << c.what;
		EXPECT_EQ(server().lastRequest("/trial")["isRetry"], int(c.posts > 1)) << c.what;
		EXPECT_EQ(made, c.made) << c.what;
		EXPECT_EQ(seen, std::vector {c.seen}) << c.what;
		EXPECT_EQ(caughtUp, c.caughtUp) << c.what;
		EXPECT_EQ(unlocked, 0) << c.what;
		EXPECT_TRUE(button.isInteractable()) << c.what;
		server().clearScripts();
	}
	int before = server().count("/publictip");
	caughtUp = 0;
	server().script("/publictip", {.drop = true});
	controller->Count("1:100042").onLost([&] { seen.push_back("no number"); });
	// back() needs an entry: seen still holds the text of the last case above.
	ASSERT_TRUE(wait([&] { return seen.back() == "no number"; }));
	settle();
	EXPECT_EQ(server().count("/publictip"), before + 1) << "it only asked";
	EXPECT_EQ(caughtUp, 0);
}

TEST_F(LostAnswerTest, NothingElseIsChangedWhileOneWaits) {
	controller->Equip(1, *page->gameObject);
	controller->Equip(2, *page->gameObject);
	controller->Equip(2, *page->gameObject);
	ASSERT_TRUE(wait([&] { return seen.size() == 2; }));
	settle();
	EXPECT_EQ(made, 2) << "two at a time are welcome, but not the same one twice";
	EXPECT_EQ(seen.size(), 2u) << "a double click isn't worth a word";
	seen.clear();

	// The answer is cut and then the server stays away, which keeps this change waiting for the
	// rest of the test.
	server().script("/trial", {.drop = true, .away = 10});
	controller->Equip(3, *page->gameObject);
	ASSERT_TRUE(wait([&] { return Changes::all().isWaiting(); }));
	controller->Equip(4, *page->gameObject);
	int code = 0;
	// Request 4 has no handler and is refused with a text; this one takes the code itself. Both
	// refusals come in a later frame, since onRefused() is attached after the request has been
	// made.
	controller->Equip(5, *page->gameObject).onRefused([&](int c) { code = c; });
	EXPECT_TRUE(seen.empty()) << "not before everything about them has been said";
	ASSERT_TRUE(wait([&] { return code != 0; }));
	EXPECT_EQ(code, Changes::stillWaiting);
	EXPECT_EQ(seen, std::vector {"toast " + codeText(Changes::stillWaiting)});

	auto other = std::make_unique<TestPage::Controller>(page.get());
	other->Tell();
	ASSERT_TRUE(wait([&] { return server().count("/guide") >= 2; })) << "the tutorial goes on";
	// Neither 4 nor 5 has got as far as the server.
	EXPECT_EQ(made, 3);

	// The change doesn't belong to the page that made it: it is still sent until answered, and
	// since the server had acted already, made stays at 3.
	controller.reset();
	server().clearScripts();
	ASSERT_TRUE(wait([&] { return !Changes::all().isWaiting(); })) << "also without its page";
	EXPECT_EQ(made, 3);
	EXPECT_GE(caughtUp, 1);
}

TEST_F(LostAnswerTest, ThePageThatIsOpenHearsOfWhatAnotherOneHasPaid) {
	controller->Equip(1, *page->gameObject);
	// Hidden but not destroyed, so it still gets its answer. Nothing was lost here; catchUp is
	// called because the page on show isn't the one that asked.
	page->gameObject->setActive(false);
	ASSERT_TRUE(wait([&] { return caughtUp == 1; }));
	EXPECT_TRUE(isSeen("on 1"));
}

TEST_F(LostAnswerTest, AfterTwoMinutesThePlayersStateDecides) {
	auto& button = page->gameObject->addChild("button").add<Button>();
	// A tenth of the fixture's value: two minutes take 120 * .002 = .24 seconds.
	Changes::second = .002;
	server().script("/trial", {.drop = true});
	controller->Equip(1, *page->gameObject).lock(button).onLost([&] { seen.push_back("lost"); });
	// Giving up means asking for the player's state. Until that is known nobody can say whether
	// the change took place, so the page hears nothing, the button stays locked and the change
	// still counts as waiting.
	ASSERT_TRUE(wait([&] { return caughtUp > 0; }));
	settle();
	int posts = server().count("/trial");
	EXPECT_TRUE(seen.empty());
	EXPECT_FALSE(button.isInteractable());
	EXPECT_TRUE(Changes::all().isWaiting());
	app->run(1);
	EXPECT_EQ(server().count("/trial"), posts) << "given up";
	// Now the page may be told, and the button is free.
	Changes::all().stateKnown();
	EXPECT_EQ(seen, std::vector<std::string> {"lost"});
	EXPECT_TRUE(button.isInteractable());
	EXPECT_FALSE(Changes::all().isWaiting());

	controller->Equip(2, *page->gameObject);
	ASSERT_TRUE(wait([&] { return Changes::all().isWaiting(); }));
	controller->State();
	// Drops the waiting change and the state that was asked for just before.
	Changes::all().signedOut();
	EXPECT_FALSE(Changes::all().isWaiting());
	seen.clear();
	settle();
	EXPECT_TRUE(seen.empty()) << "it was the state of somebody who has gone";
}

// Whether it was asked for before the change or while that was under way.
TEST_F(LostAnswerTest, ThePlayersStateIsThatAfterAllChanges) {
	server().script("/getdata", {.delay = .1, .times = 1});
	server().script("/trial", {.delay = .2, .times = 1});
	int before = server().count("/getdata");
	controller->State();
	ASSERT_TRUE(wait([&] { return server().count("/getdata") > before; }));
	controller->Equip(1, *page->gameObject);
	controller->State();
	// Two states were asked for, but one arrives, and it comes after the change: an older one
	// would show the player without it.
	ASSERT_TRUE(wait([&] { return seen.size() == 2; }));
	settle();
	EXPECT_EQ(seen, (std::vector<std::string> {"on 1", "state"}));

	seen.clear();
	server().script("/trial", {.drop = true});
	controller->Equip(2, *page->gameObject);
	controller->State();
	ASSERT_TRUE(wait([&] { return !seen.empty(); }));
	EXPECT_TRUE(Changes::all().isWaiting()) << "a page that is opened meanwhile has something to show";
	server().clearScripts();
	// Slow enough for the repeated change to be answered while this state is under way. That state
	// is out of date then and is fetched a second time, which makes two requests for one more
	// "state".
	server().script("/getdata", {.delay = .5, .times = 1});
	before = server().count("/getdata");
	controller->State();
	ASSERT_TRUE(wait([&] { return seen.size() == 3; }));
	EXPECT_EQ(seen, (std::vector<std::string> {"state", "on 2", "state"}));
	EXPECT_EQ(server().count("/getdata"), before + 2) << "the late answer had changed it";
}

TEST_F(LostAnswerTest, AnAwaitedPostIsSentAgainButNotAfterATimeOut) {
	struct Case {
		HttpServer::Script script;
		int posts, code, caughtUp;
	};
	// A cut connection or a 502 is worth one more post, a 403 is final. After a time-out there is
	// no second post. Wherever it stays unknown whether the server has acted, the player's state
	// is fetched.
	const Case cases[] = {{{.drop = true, .times = 1}, 2, 200, 0},
	                      {{.drop = true}, 2, 500, 1},
	                      {{.status = 502}, 2, 502, 1},
	                      {{.status = 403}, 1, 403, 0},
	                      {{.delay = 1.5}, 1, 500, 1}};
	Settings::set("api.timeout", "1");
	for (auto& c : cases) {
		int before = server().count("/trial"), code = 0;
		caughtUp = 0;
		server().script("/trial", c.script);
		// The variable is a parameter and not a capture: captures live in the lambda, which is
		// gone before the routine has ended.
		ASSERT_TRUE(run([](int& code) -> Routine {
			ReqThirdEquipment request;
			code = (co_await HttpClient::Call<RespThirdEquipment>("/trial", request)).code;
		}(code)));
		EXPECT_EQ(code, c.code);
		EXPECT_EQ(server().count("/trial") - before, c.posts) << c.code;
		EXPECT_EQ(caughtUp, c.caughtUp) << c.code;
		EXPECT_FALSE(InputHold::active());
	}
	// One each from the two cut cases and one from the delayed case; the scripted statuses add
	// none. The delayed one may act after its client has given up, hence the wait.
	EXPECT_TRUE(wait([&] { return made == 3; })) << "the last one, too, when nobody waited for it any more";
}

// Not even two at once, and however many others ask meanwhile.
TEST_F(LostAnswerTest, TheServerDoesNothingTwiceUnderOneCheckIdOfAPlayer) {
	// Goes past the client and its queue, so that the test can choose token and check id itself
	// and send from two threads.
	auto send = [&](const std::string& api, const std::string& token, const std::string& id) {
		return ApiWire::decode(fetch(ServerAddress::getApiUrl(api),
		                             ApiWire::post(nlohmann::json {{"token", token}, {"checkID", id}}.dump()))
		                           .body)
		    .value();
	};
	// The order matters: signIn() puts the new player's token in the place of the one that is read
	// first.
	std::string mine = SavedData::s_instance->m_user.m_token, other = signIn(), answers[2];
	// Keeps both twins in the server at the same time, so the second arrives before the first has
	// a result to repeat.
	server().script("/trial", {.delay = 0.05, .times = 2});
	std::thread twin([&] { answers[0] = send("/trial", mine, "one"); });
	answers[1] = send("/trial", mine, "one");
	twin.join();
	EXPECT_EQ(made, 1);
	for (auto& answer : answers) EXPECT_EQ(nlohmann::json::parse(answer)["made"], 1);
	// A hundred check ids of another player must not push out the one remembered for this player.
	for (int i = 0; i < 100; ++i) send("/publictip", other, std::to_string(i));
	send("/trial", mine, "one");
	EXPECT_EQ(made, 1);
	EXPECT_EQ(nlohmann::json::parse(send("/trial", other, "one"))["made"], 2) << "his own";
}

}  // namespace
