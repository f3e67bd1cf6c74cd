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
	return call;
}

bool PageRequests::forget(std::string_view api) {
	return std::erase_if(m_calls, [url = ServerAddress::getApiUrl(api)](auto& call) { return call.second.url == url; }) > 0;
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
	} catch (...) {  // nonsense is no answer
		logCaught(call.url);
		if (call.lost && call.isWanted()) call.lost();
		return;
	}
	if (code == 200) return;  // the handler may have ended this controller
	if (call.refused)
		call.refused(code);
	else
		showText(codeText(code));
}

void PageRequests::onHttpErr(const DataNeedOnResponse& data, int, const std::string&) {
	noAnswer(data.m_checkID);
}

void PageRequests::onOtherErr(const DataNeedOnResponse& data, int type) {
	if (type == 0) noAnswer(data.m_checkID);
}

void PageRequests::noAnswer(const std::string& checkID) {
	auto found = m_calls.find(checkID);
	if (found == m_calls.end()) return m_netHttp.popTopReqPramsValObj();
	PageRequest& call = found->second;
	call.locked.set(false);
	if (auto lost = call.lost; lost && call.isWanted()) return lost();
	m_netHttp.popTopReqPramsValObj();
	m_calls.erase(found);
}
