/*
 * Answers the requests about a player's account and looks: logging in, registering, moving to
 * another device, and changing name, signature, portrait or frame. Handlers read the JSON request,
 * work on the Players store or on the player's own JSON state, and return JSON. A refusal is an
 * answer with a "code", and it is decided before anything is changed. Handlers added with route
 * use the Player without checking for null, while those added with openRoute ignore it.
 */
#include <algorithm>

#include "devserver/http_server.h"
#include "devserver/ledger.h"
#include "devserver/outside.h"
#include "devserver/tables.h"

using json = nlohmann::json;

// Rows of the game's code table.
enum : int {
	// The unnumbered names count on from the one before: WrongPassword is 1003, BadTransferCode
	// 1006, NotOwned 1059. A new name in between would shift those after it.
	NoSuchAccount = 1002,
	WrongPassword,
	NameTaken,
	BadName,
	BadTransferCode,
	NoRenamingCard = 1058,
	NotOwned
};

// The player's stored login data comes first and the fields here overwrite it. The loginNews
// callbacks run last, so they can still add to the answer or change it.
static json welcome(Players& players, Player& player) {
	json answer = player.login;
	answer.update({{"uid", player.uid},
	               {"token", players.newToken(player)},
	               {"isFirst", player.hasName ? 0 : 1},
	               {"guideStr", player.guideList()},
	               {"thirdId", player.deviceId}});
	for (auto& tell : players.loginNews) tell(answer, player);
	return answer;
}

// A guest is whoever comes from a device; the first time that makes a player.
static json login(Players& players, const json& request) {
	std::string account = textOf(request, "account"), device = textOf(request, "thirdId");
	// A given account decides alone: if it is unknown, the login fails instead of falling back to
	// the device.
	if (!account.empty()) {
		Player* player = players.byAccount(account);
		if (!player) return {{"code", NoSuchAccount}};
		if (player->password != textOf(request, "password")) return {{"code", WrongPassword}};
		return welcome(players, *player);
	}
	Player* player = players.byDevice(device);
	if (!player) {
		// Only making a new player is refused when nothing can be saved; known ones still get in.
		if (players.cantSave) return {{"code", CantSave}};
		player = &players.create();
		// Without a device id one is made from the uid. The answer carries it as thirdId, so a
		// client that sends it next time finds the same player.
		player->deviceId = device.empty() ? "device-" + player->uid : device;
	}
	return welcome(players, *player);
}

// Type 1 asks for a proposal, type 2 registers.
static json registerAccount(Players& players, const json& request) {
	if (numberOf(request, "type") == 1) {
		// Takes the first free number and reserves nothing: if mage1 exists, the proposal is mage2
		// with lamp1002. The name is checked again when it is registered.
		int number = 1;
		while (players.byAccount("mage" + std::to_string(number))) ++number;
		return {{"account", "mage" + std::to_string(number)}, {"password", "lamp" + std::to_string(1000 + number)}};
	}
	std::string account = textOf(request, "account");
	if (isBlank(account)) return {{"code", BadName}};
	if (players.byAccount(account)) return {{"code", NameTaken}};
	if (players.cantSave) return {{"code", CantSave}};
	Player& player = players.create();
	player.account = account;
	player.password = textOf(request, "password");
	return {{"account", account}};
}

// Type 1 leaves the account behind a code and a password, type 2 takes it over to the device that knows both.
static json transfer(Players& players, const json& request, Player& asking) {
	std::string code = textOf(request, "account"), password = textOf(request, "password");
	if (numberOf(request, "type") == 1) {
		Player* other = players.byTransferCode(code);
		// A code must lead to one player only; setting one's own code again is allowed.
		if (other && other != &asking) return {{"code", BadTransferCode}};
		asking.transferCode = code;
		asking.transferPassword = password;
		return json::object();
	}
	Player* player = players.byTransferCode(code);
	// An unknown code and a wrong password get the same answer.
	if (!player || player->transferPassword != password) return {{"code", BadTransferCode}};
	std::string device = request.at("thirdId");
	// A device belongs to one player. Whoever had this one gets the other's old device in
	// exchange: if A sits on d1 and B is taken over from d2, B moves to d1 and A to d2.
	if (Player* before = players.byDevice(device); before && before != player) before->deviceId = player->deviceId;
	player->deviceId = device;
	// The code works once; another move needs a new one.
	player->transferCode.clear();
	return json::object();
}

namespace {

// What one looks like to others: portraits, and frames around them.
struct Look {
	int surface;
	const char *table, *worn;
};
constexpr Look portrait {Goods::Avatars, "val_portrait", "head"}, frame {Goods::Frames, "val_photoframe", "headframe"};

// Whoever knows a hero has the portrait, too.
bool mayWear(const Player& player, const Look& look, const json& picture) {
	// A picture's "rel" names the hero it belongs to; 0 means none, and then only the picture
	// itself counts.
	int hero = picture.value("rel", 0);
	return player.owned(look.surface, picture["id"]) > 0 || (hero && player.owned(Goods::Heroes, hero) > 0);
}

// "4,1,2", first what he wears. That he does is as good as owning it.
std::string wardrobe(const Player& player, const Look& look) {
	int worn = player.state["userData"].value(look.worn, 0);
	std::string ids = std::to_string(worn);
	// The worn one is skipped here because it already leads the list.
	for (auto& picture : designTable(look.table))
		if (picture["id"] != worn && mayWear(player, look, picture)) ids += "," + picture["id"].dump();
	return ids;
}

// A name as others will read it, without the blanks around it.
std::string wantedName(const json& request) {
	std::string name = textOf(request, "name");
	// If all is blank, find_first_not_of gives npos and everything is erased. The next line then
	// gets npos + 1, which is 0, and leaves the empty name as it is.
	name.erase(0, name.find_first_not_of(" \t\r\n"));
	name.erase(name.find_last_not_of(" \t\r\n") + 1);
	return name;
}

// Why the player can't be called that; 200 when he can.
int judge(Players& players, const std::string& name, const Player& player) {
	constexpr int nameLength = 27;
	// In UTF-8 the bytes after a character's first one look like 10xxxxxx. Leaving them out counts
	// characters instead of bytes, so "é" is one letter in two bytes.
	auto isLetter = [](unsigned char byte) { return (byte & 0xC0) != 0x80; };  // and not the rest of one
	// The row has to exist. If it has no "num", the limit is 0 and no name passes.
	int longest = designRow("val_num", nameLength)->value("num", 0);
	if (isBlank(name) || std::ranges::count_if(name, isLetter) > longest) return BadName;
	Player* other = players.byName(name);
	// The player's own name isn't taken for him, which lets rename accept it without a card.
	return other && other != &player ? NameTaken : 200;
}

json rename(Players& players, const std::string& name, Player& player) {
	constexpr int renaming = 1;
	if (int code = judge(players, name, player); code != 200) return {{"code", code}};
	if (name == player.state["userData"].value("nickname", "")) return json::object();  // his already: no card for it
	for (auto& card : player.state["giftCard"]) {
		// Uses up one card from the first entry of the right type that has any left. The name
		// changes only once such a card is found.
		if (card.value("type", 0) != renaming || card.value("num", 0) < 1) continue;
		card["num"] = card.value("num", 0) - 1;
		player.state["userData"]["nickname"] = name;
		return json::object();
	}
	return {{"code", NoRenamingCard}};
}

// A new name, signature, avatar or frame.
json change(Players& players, const json& request, Player& player) {
	enum { Name = 1, Signature, Avatar, Frame };
	json& user = player.state["userData"];
	auto wear = [&](const Look& look) -> json {
		int id = numberOf(request, look.worn);
		auto* picture = designRow(look.table, id);
		// What is worn already may be chosen again without owning it. Anything else needs a row in
		// the table and the right to wear it.
		if (user.value(look.worn, 0) != id && !(picture && mayWear(player, look, *picture)))
			return {{"code", NotOwned}};
		user[look.worn] = id;
		return json::object();
	};
	switch (numberOf(request, "type")) {
		case Name:
			return rename(players, wantedName(request), player);
		case Signature:
			user["signature"] = textOf(request, "signature");
			return json::object();
		case Avatar:
			return wear(portrait);
		case Frame:
			return wear(frame);
	}
	return {{"code", 500}};
}

}  // namespace

// The handlers keep a reference to players, so it has to outlive the server's use of them.
void addAccountRoutes(HttpServer& server, Players& players) {
	server.openRoute("/maintain", [](const json&, Player*) { return json {{"content", ""}}; });
	server.openRoute("/login", [&players](const json& request, Player*) { return login(players, request); });
	server.openRoute("/register",
	                 [&players](const json& request, Player*) { return registerAccount(players, request); });
	server.route("/transfer",
	             [&players](const json& request, Player* player) { return transfer(players, request, *player); });
	server.route("/newuser",
	             [&players](const json& request, Player* player) { return change(players, request, *player); });
	server.route("/head", [](const json&, Player* player) -> json {
		return {{"data", wardrobe(*player, portrait)}, {"headframe", wardrobe(*player, frame)}};
	});
	server.route("/createname", [&players](const json& request, Player* player) -> json {
		std::string name = wantedName(request);
		if (int code = judge(players, name, *player); code != 200) return {{"code", code}};
		// From now on welcome answers isFirst with 0.
		player->hasName = true;
		player->state["userData"]["nickname"] = name;
		constexpr int pip = 1, bramble = 2;  // the portraits of the faces to choose from
		int gender = numberOf(request, "gender");
		player->state["userData"]["gender"] = gender;
		player->state["userData"]["head"] = gender ? bramble : pip;
		return json::object();
	});
}
