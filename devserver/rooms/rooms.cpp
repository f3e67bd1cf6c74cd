/*
 * Answers the area server's messages about waiting rooms: opening, joining, seating, dressing,
 * getting ready and starting the search for opponents. A route leads to an Impl method, which
 * changes rooms through Seats, and Seats tells the people inside. A party that is ready leaves its
 * room and goes through searchSoon to the Matchmaker, whose began callback then charges the entry.
 * Timers do the rest: friends accept and get ready, absent players lose their place, and the map
 * of whereabouts is renewed. That map has a lock for readers on other threads; rooms, lobbies and
 * searches have none and belong to the sockets' thread.
 */
#include "devserver/rooms/rooms.h"

#include <algorithm>

#include "devserver/clock.h"
#include "devserver/ledger.h"
#include "devserver/lineups.h"
#include "devserver/match/match.h"
#include "devserver/rooms/entries.h"
#include "devserver/rooms/matchmaker.h"
#include "devserver/rooms/neighbours.h"
#include "devserver/rooms/seats.h"
#include "devserver/tables.h"

using Json = SocketServers::Json;

namespace {

// Rows of the game's code table.
enum { Done = 200, RoomFull = 2001, NoRoom = 2002, AlreadyFighting = 2003, NotReady = 2004 };
using enum Whereabouts;

Json code(int code) {
	return {{"code", code}};
}

}  // namespace

struct Rooms::Impl {
	using News = Seats::News;

	Impl(SocketServers& sockets, Players& players, Matches& matches)
	    : sockets(sockets), players(players), matches(matches), seats(sockets), search(sockets, matches) {
		// Wraps a method as a route handler. A message that isn't an object, or comes without a
		// uid, is answered with NoRoom here, so the methods can read fields without checking
		// either.
		auto on = [&](const char* route, Json (Impl::*answer)(const Json&, const std::string&)) {
			sockets.handleFor(route, [this, answer](const Json& message, const std::string& uid) {
				return message.is_object() && !uid.empty() ? (this->*answer)(message, uid) : code(NoRoom);
			});
		};
		on("area.reloadHandler.reload", &Impl::reload);
		on("area.gloryHandler.enterRoom", &Impl::enterRoom);
		on("area.gloryHandler.leaveRoom", &Impl::leaveRoom);
		on("area.gloryHandler.exchange", &Impl::exchange);
		on("area.gloryHandler.switchFlag", &Impl::switchFlag);
		on("area.gloryHandler.skin", &Impl::wear);
		on("area.gloryHandler.prepare", &Impl::prepare);
		on("area.gloryHandler.match", &Impl::match);
		on("area.gloryHandler.getRoomMembers", &Impl::getRoomMembers);
		on("area.gloryHandler.leaveMatchRoom", &Impl::leaveMatchRoom);
		on("area.gloryHandler.invite", &Impl::invite);
		on("area.gloryHandler.invited", &Impl::invited);
		on("area.gloryHandler.send", &Impl::send);
		on("area.gloryHandler.ghost", &Impl::ghost);
		on("area.gloryHandler.catcher", &Impl::catcher);
		// Lets the search ask whether somebody is about to start this kind of duel, be it from a
		// room or from the lobby of a lone mode.
		search.isAwaited = [this](int type) {
			return std::ranges::any_of(seen, [&](auto& player) { return wouldStart(player.first) == type; });
		};
		// Payment happens here, when the search reports that it began, and not when somebody gets
		// ready. The earlier mayEnter checks take nothing, so giving up a room costs nothing.
		search.began = [this](const std::string& uid, int type) {
			change(uid, [&](Player& player) { return payEntry(player, type), true; });
		};
		sockets.onLeft([this](const std::string& uid) { wentOffline(uid); });
		// Fills the map once right away, so that whereabouts() has the neighbours before the first
		// 300 ms are over.
		noteWhereabouts();
		sockets.every(300, [this] { return noteWhereabouts(), true; });
	}

	// Builds a fresh Mage from the player's data under players.lock. An unknown uid gives a
	// default Mage that carries just the uid, so callers needn't handle a missing player.
	Mage mageOf(const std::string& uid) {
		std::lock_guard hold(players.lock);
		auto* player = players.byUid(uid);
		if (player) return Mage::of(*player);
		Mage stranger;
		stranger.uid = uid;
		return stranger;
	}

	// --- rooms ---

	WaitingRoom* roomOf(const std::string& uid, const Json& message) {  // when that is the one meant
		// The number comes from the client, so membership is checked as well: a number of somebody
		// else's room gives null. Callers rely on this when they dereference room->find(uid)
		// unchecked.
		WaitingRoom* room = seats.find(textOf(message, "roomNum"));
		return room && room->find(uid) ? room : nullptr;
	}

	// Keeps a player in one place at a time. Call it before he is given a new room or a lone
	// search; otherwise he would sit in two rooms, and Seats::roomOf would return whichever comes
	// first.
	void leaveEverything(const std::string& uid) {
		lobbies.erase(uid);
		seats.remove(uid);
		search.leave(uid);
	}

	Json enterRoom(const Json& message, const std::string& uid) {
		int type = numberOf(message, "type", 1);
		// Lone modes are entered through enterAlone and have no waiting room, and a mode without
		// seats couldn't hold even the host.
		if (auto& mode = Mode::of(type); mode.isLonely || !mode.seats) return code(NoRoom);
		if (matches.isFighting(uid)) return code(AlreadyFighting);
		leaveEverything(uid);
		std::string number = std::to_string(search.newNumber());
		seats.open(number, type, mageOf(uid));
		return {{"code", int(Done)}, {"roomNum", number}};
	}

	Json leaveRoom(const Json& message, const std::string& uid) {
		WaitingRoom* room = roomOf(uid, message);
		if (!room) return code(NoRoom);
		std::string other = textOf(message, "uid");
		if (other.empty() || other == uid) return seats.remove(uid), code(Done);
		// Removing somebody else is the host's right, and the other must sit in this same room.
		if (!room->find(uid)->isHost || !room->find(other)) return code(NoRoom);
		// Pushed separately because Seats::remove tells those who remain, and by then the removed
		// one is no longer among them.
		sockets.pushTo(other, "roomInfo", {{"type", int(News::Removed)}, {"info", {{"uid", other}}}});
		return seats.remove(other), code(Done);
	}

	Json exchange(const Json& message, const std::string& uid) {
		WaitingRoom* room = roomOf(uid, message);
		if (!room) return code(NoRoom);
		int to = numberOf(message, "order", -1);
		// Seats count from 0, so with 4 seats 0 to 3 pass and 4 is refused. A missing order
		// becomes -1 and is refused too, as is a seat that is taken, even by the player himself.
		if (to < 0 || to >= Mode::of(room->type).seats || std::ranges::count(room->mages, to, &Mage::seat))
			return code(RoomFull);
		seats.move(*room, *room->find(uid), to);
		return code(Done);
	}

	Json prepare(const Json& message, const std::string& uid) {
		WaitingRoom* room = roomOf(uid, message);
		if (!room) return code(NoRoom);
		// Type 1 means ready, and other values take readiness back. Withdrawing skips the two
		// checks below, so it works even when nothing can be saved or the coins are gone.
		bool ready = numberOf(message, "type") == 1;
		if (ready && players.cantSave) return code(CantSave);
		if (ready && !mayEnter(uid, room->type)) return code(NoCoins);
		seats.setReady(*room, *room->find(uid), ready);
		// Looks up the room again after a delay, since a room opened by a friend has no human host
		// to press start.
		lookAround(textOf(message, "roomNum"));
		return {{"code", int(Done)}, {"isReady", int(ready)}};
	}

	// --- what one wears: with a room number the others see it ---

	template <class Change>
	bool change(const std::string& uid, Change change) {
		std::lock_guard hold(players.lock);
		auto* player = players.byUid(uid);
		return player && change(*player);
	}

	Mage* dressAgain(WaitingRoom& room, const std::string& uid) {
		Mage& old = *room.find(uid);
		Mage mage = mageOf(uid);
		// Seat, group, host and readiness belong to the room and not to the player's data, so they
		// are carried over. Without this, a change of clothes would lose them, and the room could
		// be left without a host.
		mage.seat = old.seat, mage.group = old.group, mage.isHost = old.isHost, mage.isReady = old.isReady;
		return &(old = mage);
	}

	Json switchFlag(const Json& message, const std::string& uid) {
		int lineup = numberOf(message, "lineup");
		if (players.cantSave) return code(CantSave);
		if (!change(uid, [&](Player& player) { return use(player, lineup); })) return code(NotYours);
		// Runs after change has released players.lock, because dressAgain takes it again through
		// mageOf.
		if (WaitingRoom* room = roomOf(uid, message)) seats.tell(*room, News::Dressed, dressAgain(*room, uid)->json());
		return code(Done);
	}

	Json wear(const Json& message, const std::string& uid) {
		int skin = numberOf(message, "skin");
		if (players.cantSave) return code(CantSave);
		// The leading colons are needed: inside Impl, plain wear would find this method and not
		// the free function.
		if (!change(uid, [&](Player& player) { return ::wear(player, skin); })) return code(NotYours);
		if (WaitingRoom* room = roomOf(uid, message)) {
			seats.tell(*room, News::Skin, {{"uid", uid}, {"skin", dressAgain(*room, uid)->skin}});
		}
		return code(Done);
	}

	// --- looking for opponents ---

	Json match(const Json& message, const std::string& uid) {
		if (matches.isFighting(uid)) return code(AlreadyFighting);
		if (players.cantSave) return code(CantSave);
		// Practice needs no room: the player leaves wherever he is and searches alone, with the
		// value of "hard" passed on.
		if (message.contains("hard")) {
			leaveEverything(uid);
			return searchSoon(duel::Practice, {mageOf(uid)}, numberOf(message, "hard"));
		}
		WaitingRoom* room = roomOf(uid, message);
		if (!room || !room->find(uid)->isHost) return code(NoRoom);
		// The others answer for themselves through isReady, having passed mayEnter in prepare; the
		// host's entry is checked just below.
		for (auto& mage : room->mages)
			if (!mage.isHost && !mage.isReady) return code(NotReady);
		if (!mayEnter(uid, room->type)) return code(NoCoins);
		// Copied before close, which destroys the room. The party then lives on in the returned
		// vector.
		int type = room->type;
		return searchSoon(type, seats.close(textOf(message, "roomNum")));
	}

	// Behind the answer to the one who asked for it. Whoever asks twice in a breath searches once.
	Json searchSoon(int type, std::vector<Mage> party, int hard = 0) {
		sockets.later(0, [=, this] {
			// If two requests are queued, the second task takes the party out of the first one's
			// search before starting its own. Party and type are captured by value, since the room
			// is gone by then.
			for (auto& mage : party) search.leave(mage.uid);
			search.search(type, party, hard);
		});
		return code(Done);
	}

	Json getRoomMembers(const Json& message, const std::string&) {
		return {{"code", int(Done)}, {"user", search.members(textOf(message, "roomNum"))}};
	}

	// Whoever gives up an earlier search late may have begun the next one.
	Json leaveMatchRoom(const Json& message, const std::string& uid) {
		auto matching = search.reload(uid);
		bool isMeant = matching && (*matching)["roomNum"] == textOf(message, "roomNum");
		// If the search has turned into a fight in the meantime, the answer is AlreadyFighting,
		// and the fight goes on.
		return code(isMeant && search.leave(uid) ? Done : matches.isFighting(uid) ? AlreadyFighting : NoRoom);
	}

	// A word to the others of a fight. Rooms have no chat of their own.
	Json send(const Json& message, const std::string& uid) { return code(matches.chat(uid, message) ? Done : NoRoom); }

	bool mayEnter(const std::string& uid, int type) {
		return change(uid, [&](Player& player) { return canEnter(player, type); });
	}

	// The modes that one enters alone.
	Json ghost(const Json& message, const std::string& uid) { return enterAlone(duel::GhostCabin, message, uid); }
	Json catcher(const Json& message, const std::string& uid) { return enterAlone(duel::LastLight, message, uid); }

	Json enterAlone(int type, const Json& message, const std::string& uid) {
		constexpr int start = 2;
		int times = 0;
		// Read before a start is queued, so the answer gives the entries before this one. An
		// unknown player stops here.
		if (!change(uid, [&](Player& player) { return times = entriesToday(player, type), true; })) return code(NoRoom);
		if (numberOf(message, "type") == start) {
			if (matches.isFighting(uid)) return code(AlreadyFighting);
			if (players.cantSave) return code(CantSave);
			if (!mayEnter(uid, type)) return code(NoCoins);
			leaveEverything(uid);
			searchSoon(type, {mageOf(uid)});
		} else if (whereIs(uid) == Free)
			lobbies[uid] = type;
		return {{"code", int(Done)}, {"times", std::to_string(times)}};
	}

	// --- friends ---

	Json invite(const Json& message, const std::string& uid) {
		std::string number = textOf(message, "roomNum"), friendUid = textOf(message, "uid");
		WaitingRoom* room = roomOf(uid, message);
		if (!room) return code(NoRoom);
		if (room->isFull()) return code(RoomFull);
		if (auto* friendly = neighbour(friendUid)) {
			// A busy friend simply doesn't come; the answer is Done all the same. The pointer is
			// kept until the timer fires, so the neighbours must not move in memory.
			if (isFree(*friendly))
				sockets.later(pace.friendly, [this, number, friendly] { accept(number, *friendly); });
			return code(Done);
		}
		sendInvitation(friendUid, number, *room, *room->find(uid));
		return code(Done);
	}

	void sendInvitation(const std::string& to, const std::string& number, const WaitingRoom& room, const Mage& from) {
		sockets.pushTo(to, "invite",
		               {{"roomNum", number},
		                {"uid", from.uid},
		                {"nickname", from.nickname},
		                {"head", from.head},
		                {"type", room.type}});
	}

	// Pupils, too, may sit in a room already, or fight.
	bool isFree(const Neighbour& friendly) { return whereIs(friendly.mage.uid, friendly.whereabouts) == Free; }

	void accept(const std::string& number, const Neighbour& friendly) {
		WaitingRoom* room = seats.find(number);
		// All is checked again, because during the delay the room may have closed or filled, or
		// the friend found another. With the default pace he sits down after 1400 ms and is ready
		// after 2800.
		if (!room || room->isFull() || !isFree(friendly)) return;
		seats.add(*room, friendly.mage);
		sockets.later(pace.friendly, [this, number, uid = friendly.mage.uid] {
			WaitingRoom* room = seats.find(number);
			if (Mage* mage = room ? room->find(uid) : nullptr) seats.setReady(*room, *mage, true);
		});
	}

	Json invited(const Json& message, const std::string& uid) {
		std::string number = textOf(message, "roomNum");
		if (matches.isFighting(uid)) return code(AlreadyFighting);
		WaitingRoom* room = seats.find(number);
		if (!room) room = openAgain(number, textOf(message, "uid"));
		if (!room) return code(NoRoom);
		if (room->isFull() && !room->find(uid)) return code(RoomFull);
		// Someone already in this room stays seated; leaving first could close it if he is its
		// last human. Leaving another room doesn't disturb the pointer, as a std::map keeps its
		// other entries in place.
		if (seats.roomOf(uid) != room) leaveEverything(uid);
		Json others = Json::array();
		for (auto& mage : room->mages)
			if (mage.uid != uid) others.push_back(mage.json());
		if (!room->find(uid)) seats.add(*room, mageOf(uid));
		sockets.later(0, [this, uid, number] {  // behind the answer
			if (WaitingRoom* room = seats.find(number)) seats.tellMoves(*room, uid);
		});
		return {{"code", int(Done)}, {"user", others}};
	}

	// A pupil doesn't wait for ever, but his invitation may still be read. He is back at once if he can.
	WaitingRoom* openAgain(const std::string& number, const std::string& by) {
		auto* friendly = neighbour(by);
		auto asked = lastRooms.find(by);
		// Reopens just the last room this friend asked somebody into, so an older invitation
		// fails, as does one from a friend who is busy now.
		if (!friendly || !isFree(*friendly) || asked == lastRooms.end() || asked->second != number) return nullptr;
		seats.open(number, duel::League, friendly->mage);
		return seats.find(number);
	}

	// Friends leave a newcomer to his lessons, as the lobby does with its pop-ups.
	bool isLearning(const std::string& uid) {
		constexpr int popUpsSince = 43;
		std::lock_guard hold(players.lock);
		auto* player = players.byUid(uid);
		return player && player->login.value("isguide", 0) != 1 &&
		       player->login.value("guide", 0) < designRow("val_num", popUpsSince)->value("num", 0);
	}
	// A friend opens a room, asks, and begins once the player is ready.
	void inviteFromFriend(const std::string& uid) {
		auto& all = neighbours();
		for (size_t i = 0; i < all.size(); ++i) {
			// Takes turns, starting behind the friend who asked last. If nextFriend is 5 and
			// friends 5 and 6 are busy, i reaches 2, friend 7 asks, and nextFriend becomes 8.
			auto& friendly = all[(nextFriend + i) % all.size()];
			if (!isFree(friendly)) continue;
			nextFriend += i + 1;
			std::string number = lastRooms[friendly.mage.uid] = std::to_string(search.newNumber());
			seats.open(number, duel::League, friendly.mage);
			sendInvitation(uid, number, *seats.find(number), friendly.mage);
			sockets.later(pace.patience, [this, number] {
				// Closes the room if no human has come. Once one has joined, the room is left
				// alone.
				if (WaitingRoom* room = seats.find(number); room && room->isDeserted()) seats.close(number);
			});
			return;
		}
	}
	void lookAround(const std::string& number) {
		sockets.later(pace.friendly, [this, number] {
			WaitingRoom* room = seats.find(number);
			if (!room) return;
			// A room has a host for as long as it exists: open sets one and remove passes the role
			// on. That is why the result is used without comparing it to the end.
			auto host = std::ranges::find(room->mages, true, &Mage::isHost);
			if (!host->isBot || !std::ranges::all_of(room->mages, &Mage::isReady)) return;
			int type = room->type;
			search.search(type, seats.close(number));
		});
	}

	// --- coming and going ---

	Json reload(const Json&, const std::string& uid) {
		// Whoever has signed in anew stands in the lobby; a mere reconnection finds its seat.
		std::string token;
		change(uid, [&](Player& player) { return token = player.token, true; });
		// Stores the new token and compares it with the one before. If they are equal, it is a
		// reconnection and the seat stays. A search isn't ended in either case, so it can be
		// reported below.
		if (std::exchange(seen[uid], token) != token) {
			seats.remove(uid);
			lobbies.erase(uid);
		}
		Json answer {{"code", int(Done)}, {"utcMs", std::to_string(ServerClock::now())}, {"type", 1}};
		// A fight comes first and replaces the whole answer; a search merely adds its fields to
		// it.
		if (auto fight = matches.reload(uid)) return *fight;
		if (auto matching = search.reload(uid)) {
			answer["type"] = 2;
			answer.update(*matching);
		}
		return answer;
	}

	// The seat waits a while: most come back.
	void wentOffline(const std::string& uid) {
		sockets.later(pace.patience, [this, uid] {
			if (!sockets.isOnline(uid)) leaveEverything(uid);
		});
	}

	// The kind of duel whose start button he has before him; 0 for none.
	int wouldStart(const std::string& uid) {
		// The connection is checked first, because a seat outlives it by pace.patience and nobody
		// offline can press start.
		auto where = sockets.isOnline(uid) ? whereIs(uid) : Offline;
		if (where == InRoom) return seats.roomOf(uid)->type;
		auto lobby = lobbies.find(uid);
		return where == Free && lobby != lobbies.end() ? lobby->second : 0;
	}

	// The order decides when several hold: a fight outranks a search, and a search a seat. The
	// last argument is what counts if none holds, which lets a neighbour be busy on his own
	// account.
	Whereabouts whereIs(const std::string& uid, Whereabouts otherwise = Free) {
		return matches.isFighting(uid)   ? Fighting
		       : search.isSearching(uid) ? Searching
		       : seats.roomOf(uid)       ? InRoom
		                                 : otherwise;
	}
	void noteWhereabouts() {
		std::map<std::string, Whereabouts> now;
		for (auto& [uid, token] : seen) now[uid] = sockets.isOnline(uid) ? whereIs(uid) : Offline;
		for (auto& friendly : neighbours()) now[friendly.mage.uid] = whereIs(friendly.mage.uid, friendly.whereabouts);
		// The map is built before the lock is taken, so readers wait for no more than the move.
		std::lock_guard hold(lock);
		places = std::move(now);
	}

	SocketServers& sockets;
	Players& players;
	Matches& matches;
	Seats seats;
	Matchmaker search;
	Pace pace;
	std::map<std::string, std::string> seen;  // who has been here, and with which token
	std::map<std::string, int> lobbies;       // who has gone to one where a kind of duel begins that one enters alone
	size_t nextFriend = 0;
	std::map<std::string, std::string> lastRooms;  // into which the pupils have asked somebody

	std::mutex lock;  // of what others ask for
	std::map<std::string, Whereabouts> places;
};

Rooms::Rooms(SocketServers& sockets, Players& players, Matches& matches) : impl(new Impl(sockets, players, matches)) {}
// Defined here, where Impl is complete, because unique_ptr needs the full type to delete it.
Rooms::~Rooms() = default;

void Rooms::setPace(Pace pace) {
	// Timers that are already running keep their old delay; the new one counts from the next that
	// is set.
	impl->pace = pace;
	impl->search.pace = pace.newcomer;
	impl->search.breath = pace.start;
}

void Rooms::liven(int everyMs) {
	impl->sockets.every(everyMs, [this] {
		for (auto& [uid, token] : impl->seen)
			if (impl->sockets.isOnline(uid) && impl->whereIs(uid) == Free && !impl->isLearning(uid))
				impl->inviteFromFriend(uid);
		return true;
	});
}

void Rooms::inviteFromFriend(const std::string& uid) {
	// Goes through the sockets' queue, so that the rooms are touched on their own thread whoever
	// calls.
	impl->sockets.later(0, [this, uid] { impl->inviteFromFriend(uid); });
}

std::map<std::string, Whereabouts> Rooms::whereabouts() const {
	std::lock_guard hold(impl->lock);
	return impl->places;
}
