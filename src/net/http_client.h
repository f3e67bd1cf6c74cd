#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "engine/canvas/pointer.h"
#include "engine/core/routine.h"
#include "net/api_questions.h"
#include "net/api_request.h"
#include "net/api_wire.h"
#include "net/changes.h"
#include "net/server_address.h"

// A post on its way that a routine waits for. Until it has ended the player's taps and keys do nothing; the
// window keeps drawing. Ending the routine gives the post up.
class PendingPost : public Wait {
public:
	PendingPost(const std::string& url, const std::string& paramsVal) : url(url) { send(paramsVal); }

	bool await_ready() const { return false; }
	void await_suspend(Routine::Handle routine) { routine.promise().wait = this; }

protected:
	void send(const std::string& paramsVal) { request = WebRequest::start(url, ApiWire::post(paramsVal)); }

	std::shared_ptr<WebRequest> request;

private:
	std::string url;
	InputHold hold;
};

// Requests whose answer the next step needs: signing in, creating a name, opening a box.
//
//	ReqThirdLogin request {.thirdId = device};
//	auto answer = co_await HttpClient::Call<RespThirdLogin>("/login", request);
//	switch (answer.code) ...
//
// There is always an answer: a server that refuses the post answers with the HTTP status as its code, one that
// can't be reached, stays silent or talks nonsense with 500. What changes something is sent once more before that, but
// not after a time-out: nobody should stand still for twice as long.
class HttpClient {
public:
	static bool isUnsure(int code) { return code / 100 == 5; }  // the server may have done it

	template <class T>
	class [[nodiscard]] Post : public PendingPost {
	public:
		Post(T empty, const std::string& url, const std::string& paramsVal, std::string again = {})
		    : PendingPost(url, paramsVal), val(std::move(empty)), again(std::move(again)) {
			if (!this->again.empty()) change.emplace();
		}

		bool due() override {
			if (!request->isDone()) return false;
			isLost = !read();
			if (!isLost || again.empty() || request->timedOut()) return true;
			send(std::exchange(again, {}));
			return false;
		}
		T await_resume() {
			if (isLost && change) Changes::catchUp();
			return std::move(val);
		}

	private:
		// False when the server may have done it and nobody knows.
		bool read() {
			T answer;
			val.code = 500;
			if (!request->error().empty()) return false;
			if (request->status() != 200) return (val.code = request->status()) < 500;
			auto json = ApiWire::decode(request->body());
			if (!json || !ApiWire::read(*json, answer)) return false;
			val = std::move(answer);
			return true;
		}

		T val;
		std::string again;  // what is posted the second time; none for what only asks
		std::optional<Changes::Awaited> change;
		bool isLost = false;
	};

	// Gives the request its check id and the player's token and posts it. The request has to be a variable: g++ 12
	// destroys a record that is written out within a co_await expression twice. One that got lost may be called again
	// when the player tries the same once more: under its old check id the server doesn't say that it is done already.
	template <class T, class Request>
	static Post<T> Call(std::string_view api, Request& request, bool isAgain = false) {
		if (!isAgain) ApiRequests::begin(api, request);
		std::string first = FormatParams(request), again;
		if (!ApiRequests::onlyAsks(api)) {
			request.isRetry = 1;
			again = FormatParams(request);
		}
		return {T(), ServerAddress::getApiUrl(api), first, std::move(again)};
	}

	template <class T>
	static std::string FormatParams(const T& paramsVal) {
		return writeJson(paramsVal);
	}
	template <class T>
	static Post<T> DoPost(T val, const std::string& url, const std::string& paramsVal) {
		return Post<T>(std::move(val), url, paramsVal);
	}
};
