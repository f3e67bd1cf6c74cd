/*
 * Keeps the waiting rooms by number and pushes each change to the humans inside. A room is never
 * kept without a human except when a bot has opened it, and it has one host, whose role remove
 * passes on. Mages stand in order of arrival, while the seat is a number of its own that decides
 * the team.
 */
#include "devserver/rooms/seats.h"

#include <algorithm>

#include "devserver/rooms/matchmaker.h"

using Json = SocketServers::Json;

static constexpr int seatMove = 3;  // "gloryAdd"

static Json moveOf(const Mage& mage) {
	return {{"uid", mage.uid}, {"group", mage.group}, {"order", std::to_string(mage.seat)}};
}

static void sitDown(Mage& mage, int seat, const WaitingRoom& room) {
	mage.seat = seat;
	// The lower seats are team 1: with 3 per team, 0 to 2 give group 1 and 3 to 5 group 2.
	mage.group = seat < Mode::of(room.type).perTeam ? 1 : 2;
}

Mage* WaitingRoom::find(const std::string& uid) {
	auto found = std::ranges::find(mages, uid, &Mage::uid);
	return found == mages.end() ? nullptr : &*found;
}

int WaitingRoom::freeSeat() const {
	// Finds the lowest gap: with 0 and 2 taken it is 1. The mode's limit isn't looked at, so
	// callers check isFull first.
	int seat = 0;
	while (std::ranges::count(mages, seat, &Mage::seat)) ++seat;
	return seat;
}

bool WaitingRoom::isFull() const {
	return mages.size() >= size_t(Mode::of(type).seats);
}

bool WaitingRoom::isDeserted() const {
	return std::ranges::all_of(mages, &Mage::isBot);
}

void Seats::open(const std::string& number, int type, Mage host) {
	// The number should be new, as an existing room would be reused and gain a second host.
	WaitingRoom& room = rooms[number];
	room.type = type;
	host.isHost = host.isReady = true;
	add(room, std::move(host));
}

WaitingRoom* Seats::find(const std::string& number) {
	auto found = rooms.find(number);
	return found == rooms.end() ? nullptr : &found->second;
}

WaitingRoom* Seats::roomOf(const std::string& uid) {
	for (auto& [number, room] : rooms)
		if (room.find(uid)) return &room;
	return nullptr;
}

void Seats::add(WaitingRoom& room, Mage mage) {
	sitDown(mage, room.freeSeat(), room);
	// Told before the newcomer is added, so he gets no news of himself.
	tell(room, News::Joined, mage.json());
	room.mages.push_back(std::move(mage));
}

void Seats::move(WaitingRoom& room, Mage& mage, int seat) {
	sitDown(mage, seat, room);
	tell(room, "gloryAdd", seatMove, moveOf(mage));
}

void Seats::tellMoves(const WaitingRoom& room, const std::string& uid) {
	// Sends just the seats that differ from the order of arrival: for seats 0, 3, 2 that is one
	// message, about the second mage.
	for (int place = 0; auto& mage : room.mages)
		if (mage.seat != place++) sockets.pushTo(uid, "gloryAdd", {{"type", seatMove}, {"info", moveOf(mage)}});
}

void Seats::setReady(WaitingRoom& room, Mage& mage, bool isReady) {
	mage.isReady = isReady;
	tell(room, News::Ready, {{"uid", mage.uid}, {"isReady", int(isReady)}});
}

void Seats::remove(const std::string& uid) {
	auto found = std::ranges::find_if(rooms, [&](auto& entry) { return entry.second.find(uid); });
	if (found == rooms.end()) return;
	WaitingRoom& room = found->second;
	bool wasHost = room.find(uid)->isHost;
	std::erase_if(room.mages, [&](auto& mage) { return mage.uid == uid; });
	if (room.isDeserted()) return void(rooms.erase(found));
	tell(room, News::Left, {{"uid", uid}});
	if (!wasHost) return;
	// There is a human to find, since a deserted room has returned above. Bots are passed over as
	// hosts.
	auto next = std::ranges::find(room.mages, false, &Mage::isBot);
	next->isHost = true;
	tell(room, News::NewHost, {{"uid", next->uid}});
}

std::vector<Mage> Seats::close(const std::string& number) {
	auto room = rooms.extract(number);
	return room ? std::move(room.mapped().mages) : std::vector<Mage>();
}

void Seats::tell(const WaitingRoom& room, const char* route, int type, const Json& info) {
	for (auto& mage : room.mages)
		if (!mage.isBot) sockets.pushTo(mage.uid, route, {{"type", type}, {"info", info}});
}

void Seats::tell(const WaitingRoom& room, News news, const Json& info) {
	tell(room, "roomInfo", int(news), info);
}
