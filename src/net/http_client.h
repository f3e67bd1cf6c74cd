#pragma once

#include <memory>
#include <string>
#include <utility>

#include "engine/canvas/pointer.h"
#include "engine/core/routine.h"
#include "net/api_request.h"
#include "net/api_wire.h"
#include "net/server_address.h"

// A post on its way that a routine waits for. Until it has ended the player's taps and keys do nothing; the
// window keeps drawing. Ending the routine gives the post up.
class PendingPost : public Wait {
public:
	PendingPost(const std::string& url, const std::string& paramsVal)
	    : request(WebRequest::start(url, ApiWire::post(paramsVal))) {}

	bool await_ready() const { return false; }
	void await_suspend(Routine::Handle routine) { routine.promise().wait = this; }
	bool due() override { return request->isDone(); }

protected:
	std::shared_ptr<WebRequest> request;

private:
	InputHold hold;
};

// Requests whose answer the next step needs: signing in, creating a name, opening a box.
//
//	ReqThirdLogin request {.thirdId = device};
//	auto answer = co_await HttpClient::Call<RespThirdLogin>("/login", request);
//	switch (answer.code) ...
//
// There is always an answer: a server that refuses the post answers with the HTTP status as its code, one that
// can't be reached, stays silent or talks nonsense with 500.
class HttpClient {
public:
	template <class T>
	class [[nodiscard]] Post : public PendingPost {
	public:
		Post(T empty, const std::string& url, const std::string& paramsVal)
		    : PendingPost(url, paramsVal), val(std::move(empty)) {}

		T await_resume() {
			T answer;
			val.code = 500;
			if (!request->error().empty()) return std::move(val);
			if (request->status() != 200)
				val.code = request->status();
			else if (auto json = ApiWire::decode(request->body()); json && ApiWire::read(*json, answer))
				return answer;
			return std::move(val);
		}

	private:
		T val;
	};

	// Gives the request its check id and the player's token and posts it. The request has to be a variable: g++ 12
	// destroys a record that is written out within a co_await expression twice.
	template <class T, class Request>
	static Post<T> Call(std::string_view api, Request& request) {
		ApiRequests::begin(api, request);
		return DoPost(T(), ServerAddress::getApiUrl(api), FormatParams(request));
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
