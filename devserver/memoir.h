#pragma once

#include "devserver/players.h"

// What the player has lived through with each of his heroes: the memoir's statistics, and the diary whose pages open
// with it.
void remember(Player& player, int hero, int gameType, const nlohmann::json& own);  // his line of a match's result

nlohmann::json statisticsOf(const Player& player, int hero);  // one for the memoir; none before the first fight
nlohmann::json diaryOf(const Player& player, int hero);       // {"hold": 7, "finish": "1,2"}
// Hands out what a page of the diary brings, 1 to 6, or the outfit at its end, 99. A code, and the reward if it is 200.
int takePage(Player& player, int hero, int page, std::string& reward);
nlohmann::json heroesWithNews(const Player& player);  // in whose diaries something waits
