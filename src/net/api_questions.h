#pragma once

#include <algorithm>
#include <string_view>

namespace ApiRequests {

// Those that change nothing. All others go through Changes. The local servers read this too: they refuse the others
// while they can't save.
inline bool onlyAsks(std::string_view api) {
	static constexpr std::string_view questions[] = {
	    "/achieve",     "/active",   "/astrology", "/awaken",        "/checkversion", "/collect",
	    "/daily",       "/emails",   "/friend",    "/friendinfo",    "/getdata",      "/getinfo",
	    "/gift",        "/head",     "/hero",      "/liveness",      "/lucky",        "/mage",
	    "/magic",       "/maintain", "/memoir",    "/playerlist",    "/profiteer",    "/publictip",
	    "/queryplayer", "/rank",     "/store",     "/storeExchange", "/talk",         "/userinfo"};
	return std::ranges::find(questions, api) != std::end(questions);
}

}  // namespace ApiRequests
