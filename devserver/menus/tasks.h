#pragma once

#include "devserver/players.h"

// What quests, liveness tasks, achievements and the next steps count: the deed behind the number that their tables
// give. See Player::did().
enum class Task {
	Fight = 1,
	Win,
	Kill,
	Assist,
	Best,
	Box,
	Buy,
	Follow,
	Chat,
	LastLight,
	SignIn,
	Spend,
	LeagueFight,
	LeagueWin,
	Lineup,
	Wheel,
	Fire,
	Talent
};

inline std::string deedOf(int task) {
	static const std::map<Task, const char*> deeds {{Task::Fight, "fight"},
	                                                {Task::Win, "win"},
	                                                {Task::Kill, "kill"},
	                                                {Task::Assist, "assist"},
	                                                {Task::Best, "best"},
	                                                {Task::Box, "box"},
	                                                {Task::Buy, "buy"},
	                                                {Task::Follow, "follow"},
	                                                {Task::Chat, "chat"},
	                                                {Task::SignIn, "signin"},
	                                                {Task::Spend, "spend.100043"},
	                                                {Task::LastLight, "fight.33"},
	                                                {Task::LeagueFight, "fight.1"},
	                                                {Task::LeagueWin, "win.1"},
	                                                {Task::Lineup, "lineup"},
	                                                {Task::Wheel, "wheel"},
	                                                {Task::Fire, "liveness"},
	                                                {Task::Talent, "talent"}};
	auto found = deeds.find(Task(task));
	return found == deeds.end() ? "" : found->second;
}

// How many rewards and free cards wait on the quest page.
int waitingQuests(Player& player);
// Adds to what "/getdata" answers: the day's fire, and how much waits on the pages of quests and tasks.
void addTaskNews(Player& player, nlohmann::json& state);

// Whether a list of ids that a player's notes keep has this one, and putting it there.
inline bool isNoted(const nlohmann::json& list, int id) {
	return list.is_array() && std::find(list.begin(), list.end(), id) != list.end();
}
inline void note(nlohmann::json& list, int id) {
	if (!list.is_array()) list = nlohmann::json::array();
	list.push_back(id);
}
