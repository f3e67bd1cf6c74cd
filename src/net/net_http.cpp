/*
 * Hands requests to a background fetch and brings the outcome back to the main thread as a looper
 * message. The worker only fills in a message made beforehand; handleMessage then passes it to
 * answered or failed, which tell the callback. An answer removes the stored record, while a
 * failure leaves it and notes its check id, so that it can be found for another try.
 */
#include "net/net_http.h"

#include <stdexcept>

#include "net/api_wire.h"

NetHttp::NetHttp(MainLooper* looper, const char* complaint) : m_initedLooper(looper) {
	if (!looper) throw std::invalid_argument(complaint);
}

void NetHttp::getAsync(const std::string& url, int reqTag, const std::string& checkID) {
	auto options = ApiWire::post("");
	options.postBody.clear();
	options.contentType.clear();
	send({url, reqTag, "", checkID}, std::move(options));
}

void NetHttp::post(DataNeedOnResponse data, const std::string& json) {
	send(std::move(data), ApiWire::post(json));
}

// The message is made here and only moved by the worker: its handler may be copied on the main thread alone.
void NetHttp::send(DataNeedOnResponse data, WebRequest::Options options) {
	auto handler = MessageHandler(this, &NetHttp::handleMessage);
	// It starts out as MSG_NET_ERR, which therefore also stands for a 200 whose body can't be
	// decoded.
	auto message = std::make_shared<HandlerMessagePtr>(MainLooper::obtainMessage(std::move(handler), MSG_NET_ERR));
	// A copy, because data is moved into the callback within the same call, and arguments have no
	// fixed order of evaluation.
	std::string url = data.m_url;
	fetch(url, options, [looper = m_initedLooper, message, data = std::move(data)](WebAnswer answer) {
		MsgData result {data, "", answer.status};
		HandlerMessage& msg = **message;
		if (answer.error.empty() && answer.status != 200)
			msg.m_what = MSG_HTTP_ERR;
		else if (answer.error.empty())
			if (auto json = ApiWire::decode(answer.body)) {
				msg.m_what = MSG_HTTP_OK;
				result.m_base64BodyContent = std::move(*json);
			}
		msg.m_dataObj = std::move(result);
		looper->sendMessage(std::move(*message));
	});
}

void NetHttp::popTopReqPramsValObj() {
	if (m_failRequestStack.empty()) return;
	m_requestDict.erase(m_failRequestStack.back());
	m_failRequestStack.pop_back();
}

void NetHttp::handleMessage(HandlerMessage& msg) {
	auto* data = std::any_cast<MsgData>(&msg.m_dataObj);
	if (!data) return;
	if (msg.m_what == MSG_HTTP_OK)
		answered(*data);
	else if (msg.m_what == MSG_HTTP_ERR || msg.m_what == MSG_NET_ERR)
		failed(*data, msg.m_what);
}

void NetHttp::answered(const MsgData& msg) {
	auto& data = msg.m_dataNeeded;
	// This has to come before the callback, after which this object may be gone.
	m_requestDict.erase(data.m_checkID);
	if (!m_callbackOrNull) return;
	ResponseData answer {data.m_dataType, "", data.m_dataType == 0 ? msg.m_base64BodyContent : ""};
	Ref<NetHttp> self = this;  // a page may replace its controller while it handles the answer
	try {
		m_callbackOrNull->onHttpOk(data, answer);
	} catch (...) {
		logCaught(data.m_url);
		if (self && m_callbackOrNull) m_callbackOrNull->onOtherErr(data, 1);
	}
}

void NetHttp::failed(const MsgData& msg, int what) {
	auto& data = msg.m_dataNeeded;
	// Noted before the callback, because that may retry at once, and peekTopReqParamsValObj looks
	// for the id here.
	m_failRequestStack.push_back(data.m_checkID);
	if (!m_callbackOrNull) return;
	if (what == MSG_HTTP_ERR)
		m_callbackOrNull->onHttpErr(data, msg.m_statusCode, "");
	else
		m_callbackOrNull->onOtherErr(data, 0);
}
