/*
 * Pairs two players, or a player and a pupil, for one run of an event and rewards the duels they
 * fight as a pair. Both show and claim work through a Side, which reads and changes a player's
 * page of notes, and withSideOf opens the same view of another player, so that joining and parting
 * reach both ends. Counting rests on the fight total noted at joining; parting moves the common
 * count into "earlier", where it still helps towards rewards.
 */
#include <algorithm>

#include "devserver/clock.h"
#include "devserver/menus/event_notes.h"
#include "devserver/menus/people.h"
#include "devserver/rooms/neighbours.h"

using json = nlohmann::json;

// Two who fight as partners for some days: their duels count together. Players ask each other, and the pupils of the
// College gladly join whoever plays alone.
namespace {

constexpr int64_t untilAPupilAgrees = 4'000, untilAPupilFights = 20 * ServerClock::minute;

// A player's side of it, in his notes: {"partner": uid, "since": ms, "asked": {uid: ms}}, and in "earlier" the duels
// with those he has parted from.
struct Side {
	explicit Side(Event& event) : event(event), notes(event.notes) {
		// Event empties the page when a new run begins, so a missing "asked" means that this run
		// has no partner yet.
		if (!notes.contains("asked"))
			notes.update({{"partner", ""}, {"since", 0}, {"before", 0}, {"asked", json::object()}});
	}
	std::string partner() const { return notes["partner"]; }
	bool isFree() const { return partner().empty(); }
	bool hasAsked(const std::string& uid) const { return notes["asked"].contains(uid); }

	void join(const std::string& uid) {
		notes["partner"] = uid;
		notes["since"] = ServerClock::now();
		// Duels fought before joining must not count: whoever joins at 40 and now stands at 43 has
		// 3.
		notes["before"] = event.player.timesDone("fight");
		notes["asked"] = json::object();
	}
	// The common count comes from the caller, because fights() falls to 0 once the partner is
	// cleared.
	void part(int duelsTogether) {
		notes["earlier"] = earlier() + duelsTogether;
		notes["partner"] = "";
	}
	int earlier() const { return notes.value("earlier", 0); }
	int fights() const { return isFree() ? 0 : event.player.timesDone("fight") - notes["before"].get<int>(); }

	Event& event;
	json& notes;
};

template <class Do>
void withSideOf(Players& players, const std::string& uid, const Event& event, Do run) {
	// For the player himself or an unknown uid nothing runs, so callers set their fallback result
	// beforehand.
	Player* other = players.byUid(uid);
	if (!other || other == &event.player) return;
	Event theirs(*other, event.row);
	Side side(theirs);
	run(side);
}

bool canBeAsked(Players& players, const std::string& uid, const Event& event) {
	if (neighbour(uid)) return true;
	bool isFree = false;
	withSideOf(players, uid, event, [&](Side& other) { isFree = other.event.player.hasName && other.isFree(); });
	return isFree;
}

// Nothing wakes a pupil up: he agrees when show next runs, at least four seconds after being
// asked. Once one has joined, isFree() turns the others away.
void letPupilsAnswer(Side& side) {
	const json asked = side.notes["asked"];  // joining forgets whom he has asked
	for (auto& [uid, when] : asked.items())
		if (side.isFree() && neighbour(uid) && ServerClock::now() - when.get<int64_t>() >= untilAPupilAgrees)
			side.join(uid);
}

int duelsTogether(Players& players, Event& event) {
	Side side(event);
	if (side.isFree()) return 0;
	int theirs = 0;
	// A pupil adds a duel for every full 20 minutes, up to the player's own number. After 50
	// minutes and 3 own duels that is min(3, 2) = 2, so 5 together.
	if (neighbour(side.partner()))  // who gladly helps, but doesn't do it all alone
		theirs =
		    std::min(side.fights(), int((ServerClock::now() - side.notes["since"].get<int64_t>()) / untilAPupilFights));
	withSideOf(players, side.partner(), event, [&](Side& other) { theirs = other.fights(); });
	return side.fights() + theirs;
}

int allDuels(Players& players, Event& event) {
	return Side(event).earlier() + duelsTogether(players, event);
}

std::vector<int> statesOf(Players& players, Event& event) {
	int done = allDuels(players, event);
	std::vector<int> states;
	for (auto& row : parts(event.text("reward"), ','))
		states.push_back(stateOf(done >= std::atoi(row.c_str()), event.hasClaimed(int(states.size()) + 1)));
	return states;
}

// Players who have asked him, and the pupil whose name comes up first.
std::vector<std::string> whoAsks(Players& players, Event& event) {
	std::vector<std::string> uids;
	players.each([&](Player& other) {
		withSideOf(players, other.uid, event, [&](Side& side) {
			if (side.isFree() && side.hasAsked(event.player.uid)) uids.push_back(other.uid);
		});
	});
	auto& pupils = neighbours();
	// The uid chooses, so the same pupil comes up as long as the list is unchanged: 100005 with 4
	// pupils gives index 1.
	if (!pupils.empty()) uids.push_back(pupils[size_t(std::atoi(event.player.uid.c_str())) % pupils.size()].mage.uid);
	return uids;
}

json cardOf(const Mage& mage) {
	return {{"uid", mage.uid},
	        {"head", mage.head},
	        {"nickname", mage.nickname},
	        {"gender", mage.gender},
	        {"section", mage.mmr}};
}

json show(Players& players, Event& event) {
	Side side(event);
	// Comes first, so that a pupil who agrees just now already appears as the partner in this
	// answer.
	letPupilsAnswer(side);
	json answer {{"information", json::array({cardOf(Mage::of(event.player))})},
	             {"count", allDuels(players, event)},
	             {"Companions", stateList(statesOf(players, event))},
	             {"Partner", json::array()}};
	if (!side.isFree()) {
		answer["Partner"].push_back(cardOf(personOf(players, side.partner()).mage));
		return answer;
	}
	json free = json::array(), asking = json::array();
	auto offer = [&](const std::string& uid) {
		constexpr int notAsked = 1, asked = 2;
		json card = cardOf(personOf(players, uid).mage);
		card["echoFans"] = side.hasAsked(uid) ? asked : notAsked;
		free.push_back(card);
	};
	players.each([&](Player& other) {
		if (canBeAsked(players, other.uid, event)) offer(other.uid);
	});
	for (auto& pupil : neighbours()) offer(pupil.mage.uid);
	for (auto& uid : whoAsks(players, event)) asking.push_back(cardOf(personOf(players, uid).mage));
	answer.update({{"Invitation", free}, {"beInvited", asking}});
	return answer;
}

json claim(Players& players, Event& event, const json& request) {
	// The order is the meaning of "listid": 0 is Reward, 1 Ask, 2 Accept, 3 Part.
	enum Wish { Reward, Ask, Accept, Part };
	Side side(event);
	std::string uid = textOf(request, "uid");
	switch (numberOf(request, "listid")) {
		case Reward: {
			auto rows = parts(event.text("reward"), ',');
			int id = numberOf(request, "id");
			std::string goods;
			// The need before the first colon is cut off: "100:1:100043:300" becomes
			// "1:100043:300;". A wrong id leaves goods empty, and claimReward refuses it because
			// there is one state per row.
			if (id >= 1 && id <= int(rows.size()))
				for (auto& entry : parts(rows[size_t(id - 1)], ';')) goods += entry.substr(entry.find(':') + 1) + ";";
			return claimReward(event, id, statesOf(players, event), goods);
		}
		case Ask:
			if (!side.isFree() || !canBeAsked(players, uid, event)) return {{"code", HasPartner}};
			// Asking a pupil again overwrites the time, so his four seconds start anew.
			side.notes["asked"][uid] = ServerClock::now();
			return json::object();
		case Accept: {
			auto asking = whoAsks(players, event);
			if (!side.isFree() || std::ranges::find(asking, uid) == asking.end()) return {{"code", HasPartner}};
			side.join(uid);
			withSideOf(players, uid, event, [&](Side& other) { other.join(event.player.uid); });
			return json::object();
		}
		case Part: {
			// Must be counted before either side parts, so that both keep the same number.
			int done = duelsTogether(players, event);
			withSideOf(players, side.partner(), event, [&](Side& other) {
				if (other.partner() == event.player.uid) other.part(done);
			});
			side.part(done);
			return json::object();
		}
	}
	return {{"code", BadRequest}};
}

bool isWaiting(Players& players, Event& event) {
	return std::ranges::count(statesOf(players, event), Ready) > 0;
}

}  // namespace

const EventKind partners {show, claim, isWaiting};
