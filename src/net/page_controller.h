#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "engine/canvas/widgets.h"
#include "framework/pages/base_controller.h"
#include "net/api_request.h"
#include "net/api_wire.h"
#include "net/changes.h"
#include "net/server_address.h"

// How a page asks the API server. A request is one call; what the player tapped travels with it and comes back with
// the answer, so the next tap can't overwrite it:
//
//	class EmailUIPage::Controller : public PageController<EmailUIPage> { ... };
//
//	void EmailUIPage::Controller::reqThirdEmailsReward(const std::string& id, Button* button) {
//		PATCHABLE(EmailUIPage::Controller::reqThirdEmailsReward, this, id, button);
//		request("/emailreward", ReqThirdEmailsReward {.emailID = id}, &Controller::OnTaken, id).lock(*button);
//	}
//	void EmailUIPage::Controller::OnTaken(const RespThirdEmails& answer, const std::string& id) { ... }
//
// The handler runs for code 200 only. Any other code shows its text on the page's toast, or goes to onRefused. Without
// an answer, onLost runs, if there is one; for what changes something that can take minutes, its button still locked
// (see Changes). An answer is dropped when the page's object or something that was given as a Ref is gone by then: pass
// an id instead where the answer matters without it. A handler may replace or destroy the controller, if that is the
// last thing it does.

// A request on its way, to say more about it in the statement that sends it.
class PageRequest {
public:
	PageRequest& lock(Selectable& button);  // can't be used until there is an outcome, whatever it is
	PageRequest& whileShown(Object& tab);   // the answer is dropped when that is hidden or gone
	PageRequest& onRefused(std::function<void(int code)> handle);
	PageRequest& noticeOnRefusal();                     // the code's text stays until the player confirms it
	PageRequest& onLost(std::function<void()> handle);  // retry() may follow, at once or later

private:
	friend class PageRequests;

	struct Answered {
		int code = 0;
		bool isTaken = true;  // false when what was tapped is gone
	};
	struct Lock {
		Ref<Selectable> button;
		bool held = false;
		~Lock() { set(false); }
		void set(bool on) {
			if (std::exchange(held, on) != on && button) button->setInteractable(!on);
		}
	};
	bool isWanted() const {
		return stay == Changes::all().stay() && (!onPage || page) && (!onTab || (tab && tab->isActiveInTree()));
	}

	std::string url;
	std::function<Answered(const std::string& json)> answered;  // runs the handler when the code is 200
	std::function<void(int code)> refused;
	std::function<void()> lost;
	Lock locked;
	Ref<Object> page, tab;
	bool onPage = false, onTab = false;
	int stay = Changes::all().stay();  // the player who asks may be gone, too

	std::function<void(const std::string& checkID)> ask;  // for the player's state, each time under an id of its own
	int version = 0;                                      // of that state, when it was asked for
};

// What all page controllers share, whatever their page is.
class PageRequests : private NetHttp::INetCallback {
public:
	PageRequests() { m_netHttp.setPageNetCallback(this); }
	virtual ~PageRequests() = default;

protected:
	// Sends the newest lost request of that kind again; the server knows it by its check id. What was said about
	// it still holds. False when there is none.
	template <class Request>
	bool retry() {
		auto record = m_netHttp.peekTopReqParamsValObj<Request>();
		if (!record) return false;
		std::string checkID = ApiRequests::checkIdOf(*record);
		auto call = m_calls.find(checkID);
		if (call == m_calls.end()) return false;
		call->second.locked.set(true);
		record->isRetry = 1;
		m_netHttp.postParamsValAsync(call->second.url, std::move(*record), 0, checkID);
		return true;
	}

	using Answered = PageRequest::Answered;
	using Send = std::function<void(NetHttp& by, const std::string& checkID, bool isAgain)>;

	template <class Request>
	PageRequest& post(std::string_view api, Request record, std::function<Answered(const std::string& json)> answered) {
		std::string what = std::string(api) + writeJson(record);
		ApiRequests::begin(api, record);
		std::string checkID = ApiRequests::checkIdOf(record), url = ServerAddress::getApiUrl(api);
		return post(api, checkID, std::move(what), std::move(answered),
		            [url, record = std::move(record)](NetHttp& by, const std::string& checkID, bool isAgain) mutable {
			            ApiRequests::checkIdOf(record) = checkID;
			            record.isRetry = isAgain;
			            by.postParamsValAsync(url, record, 0, checkID);
		            });
	}

	// Drops the answers to that API that are still under way, because they tell of how things were before. Whether
	// there were any.
	bool forget(std::string_view api);

	virtual Object* pageObject() const = 0;
	virtual void showText(const std::string& text) = 0;
	// Says why. A second tap on what is under way isn't worth a word, unless the answer to the first got lost.
	void showRefusal(int code);

	NetHttp m_netHttp;

private:
	PageRequest& post(std::string_view api, const std::string& checkID, std::string what,
	                  std::function<Answered(const std::string& json)> answered, Send send);
	void change(std::string_view api, const std::string& checkID, std::string what, Send send);
	void askForState(const std::string& checkID);
	bool answer(const std::string& checkID, const std::string& json);  // whether the page took it in
	void end(const std::string& checkID, int code);
	void onHttpOk(const DataNeedOnResponse& data, const ResponseData& respData) override;
	void onHttpErr(const DataNeedOnResponse& data, int statusCode, const std::string& errMsg) override;
	void onOtherErr(const DataNeedOnResponse& data, int type) override;
	void noAnswer(const std::string& checkID);

	std::unordered_map<std::string, PageRequest> m_calls;  // by check id
};

// The page makes one in Awake: m_controller = std::make_unique<Controller>(this);
template <class Page>
class PageController : public BaseController<Page>, public PageRequests {
public:
	explicit PageController(Page* page) : BaseController<Page>(page) {}

protected:
	template <class Request, class Self, class Answer, class... Params, class... Tapped>
	PageRequest& request(std::string_view api, Request record, void (Self::*handler)(const Answer&, Params...),
	                     Tapped... tapped) {
		static_assert(sizeof...(Params) == sizeof...(Tapped), "the handler takes the answer and what follows it here");
		auto* self = static_cast<Self*>(this);
		return post(api, std::move(record), [self, handler, tapped...](const std::string& json) -> Answered {
			Answer answer;
			if (!ApiWire::read(json, answer) || answer.code == 0) throw Changes::Unreadable();
			Answered outcome {answer.code, (isThere(tapped) && ...)};
			if (answer.code == 200 && outcome.isTaken) (self->*handler)(answer, tapped...);
			return outcome;
		});
	}

	Object* pageObject() const override {
		if (!this->m_iview) return nullptr;
		if constexpr (std::is_base_of_v<UIPage, Page>)
			return this->m_iview->gameObject.get();
		else
			return &this->m_iview->object();
	}
	void showText(const std::string& text) override {
		if (!this->m_iview) return;
		if constexpr (std::is_base_of_v<UIPage, Page>)
			this->m_iview->toast().showToast(text);
		else
			showToast(this->m_iview->object(), text);
	}

private:
	template <class T>
	static bool isThere(const T&) {
		return true;
	}
	template <class T>
	static bool isThere(const Ref<T>& target) {
		return bool(target);
	}
};
