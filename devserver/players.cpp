/*
 * Keeps everybody who plays in memory and in one JSON file. Loading lays each saved player over
 * the templates for new ones, so the templates have to be filled before load() or create() is
 * called; saving compares the new text with the last one written and leaves the disk alone when
 * they are equal. An item is found by its id first: a currency is a number in "userData", a card a
 * count in "giftCard", and the rest lie in "heroData" or "fragment". Apart from load() and save(),
 * nothing here takes the lock, so the caller must hold it.
 */
#include "devserver/players.h"

#include <unistd.h>

#include <filesystem>
#include <random>

#include "devserver/clock.h"
#include "devserver/ledger.h"
#include "engine/platform/paths.h"

namespace {

namespace fs = std::filesystem;
using json = nlohmann::json;

// Currencies are items too, but lie in the user record.
const std::map<int, const char*> currencies = {
    {100042, "stone"},      {100043, "gold"},      {100044, "grail"},   {100182, "talent"},
    {100621, "skinTicket"}, {100860, "TarotCard"}, {100861, "candy"},   {100862, "crystal"},
    {100874, "squama"},     {100859, "cat"},       {100869, "protect"},
};

// Some items are cards, which are counted by what they are for: a new name, the town crier.
const std::map<int, int> cards = {{100301, 1}, {100302, 2}};

// Serves owned(), where the state is const, and give(), which writes through the pointer. Null
// means that the id is no card or has no row in "giftCard". The pointer leads into the state
// itself, so it is good only until that array changes.
template <class State>
auto* cardsFor(State& state, int itemId) {
	auto kind = cards.find(itemId);
	decltype(&state) found = nullptr;
	if (kind != cards.end())
		for (auto& card : state["giftCard"])
			if (card.value("type", 0) == kind->second) found = &card;
	return found;
}

// Sixteen divides the range of the random source evenly, so each digit is equally likely and worth
// 4 bits: 32 digits make 128.
std::string randomHex(int digits) {
	static std::random_device source;
	std::string text;
	while (digits-- > 0) text += "0123456789abcdef"[source() % 16];
	return text;
}

// True only when the system is sure that nothing is there. A folder that may not be searched gives
// another type, so load() goes on to its complaint instead of beginning with nobody.
bool isGone(const std::string& file) {
	std::error_code none;
	return fs::status(file, none).type() == fs::file_type::not_found;
}

}  // namespace

// The field names are the keys in the file, so renaming one loses what was saved under it. A key
// that is absent takes its default, which lets older files load after a field is added. A player's
// token isn't listed below: it isn't saved, and everybody signs in again after a restart.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(FightRecord, total, win, lose, kills, deaths, assists, keepWin, winsNow,
                                                keepKills, mostKills, firstTime, score, keepTimeMax, keepTimeMin, best,
                                                bestCombo, today, todayScore, todayTimes, dayBefore, dayBeforeScore)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Player, uid, deviceId, account, password, transferCode,
                                                transferPassword, hasName, login, state, guides, fights, seasons, done,
                                                follows, kept, keptToday, deeds, kill3, kill4, kill5, superStar)

void Players::load(const std::string& file) {
	std::lock_guard hold(lock);
	Paths::removeLeftovers(file);
	if (Paths::leadsNowhere(file))
		throw std::runtime_error(
		    "everybody who plays here is in a file that isn't there now. Connect its disk, or remove the link to begin "
		    "anew: " +
		    file + " -> " + fs::read_symlink(file).string());
	if (isGone(file)) return;
	if (access(file.c_str(), R_OK) != 0)
		throw std::runtime_error(
		    "everybody who plays here is in a file that can't be read. Make it yours again: sudo chown $USER " + file);
	try {
		read(Paths::readWhole(file));
	} catch (const json::exception&) {
		// The damage may show only after some players were read, so those go too; otherwise half
		// of them would be saved as if they were all.
		all.clear();
		city = json::object();
		std::string when = ServerClock::text(ServerClock::now()), aside = file + ".";
		// Colons and spaces of the time become dashes, to suit a file name.
		for (char c : when) aside += std::isdigit(static_cast<unsigned char>(c)) ? c : '-';
		fs::rename(file, aside);
		std::fprintf(stderr, "%s was damaged, so everybody begins anew. It is kept as %s.\n", file.c_str(),
		             aside.c_str());
	}
}

void Players::read(const std::string& text) {
	// The file is one array: a player for each element, and perhaps one object with the key "town"
	// for what is nobody's own.
	for (auto& saved : json::parse(text).get<std::vector<json>>()) {
		if (saved.contains("town")) {
			city = saved["town"];
			continue;
		}
		auto& player = *all.emplace_back(std::make_unique<Player>(saved.get<Player>()));
		// The templates are copied into the pairs, so merging doesn't change them. The saved value
		// wins, and keys only the template has are added: {"a": 1, "b": 2} with a saved {"a": 5}
		// gives {"a": 5, "b": 2}. Arrays are taken whole from the saved side.
		for (auto [kept, fresh] : {std::pair(&player.login, loginTemplate), {&player.state, stateTemplate}}) {
			fresh.merge_patch(*kept);
			*kept = fresh;
		}
	}
}

void Players::save(const std::string& file) {
	json list = json::array();
	{
		// Only the copying happens under the lock; writing text and disk come after it, so nobody
		// waits for them. The calls themselves must not overlap, because "saved" is used outside
		// the lock.
		std::lock_guard hold(lock);
		for (auto& player : all) list.push_back(*player);
		if (!city.empty()) list.push_back({{"town", city}});
	}
	// A name with broken UTF-8 gets a replacement character. By default dump() would throw, and
	// one such name would keep everybody from being saved.
	std::string text = list.dump(-1, ' ', false, json::error_handler_t::replace);
	cantSave = (text != saved || isGone(file)) && !Paths::writeWhole(file, text, true);
	// After a failure the old text stays, so the next call sees a difference and tries again.
	if (!cantSave) saved = std::move(text);
}

int Player::owned(int surface, int itemId) const {
	if (auto it = currencies.find(itemId); it != currencies.end()) return state["userData"].value(it->second, 0);
	if (auto* card = cardsFor(state, itemId)) return card->value("num", 0);
	int count = 0;
	// Heroes may lie in both places, so the rows of "fragment" below are added to these.
	if (surface == Goods::Heroes)
		for (auto& hero : state.value("heroData", nlohmann::json::array())) count += hero.value("gsid", 0) == itemId;
	for (auto& item : state["fragment"])
		if (item.value("surface", 0) == surface && item.value("gsid", 0) == itemId) count += item.value("num", 0);
	return count;
}

void Player::give(int surface, int itemId, int count) {
	// A negative count takes away, and nothing here stops at zero: whoever charges a price
	// compares it with owned() first. For currencies and cards the surface doesn't matter.
	if (auto it = currencies.find(itemId); it != currencies.end()) {
		json& purse = state["userData"][it->second];
		purse = (purse.is_number() ? purse.get<int>() : 0) + count;
		return;
	}
	if (json* card = cardsFor(state, itemId)) {
		(*card)["num"] = card->value("num", 0) + count;
		return;
	}
	if (surface == Goods::Heroes) {  // one of each: whoever knows him already is only greeted
		if (count > 0 && owned(Goods::Heroes, itemId) == 0)
			state["heroData"].push_back({{"gsid", itemId}, {"level", 0}, {"skin", 0}});
		return;
	}
	for (auto& item : state["fragment"])
		if (item.value("surface", 0) == surface && item.value("gsid", 0) == itemId) {
			item["num"] = item.value("num", 0) + count;
			return;
		}
	state["fragment"].push_back({{"surface", surface}, {"gsid", itemId}, {"num", count}});
}

// The first call on a new day throws away what all features had noted the day before. A feature
// that has nothing yet gets null. The date lies beside them under "day", so no feature can have
// that name.
json& Player::today(const std::string& feature) {
	std::string day = ServerClock::today();
	if (keptToday.value("day", "") != day) keptToday = {{"day", day}};
	return keptToday[feature];
}

void Player::did(const std::string& deed, int times) {
	if (times <= 0) return;
	deeds[deed] += times;
	json& count = today("deeds")[deed];
	count = (count.is_number() ? count.get<int>() : 0) + times;
}
int Player::timesDone(const std::string& deed) const {
	auto found = deeds.find(deed);
	return found == deeds.end() ? 0 : found->second;
}
int Player::timesToday(const std::string& deed) {
	// Before the first deed of the day this is null, on which value() would throw.
	json& counts = today("deeds");
	return counts.is_object() ? counts.value(deed, 0) : 0;
}

int thisSeason() {
	std::string day = ServerClock::today();
	// "2027-03-15" gives 2027 * 100 + 3 = 202703, so later seasons have greater numbers.
	return std::stoi(day.substr(0, 4)) * 100 + std::stoi(day.substr(5, 2));
}

std::string Player::guideList() const {
	std::string list;
	for (int step : guides) list += (list.empty() ? "" : ",") + std::to_string(step);
	return list;
}

// Changes the templates only, so it has to come after they are filled and before the players it is
// meant for are created.
void Players::beginWithTutorial() {
	loginTemplate["guide"] = loginTemplate["isguide"] = 0;
	loginTemplate["menuguide"] = "";
	stateTemplate["boxData"] = "";
}

// With 10001 and 10007 there, the next is 10008; the very first is 10001. Each player has his own
// allocation, so the reference stays good while the list grows.
Player& Players::create() {
	int last = 10000;  // not how many there are: somebody may have been taken out of the file
	for (auto& other : all) last = std::max(last, std::atoi(other->uid.c_str()));
	auto& player = *all.emplace_back(std::make_unique<Player>());
	player.uid = std::to_string(last + 1);
	player.login = loginTemplate;
	player.state = stateTemplate;
	player.state["userData"]["createDate"] = ServerClock::text(ServerClock::now());
	return player;
}

// Players without a token have an empty one, so an empty search would find the first of them. The
// same goes for device, account and transfer code below.
Player* Players::byToken(std::string_view token) {
	return token.empty() ? nullptr : find([&](Player& p) { return p.token == token; });
}
Player* Players::byUid(std::string_view uid) {
	return find([&](Player& p) { return p.uid == uid; });
}
Player* Players::byDevice(std::string_view deviceId) {
	return deviceId.empty() ? nullptr : find([&](Player& p) { return p.deviceId == deviceId; });
}
Player* Players::byAccount(std::string_view account) {
	return account.empty() ? nullptr : find([&](Player& p) { return p.account == account; });
}
Player* Players::byTransferCode(std::string_view code) {
	return code.empty() ? nullptr : find([&](Player& p) { return p.transferCode == code; });
}
// Those without hasName are passed over, as they may still carry the nickname from the template.
Player* Players::byName(std::string_view nickname) {
	return find([&](Player& p) { return p.hasName && p.state["userData"].value("nickname", "") == nickname; });
}

std::string Players::newToken(Player& player) {
	return player.token = randomHex(32);
}
