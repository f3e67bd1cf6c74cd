#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>

#include "framework/state/saved_data.h"
#include "framework/utils/app_utils.h"

// What every request to the API begins with, filled in one place.
namespace ApiRequests {

// Two records spell the field another way.
template <class Request>
std::string& checkIdOf(Request& request) {
	if constexpr (requires { request.check; })
		return request.check;
	else
		return request.checkID;
}

template <class Request>
void begin(std::string_view api, Request& request) {
	request.isRetry = 0;
	checkIdOf(request) = AppUtils::apiCheckID(std::string(api));
	if constexpr (requires { request.token; })
		if (SavedData::s_instance) request.token = SavedData::s_instance->m_user.m_token;
}

// Those that change nothing. Any other one is sent a second time when its answer got lost, for the server may have done
// it; the check id keeps it from doing it twice.
inline bool onlyAsks(std::string_view api) {
	static constexpr std::string_view questions[] = {
	    "/achieve",     "/active",   "/astrology", "/awaken",        "/checkversion", "/collect",
	    "/daily",       "/emails",   "/friend",    "/friendinfo",    "/getdata",      "/getinfo",
	    "/gift",        "/head",     "/hero",      "/liveness",      "/lucky",        "/mage",
	    "/magic",       "/maintain", "/memoir",    "/playerlist",    "/profiteer",    "/publictip",
	    "/queryplayer", "/rank",     "/store",     "/storeExchange", "/talk",         "/userinfo"};
	return std::ranges::find(questions, api) != std::end(questions);
}

// Runs when nobody knows what the server has done: the second answer got lost, too, or came after newer ones. Whoever
// keeps the player's state asks for it then, and lets the open pages do the same.
inline std::function<void()> catchUp = [] {};

// While the pages do so. What they send then is not followed by the same once more, or it would never end.
inline bool isCatchingUp = false;

inline int changes = 0;  // answered since the game began

}  // namespace ApiRequests
