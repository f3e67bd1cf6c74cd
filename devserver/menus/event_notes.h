#pragma once

#include "devserver/ledger.h"
#include "devserver/menus/calendar.h"
#include "devserver/menus/menus.h"

// An event as one player finds it: its row of the table, and what the servers remember of him in this run of it. The
// next run begins with an empty page.
struct Event {
	Event(Player& player, nlohmann::json activity);

	int id() const { return row["id"]; }
	int model() const { return row["model"]; }
	std::string text(const char* column) const { return row.value(column, ""); }
	// How often he did it since this run began.
	int sinceItBegan(const std::string& deed);
	bool hasClaimed(int reward) const;
	void claim(int reward) { notes["claimed"].push_back(reward); }

	Player& player;
	nlohmann::json row;
	nlohmann::json& notes;
};

enum EventCode : int {
	UsedCode = 1040,
	UnknownCode = 1041,
	WheelRests = 1042,
	NoTickets = 1043,
	HasPartner = 1048,
	EventIsOver = 1049
};

// Each kind of event: what "/active" tells of it, what "/activereward" does, and whether something waits there.
struct EventKind {
	nlohmann::json (*show)(Players& players, Event& event);
	nlohmann::json (*claim)(Players& players, Event& event, const nlohmann::json& request);
	bool (*isWaiting)(Players& players, Event& event);
};
extern const EventKind giftCodes, onlineWheel, challenge, race, levelRace, lottery, partners, ticketWheel;

// --- what several kinds share ---

std::vector<std::string> parts(const std::string& list, char separator);  // none of an empty list
std::string stateList(const std::vector<int>& states);                    // "0:1:2"
// Hands out a reward of a list, if it is ready: code 200, or why not.
nlohmann::json claimReward(Event& event, int reward, const std::vector<int>& states, const std::string& goods);
