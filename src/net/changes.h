#pragma once

#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "net/net_http.h"

class App;

// What the player changes on the server: pays, claims, chooses. An answer can get lost after the server has acted, so:
//
//  - A change is sent under its check id until it is answered: again after 1, 2, 4 and 8 seconds, then every 10, and at
//    once when the connection to the game servers is back. Its button stays locked; closing its page doesn't end it.
//    Until then the same can't be asked for once more, also when the page was left and opened anew.
//  - From its first loss until then, pages can't change anything else: a tap ends like a refusal, `stillWaiting`.
//  - After 15 seconds the player is told that nobody knows yet whether it worked. After 2 minutes it is given up, and
//    the player's state is asked for at the same pace. Whatever the server answers to that ends the wait.
//  - The player's state is asked for when no change but a lost one is under way, and again when it changed meanwhile:
//    PageRequests::askForState and onHttpOk see to that.
//
// Some never wait for another one and are sent twice at most: `isUrgent`, and what a routine awaits (HttpClient).
// There is one for each running game. Pages meet it through PageController, and CatchUp asks for the state.
class Changes : public Trackable, private NetHttp::INetCallback {
public:
	static constexpr int stillWaiting = 409;
	static constexpr double tellAfter = 15, giveUpAfter = 120;
	static inline double second = 1;  // a shorter one for tests

	explicit Changes(App& app);
	static Changes& all();
	static bool isUrgent(std::string_view api);
	static double pauseAfter(int tries);  // real seconds until the next one

	// A change, and whoever hears of it. Either `answered` or `ended` is the last to be called, and each has to mind
	// that its page may be gone.
	struct Change {
		std::string checkID, what;  // the API and all that it is asked for
		bool isUrgent = false;
		std::function<void(NetHttp& by, bool isAgain)> post;
		std::function<bool(const std::string& json)> answered;  // whether its page took the news in. Throws Unreadable
		std::function<void(int code)> ended;                    // stillWaiting; or 0 when no answer came
	};
	struct Unreadable : std::runtime_error {
		Unreadable() : runtime_error("an answer that can't be read") {}
	};
	void send(Change change);
	bool isWaiting() const;  // for one whose answer got lost

	// Runs it as soon as no change is under way. It doesn't wait for lost ones: that may take minutes.
	void whenQuiet(std::function<void()> ask);
	int version() const { return versions; }  // differs when the player's state may have changed since
	int stay() const { return stays; }        // differs when the player has signed out since

	// While it exists, a change is under way that others take care of.
	class Awaited {
	public:
		Awaited() : changes(all()) { ++changes->versions, ++changes->awaited; }
		~Awaited() {
			if (changes) --changes->awaited;
		}
		Awaited(const Awaited&) = delete;

	private:
		Ref<Changes> changes;
	};
	void madeElsewhere() { ++versions; }  // by the game server

	// Asks how things stand, and lets the open pages do so. It ends with stateKnown(), or with the player's stay.
	static inline std::function<void()> catchUp = [] {};
	void stateKnown();
	void signedOut();

private:
	struct Sent : Change {
		int tries = 0;
		double begun = 0, next = 0;  // 0 while it is on its way
		bool isUnsure = false;       // the server may have done it
	};
	void frame();
	bool isQuiet() const;
	void post(Sent& change);
	void tell();
	void missed(const std::string& checkID, bool isUnsure);
	void onHttpOk(const DataNeedOnResponse& data, const ResponseData& respData) override;
	void onHttpErr(const DataNeedOnResponse& data, int statusCode, const std::string& errMsg) override;
	void onOtherErr(const DataNeedOnResponse& data, int type) override;

	NetHttp http;
	std::map<std::string, Sent> underWay;              // by check id
	std::vector<Change> givenUp;                       // until the player's state is known
	std::vector<std::function<void(int)>> turnedAway;  // told in the next frame, when all about them has been said
	std::vector<std::function<void()>> questions;      // that wait until it is quiet
	int versions = 0, awaited = 0, stays = 0;
	bool isConnected = false, isTold = false;
};
