/*
 * Holds changes in underWay by check id from send() until they are answered, fail for good, are
 * given up or the player signs out. Lost and refused posts meet in missed(), which sets the time
 * of the next try. frame() acts on those times: it posts again, shows the toast, gives up, and
 * runs the questions that waited for quiet. What it gives up moves to givenUp and blocks other
 * changes until stateKnown().
 */
#include "net/changes.h"

#include <algorithm>

#include "engine/core/app.h"
#include "framework/pages/binding.h"
#include "framework/pages/ui_root.h"
#include "framework/state/saved_context.h"
#include "tables/global_configure_table.h"

using routine_detail::realNow;

Changes::Changes(App& app) {
	http.setPageNetCallback(this);
	app.onPhase(Phase::Routines, [this] { frame(); });
}

Changes& Changes::all() {
	return App::instance().part<Changes>();
}

bool Changes::isUrgent(std::string_view api) {
	return api == "/guide" || api == "/battlefield" || api == "/register" || api == "/strong";
}

double Changes::pauseAfter(int tries) {
	static constexpr double pauses[] = {1, 2, 4, 8, 10};
	// The first try uses index 0, and from the fifth on the last entry counts: tries = 7 is
	// clamped to index 4, which gives 10.
	return second * pauses[std::clamp(tries - 1, 0, int(std::size(pauses)) - 1)];
}

bool Changes::isWaiting() const {
	return !givenUp.empty() ||
	       std::ranges::any_of(underWay, [](auto& one) { return one.second.isUnsure && !one.second.isUrgent; });
}

void Changes::send(Change change) {
	bool isAsked = std::ranges::any_of(underWay, [&](auto& one) { return one.second.what == change.what; });
	if (!change.isUrgent && (isAsked || isWaiting())) return turnedAway.push_back(std::move(change.ended));
	++versions;
	// The id is copied first: an assignment evaluates its right side before its left, so the
	// change would be moved from before the map is indexed.
	std::string checkID = change.checkID;
	post(underWay[checkID] = {std::move(change), 0, realNow()});
}

void Changes::post(Sent& change) {
	change.next = 0;
	change.post(http, ++change.tries > 1);
}

bool Changes::isQuiet() const {
	return !awaited && std::ranges::all_of(underWay, [](auto& one) { return one.second.isUnsure; });
}

void Changes::whenQuiet(std::function<void()> ask) {
	if (isQuiet()) return ask();
	questions.push_back(std::move(ask));
}

void Changes::frame() {
	// The list is swapped out first, since a callback may call send() and be turned away again,
	// which adds to turnedAway.
	for (auto& ended : std::exchange(turnedAway, {})) guarded("a change turned away", [&] { ended(stillWaiting); });

	auto* client = SavedContext::s_client.get();
	bool wasConnected = std::exchange(isConnected, client && client->netWorkState == NetWorkState::CONNECTED);
	bool isBack = isConnected && !wasConnected;
	double now = realNow();
	bool gaveUp = false;
	for (auto one = underWay.begin(); one != underWay.end();) {
		Sent& change = one->second;
		if (!change.isUrgent && now - change.begun >= tellAfter * second) tell();
		// A next of 0 means that a post is out, so giving up waits for its outcome even when the
		// two minutes have passed.
		if (change.next && change.isUnsure && now - change.begun >= giveUpAfter * second) {
			givenUp.push_back(std::move(change));
			one = underWay.erase(one);
			gaveUp = true;
			continue;
		}
		// Urgent changes don't get here with a next, because missed() sets it only for the others.
		if (change.next && (isBack || now >= change.next)) post(change);
		++one;
	}
	if (gaveUp) catchUp();
	// The toast may show again only after every change, lost or given up, has been settled.
	if (underWay.empty()) isTold = !givenUp.empty();
	if (isQuiet())
		for (auto& ask : std::exchange(questions, {})) guarded("a question after a change", ask);
}

// Not in a dialogue, since that of a lost connection may stand there.
void Changes::tell() {
	if (!std::exchange(isTold, true) && UIRoot::Instance)
		showToast(*UIRoot::Instance->popupRoot, textOf("change_unsure"));
}

void Changes::stateKnown() {
	for (auto& change : std::exchange(givenUp, {})) guarded("a change given up", [&] { change.ended(0); });
}

void Changes::signedOut() {
	// The callbacks are dropped without being called. An answer that still arrives finds no entry
	// in underWay and is ignored.
	++stays;
	underWay.clear(), givenUp.clear(), turnedAway.clear(), questions.clear();
}

void Changes::onHttpOk(const DataNeedOnResponse& data, const ResponseData& respData) {
	// Taken out before answered() runs, so that a change sent from there isn't turned away because
	// of this one.
	auto found = underWay.extract(data.m_checkID);
	if (!found) return;
	bool isLate = found.mapped().tries > 1, isTaken = false;
	versions += isLate;  // the player's state may have been asked for since it got lost
	try {
		isTaken = found.mapped().answered(respData.m_json);
	} catch (const Unreadable&) {
		logCaught(data.m_url);
		// It goes back under its id because missed() looks it up there to plan the next try.
		underWay.insert(std::move(found));
		return missed(data.m_checkID, true);
	}
	// A late answer may be older than others, and one without a page changes no balance.
	if (!isTaken || isLate) catchUp();
}

// A server or gateway that failed may have done it all the same; one that refused the post has not.
void Changes::onHttpErr(const DataNeedOnResponse& data, int statusCode, const std::string&) {
	http.popTopReqPramsValObj();
	missed(data.m_checkID, statusCode >= 500);
}

void Changes::onOtherErr(const DataNeedOnResponse& data, int type) {
	if (type != 0) return;
	http.popTopReqPramsValObj();
	missed(data.m_checkID, true);
}

void Changes::missed(const std::string& checkID, bool isUnsure) {
	auto found = underWay.find(checkID);
	if (found == underWay.end()) return;
	Sent& change = found->second;
	// Once unsure, it stays so: a 404 after a 500 doesn't tell whether the first try was carried
	// out.
	change.isUnsure |= isUnsure;
	// An urgent change is posted again at once. When the second try fails too, tries is 2 and it
	// ends below.
	if (change.isUnsure && change.isUrgent && change.tries == 1) return post(change);
	if (change.isUnsure && !change.isUrgent) {
		change.next = realNow() + pauseAfter(change.tries);
		return;
	}
	// Out of the map before ended() is called, so that the callback can ask for the same change
	// anew.
	Sent ended = std::move(underWay.extract(found).mapped());
	ended.ended(0);
	if (ended.isUnsure) catchUp();
}
