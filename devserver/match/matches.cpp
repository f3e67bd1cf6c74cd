#include "devserver/match/matches.h"

struct Matches::Impl {
	SocketServers& sockets;
	Players& players;
};

Matches::Matches(SocketServers& sockets, Players& players) : impl(new Impl {sockets, players}) {}
Matches::~Matches() = default;

void Matches::start(MatchPlan) {}
bool Matches::isFighting(const std::string&) const {
	return false;
}
std::optional<Matches::Json> Matches::reload(const std::string&) {
	return std::nullopt;
}
Fighter Matches::bot(int group) {
	return {.group = group, .isBot = true};
}
