#include "devserver/rooms/rooms.h"

#include <algorithm>
#include <set>

#include "devserver/clock.h"
#include "devserver/ledger.h"
#include "devserver/lineups.h"
#include "devserver/rooms/matchmaker.h"
#include "devserver/rooms/neighbours.h"
#include "devserver/tables.h"

using Json = SocketServers::Json;

namespace {

// Rows of the game's code table.
enum { Done = 200, RoomFull = 2001, NoRoom = 2002, AlreadyFighting = 2003, NotReady = 2004 };
enum class News { Joined = 1, NewHost = 2, Left = 3, Ready = 4, Dressed = 5, Skin = 6, Removed = 7 };  // "roomInfo"
constexpr int seatMove = 3;  // "gloryAdd"

// Numbers come as numbers or as their digits.
int number(const Json& message, const char* key, int missing = 0) {
	auto value = message.find(key);
	if (value == message.end()) return missing;
	return value->is_number() ? value->get<int>() : value->is_string() ? std::atoi(value->get<std::string>().c_str()) : missing;
}
std::string text(const Json& message, const char* key) {
	auto value = message.find(key);
	if (value == message.end()) return {};
	return value->is_string() ? value->get<std::string>() : value->dump();
}
Json code(int code) {
	return {{"code", code}};
}

}  // namespace

struct Rooms::Impl {
	struct Room {
		int type = 1;
		std::vector<Mage> mages;  // in the order in which they came

		Mage* find(const std::string& uid) {
			auto found = std::ranges::find(mages, uid, &Mage::uid);
			return found == mages.end() ? nullptr : &*found;
		}
		int freeSeat() const {
			int seat = 0;
			while (std::ranges::count(mages, seat, &Mage::seat)) ++seat;
			return seat;
		}
		bool isFull() const { return mages.size() >= size_t(Mode::of(type).seats); }
		bool isDeserted() const { return std::ranges::all_of(mages, &Mage::isBot); }
	};

	Impl(SocketServers& sockets, Players& players, Matches& matches)
	    : sockets(sockets), players(players), matches(matches), search(sockets, matches) {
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
		search.isAwaited = [this](int type) {
			return std::ranges::any_of(seen, [&](auto& uid) {
				return this->sockets.isOnline(uid) && whereIs(uid) == 3 && roomOf(uid)->second.type == type;
			});
		};
		search.entered = [this](const Mage& mage) { payEntry(mage); };
		sockets.onLeft([this](const std::string& uid) { wentOffline(uid); });
		noteWhereabouts();
		sockets.every(300, [this] { return noteWhereabouts(), true; });
	}

	Mage mageOf(const std::string& uid) {
		std::lock_guard hold(players.lock);
		auto* player = players.byUid(uid);
		if (player) return Mage::of(*player);
		Mage stranger;
		stranger.uid = uid;
		return stranger;
	}

	// --- rooms ---

	void tell(const Room& room, const char* route, int type, const Json& info, const std::string& except = {}) {
		for (auto& mage : room.mages)
			if (!mage.isBot && mage.uid != except) sockets.pushTo(mage.uid, route, {{"type", type}, {"info", info}});
	}
	void tell(const Room& room, News news, const Json& info, const std::string& except = {}) {
		tell(room, "roomInfo", int(news), info, except);
	}

	std::map<std::string, Room>::iterator roomOf(const std::string& uid) {
		return std::ranges::find_if(rooms, [&](auto& entry) { return entry.second.find(uid); });
	}
	Room* roomOf(const std::string& uid, const Json& message) {  // when that is the one meant
		auto found = rooms.find(text(message, "roomNum"));
		return found != rooms.end() && found->second.find(uid) ? &found->second : nullptr;
	}

	void seat(Room& room, Mage mage) {
		mage.seat = room.freeSeat();
		mage.group = mage.seat < Mode::of(room.type).perTeam ? 1 : 2;
		tell(room, News::Joined, mage.json());
		room.mages.push_back(std::move(mage));
	}

	// The others learn it, and the next one is host.
	void takeOut(const std::string& uid) {
		auto found = roomOf(uid);
		if (found == rooms.end()) return;
		Room& room = found->second;
		bool wasHost = room.find(uid)->isHost;
		std::erase_if(room.mages, [&](auto& mage) { return mage.uid == uid; });
		if (room.isDeserted()) return void(rooms.erase(found));
		tell(room, News::Left, {{"uid", uid}});
		if (!wasHost) return;
		auto next = std::ranges::find(room.mages, false, &Mage::isBot);
		next->isHost = true;
		tell(room, News::NewHost, {{"uid", next->uid}});
	}

	void leaveEverything(const std::string& uid) {
		takeOut(uid);
		search.leave(uid);
	}

	Json enterRoom(const Json& message, const std::string& uid) {
		if (matches.isFighting(uid)) return code(AlreadyFighting);
		leaveEverything(uid);
		std::string number = std::to_string(search.newNumber());
		Room& room = rooms[number];
		room.type = ::number(message, "type", 1);
		Mage host = mageOf(uid);
		host.isHost = host.isReady = true;
		seat(room, std::move(host));
		return {{"code", int(Done)}, {"roomNum", number}};
	}

	Json leaveRoom(const Json& message, const std::string& uid) {
		Room* room = roomOf(uid, message);
		if (!room) return code(NoRoom);
		std::string other = text(message, "uid");
		if (other.empty() || other == uid) return takeOut(uid), code(Done);
		if (!room->find(uid)->isHost || !room->find(other)) return code(NoRoom);
		sockets.pushTo(other, "roomInfo", {{"type", int(News::Removed)}, {"info", {{"uid", other}}}});
		return takeOut(other), code(Done);
	}

	Json exchange(const Json& message, const std::string& uid) {
		Room* room = roomOf(uid, message);
		if (!room) return code(NoRoom);
		int to = ::number(message, "order", -1);
		auto& mode = Mode::of(room->type);
		if (to < 0 || to >= mode.seats || std::ranges::count(room->mages, to, &Mage::seat)) return code(RoomFull);
		Mage& mage = *room->find(uid);
		mage.seat = to;
		mage.group = to < mode.perTeam ? 1 : 2;
		tell(*room, "gloryAdd", seatMove, moveOf(mage));
		return code(Done);
	}
	static Json moveOf(const Mage& mage) {
		return {{"uid", mage.uid}, {"group", mage.group}, {"order", std::to_string(mage.seat)}};
	}

	Json prepare(const Json& message, const std::string& uid) {
		Room* room = roomOf(uid, message);
		if (!room) return code(NoRoom);
		bool ready = room->find(uid)->isReady = ::number(message, "type") == 1;
		tell(*room, News::Ready, {{"uid", uid}, {"isReady", int(ready)}});
		lookAround(text(message, "roomNum"));
		return {{"code", int(Done)}, {"isReady", int(ready)}};
	}

	// --- what one wears: with a room number the others see it ---

	template <class Change>
	bool change(const std::string& uid, Change change) {
		std::lock_guard hold(players.lock);
		auto* player = players.byUid(uid);
		return player && change(*player);
	}

	Mage* dressAgain(Room& room, const std::string& uid) {
		Mage& old = *room.find(uid);
		Mage mage = mageOf(uid);
		mage.seat = old.seat, mage.group = old.group, mage.isHost = old.isHost, mage.isReady = old.isReady;
		return &(old = mage);
	}

	Json switchFlag(const Json& message, const std::string& uid) {
		int lineup = ::number(message, "lineup");
		if (!change(uid, [&](Player& player) { return use(player, lineup); })) return code(NotYours);
		if (Room* room = roomOf(uid, message)) tell(*room, News::Dressed, dressAgain(*room, uid)->json());
		return code(Done);
	}

	Json wear(const Json& message, const std::string& uid) {
		int skin = ::number(message, "skin");
		if (!change(uid, [&](Player& player) { return ::wear(player, skin); })) return code(NotYours);
		if (Room* room = roomOf(uid, message)) {
			tell(*room, News::Skin, {{"uid", uid}, {"skin", dressAgain(*room, uid)->skin}});
		}
		return code(Done);
	}

	// --- looking for opponents ---

	Json match(const Json& message, const std::string& uid) {
		constexpr int againstComputer = 2;
		if (matches.isFighting(uid)) return code(AlreadyFighting);
		if (message.contains("hard")) {
			leaveEverything(uid);
			return searchSoon(againstComputer, {mageOf(uid)}, ::number(message, "hard"));
		}
		Room* room = roomOf(uid, message);
		if (!room || !room->find(uid)->isHost) return code(NoRoom);
		for (auto& mage : room->mages)
			if (!mage.isHost && !mage.isReady) return code(NotReady);
		auto party = std::move(room->mages);
		int type = room->type;
		rooms.erase(text(message, "roomNum"));
		return searchSoon(type, std::move(party));
	}

	// Behind the answer to the one who asked for it. Whoever asks twice in a breath searches once.
	Json searchSoon(int type, std::vector<Mage> party, int hard = 0) {
		sockets.later(0, [=, this] {
			for (auto& mage : party) search.leave(mage.uid);
			search.search(type, party, hard);
		});
		return code(Done);
	}

	Json getRoomMembers(const Json& message, const std::string&) {
		return {{"code", int(Done)}, {"user", search.members(text(message, "roomNum"))}};
	}

	Json leaveMatchRoom(const Json&, const std::string& uid) {
		return code(search.leave(uid) ? Done : matches.isFighting(uid) ? AlreadyFighting : NoRoom);
	}

	// A word to the others of a fight. Rooms have no chat of their own.
	Json send(const Json& message, const std::string& uid) { return code(matches.chat(uid, message) ? Done : NoRoom); }

	// The modes that one enters alone: some entries are free each day, then they cost coins, more each time. An entry
	// counts when its match begins.
	struct Entry {
		int type, free, price, more;
		int priceAfter(int times) const { return times < free ? 0 : price + more * (times - free); }
	};
	static constexpr Entry cabin {4, 2, 40, 80}, lastLight {33, 3, 50, 100};
	Json ghost(const Json& message, const std::string& uid) { return enterAlone(cabin, message, uid); }
	Json catcher(const Json& message, const std::string& uid) { return enterAlone(lastLight, message, uid); }

	static int entriesToday(Player& player, const Entry& entry) {
		auto& times = player.today("entries")[std::to_string(entry.type)];
		return times.is_number() ? times.get<int>() : 0;
	}

	Json enterAlone(const Entry& entry, const Json& message, const std::string& uid) {
		constexpr int start = 2;
		int times = 0;
		bool canPay = false;
		{
			std::lock_guard hold(players.lock);
			Player* player = players.byUid(uid);
			if (!player) return code(NoRoom);
			times = entriesToday(*player, entry);
			canPay = player->owned(Goods::Items, magicCoins) >= entry.priceAfter(times);
		}
		if (::number(message, "type") == start) {
			if (matches.isFighting(uid)) return code(AlreadyFighting);
			if (!canPay) return code(NoCoins);
			leaveEverything(uid);
			Mage mage = mageOf(uid);
			mage.entry = entry.type;
			searchSoon(entry.type, {mage});
		}
		return {{"code", int(Done)}, {"times", std::to_string(times)}};
	}

	void payEntry(const Mage& mage) {
		auto& entry = mage.entry == cabin.type ? cabin : lastLight;
		std::lock_guard hold(players.lock);
		Player* player = players.byUid(mage.uid);
		if (!player) return;
		int times = entriesToday(*player, entry);
		if (int price = entry.priceAfter(times)) pay(*player, {{Goods::Items, magicCoins, std::min(price, player->owned(Goods::Items, magicCoins))}});
		player->today("entries")[std::to_string(entry.type)] = times + 1;
	}

	// --- friends ---

	Json invite(const Json& message, const std::string& uid) {
		std::string number = text(message, "roomNum"), friendUid = text(message, "uid");
		Room* room = roomOf(uid, message);
		if (!room) return code(NoRoom);
		if (room->isFull()) return code(RoomFull);
		if (auto* friendly = neighbour(friendUid)) {
			if (friendly->status == Neighbour::Free && roomOf(friendUid) == rooms.end())
				sockets.later(pace.friendly, [this, number, friendly] { accept(number, *friendly); });
			return code(Done);
		}
		sendInvitation(friendUid, number, *room, *room->find(uid));
		return code(Done);
	}

	void sendInvitation(const std::string& to, const std::string& number, const Room& room, const Mage& from) {
		sockets.pushTo(to, "invite",
		               {{"roomNum", number},
		                {"uid", from.uid},
		                {"nickname", from.nickname},
		                {"head", from.head},
		                {"type", room.type}});
	}

	void accept(const std::string& number, const Neighbour& friendly) {
		auto found = rooms.find(number);
		if (found == rooms.end() || found->second.isFull() || roomOf(friendly.mage.uid) != rooms.end()) return;
		seat(found->second, friendly.mage);
		sockets.later(pace.friendly, [this, number, uid = friendly.mage.uid] {
			auto found = rooms.find(number);
			Mage* mage = found == rooms.end() ? nullptr : found->second.find(uid);
			if (!mage) return;
			mage->isReady = true;
			tell(found->second, News::Ready, {{"uid", uid}, {"isReady", 1}});
		});
	}

	Json invited(const Json& message, const std::string& uid) {
		auto found = rooms.find(text(message, "roomNum"));
		if (found == rooms.end()) return code(NoRoom);
		if (matches.isFighting(uid)) return code(AlreadyFighting);
		if (found->second.isFull() && !found->second.find(uid)) return code(RoomFull);
		if (roomOf(uid) != found) leaveEverything(uid);
		Room& room = found->second;
		Json others = Json::array();
		for (auto& mage : room.mages)
			if (mage.uid != uid) others.push_back(mage.json());
		if (!room.find(uid)) seat(room, mageOf(uid));
		// Whoever comes later learns where the others have moved to.
		if (Mode::of(room.type).seats > Mode::of(room.type).perTeam)
			sockets.later(0, [this, uid, moves = movesOf(room)] {
				for (auto& move : moves) sockets.pushTo(uid, "gloryAdd", {{"type", seatMove}, {"info", move}});
			});
		return {{"code", int(Done)}, {"user", others}};
	}
	static std::vector<Json> movesOf(const Room& room) {
		std::vector<Json> moves;
		for (int place = 0; auto& mage : room.mages)
			if (mage.seat != place++) moves.push_back(moveOf(mage));
		return moves;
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
			auto& friendly = all[(nextFriend + i) % all.size()];
			if (friendly.status != Neighbour::Free || roomOf(friendly.mage.uid) != rooms.end()) continue;
			nextFriend += i + 1;
			std::string number = std::to_string(search.newNumber());
			Mage host = friendly.mage;
			host.isHost = host.isReady = true;
			seat(rooms[number], host);
			sendInvitation(uid, number, rooms[number], host);
			sockets.later(pace.patience, [this, number] {
				if (auto found = rooms.find(number); found != rooms.end() && found->second.isDeserted()) rooms.erase(found);
			});
			return;
		}
	}
	void lookAround(const std::string& number) {
		sockets.later(pace.friendly, [this, number] {
			auto found = rooms.find(number);
			if (found == rooms.end()) return;
			auto& mages = found->second.mages;
			auto host = std::ranges::find(mages, true, &Mage::isHost);
			if (!host->isBot || !std::ranges::all_of(mages, &Mage::isReady)) return;
			auto party = std::move(mages);
			int type = found->second.type;
			rooms.erase(found);
			search.search(type, std::move(party));
		});
	}

	// --- coming and going ---

	Json reload(const Json&, const std::string& uid) {
		seen.insert(uid);
		Json answer {{"code", int(Done)}, {"utcMs", std::to_string(ServerClock::now())}, {"type", 1}};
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

	int whereIs(const std::string& uid, int otherwise = 1) {
		return matches.isFighting(uid) ? 5 : search.isSearching(uid) ? 4 : roomOf(uid) != rooms.end() ? 3 : otherwise;
	}
	void noteWhereabouts() {
		std::map<std::string, int> now;
		for (auto& uid : seen) now[uid] = sockets.isOnline(uid) ? whereIs(uid) : 2;
		for (auto& friendly : neighbours()) now[friendly.mage.uid] = whereIs(friendly.mage.uid, friendly.status);
		std::lock_guard hold(lock);
		places = std::move(now);
	}

	SocketServers& sockets;
	Players& players;
	Matches& matches;
	Matchmaker search;
	Pace pace;
	std::map<std::string, Room> rooms;  // by number
	std::set<std::string> seen;
	size_t nextFriend = 0;

	std::mutex lock;  // of what others ask for
	std::map<std::string, int> places;
};

Rooms::Rooms(SocketServers& sockets, Players& players, Matches& matches) : impl(new Impl(sockets, players, matches)) {}
Rooms::~Rooms() = default;

void Rooms::setPace(Pace pace) {
	impl->pace = pace;
	impl->search.pace = pace.newcomer;
	impl->search.breath = pace.start;
}

void Rooms::liven(int everyMs) {
	impl->sockets.every(everyMs, [this] {
		for (auto& uid : impl->seen)
			if (impl->sockets.isOnline(uid) && impl->whereIs(uid) == 1 && !impl->isLearning(uid))
				impl->inviteFromFriend(uid);
		return true;
	});
}

void Rooms::inviteFromFriend(const std::string& uid) {
	impl->sockets.later(0, [this, uid] { impl->inviteFromFriend(uid); });
}

std::map<std::string, int> Rooms::whereabouts() const {
	std::lock_guard hold(impl->lock);
	return impl->places;
}
