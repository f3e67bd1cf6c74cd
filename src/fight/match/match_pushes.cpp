/*
 * Receives six kinds of server messages and stores them in MapDataContent, as queue entries or, at
 * the end of a game, as the result and its flags. AddListener and RemoveListener walk the same
 * routes table, so what was bound is also what is taken off. A type that no handler knows is
 * dropped, while a needed text that is missing throws before anything is queued.
 */
#include "match/match_pushes.h"

#include <nlohmann/json.hpp>

#include "framework/framework.h"
#include "framework/utils/message_values.h"
#include "match_state/map_data_content.h"
#include "net/socket_requests.h"

using Match = MapDataContent;

namespace {

TamberClient* client() {
	return static_cast<TamberClient*>(SavedContext::s_client.get());
}

std::string need(const JsonObject& push, const char* key) {
	auto text = MessageValues::text(push, key);
	return text ? *text : throw std::runtime_error(fmt::format("a push without {}", key));
}

// Puts one of a push's texts into the queue that its type belongs to.
struct Destination {
	int type;
	const char* key;
	RecordQueue<std::string>& queue;
};
// The text is read after the type has matched, so a push of another type may lack it. A push
// without a type counts as 0, which neither table below contains.
template <size_t N>
void sort(const JsonObject& push, const Destination (&destinations)[N]) {
	int type = MessageValues::number(push, "type").value_or(0);
	for (auto& to : destinations)
		if (to.type == type) to.queue.push(need(push, to.key));
}

}  // namespace

const MatchPushes::Route MatchPushes::routes[6] = {
    {"syncStatus", &MatchPushes::SyncStatus}, {"single", &MatchPushes::SingleNotice},
    {"items", &MatchPushes::Items},           {"chat", &MatchPushes::Chat},
    {"gameOver", &MatchPushes::GameOver},     {"addField", &MatchPushes::AddField},
};

MatchPushes& MatchPushes::instance() {
	static MatchPushes only;
	return only;
}

void MatchPushes::AddListener() {
	PATCHABLE(MatchPushes::AddListener, this);
	// Taking the handlers off first keeps a second call from binding them twice, which would queue
	// each message double.
	RemoveListener();
	if (client())
		for (auto& route : routes) client()->on(route.name, {this, route.handler});
}

void MatchPushes::RemoveListener() {
	PATCHABLE(MatchPushes::RemoveListener, this);
	// Name, object and handler must be the ones given to on().
	if (client())
		for (auto& route : routes) client()->Remove(route.name, {this, route.handler});
}

void MatchPushes::SyncStatus(const JsonObject& push) {
	PATCHABLE(MatchPushes::SyncStatus, this, push);
	static const Destination known[] = {{4, "info", Match::crystalList}, {6, "info", Match::magicList}};
	sort(push, known);
}

void MatchPushes::Items(const JsonObject& push) {
	PATCHABLE(MatchPushes::Items, this, push);
	static const Destination known[] = {{3, "addMagic", Match::addMagic}, {6, "footprint", Match::footPrintList}};
	sort(push, known);
}

void MatchPushes::SingleNotice(const JsonObject& push) {
	PATCHABLE(MatchPushes::SingleNotice, this, push);
	constexpr int petTrick = 4;
	// A push without a type yields no number, which doesn't equal 4, so it is ignored.
	if (MessageValues::number(push, "type") == petTrick) Match::petEffectList.push(std::to_string(petTrick));
}

void MatchPushes::Chat(const JsonObject& push) {
	PATCHABLE(MatchPushes::Chat, this, push);
	auto type = MessageValues::number(push, "type");
	if (type != 3 && type != 4) return;  // the lobby's
	auto uid = need(push, "uid"), content = need(push, "content");
	// The nickname comes from the match's own list; a message from a uid that isn't in it is
	// dropped.
	for (auto& player : Match::players)
		if (player->uid == uid) Match::chatMsgList.push({uid, player->nickname, content});
}

void MatchPushes::GameOver(const JsonObject& push) {
	PATCHABLE(MatchPushes::GameOver, this, push);
	// The first result stands: a repeated push changes nothing until these flags are reset.
	if (Match::isResult || Match::isReceiveResult) return;
	logInfo("收到游戏结束的推送");
	MatchResult result;
	// Read into a local first, so if reading throws, the match's result and flags stay as they
	// were.
	readMessage(push, result);
	Match::result = std::move(result);
	// Clearing gameInitOver ends the sending loops of GameController, and clearing isGame stops
	// its physics step.
	Match::isGame = Match::gameInitOver = false;
	Match::isResult = Match::isReceiveResult = true;
}

void MatchPushes::AddField(const JsonObject& push) {
	PATCHABLE(MatchPushes::AddField, this, push);
	PlayerData player;
	std::string error;
	// The newcomer arrives as JSON text inside the push and is parsed a second time here.
	if (!readJson(need(push, "info"), player, &error)) throw std::runtime_error("a newcomer: " + error);
	Match::addPlayerList.push(std::move(player));
}
