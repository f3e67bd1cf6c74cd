/*
 * Answers API calls, update files and site pages over HTTP on 127.0.0.1. The constructor loads the
 * templates, adds the routes and binds the port; open() starts the thread that accepts
 * connections, and stop() ends it. An API call passes through answer(), which reads the form and
 * applies a test's script, and then run(), which finds the player, looks for an answer already
 * given and calls the handler. run() holds the players' lock throughout and takes the server's own
 * lock inside it, so the two must not be taken the other way round.
 */
#include "devserver/http_server.h"

#include <httplib.h>

#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <fstream>
#include <map>
#include <thread>

#include "devserver/clock.h"
#include "devserver/last_answers.h"
#include "devserver/ledger.h"
#include "devserver/outside.h"
#include "devserver/site.h"
#include "net/api_questions.h"

namespace {

using json = nlohmann::json;
constexpr const char* apiPath = "/android/main";
constexpr const char* updatePath = "/resource/offical_store_JP/";

std::string readFile(const std::filesystem::path& path) {
	std::ifstream file(path, std::ios::binary);
	return {std::istreambuf_iterator<char>(file), {}};
}

// A form value, as web servers write one.
std::string urlEncoded(const std::string& text) {
	std::string out;
	// Room for "%c3" and the closing zero.
	char hex[4];
	for (unsigned char c : text) {
		if (std::isalnum(c) || c == '-' || c == '_' || c == '.')
			out += char(c);
		else if (c == ' ')
			out += '+';
		else
			std::snprintf(hex, sizeof hex, "%%%02x", c), out += hex;
	}
	return out;
}

std::string utcMs() {
	return std::to_string(ServerClock::now());
}

// Lists and records inside an answer travel as text.
json flattened(const json& answer) {
	json out = json::object();
	// Only the top level is looked at, since dump() takes along all that lies beneath: {"list":
	// [1, 2]} becomes {"list": "[1,2]"}.
	for (auto& [key, value] : answer.items()) out[key] = value.is_structured() ? json(value.dump()) : value;
	return out;
}

// With `drop` the connection ends in the middle.
void send(const std::string& bytes, bool drop, httplib::Response& response) {
	constexpr const char* type = "application/octet-stream";
	if (!drop) return response.set_content(bytes, type);
	// The full length is announced but half is written, and returning false makes the library give
	// up the connection. The bytes are copied into the lambda because it runs after this function
	// has returned.
	response.set_content_provider(bytes.size(), type, [bytes](size_t, size_t, httplib::DataSink& sink) {
		sink.write(bytes.data(), bytes.size() / 2);
		return false;
	});
}

// A thread for every connection: whoever sends half a request and falls silent holds up nobody but himself.
class ThreadEach : public httplib::TaskQueue {
	void enqueue(std::function<void()> serve) override {
		std::lock_guard hold(lock);
		try {
			std::thread([this, serve] {
				serve();
				std::unique_lock hold(lock);
				--running;
				// The lock is let go only when the thread has ended its thread-local objects, so
				// shutdown() can't see zero and return before that.
				std::notify_all_at_thread_exit(ended, std::move(hold));
			}).detach();
			// The lock is still held, so the new thread can't count down before it is counted. One
			// that fails to start never is.
			++running;
		} catch (const std::system_error&) {  // there are as many as the machine bears
			serve();
		}
	}
	void shutdown() override {
		std::unique_lock hold(lock);
		ended.wait(hold, [this] { return running == 0; });
	}

	std::mutex lock;
	std::condition_variable ended;
	int running = 0;
};

}  // namespace

struct HttpServer::Impl {
	Impl(Options options, Players& players) : options(std::move(options)), players(players) {}

	void answer(const std::string& api, const std::string& form, httplib::Response& response);
	json run(const std::string& api, const json& request);
	void file(const std::string& name, httplib::Response& response);
	Script scriptFor(const std::string& api, const json& request);
	void pause(double seconds);

	Options options;
	Players& players;
	int port = 0;
	httplib::Server http;
	std::thread thread;

	// Guards the fields from here down to `published`. It isn't held while a handler runs or while
	// pause() waits.
	std::mutex lock;
	std::condition_variable ending;
	bool ended = false;
	struct Route {
		Handler handler;
		bool isOpen = false;  // to those who aren't signed in
	};
	std::map<std::string, Route> routes;
	std::map<std::string, Script> scripts;
	std::chrono::steady_clock::time_point back;  // when the API is there again
	std::map<std::string, int> counts;
	std::map<std::string, json> last;
	std::map<std::string, std::string> published;
	// Used under the players' lock, not the one above.
	LastAnswers answered;
};

HttpServer::HttpServer(Options options, Players& players) : impl(std::make_unique<Impl>(std::move(options), players)) {
	if (impl->options.bundles.empty()) impl->options.bundles = DEVSERVER_BUNDLES;
	// A missing file reads as empty text, which parse() throws on, so no server comes into being
	// without its templates.
	players.loginTemplate = json::parse(readFile(DEVSERVER_ANSWERS "/login.json"));
	players.stateTemplate = json::parse(readFile(DEVSERVER_ANSWERS "/getdata.json"));
	addAccountRoutes(*this, players);
	addFightRoutes(*this);

	auto& http = impl->http;
	http.new_task_queue = [] { return new ThreadEach; };
	http.set_read_timeout(2);
	http.set_tcp_nodelay(true);
	http.set_keep_alive_max_count(std::numeric_limits<size_t>::max());
	http.set_keep_alive_timeout(1);
	// Read here, since the library refuses forms of more than 8 kB: less than a long letter to the makers of the game.
	http.Post(std::string(apiPath) + "(/\\w+)",
	          [this](auto& request, auto& response, const httplib::ContentReader& read) {
		          constexpr size_t most = 1 << 20;
		          std::string form;
		          // Reading ends once the form exceeds 1 MiB, and multipart forms aren't read at
		          // all.
		          bool isWhole = !request.is_multipart_form_data() && read([&](const char* data, size_t size) {
			          form.append(data, size);
			          return form.size() <= most;
		          });
		          if (isWhole) return impl->answer(request.matches[1], form, response);
		          response.status = 400;
		          // The unread rest of the body would otherwise be taken for the next request on
		          // this connection.
		          response.set_header("Connection", "close");
	          });
	http.Get(std::string(updatePath) + "([^/]+)", [this](const httplib::Request& request, httplib::Response& response) {
		impl->file(request.matches[1], response);
	});
	http.Get("/([a-z-]+)", [](const httplib::Request& request, httplib::Response& response) {
		std::string page = sitePage(request.matches[1].str());
		response.status = page.empty() ? 404 : 200;
		response.set_content(page, "text/html; charset=utf-8");
	});
	int listening = -1;
	// Setting a hook replaces the library's own, hence the call to the default. It runs during the
	// bind below, while `listening` still exists, and gives the socket that listen() needs.
	http.set_socket_options([&](int socket) {
		httplib::default_socket_options(socket);
		listening = socket;
	});
	int wanted = impl->options.port;
	impl->port = wanted == 0                              ? http.bind_to_any_port("127.0.0.1")
	             : http.bind_to_port("127.0.0.1", wanted) ? wanted
	                                                      : -1;
	if (impl->port <= 0) throw std::runtime_error("port " + std::to_string(wanted) + " is taken");
	// On a socket that listens already this only changes the length of the queue. Clients can
	// connect from here on and wait there until open() is called.
	listen(listening, SOMAXCONN);  // the library lets five wait, and whoever comes then loses a second
	if (impl->options.isOpen) open();
}

// Returns once the server runs, so that a stop() right afterwards takes effect. It may be called
// only once while the thread lives: assigning to a joinable std::thread ends the program.
void HttpServer::open() {
	impl->thread = std::thread([this] { impl->http.listen_after_bind(); });
	while (!impl->http.is_running()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

HttpServer::~HttpServer() {
	stop();
}

void HttpServer::stop() {
	// Makes a second call harmless, such as the destructor's after an explicit stop(), and a call
	// on a server that was never opened.
	if (!impl->thread.joinable()) return;
	{
		std::lock_guard hold(impl->lock);
		impl->ended = true;
	}
	// Wakes the answers that a script delays; otherwise join() would wait until their delays had
	// run out.
	impl->ending.notify_all();
	impl->http.stop();
	impl->thread.join();
}

int HttpServer::port() const {
	return impl->port;
}
std::string HttpServer::apiBase() const {
	return "http://127.0.0.1:" + std::to_string(impl->port) + apiPath;
}
std::string HttpServer::updateBase() const {
	return "http://127.0.0.1:" + std::to_string(impl->port) + updatePath;
}

std::string HttpServer::siteBase() const {
	return "http://127.0.0.1:" + std::to_string(impl->port);
}

void HttpServer::route(std::string api, Handler handler) {
	std::lock_guard hold(impl->lock);
	impl->routes[std::move(api)] = {std::move(handler)};
}
void HttpServer::openRoute(std::string api, Handler handler) {
	std::lock_guard hold(impl->lock);
	impl->routes[std::move(api)] = {std::move(handler), true};
}
void HttpServer::script(const std::string& api, Script script) {
	std::lock_guard hold(impl->lock);
	impl->scripts[api] = std::move(script);
}
void HttpServer::clearScripts() {
	std::lock_guard hold(impl->lock);
	impl->scripts.clear();
	impl->back = {};
}
int HttpServer::count(const std::string& api) const {
	std::lock_guard hold(impl->lock);
	// An API not asked so far gets an entry with 0, which a const method may add because its
	// constness ends at the pointer to Impl.
	return impl->counts[api];
}
HttpServer::json HttpServer::lastRequest(const std::string& api) const {
	std::lock_guard hold(impl->lock);
	return impl->last[api];
}
std::vector<std::string> HttpServer::apis() const {
	std::lock_guard hold(impl->lock);
	std::vector<std::string> all;
	for (auto& [api, route] : impl->routes) all.push_back(api);
	return all;
}
HttpServer::json HttpServer::ask(const std::string& api, const json& request) {
	// Passes by answer(), so scripts don't apply, nothing is counted and lists stay JSON. An
	// unknown API gives null, unless a token that fits no player makes it code 1000.
	return impl->run(api, request);
}
void HttpServer::publish(const std::string& name, std::string bytes) {
	std::lock_guard hold(impl->lock);
	impl->published[name] = std::move(bytes);
}

// Notes the request and says what is to go wrong with it.
HttpServer::Script HttpServer::Impl::scriptFor(const std::string& api, const json& request) {
	std::lock_guard hold(lock);
	++counts[api];
	last[api] = request;
	auto now = std::chrono::steady_clock::now();
	// While the gateway is away every API and file gets 502. The request is counted, but no script
	// is used up.
	if (now < back) return {.status = 502};
	auto it = scripts.find(api);
	if (it == scripts.end() || it->second.times <= 0) return {};
	// With times = 2 the script applies twice; then it stays in the map at 0 and the usual answers
	// return.
	--it->second.times;
	// This request still gets the script's own status; 502 begins with the next one. An `away` of
	// 0.5 makes 500000 microseconds.
	if (it->second.away > 0) back = now + std::chrono::microseconds(int64_t(it->second.away * 1e6));
	return it->second;
}

void HttpServer::Impl::pause(double seconds) {
	std::unique_lock hold(lock);
	ending.wait_for(hold, std::chrono::duration<double>(seconds), [this] { return ended; });
}

void HttpServer::Impl::answer(const std::string& api, const std::string& form, httplib::Response& response) {
	httplib::Params fields;
	httplib::detail::parse_query_text(form, fields);
	auto found = fields.find("params");
	json params = found == fields.end() ? json() : parseFromOutside<json>(found->second);
	if (!params.is_object()) {
		response.status = 400;
		return;
	}
	Script script = scriptFor(api, params);
	// Waits before run() takes the players' lock, so a delayed answer doesn't hold up other
	// players. The handler hasn't run yet either.
	if (script.delay > 0) pause(script.delay);
	if (script.status != 200) {
		response.status = script.status;
		return;
	}
	std::string body = script.raw;
	if (body.empty()) {
		json answer = run(api, params);
		if (answer.is_null()) {
			response.status = 404;
			return;
		}
		// Laid over only after run(): the handler's changes stand, and the answer kept for a
		// repeated request is the one without the script.
		answer.update(script.answer);
		body = '"' + urlEncoded(flattened(answer).dump()) + '"';
	}
	send(body, script.drop, response);
}

json HttpServer::Impl::run(const std::string& api, const json& request) {
	std::lock_guard players(this->players.lock);
	auto textOf = [&](const char* key) {
		auto found = request.find(key);
		return found != request.end() && found->is_string() ? found->get<std::string>() : "";
	};
	std::string checkId = textOf(request.contains("check") ? "check" : "checkID");
	// A copy, so that the handler can run without the server's lock.
	Route route;
	{
		std::lock_guard hold(lock);
		if (auto it = routes.find(api); it != routes.end()) route = it->second;
	}
	Player* player = this->players.byToken(textOf("token"));
	// A token that fits no player gives 1000 even on open routes. Without a token only routes that
	// aren't open do so.
	if (!player && (request.contains("token") || (route.handler && !route.isOpen)))
		return {{"code", 1000}, {"utcMs", utcMs()}};
	std::string who = player ? player->uid : "", key = LastAnswers::keyOf(api, checkId, request, player);
	// Comes before the check for CantSave, since a repeated request changes nothing: what it asked
	// for was done the first time.
	if (auto* answer = checkId.empty() ? nullptr : answered.find(who, key)) {
		json again = *answer;
		again["utcMs"] = utcMs();
		return again;
	}
	if (player && this->players.cantSave && !ApiRequests::onlyAsks(api))
		return {{"code", CantSave}, {"utcMs", utcMs()}};
	if (!route.handler) return nullptr;
	json answer = {{"code", 200}, {"utcMs", utcMs()}};
	// If the handler throws, update() is never reached and the answer holds nothing but the code
	// and the time.
	try {
		answer.update(route.handler(request, player));
	} catch (const std::exception& error) {  // a field of another kind than it should be
		std::fprintf(stderr, "devserver: %s: %s\n", api.c_str(), error.what());
		answer["code"] = 500;
	}
	// Repeated requests returned further up, so each success counts once.
	if (player && answer["code"] == 200) ++player->done[api];
	// Failures of the handler are kept too: the same check ID gets the same code again, without
	// another run.
	if (!checkId.empty()) answered.keep(who, std::move(key), answer);
	return answer;
}

void HttpServer::Impl::file(const std::string& name, httplib::Response& response) {
	// Files share scripts and counts with the APIs, under the file's name.
	Script script = scriptFor(name, nullptr);
	if (script.delay > 0) pause(script.delay);
	std::string bytes;
	bool found = false;
	{
		std::lock_guard hold(lock);
		if (auto it = published.find(name); (found = it != published.end())) bytes = it->second;
	}
	// Only what lies in the folder itself; the name is looked up, not joined into a path.
	std::error_code error;
	// With `error` passed, a folder that doesn't exist makes an empty loop and so a 404 instead of
	// an exception.
	if (!found)
		for (auto& entry : std::filesystem::directory_iterator(options.bundles, error))
			if (entry.is_regular_file() && entry.path().filename() == name)
				found = true, bytes = readFile(entry.path());
	response.status = found ? script.status : 404;
	if (response.status == 200) send(bytes, script.drop, response);
}

int numberOf(const json& request, const char* key, int missing) {
	auto found = request.find(key);
	if (found == request.end()) return missing;
	// atoi() reads "12abc" as 12 and "abc" as 0, not as `missing`.
	if (found->is_string()) return std::atoi(found->get_ref<const std::string&>().c_str());
	if (found->is_boolean()) return found->get<bool>();
	if (!found->is_number()) return missing;
	constexpr double least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
	// Converting a double beyond int's range is undefined, hence the clamp first: 1e12 becomes
	// 2147483647, and 2.9 becomes 2.
	return int(std::clamp(found->get<double>(), least, most));
}

std::string textOf(const json& request, const char* key) {
	auto found = request.find(key);
	if (found == request.end() || found->is_null()) return {};
	return found->is_string() ? found->get<std::string>() : found->dump();
}
