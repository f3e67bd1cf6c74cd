#include "net/page_controller.h"

#include "tables/global_configure_table.h"

PageRequest& PageRequest::lock(Selectable& button) {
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

PageRequest& PageRequests::keep(const std::string& checkID, std::string url,
                                std::function<int(const std::string&)> answered) {
	PageRequest& call = m_calls[checkID];
	call.url = std::move(url);
	call.answered = std::move(answered);
	call.page = pageObject();
	call.onPage = bool(call.page);
	call.changesBefore = ApiRequests::changes;
	return call;
}

bool PageRequests::forget(std::string_view api) {
	return std::erase_if(m_calls,
	                     [url = ServerAddress::getApiUrl(api)](auto& call) { return call.second.url == url; }) > 0;
}

void PageRequests::onHttpOk(const DataNeedOnResponse& data, const ResponseData& respData) {
	auto found = m_calls.extract(data.m_checkID);
	if (!found) return;
	PageRequest& call = found.mapped();
	call.locked.set(false);
	if (!call.isWanted()) return;
	int code = 0;
	try {
		code = call.answered(respData.m_json);
	} catch (const Nonsense&) {
		logCaught(call.url);
		if (!call.again) return lose(call.lost, call.isChange);
		call.locked.set(true);
		auto again = std::exchange(call.again, nullptr);
		m_calls.insert(std::move(found));
		return again();
	} catch (...) {
		logCaught(call.url);
		return lose(call.isWanted() ? call.lost : nullptr, call.isChange);
	}
	// The handler may have ended this controller, if the code is 200.
	if (code != 200) call.refused ? call.refused(code) : showText(codeText(code));
	if (!call.isChange) return;
	bool isOld = call.changesBefore != ApiRequests::changes++;
	if (!call.again && (isOld || code != 200)) ApiRequests::catchUp();
}

// A server or gateway that failed may have done it all the same; one that refused the post has not.
void PageRequests::onHttpErr(const DataNeedOnResponse& data, int statusCode, const std::string&) {
	noAnswer(data.m_checkID, statusCode >= 500);
}

void PageRequests::onOtherErr(const DataNeedOnResponse& data, int type) {
	if (type == 0) noAnswer(data.m_checkID, true);
}

void PageRequests::noAnswer(const std::string& checkID, bool isDone) {
	auto found = m_calls.find(checkID);
	if (found == m_calls.end()) return m_netHttp.popTopReqPramsValObj();
	PageRequest& call = found->second;
	if (isDone && call.again && call.isWanted()) {
		m_netHttp.popTopReqPramsValObj();
		return std::exchange(call.again, nullptr)();
	}
	call.locked.set(false);
	bool isUnsure = isDone && call.isChange;
	if (auto lost = call.lost; lost && call.isWanted()) return lose(lost, isUnsure);  // retry() may follow
	m_netHttp.popTopReqPramsValObj();
	m_calls.erase(found);
	lose(nullptr, isUnsure);
}

void PageRequests::lose(const std::function<void()>& lost, bool isUnsure) {
	if (lost) lost();
	if (isUnsure) ApiRequests::catchUp();
}
