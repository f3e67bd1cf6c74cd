#pragma once

#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>

#include "engine/canvas/widgets.h"
#include "engine/core/json.h"
#include "net/json_object.h"
#include "net/tamber_client.h"

// How a page or a component asks the game server: PageController's twin for the socket. Request and answer are
// records; what the player tapped travels with them:
//
//	SocketRequests ask {this};  // a member of the page or component
//
//	ask("area.gloryHandler.enterRoom", ReqEnterRoom {type}, &RoomUIPrepare::OnEntered, visit).lock(*button);
//	void RoomUIPrepare::OnEntered(const RespEnterRoom& answer, int visit) { ... }
//
// The handler runs for code 200 only. Any other code shows its text, or goes to onRefused. An answer is dropped when
// the asker, the object of a page that asked, or something given as a Ref is gone by then. With no answer in time, or
// when the connection drops first, the button comes back and onLost runs. Everything happens on the main thread.

// Fills a record from what a game server sent: an answer, or a push. Numbers may come as digits, lists and records as
// their JSON text. A value that doesn't fit leaves its field alone.
void readMessage(const JsonObject& message, void* record, const RecordType& type);
template <class Record>
void readMessage(const JsonObject& message, Record& record) {
	readMessage(message, &record, Record::recordType());
}

// A request on its way, to say more about it in the statement that sends it.
class SocketRequest {
public:
	SocketRequest& lock(Selectable& button);  // can't be used until there is an outcome, whatever it is
	SocketRequest& onRefused(std::function<void(int code)> handle);
	SocketRequest& onRefusal(std::function<void(int code, const JsonObject& answer)> handle);  // when it says more
	SocketRequest& onLost(std::function<void()> handle);

private:
	friend class SocketRequests;
	struct Call;
	explicit SocketRequest(std::shared_ptr<Call> call) : call(std::move(call)) {}
	std::shared_ptr<Call> call;
};

// What every answer brings.
struct SocketAnswer {
	int code = 0;
	FIELDS(SocketAnswer, NoBase, code)
};

class SocketRequests {
public:
	// The asker is a page, or a component.
	explicit SocketRequests(Trackable* asker) : asker(asker) {}

	template <class Request, class Self, class Answer, class... Params, class... Tapped>
	SocketRequest operator()(const std::string& route, const Request& request,
	                         void (Self::*handler)(const Answer&, Params...), Tapped... tapped) {
		static_assert(sizeof...(Params) == sizeof...(Tapped), "the handler takes the answer and what follows it here");
		auto answered = [=, self = static_cast<Self*>(asker.get())](const JsonObject& message) {
			Answer answer;
			readMessage(message, answer);
			if ((isThere(tapped) && ...)) (self->*handler)(answer, tapped...);
		};
		if constexpr (std::is_same_v<Request, JsonObject>)
			return send(route, request, answered);
		else
			return send(route, &request, Request::recordType(), answered);
	}

private:
	using Answered = std::function<void(const JsonObject&)>;
	SocketRequest send(const std::string& route, const void* record, const RecordType& type, Answered answered);
	SocketRequest send(const std::string& route, const JsonObject& message, Answered answered);

	template <class T>
	static bool isThere(const T&) {
		return true;
	}
	template <class T>
	static bool isThere(const Ref<T>& target) {
		return bool(target);
	}

	Ref<Trackable> asker;
};
