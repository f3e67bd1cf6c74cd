/*
 * Keeps each player's mailbox in his notes and answers the requests to list, read, empty and clear
 * it. Letters arrive through sendMail(), either from other features or from bringMail(), which
 * adds a welcome or a daily letter and removes what is over. A letter goes from Unread to Read or
 * straight to Taken, and its gifts are paid on the way to Taken only. Whatever changes the number
 * of letters with news has to be followed by countNews(), because the lobby's dot reads the stored
 * number.
 */
#include "devserver/menus/mail.h"

#include <algorithm>

#include "devserver/clock.h"
#include "devserver/menus/menus.h"
#include "devserver/rooms/neighbours.h"

using json = nlohmann::json;

namespace {

enum Status { Unread = 0, Read = 1, Taken = 4 };
enum { IsGone = 2070, NothingToThrowAway = 2071 };
constexpr int usualDays = 15;  // the game knows it: such letters need no date

// A letter as it is kept: {"id", "status", "rewards", "title", "content", "sent", "until", "isListed"}, the newest
// first.
json& mailbox(Player& player) {
	// A reference into the saved notes: changes to the box or its letters are kept without writing
	// them back.
	json& box = player.notes("mail")["letters"];
	if (!box.is_array()) box = json::array();
	return box;
}

bool hasGifts(const json& letter) {
	// Gifts count as long as they weren't taken, whether the letter was read or not.
	return letter["status"] != Taken && !letter["rewards"].get_ref<const std::string&>().empty();
}

void throwAwayOver(Player& player, int64_t grace = 0) {
	json& box = mailbox(player);
	// Gifts that weren't taken go with the letter. With an hour of grace, a letter that ends at
	// 12:00 is kept until 13:00.
	auto isOver = [&](auto& letter) { return letter["until"] <= ServerClock::now() - grace; };
	box.erase(std::remove_if(box.begin(), box.end(), isOver), box.end());
}

void countNews(Player& player) {
	int news = 0;
	// A letter counts once, even if it is unread and holds gifts as well.
	for (auto& letter : mailbox(player)) news += letter["status"] == Unread || hasGifts(letter);
	player.state["emailData"] = int(news > 0);
	player.notes("mail")["news"] = news;
}

void welcome(Player& player) {
	// Every new letter is put in front, so the last one sent here, the welcome to the College,
	// stands at the top.
	sendMail(player, "Where to find the good biscuits",
	         "Third shelf of the staff room, behind the almanacs. If anybody asks, you didn't hear it from the cat.\n\n"
	         "Professor Thistledown, substitute teacher for everything");
	sendMail(player, "A little something from the shop",
	         "My father says that first customers are the luckiest. He says it to all of them.\n\nJuniper Crumb",
	         goodsOf("1:100043:500;1:100860:1"));
	sendMail(
	    player, "Welcome to the College of the Lamp",
	    "You have a wand, a bed and a window with a view of where the sea used to be. The rest is up to you. Please "
	    "settle quarrels in the arena; the furniture is old.\n\nOttoline Vesper, Keeper of the Lamp",
	    goodsOf("1:100042:20;1:100043:1000;1:100044:2"));
}

// One of the pupils, about once a day.
void letterOfTheDay(Player& player) {
	struct Letter {
		const char *title, *text, *gift;
	};
	static constexpr Letter letters[] = {
	    {"You left your hat", "It was in the Drowned Library, so it is now a wet hat. I put a coin in it for luck.",
	     "1:100043:200"},
	    {"Duel on Thursday?", "Or on any other day. I lose on all of them, but I bring sandwiches.", ""},
	    {"Found this under a stone", "The stone was surprised as well. I have enough of them already.", "1:100862:5"},
	    {"About the soup", "It remembers you. Please visit it in the dining hall, it is asking by name.", ""},
	    {"For the tea", "I won, so I pay. That is the only law we have, after all.", "1:100043:300"},
	    {"A card for you", "I drew it twice today. The second time it had your name on the back.", "1:100860:1"},
	};
	auto& pupils = neighbours();
	auto today = size_t(ServerClock::dayNumber());
	// The day number alone decides, so everybody gets the same letter on the same day. With six
	// letters, day 20000 brings number 20000 % 6 = 2, the one about the stone.
	auto& letter = letters[today % std::size(letters)];
	auto& mage = pupils[today * 3 % pupils.size()].mage;
	sendMail(player, letter.title, std::string(letter.text) + "\n\n" + mage.nickname, goodsOf(letter.gift), 7);
}

json listed(Player& player) {
	// Before the loop, so that today's letter is already in the list and what is over no longer
	// is.
	bringMail(player);
	json list = json::array();
	for (auto& letter : mailbox(player)) {
		// Marks the letter as seen in the list, which "take all" asks for. It still counts as
		// unread.
		letter["isListed"] = true;
		std::string rewards = letter["rewards"];
		bool isUsual = letter["until"] == letter["sent"].get<int64_t>() + usualDays * ServerClock::day;
		list.push_back({{"id", letter["id"]},
		                {"status", letter["status"]},
		                {"rewards", rewards.empty() ? json() : json(rewards)},
		                {"title", letter["title"]},
		                {"content", letter["content"]},
		                {"createDate", ServerClock::text(letter["sent"])},
		                {"loseTime", isUsual ? "0000-00-00 00:00:00" : ServerClock::text(letter["until"])}});
	}
	return {{"emailList", list}};
}

bool take(Player& player, json& letter) {
	if (!hasGifts(letter)) return false;
	// Must come before the status changes. A letter that was read earlier has already counted as a
	// deed, so each one counts once.
	if (letter["status"] == Unread) player.did("mail");
	letter["status"] = Taken;
	receive(player, goodsOf(letter["rewards"].get<std::string>()));
	return true;
}

int answer(const json& request, Player& player) {
	enum { TakeOne = 1, TakeAll = 2, MarkRead = 3 };
	throwAwayOver(player, ServerClock::hour);  // a mailbox that lies open shows letters a little longer
	// Fetched after the old letters were removed, so the search below meets only those that are
	// left.
	json& box = mailbox(player);
	int type = numberOf(request, "type");
	if (type == TakeAll) {
		// What came after he opened his mailbox waits until he has seen it.
		for (auto& letter : box)
			if (letter["isListed"] == true) take(player, letter);
		return Traded;
	}
	// Ids are stored as text, so the id from the request is compared as text too.
	auto letter =
	    std::find_if(box.begin(), box.end(), [id = textOf(request, "emailID")](auto& one) { return one["id"] == id; });
	if (letter == box.end()) return IsGone;
	// A letter that never held gifts gets the same code as one that was emptied before.
	if (type == TakeOne) return take(player, *letter) ? Traded : HaveItAlready;
	if (type != MarkRead) return BadRequest;
	// Only an unread letter becomes Read; a taken one would otherwise hold its gifts again.
	if ((*letter)["status"] == Unread) {
		(*letter)["status"] = Read;
		player.did("mail");
	}
	return Traded;
}

// What was read and holds nothing more.
int throwAway(Player& player) {
	json &box = mailbox(player), kept = json::array();
	// What is dropped here was neither unread nor holding gifts, so the number of news stays right
	// without a new count.
	for (auto& letter : box)
		if (letter["status"] == Unread || hasGifts(letter)) kept.push_back(letter);
	if (kept.size() == box.size()) return NothingToThrowAway;
	box = std::move(kept);
	return Traded;
}

}  // namespace

void sendMail(Player& player, const std::string& title, const std::string& text, const std::vector<Goods>& attachments,
              int days) {
	json& notes = player.notes("mail");
	// Numbers go up from 1 and are kept apart from the box, so a deleted letter's id isn't given
	// out again.
	int number = notes.is_object() ? notes.value("sent", 0) + 1 : 1;
	notes["sent"] = number;
	json& box = mailbox(player);
	json letter {{"id", std::to_string(number)},
	             {"status", int(Unread)},
	             {"rewards", goodsText(attachments)},
	             {"title", title},
	             {"content", text},
	             {"sent", ServerClock::now()},
	             {"until", ServerClock::now() + days * ServerClock::day},
	             {"isListed", false}};
	// In front, because the mailbox is kept with the newest first.
	box.insert(box.begin(), std::move(letter));
	countNews(player);
}

void bringMail(Player& player) {
	json& notes = player.notes("mail");
	std::string today = ServerClock::today();
	// A letter sent before his first visit creates the notes but no "day", so he still gets the
	// welcome. After ten days away only one daily letter comes, not ten.
	if (!notes.is_object() || !notes.contains("day"))
		welcome(player);
	else if (notes["day"] != today)
		letterOfTheDay(player);
	// Set after the check above, which needs the old day. From here on, further calls on the same
	// day bring no letter.
	player.notes("mail")["day"] = today;
	throwAwayOver(player);
	// sendMail() has counted already, but the removal just before may have changed the number.
	countNews(player);
}

void addMailRoutes(DevServer& servers) {
	redDot(servers, "mail", [](Player& player) { return numberOf(player.notes("mail"), "news"); });
	auto& http = servers.http;
	http.route("/emails", [](auto&, auto* player) { return listed(*player); });
	http.route("/emailreward", [](auto& request, auto* player) {
		json code {{"code", answer(request, *player)}};
		// After answer(), which changes letters and may remove old ones without counting anew.
		countNews(*player);
		return code;
	});
	http.route("/emaildel", [](auto&, auto* player) { return json {{"code", throwAway(*player)}}; });
}
