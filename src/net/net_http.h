#pragma once

#include <any>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/json.h"
#include "engine/platform/web_request.h"
#include "framework/looper/main_looper.h"

// Tells an answer's receiver which request it belongs to.
struct DataNeedOnResponse {
	std::string m_url;
	int m_reqTag = 0;  // chosen by the sender
	std::string m_userDataTag;
	std::string m_checkID;
	int m_dataType = 1;  // 0: the answer is JSON
};

struct ResponseData {
	int m_dataType = 0;
	std::string m_protobufBytes;  // empty for JSON
	std::string m_json;
};

// Posts requests to the API server in the background; answers come back on the main thread, through the looper.
// Each page controller has one. It keeps every request until its answer is there, so that a failed one can be
// sent again under the same check id. Pages rarely talk to it themselves: see PageController.
class NetHttp : public Trackable {
public:
	class INetCallback {
	public:
		virtual void onHttpOk(const DataNeedOnResponse& data, const ResponseData& respData) = 0;
		virtual void onHttpErr(const DataNeedOnResponse& data, int statusCode, const std::string& errMsg) = 0;
		// Type 0: no usable answer came. Type 1: onHttpOk itself failed.
		virtual void onOtherErr(const DataNeedOnResponse& data, int type) = 0;

	protected:
		~INetCallback() = default;
	};
	// What its own looper messages say.
	enum { MSG_HTTP_OK = 1, MSG_HTTP_ERR = 2, MSG_NET_ERR = 3 };
	struct MsgData {
		DataNeedOnResponse m_dataNeeded;
		std::string m_base64BodyContent;  // the answer's JSON
		int m_statusCode = 0;
	};

	NetHttp() : NetHttp(MainLooper::instance(), "MainLooper not inited") {}
	explicit NetHttp(MainLooper* looper) : NetHttp(looper, "looper is null") {}
	NetHttp(const NetHttp&) = delete;

	void setPageNetCallback(INetCallback* cb) { m_callbackOrNull = cb; }

	template <class T>
	void postParamsValAsync(const std::string& url, T paramsVal, int reqTag, const std::string& checkID) {
		std::string json = writeJson(paramsVal);
		m_requestDict[checkID] = std::move(paramsVal);
		post({url, reqTag, "", checkID, 0}, json);
	}
	void getAsync(const std::string& url, int reqTag, const std::string& checkID);

	// The newest failed request of that kind, to be sent again; none when there is none.
	template <class T>
	std::optional<T> peekTopReqParamsValObj() {
		for (size_t i = m_failRequestStack.size(); i-- > 0;) {
			auto stored = m_requestDict.find(m_failRequestStack[i]);
			T* record = stored == m_requestDict.end() ? nullptr : std::any_cast<T>(&stored->second);
			if (!record) continue;
			m_failRequestStack.erase(m_failRequestStack.begin() + long(i));
			return *record;
		}
		return std::nullopt;
	}
	// Forgets the newest failed request.
	void popTopReqPramsValObj();

	void handleMessage(HandlerMessage& msg);

private:
	NetHttp(MainLooper* looper, const char* complaint);
	void post(DataNeedOnResponse data, const std::string& json);
	void send(DataNeedOnResponse data, WebRequest::Options options);
	void answered(const MsgData& msg);
	void failed(const MsgData& msg, int what);

	INetCallback* m_callbackOrNull = nullptr;
	MainLooper* m_initedLooper;
	std::unordered_map<std::string, std::any> m_requestDict;  // by check id
	std::vector<std::string> m_failRequestStack;              // the newest last
};
