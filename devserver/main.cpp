#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <filesystem>

#include "devserver/clock.h"
#include "devserver/devserver.h"
#include "devserver/ledger.h"
#include "devserver/menus/calendar.h"
#include "devserver/menus/chat.h"
#include "devserver/menus/feedback.h"
#include "devserver/rooms/town_crier.h"

// Once the servers answer, it prints the client's settings for them. Port 0 is any free one.
// devserver [--http PORT] [--gate PORT] [--bundles FOLDER] [--players FILE] [--windows FILE] [--money 1]
// What players write to the makers of the game is kept beside the players' file, in feedback.jsonl.
// Every window that plays here holds a shared lock on the file of --windows: the servers end with the last one, even if
// that was killed.
// With --money 1 the shop hands out what costs real money. Nobody ever pays any.
int main(int count, char** args) {
	// Blocked before any thread starts, so that the wait below gets them.
	sigset_t ends;
	sigemptyset(&ends);
	sigaddset(&ends, SIGINT);
	sigaddset(&ends, SIGTERM);
	sigaddset(&ends, SIGHUP);  // the terminal was closed
	pthread_sigmask(SIG_BLOCK, &ends, nullptr);

	HttpServer::Options options;
	options.port = 3080;
	options.isOpen = false;  // whoever came too early would begin anew, and miss the day's events
	int gatePort = 3007;
	std::string players;
	int windows = -1;
	for (int i = 1; i + 1 < count; i += 2) {
		if (!std::strcmp(args[i], "--http")) options.port = std::atoi(args[i + 1]);
		if (!std::strcmp(args[i], "--gate")) gatePort = std::atoi(args[i + 1]);
		if (!std::strcmp(args[i], "--bundles")) options.bundles = args[i + 1];
		if (!std::strcmp(args[i], "--players")) players = args[i + 1];
		if (!std::strcmp(args[i], "--windows")) windows = open(args[i + 1], O_RDONLY | O_CREAT | O_CLOEXEC, 0600);
		if (!std::strcmp(args[i], "--money")) RealMoney::isFree = std::atoi(args[i + 1]) != 0;
	}
	try {
		DevServer servers(options, gatePort);
		umask(077);  // the file knows what signs players in
		if (!players.empty()) {
			servers.players.load(players);
			keepFeedbackIn(std::filesystem::path(players).replace_filename("feedback.jsonl"));
		}
		servers.players.beginWithTutorial();  // only now: those who played before have learnt their way

		std::string published;  // the day whose calendar the tables have
		auto publishCalendar = [&] {
			if (options.bundles.empty() || published == ServerClock::today()) return;
			std::string today = ServerClock::today();
			Calendar::publish(servers.http, options.bundles);
			published = today;
		};
		std::chrono::steady_clock::time_point warned;
		auto warn = [&] {
			auto now = std::chrono::steady_clock::now();
			if (now - warned < std::chrono::seconds(10)) return;
			warned = now;
			cryWarning(servers.sockets, CantSave);
		};
		auto keep = [&] {
			try {
				publishCalendar();
			} catch (const std::exception& error) {  // the next second may do better
				std::fprintf(stderr, "devserver: %s\n", error.what());
			}
			if (!players.empty()) servers.players.save(players);
			if (servers.players.cantSave) warn();
		};
		keep();
		servers.http.open();
		servers.rooms.liven();
		cryNews(servers.sockets);
		chatter(servers);
		std::printf("api.base = %s\nupdate.base = %s\nsite.base = %s\n", servers.http.apiBase().c_str(),
		            servers.http.updateBase().c_str(), servers.http.siteBase().c_str());
		std::printf("device.network = local\ngate.host = 127.0.0.1\ngate.port = %d\n", servers.sockets.gatePort());
		if (std::fflush(stdout) != 0) throw std::runtime_error("nobody can be told the addresses: is the disk full?");
		const timespec second {1, 0};
		for (bool ending = false; !ending;) {
			ending = sigtimedwait(&ends, nullptr, &second) > 0;
			// Kept until the end: the next window waits for it, and finds all players saved.
			ending |= windows >= 0 && flock(windows, LOCK_EX | LOCK_NB) == 0;
			keep();
		}
	} catch (const std::exception& error) {
		std::fprintf(stderr, "devserver: %s\n", error.what());
		return 1;
	}
}
