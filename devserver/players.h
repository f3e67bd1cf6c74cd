#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <nlohmann/json.hpp>
#include <set>
#include <string>
#include <string_view>

// What somebody has done in the matches of one game type.
struct FightRecord {
	int total = 0, win = 0, lose = 0;
	int kills = 0, deaths = 0, assists = 0;
	int keepWin = 0, winsNow = 0;      // most in a row, and how many it is now
	int keepKills = 0, mostKills = 0;  // without a death; in one match
	int firstTime = 0;                 // seconds in the lead, all together
	int score = 0;                     // the best
	int keepTimeMax = 0, keepTimeMin = 0;
	int best = 0;  // times as the best of all
	int bestCombo = 0;
	std::string today;  // the day of what follows
	int todayScore = 0, todayTimes = 0;
	std::string dayBefore;  // the last one before that on which he played
	int dayBeforeScore = 0;
};

// Somebody who plays on the local servers.
struct Player {
	std::string uid, token;
	std::string deviceId;           // signs a guest in
	std::string account, password;  // of a registered one; the password as it came: its MD5
	std::string transferCode, transferPassword;
	bool hasName = false;
	nlohmann::json login;                                // what signing in answers beside uid and token
	nlohmann::json state;                                // what "/getdata" answers: answers/getdata.json at first
	std::set<int> guides;                                // finished tutorial steps
	std::map<int, FightRecord> fights;                   // by game type
	std::map<int, int> seasons;                          // the best league score in each: 202612
	std::map<std::string, int> done;                     // how often each API was asked with success
	std::set<std::string> follows;                       // uids
	int kill3 = 0, kill4 = 0, kill5 = 0, superStar = 0;  // what the kill feed shouted

	// What features remember about him, each under its name; saved, and never sent to anybody as it is. What is written
	// under today() is gone when the day ends.
	nlohmann::json& notes(const std::string& feature) { return kept[feature]; }
	nlohmann::json& today(const std::string& feature);
	nlohmann::json kept = nlohmann::json::object(), keptToday = nlohmann::json::object();

	// What he really did, for quests, liveness, achievements and events. A new kind is simply counted.
	// In fights: "fight" and "win" (also by game type: "win.1", "fight.33"), "kill", "assist", "best" of all, "crystal"
	// picked up and the "points" in them, spells "cast" and "spellhit", "crate" broken, "boss" hit, "flash", "combo" of
	// ten hits or more.
	// Elsewhere: "box", "buy", "exchange", "merchant", "spend.100043", "follow", "chat", "mail", "hero", "skin",
	// "collect", "lineup", "talent", "awaken", "quest", "liveness", "wheel", "signin".
	void did(const std::string& deed, int times = 1);
	int timesDone(const std::string& deed) const;  // ever
	int timesToday(const std::string& deed);
	std::map<std::string, int> deeds;

	std::string guideList() const;             // "2,3,4"
	int owned(int surface, int itemId) const;  // how many of an item
	void give(int surface, int itemId, int count);
};

// The running season of the league. Here it is the month.
int thisSeason();

// All players. The HTTP side and the socket side share them; whoever reads or
// changes one holds the lock.
class Players {
public:
	std::mutex lock;

	Player& create();
	Player* byToken(std::string_view token);
	Player* byUid(std::string_view uid);
	Player* byDevice(std::string_view deviceId);
	Player* byAccount(std::string_view account);
	Player* byTransferCode(std::string_view code);
	Player* byName(std::string_view nickname);
	std::string newToken(Player& player);  // the old one ends
	template <class Visit>
	void each(Visit visit) {
		for (auto& player : all) visit(*player);
	}

	// What features remember that is nobody's own, such as the chat; saved with the players.
	nlohmann::json& town(const std::string& feature) { return city[feature]; }

	nlohmann::json loginTemplate, stateTemplate;  // of a new player, who has the tutorial behind him
	void beginWithTutorial();                     // from now on new players are asked whether they want it

	// What "/getdata" tells of each feature: it writes its part into the answer, fresh every time. See menus/menus.h.
	std::vector<std::function<void(nlohmann::json& answer, Player& player)>> lobbyNews;
	std::vector<std::function<void(nlohmann::json& answer, Player& player)>> loginNews;  // the same for signing in

	// Those who play here find themselves again the next time. What has come into the templates since is new to them.
	// A damaged file is set aside under a name with the date. Throws when there is one that can't be read, or a link to
	// one that isn't there.
	void load(const std::string& file);
	void save(const std::string& file);  // if anything has changed, or the file is gone
	// Since the last try. What would change something is refused until the next one: it would be lost.
	std::atomic<bool> cantSave = false;

private:
	void read(const std::string& text);
	template <class Test>
	Player* find(Test test) {
		for (auto& player : all)
			if (test(*player)) return player.get();
		return nullptr;
	}
	std::vector<std::unique_ptr<Player>> all;
	nlohmann::json city = nlohmann::json::object();
	std::string saved;  // what the file says
};
