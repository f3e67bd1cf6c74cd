/*
 * Runs the match clock and sees to it that the match ends with a result. Time redraws the clock
 * until the room's endTime, then starts GameOver, which asks for the result unless one of the
 * flags in MapDataContent says it is there. The answer arrives in data, and TakeResult turns it
 * into MapDataContent::result. If nothing comes, the disconnected page opens, but the waiting goes
 * on behind it.
 */
#include "hud/game_time_controller.h"

#include <nlohmann/json.hpp>

#include "hud/battle.h"
#include "hud/ten_con_down.h"
#include "pushes/room_records.h"

void GameTimeController::Awake() {
	PATCHABLE(GameTimeController::Awake, this);
	Object& countdown = object().at("JiShi");
	conDown = countdown.add<TenConDown>();
	countdown.setActive(false);
	timeTxt = object().at<Text>("tx_time");
	start(Time());
}

Routine GameTimeController::Time() {
	PATCHABLE_ROUTINE(GameTimeController::Time, this);
	constexpr Milliseconds lastSeconds = 12'000, lastMinute = 60'000;
	auto timeLeft = [] { return SavedData::s_instance->room.endTime - TimeUtils::GetServerTime(); };
	for (Milliseconds left; (left = timeLeft()) > 0;) {
		auto second = left / 1000;
		bool isRunning = MapDataContent::gameInitOver;
		if (isRunning) {
			timeTxt->setText(TimeUtils::FormatTime(int(second), 1));
			// The big countdown gets the seconds from 11 down, and before that the single second
			// 60.
			if (left < lastSeconds || (left >= lastMinute && left < lastMinute + 1000)) conDown->SetData(int(second));
		}
		// Sleeps until the whole second changes: with 42,300 ms left, second is 42 and it wakes
		// below 42,000. It also wakes when the match starts or stops running, so the clock needn't
		// wait for the next second.
		co_await until([&] { return timeLeft() < second * 1000 || isRunning != MapDataContent::gameInitOver; });
	}
	timeTxt->setText("00:00");
	start(GameOver());
}

static bool hasResult() {
	return MapDataContent::isResult || MapDataContent::isReceiveResult;
}

Routine GameTimeController::GameOver() {
	PATCHABLE_ROUTINE(GameTimeController::GameOver, this);
	constexpr int patience = 20;
	co_await seconds(1);
	// Another round comes only after a lost question or when the connection is down at the end of
	// the wait. Silence over a working connection isn't asked again.
	do {
		// Over a lost connection nobody hears the question: it waits for the next one.
		co_await until([] { return !MapDataContent::isConntctIng; });
		// Cleared before each question, or an earlier loss would count against the new one.
		isUnheard = false;
		if (!hasResult()) GameOverNext();
		for (int passes = 0; passes < patience;) {
			// An answer jumps to 20 and ends the wait; otherwise twenty passes of .1 s make about
			// two seconds.
			passes = data.empty() ? passes + 1 : patience;
			co_await seconds(.1);
		}
	} while (!hasResult() && data.empty() && (isUnheard || MapDataContent::isConntctIng));
	if (!hasResult() && data.empty()) ToConnectAgain();
	co_await until([this] { return hasResult() || !data.empty(); });  // late is better than never
	if (!hasResult()) TakeResult();
}

void GameTimeController::GameOverNext() {
	PATCHABLE(GameTimeController::GameOverNext, this);
	ask("area.gloryHandler.reward", ReqRoom {SavedData::s_instance->room.roomNum}, &GameTimeController::OnReward)
	    .onRefused([](int) {})  // the disconnected page says it all
	    .onLost([this] { isUnheard = true; });
}

void GameTimeController::OnReward(const RewardAnswer& answer) {
	PATCHABLE(GameTimeController::OnReward, this, answer);
	data = answer.reward;
}

void GameTimeController::TakeResult() {
	PATCHABLE(GameTimeController::TakeResult, this);
	auto message = parseObject(data);
	if (!message) return ToConnectAgain();
	// The result is filled in before the flags go up, since GameUIController::Update shows it as
	// soon as it sees isResult. That flag is taken down there; isReceiveResult is what keeps
	// hasResult true afterwards.
	readMessage(*message, MapDataContent::result.emplace());
	MapDataContent::isResult = MapDataContent::isReceiveResult = true;
	MapDataContent::isGame = MapDataContent::gameInitOver = false;
}

void GameTimeController::ToConnectAgain() {
	PATCHABLE(GameTimeController::ToConnectAgain, this);
	if (MapDataContent::isConntctIng) return;
	Object* page = ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/LoadUI/DisconnectedUIPage",
	                                                        *gameOf(object()).uiPanel);
	if (page) page->add("DisconnectedUIPlane");  // the way out
}
