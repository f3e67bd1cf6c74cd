/*
 * Takes what players write and appends it, with time and sender, to the file chosen by
 * keepFeedbackIn.
 */
#include "devserver/menus/feedback.h"

#include <fstream>

#include "devserver/clock.h"
#include "devserver/menus/menus.h"

using json = nlohmann::json;

namespace {
std::string file;
}

void keepFeedbackIn(std::string path) {
	file = std::move(path);
}

void addFeedbackRoutes(DevServer& servers) {
	servers.http.route("/feedback", [](auto& request, auto* player) -> json {
		constexpr size_t longest = 4000;
		std::string words = textOf(request, "content"), about = textOf(request, "type");
		// The limit counts bytes, so letters outside ASCII use it up faster.
		if (words.size() > longest) return {{"code", 500}};
		json note {{"when", ServerClock::text(ServerClock::now())},
		           {"uid", player->uid},
		           {"nickname", player->state["userData"].value("nickname", "")},
		           {"about", about},
		           {"words", words}};
		if (file.empty()) return json::object();
		std::ofstream out(file, std::ios::app);
		// Line breaks are escaped, which keeps a note on one line, and broken UTF-8 is replaced
		// where dump would otherwise throw.
		if (!(out << note.dump(-1, ' ', false, json::error_handler_t::replace) << std::endl)) return {{"code", 500}};
		return json::object();
	});
}
