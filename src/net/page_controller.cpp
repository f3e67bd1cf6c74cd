/*
 * Keeps a page's calls by check id and leads them to an outcome: an answer, a refusal or a loss.
 * Requests for the player's state go through Changes::whenQuiet, other questions straight to
 * m_netHttp, and changes through Changes, since they may outlive the controller. Answers to the
 * first two arrive in onHttpOk, those to changes through the functions set up in change, and both
 * end up in answer. A settled call has left m_calls, so a second outcome under its id finds
 * nothing.
 */
#include "net/page_controller.h"

#include "match_state/map_data_content.h"
#include "net/api_questions.h"
#include "tables/global_configure_table.h"

static constexpr int signedOut = 1000;  // somebody else has signed in with the account

PageRequest& PageRequest::lock(Selectable& button) {
	// The button comes first, because set acts on it.
	locked.button = button;
	locked.set(true);
	return *this;
}

PageRequest& PageRequest::whileShown(Object& object) {
	tab = object;
	onTab = true;
	return *this;
}

PageRequest& PageRequest::onRefused(std::function<void(int)> handle) {
	refused = std::move(handle);
	return *this;
}

PageRequest& PageRequest::noticeOnRefusal() {
	return onRefused([](int code) { UIPage::ShowPage("PublicUINotice", codeText(code)); });
}

PageRequest& PageRequest::onLost(std::function<void()> handle) {
	lost = std::move(handle);
	return *this;
}

PageRequest& PageRequests::post(std::string_view api, const std::string& checkID, std::string what,
                                std::function<Answered(const std::string&)> answered, Send send) {
	constexpr std::string_view state = "/getdata";
	// Answers to older state requests will then find no call and be ignored.
	if (api == state) forget(state);
	PageRequest& call = m_calls[checkID];
	call.url = ServerAddress::getApiUrl(api);
	call.answered = std::move(answered);
	call.page = pageObject();
	// Tells a page that is gone from one that was never there, as the Ref is null in both cases.
	call.onPage = bool(call.page);
	if (api == state) {
		call.ask = [this, send](const std::string& checkID) mutable { send(m_netHttp, checkID, false); };
		askForState(checkID);
	} else if (ApiRequests::onlyAsks(api)) {
		send(m_netHttp, checkID, false);
	} else {
		change(api, checkID, std::move(what), std::move(send));
	}
	return call;
}

bool PageRequests::forget(std::string_view api) {
	return std::erase_if(m_calls,
	                     [url = ServerAddress::getApiUrl(api)](auto& call) { return call.second.url == url; }) > 0;
}

// It goes on when this controller is gone.
void PageRequests::change(std::string_view api, const std::string& checkID, std::string what, Send send) {
	// Turns null with the controller it belongs to; the functions below touch this only while it
	// is set.
	Ref<NetHttp> here = m_netHttp;
	Changes::all().send({
	    .checkID = checkID,
	    .what = std::move(what),
	    .isUrgent = Changes::isUrgent(api),
	    .post = [send, checkID](NetHttp& by, bool isAgain) { send(by, checkID, isAgain); },
	    .answered = [=, this](const std::string& json) { return here && answer(checkID, json); },
	    .ended =
	        [=, this](int code) {
		        if (here) end(checkID, code);
	        },
	});
}

void PageRequests::askForState(const std::string& checkID) {
	Changes::all().whenQuiet([this, here = Ref<NetHttp>(m_netHttp), checkID] {
		auto found = here ? m_calls.extract(checkID) : decltype(m_calls)::node_type();
		if (!found) return;
		// The element gets a new key without changing its address, so the reference that post
		// returns stays valid even if this runs at once.
		std::string fresh = found.key() = AppUtils::apiCheckID("/getdata");
		found.mapped().version = Changes::all().version();
		m_calls.insert(std::move(found)).position->second.ask(fresh);
	});
}

bool PageRequests::answer(const std::string& checkID, const std::string& json) {
	// Taken out first, so that the call lives in this function even if its handler destroys the
	// controller or sends further requests.
	auto found = m_calls.extract(checkID);
	if (!found) return false;
	PageRequest& call = found.mapped();
	call.locked.set(false);
	if (!call.isWanted()) return false;
	bool isSeen = !call.page || call.page->isActiveInTree();  // the handler may close it
	Answered outcome;
	try {
		outcome = call.answered(json);
	} catch (const Changes::Unreadable&) {
		// The call goes back with its button locked, because whoever catches this needs it to
		// report the loss or to end it.
		call.locked.set(true);
		m_calls.insert(std::move(found));
		throw;
	} catch (...) {
		logCaught(call.url);
		if (call.lost && call.isWanted()) call.lost();
		return false;
	}
	// The handler may have ended this controller, if the code is 200.
	bool isLast = outcome.code == signedOut && !MapDataContent::isGame;
	// Outside a match, 1000 skips the toast because the notice below tells of it; during a match
	// it is handled like any other refusal.
	if (outcome.code != 200 && call.refused)
		call.refused(outcome.code);
	else if (outcome.code != 200 && !isLast)
		showText(codeText(outcome.code));
	if (isLast) UIPage::ShowPage("PublicUINotice", signedOut);  // nothing else would answer
	return outcome.isTaken && isSeen;  // a hidden page tells the open one nothing
}

// Code 0: nobody knows, or a gateway turned it away.
void PageRequests::end(const std::string& checkID, int code) {
	auto found = m_calls.extract(checkID);
	if (!found) return;
	PageRequest& call = found.mapped();
	call.locked.set(false);
	if (!call.isWanted()) return;
	if (code)
		call.refused ? call.refused(code) : showRefusal(code);
	else if (call.lost)
		call.lost();
}

void PageRequests::showRefusal(int code) {
	if (code != Changes::stillWaiting || Changes::all().isWaiting()) showText(codeText(code));
}

void PageRequests::onHttpOk(const DataNeedOnResponse& data, const ResponseData& respData) {
	auto found = m_calls.find(data.m_checkID);
	if (found == m_calls.end()) return;
	PageRequest& call = found->second;
	// A change since then makes the answer outdated: if the state was asked for at version 4 and
	// it is now 5, it is asked for again under a fresh id.
	if (call.ask && call.isWanted() && call.version != Changes::all().version()) return askForState(data.m_checkID);
	try {
		answer(data.m_checkID, respData.m_json);
	} catch (const Changes::Unreadable&) {
		logCaught(data.m_url);
		noAnswer(data.m_checkID);
	}
}

void PageRequests::onHttpErr(const DataNeedOnResponse& data, int, const std::string&) {
	noAnswer(data.m_checkID);
}

void PageRequests::onOtherErr(const DataNeedOnResponse& data, int type) {
	// Type 1 follows an onHttpOk that threw, and by then answer has taken the call out.
	if (type == 0) noAnswer(data.m_checkID);
}

void PageRequests::noAnswer(const std::string& checkID) {
	auto found = m_calls.find(checkID);
	// Nobody will retry a call that was dropped, so its failed record goes as well.
	if (found == m_calls.end()) return m_netHttp.popTopReqPramsValObj();
	PageRequest& call = found->second;
	call.locked.set(false);
	// A copy, as the handler may destroy the controller and the call with it. The call and its
	// record stay, because retry() looks up both.
	if (auto lost = call.lost; lost && call.isWanted()) return lost();  // retry() may follow
	m_netHttp.popTopReqPramsValObj();
	m_calls.erase(found);
}
