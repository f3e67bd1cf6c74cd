#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <nlohmann/json.hpp>
#include <string>

#include "devserver/players.h"

// The API and update servers. An API is a function from the request's JSON to the answer's. Lists and records inside an
// answer are written as plain JSON here and leave as text, as the game expects them.
class HttpServer {
public:
	using json = nlohmann::json;
	// The player is the one whose token came along.
	using Handler = std::function<json(const json& request, Player* player)>;

	struct Options {
		int port = 0;         // 0: any free one
		std::string bundles;  // folder of the update files, "MD5.txt" among them; empty: what the build packed
		bool isOpen = true;   // else whoever comes waits until open() is called
	};
	HttpServer(Options options, Players& players);
	~HttpServer();
	void open();
	void stop();  // for good; waits for the answers under way

	int port() const;
	std::string apiBase() const;     // for the client's setting "api.base"
	std::string updateBase() const;  // for "update.base"
	std::string siteBase() const;    // for "site.base"

	// Always gets a player: without a valid token the answer is code 1000.
	void route(std::string api, Handler handler);
	void openRoute(std::string api, Handler handler);  // for those who aren't signed in yet; the player may be none

	// --- for tests: what goes wrong, or otherwise ---
	struct Script {
		json answer = json::object();  // laid over the usual answer: {{"code", 2091}}
		int status = 200;
		double delay = 0;   // seconds
		bool drop = false;  // the connection ends in the middle of the answer
		std::string raw;    // the whole body, instead of an answer
		int times = std::numeric_limits<int>::max();
		double away = 0;  // seconds from then on in which a gateway answers that nobody is there
	};
	void script(const std::string& api, Script script);
	void clearScripts();
	int count(const std::string& api) const;  // requests so far
	json lastRequest(const std::string& api) const;
	std::vector<std::string> apis() const;                  // all there are
	json ask(const std::string& api, const json& request);  // what a client would be answered, without the wire
	// Puts an update file in place of that of the folder, or beside those.
	void publish(const std::string& name, std::string bytes);

private:
	struct Impl;
	std::unique_ptr<Impl> impl;
};

// A field of a request, whatever a client has put there.
int numberOf(const nlohmann::json& request, const char* key, int missing = 0);
std::string textOf(const nlohmann::json& request, const char* key);

void addAccountRoutes(HttpServer& server, Players& players);  // signing in, accounts, names
void addFightRoutes(HttpServer& server);                      // what clients report after a match
