/*
 * Brings parties together in gatherings and hands each full one over as a match. search() finds or
 * opens a gathering, fill() adds bots at intervals until no place is empty, and beginSoon() waits
 * a moment before begin() starts the match. Between these steps players may come, when bots give
 * way to them, or leave, when filling starts again. The timers therefore remember only the number
 * and look the gathering up anew, as it may have begun or been dropped by then.
 */
#include "devserver/rooms/matchmaker.h"

#include <algorithm>

#include "devserver/rooms/neighbours.h"
#include "framework/utils/text.h"

const Mode& Mode::of(int type) {
	static constexpr Mode modes[] = {
	    {.type = 1, .teams = 3, .perTeam = 3, .seats = 3},
	    {.type = 2, .teams = 3, .perTeam = 3, .seats = 3, .isPrivate = true},
	    {.type = 3, .teams = 3, .perTeam = 3, .seats = 3},
	    {.type = 4, .teams = 3, .perTeam = 3, .seats = 3},
	    {.type = 5, .teams = 3, .perTeam = 3, .seats = 3},
	    {.type = 25, .teams = 3, .perTeam = 3, .seats = 3, .isPrivate = true},
	    {.type = 29, .teams = 2, .perTeam = 3, .seats = 3},
	    {.type = 30, .teams = 2, .perTeam = 6, .seats = 6},
	    {.type = 31, .teams = 2, .perTeam = 9, .seats = 9},
	    {.type = 32, .teams = 2, .perTeam = 5, .seats = 10, .isPrivate = true},
	    {.type = 33, .teams = 3, .perTeam = 3, .seats = 1, .isLonely = true},
	};
	static constexpr Mode none {};
	for (auto& mode : modes)
		if (mode.type == type) return mode;
	return none;
}

// Counts bots too, unlike playersIn(): this one tells how full a team is, the other whether
// strangers are in it.
static size_t sizeOf(const std::vector<Mage>& mages, int team) {
	return size_t(std::ranges::count(mages, team, &Mage::group));
}

static size_t playersIn(const std::vector<Mage>& mages, int team) {
	return size_t(std::ranges::count_if(mages, [&](auto& mage) { return mage.group == team && !mage.isBot; }));
}

// One with a team that no player from elsewhere is in; loners stand next to anybody.
Matchmaker::Place Matchmaker::placeFor(int type, size_t party) {
	auto& mode = Mode::of(type);
	for (auto& [number, gathering] : gatherings) {
		if (mode.isPrivate || gathering.type != type) continue;
		for (int team = 1; team <= mode.teams; ++team) {
			size_t there = playersIn(gathering.mages, team);
			// With three to a team, loners fit where one or two players stand, but a party of two
			// doesn't fit beside two. In the other modes a single player from elsewhere closes the
			// team.
			if (mode.isLonely ? there + party <= size_t(mode.perTeam) : there == 0) return {number, team};
		}
	}
	std::string number = std::to_string(newNumber());
	// The gathering is opened here already, still without mages; search() knows by this that it is
	// new.
	gatherings[number].type = type;
	return {number, 1};
}

// People from the city go where players come.
void Matchmaker::makeRoom(Gathering& gathering, int team, size_t party) {
	size_t places = size_t(Mode::of(gathering.type).perTeam);
	// With three bots in a team of three, a party of two sends two of them away: 3 + 2 and 2 + 2
	// are too many, 1 + 2 fits.
	while (sizeOf(gathering.mages, team) + party > places) {
		auto bot = std::ranges::find_if(gathering.mages, [&](auto& mage) { return mage.group == team && mage.isBot; });
		if (bot == gathering.mages.end()) return;
		// Copied, because the bot is gone by the time the others are told.
		std::string uid = bot->uid;
		gathering.mages.erase(bot);
		tell(gathering, 2, {{"uid", uid}});
	}
}

void Matchmaker::search(int type, std::vector<Mage> party, int hard) {
	auto& mode = Mode::of(type);
	// True for type 32, where one room of 10 holds two teams of 5.
	bool bothTeams = mode.seats > mode.perTeam;
	auto [number, team] = placeFor(type, party.size());
	Gathering& gathering = gatherings[number];
	bool isNew = gathering.mages.empty();
	if (!isNew) makeRoom(gathering, team, party.size());
	Json news = Json::array();
	for (auto& mage : party) {
		if (!bothTeams) mage.group = team;
		news.push_back(mage.json());
	}
	// Told before the party is added, so only those who were there already hear of it. The party
	// gets "match" with its number instead.
	tell(gathering, 1, news);
	// The party that came last decides this for the whole gathering.
	gathering.hard = hard;
	gathering.mages.insert(gathering.mages.end(), party.begin(), party.end());
	for (auto& mage : party) sockets.pushTo(mage.uid, "match", {{"roomNum", number}, {"group", mage.group}});
	// Only for a new one: an older one that isn't full has its timer running, and a second would
	// fill it twice as fast.
	if (isNew) sockets.later(pace * 2, [this, number = number] { fill(number); });
	// Newcomers took the places of bots, so it is still full. The wait starts over to give them
	// their moment too.
	if (gathering.isFull) beginSoon(number);
}

// Among bots neither word comes twice, as long as there are others.
static bool isNameTaken(const std::vector<Mage>& mages, const std::string& name, bool eachWord) {
	auto words = splitText(name, ' ');
	return std::ranges::any_of(mages, [&](auto& mage) {
		if (mage.nickname == name) return true;
		// Players choose their names freely, so only an equal whole name counts with them.
		if (!eachWord || !mage.isBot) return false;
		auto others = splitText(mage.nickname, ' ');
		return std::ranges::any_of(words, [&](auto word) { return std::ranges::count(others, word) > 0; });
	});
}

// One or two of the city's people at a time, wherever the fewest are.
void Matchmaker::fill(const std::string& number) {
	auto found = gatherings.find(number);
	// A timer may come late: the match has begun, everybody has left, or the last place is taken.
	if (found == gatherings.end() || found->second.isFull) return;
	Gathering& gathering = found->second;
	constexpr int patience = 200;  // while looking for a name
	auto& mode = Mode::of(gathering.type);
	Json news = Json::array();
	size_t places = size_t(mode.teams * mode.perTeam);
	// Above 9 places two come at a time. Otherwise an even number of mages brings one and an odd
	// number two, as far as there is room.
	for (size_t i = places > 9 ? 2 : 1 + gathering.mages.size() % 2; i > 0 && gathering.mages.size() < places; --i) {
		int team = 1;
		// Among equally small teams the first gets the bot.
		for (int other = 2; other <= mode.teams; ++other)
			if (sizeOf(gathering.mages, other) < sizeOf(gathering.mages, team)) team = other;
		Mage bot;
		int tries = 0;
		do bot = Mage::of(matches.bot(team));
		while (isNameTaken(gathering.mages, bot.nickname, ++tries < patience));
		// A running number of its own, so that no two bots share a uid and makeRoom() can say
		// which one goes.
		bot.uid = std::to_string(++lastBot);
		bot.group = team;
		bot.isBot = bot.isReady = true;
		news.push_back(bot.json());
		gathering.mages.push_back(std::move(bot));
	}
	if (!news.empty()) tell(gathering, 1, news);
	gathering.isFull = gathering.mages.size() >= places;
	if (gathering.isFull)
		beginSoon(number);
	else
		sockets.later(pace, [this, number] { fill(number); });
}

void Matchmaker::beginSoon(const std::string& number, bool hasAsked) {
	constexpr int longer = 6;  // so that two at one desk meet, who can't press their buttons at once
	// Every call raises the count, which outdates the timers set before: somebody who joins during
	// the wait postpones the start instead of causing two.
	sockets.later(hasAsked ? breath * longer : breath, [this, number, hasAsked, call = ++gatherings[number].calls] {
		auto found = gatherings.find(number);
		if (found == gatherings.end() || found->second.calls != call) return;
		int type = found->second.type;
		// Asks once only. If somebody is awaited, the second wait is 6 * 900 = 5400 ms unless
		// breath was changed, and then it begins in any case.
		if (!hasAsked && !Mode::of(type).isPrivate && isAwaited && isAwaited(type)) return beginSoon(number, true);
		begin(number);
	});
}

void Matchmaker::begin(const std::string& number) {
	auto found = gatherings.find(number);
	if (!found->second.isFull) return;  // somebody has left: it is being filled again
	// Taken out of the map before anybody is told, so from here on leave() and isSearching() are
	// false. The number must not be a reference to the map's own key, as it is still needed after
	// the erasing.
	Gathering gathering = std::move(found->second);
	gatherings.erase(found);
	MatchPlan plan {.roomNum = number, .type = gathering.type, .hard = gathering.hard};
	for (int place = 1; auto& mage : gathering.mages) {
		plan.fighters.push_back(mage.fighter());
		if (!mage.isBot && began) began(mage.uid, gathering.type);
		// Until now the teams only said where loners stand. For the fight each gets a group of his
		// own, 1 to 9.
		if (Mode::of(gathering.type).isLonely) plan.fighters.back().group = place++;
	}
	matches.start(std::move(plan));
}

bool Matchmaker::isSearching(const std::string& uid) const {
	return reload(uid).has_value();
}

std::optional<Matchmaker::Json> Matchmaker::reload(const std::string& uid) const {
	for (auto& [number, gathering] : gatherings)
		for (auto& mage : gathering.mages)
			if (mage.uid == uid) return Json {{"roomNum", number}, {"group", mage.group}, {"gameType", gathering.type}};
	return std::nullopt;
}

bool Matchmaker::leave(const std::string& uid) {
	for (auto& [number, gathering] : gatherings) {
		if (!std::erase_if(gathering.mages, [&](auto& mage) { return mage.uid == uid; })) continue;
		// With only bots left there is nobody to play for. Timers still waiting find nothing and
		// stop. The loop has to end here, since its place in the map is gone.
		if (std::ranges::all_of(gathering.mages, &Mage::isBot)) return gatherings.erase(number), true;
		tell(gathering, 2, {{"uid", uid}});
		// fill() stops calling itself once all places are taken, so it has to be started again.
		// Clearing isFull also makes a start that is already on its way turn back.
		if (gathering.isFull) {
			gathering.isFull = false;
			sockets.later(pace, [this, number = number] { fill(number); });
		}
		return true;
	}
	return false;
}

Matchmaker::Json Matchmaker::members(const std::string& roomNum) const {
	Json list = Json::array();
	if (auto found = gatherings.find(roomNum); found != gatherings.end())
		for (auto& mage : found->second.mages) list.push_back(mage.json());
	return list;
}

void Matchmaker::tell(const Gathering& gathering, int type, const Json& info) {
	// Bots have no connection to push to.
	for (auto& mage : gathering.mages)
		if (!mage.isBot) sockets.pushTo(mage.uid, "gloryAdd", {{"type", type}, {"info", info}});
}
