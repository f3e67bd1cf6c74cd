/*
 * Answers "/active" and "/activereward" by finding the event's row in the calendar, opening the
 * player's notes as an Event and passing both to the EventKind for the row's model. The kinds
 * decide what is shown and claimed; the shared helpers for lists, counts and rewards are here too.
 * The same search for waiting rewards feeds the answer's "reddot" and the red dot of the menu.
 */
#include "devserver/menus/events.h"

#include <algorithm>
#include <sstream>

#include "devserver/clock.h"
#include "devserver/menus/event_notes.h"

using json = nlohmann::json;

namespace {

constexpr int theList = 100;  // stands for no event in particular

const EventKind* kindOf(int model) {
	// The order is fixed by the "model" column, which counts from 1: model 7 is partners. A new
	// kind goes at the end.
	constexpr const EventKind* kinds[] = {&giftCodes, &onlineWheel, &challenge, &race,
	                                      &levelRace, &lottery,     &partners,  &ticketWheel};
	return model >= 1 && model <= int(std::size(kinds)) ? kinds[model - 1] : nullptr;
}

std::string createDate(Player& player) {
	return player.state["userData"].value("createDate", "");
}

json waitingIn(Players& players, Player& player) {
	json ids = json::array();
	for (auto& row : Calendar::activities()) {
		auto* kind = kindOf(row["model"]);
		if (!kind || !Calendar::isOpen(row, createDate(player))) continue;
		Event event(player, row);
		if (kind->isWaiting(players, event)) ids.push_back(event.id());
	}
	return ids;
}

json show(Players& players, Player& player, int id) {
	json answer {{"createDate", createDate(player)}};
	json row = id == theList ? json() : Calendar::activity(id);
	if (row.is_object()) {
		Event event(player, row);
		if (auto* kind = kindOf(event.model())) answer.update(kind->show(players, event));
	}
	// Looked up last, since showing an event can change what waits, as when a pupil agrees to be a
	// partner.
	answer["reddot"] = waitingIn(players, player);
	return answer;
}

json claim(Players& players, Player& player, const json& request) {
	json row = Calendar::activity(numberOf(request, "sid"));
	auto* kind = row.is_object() ? kindOf(row["model"]) : nullptr;
	if (!kind) return {{"code", BadRequest}};
	if (!Calendar::isOpen(row, createDate(player))) return {{"code", EventIsOver}};
	Event event(player, row);
	return kind->claim(players, event, request);
}

}  // namespace

// The row must be declared before the notes in Event, because id() already reads it here. The
// notes are a reference into the player's own, so changes stay with him after the Event is gone.
Event::Event(Player& player, json activity)
    : player(player), row(std::move(activity)), notes(player.notes("events")[std::to_string(id())]) {
	int64_t run = Calendar::runOf(row);
	// Another run replaces the whole page, including whatever the kind itself has kept there.
	if (!notes.is_object() || notes["run"] != run)
		notes = {{"run", run}, {"from", json::object()}, {"claimed", json::array()}};
}

int Event::sinceItBegan(const std::string& deed) {
	int done = player.timesDone(deed);
	json& from = notes["from"][deed];
	// The first question about a deed sets its starting point, with today's share still counted:
	// 40 done and 3 of them today give 37, so the answer is 3.
	if (!from.is_number()) from = done - player.timesToday(deed);
	return done - from.get<int>();
}

bool Event::hasClaimed(int reward) const {
	return std::ranges::find(notes["claimed"], json(reward)) != notes["claimed"].end();
}

std::vector<std::string> parts(const std::string& list, char separator) {
	std::vector<std::string> all;
	std::istringstream in(list);
	// A separator at the end adds no empty part, but two in a row do.
	for (std::string part; std::getline(in, part, separator);) all.push_back(part);
	return all;
}

std::string stateList(const std::vector<int>& states) {
	std::string text;
	for (int state : states) text += (text.empty() ? "" : ":") + std::to_string(state);
	return text;
}

json claimReward(Event& event, int reward, const std::vector<int>& states, const std::string& goods) {
	if (reward < 1 || reward > int(states.size())) return {{"code", BadRequest}};
	if (int state = states[size_t(reward - 1)]; state != Ready)
		return {{"code", state == Claimed ? HaveItAlready : NotYet}};
	// Marked as claimed before the goods are handed out, so the next request finds it Claimed.
	event.claim(reward);
	receive(event.player, goodsOf(goods));
	return json::object();
}

void addEventRoutes(DevServer& servers) {
	// The handlers below keep using this after the function has returned, so servers has to
	// outlive them.
	auto& players = servers.players;
	redDot(servers, "active", [&](Player& player) { return int(waitingIn(players, player).size()); });
	players.lobbyNews.push_back([](json& answer, Player& player) {
		json wheel = onlineReward(player);
		answer["Countdown"] = json::array({{{"CountdownTimes", wheel["timeslot"]}, {"ReceiveTimes", wheel["taken"]}}});
	});
	players.loginNews.push_back(
	    [](json& answer, Player& player) { answer["Countdown"] = json::array({onlineReward(player, true)}); });
	servers.http.route("/active", [&](auto& request, auto* player) {
		return show(players, *player, numberOf(request, "sid", theList));
	});
	servers.http.route("/activereward", [&](auto& request, auto* player) { return claim(players, *player, request); });
}
