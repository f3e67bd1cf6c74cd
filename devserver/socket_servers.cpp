/*
 * Serves the gate and the connector on one thread that runs an asio context. A connection becomes
 * a Client, which reads one package, hands it to received() and then reads the next. Requests find
 * their handler by route; replies go through answer(), which applies scripted failures, into the
 * client's send queue. Calls from outside that touch clients, handlers or failures enter the
 * thread through Impl::run and wait there, so this state needs no lock. The counters and last
 * messages have one, as tests read them directly.
 */
#include "devserver/socket_servers.h"

#include <asio.hpp>
#include <chrono>
#include <deque>
#include <map>
#include <mutex>
#include <set>
#include <thread>

#include "devserver/clock.h"
#include "devserver/outside.h"

using asio::ip::tcp;
using Json = SocketServers::Json;

namespace {

// The first byte of a package. The values go over the wire, so their order must stay.
enum : uint8_t { Handshake = 1, HandshakeAck, Heartbeat, Data, Kick, Game };
// Bits 1 to 3 of a message's first byte; bit 0 tells that the route comes as a number.
enum : uint8_t { Request = 0, Notification = 1, Response = 2, Push = 3 };

// A head of four bytes: the type, then the body's length, highest byte first. 300 bytes give 0, 1,
// 44. The length has 24 bits, so a body must stay below 16 MiB.
std::string package(uint8_t type, const std::string& body) {
	std::string out {char(type), char(body.size() >> 16), char(body.size() >> 8), char(body.size())};
	return out + body;
}

}  // namespace

struct SocketServers::Impl {
	struct Client : std::enable_shared_from_this<Client> {
		Client(Impl& servers, tcp::socket socket, bool atGate)
		    : servers(servers), socket(std::move(socket)), atGate(atGate) {}

		// Each callback holds the client, which therefore outlives a pending read even when
		// close() has taken it out of the set.
		void readHead() {
			asio::async_read(socket, asio::buffer(head), [self = shared_from_this()](auto error, size_t) {
				if (error) return self->close();
				// The head's bytes are unsigned, so 0, 1, 44 gives 256 + 44 = 300 again.
				size_t length = size_t(self->head[1]) << 16 | size_t(self->head[2]) << 8 | self->head[3];
				self->body.resize(length);
				asio::async_read(self->socket, asio::buffer(self->body), [self](auto error, size_t) {
					if (error) return self->close();
					try {
						self->servers.received(*self, self->head[0], self->body);
					} catch (const std::exception&) {
						return self->close();  // what makes no sense ends the connection, here too
					}
					// Not before the body was handled: head and body are reused, and a client's
					// packages keep their order.
					self->readHead();
				});
			});
		}

		// Writes on one socket must not overlap, so bytes queue up here. With last, the connection
		// closes once the queue is empty, not before.
		void send(std::string bytes, bool last = false) {
			sending.push_back(std::move(bytes));
			closing |= last;
			// A size of one means that no write was under way; otherwise sendNext() goes on by
			// itself.
			if (sending.size() == 1) sendNext();
		}

		void sendNext() {
			asio::async_write(socket, asio::buffer(sending.front()), [self = shared_from_this()](auto error, size_t) {
				if (error) return self->close();
				// Not earlier, because the write reads straight from this string.
				self->sending.pop_front();
				if (!self->sending.empty())
					self->sendNext();
				else if (self->closing)
					self->close();
			});
		}

		// May come several times for one client, from a failed read and a failed write for
		// example; only the first finds it in the set and can tell the listeners.
		void close() {
			asio::error_code ignored;
			socket.shutdown(socket.shutdown_both, ignored);
			socket.close(ignored);
			// Erased first, so that find() can't return this very client. Nobody has left while
			// the same uid is on another connection, or when enter() cleared it.
			if (!servers.clients.erase(shared_from_this()) || uid.empty() || servers.find(uid)) return;
			for (auto& tell : servers.left) tell(uid);
		}

		Impl& servers;
		tcp::socket socket;
		std::string uid;  // once it has entered
		bool atGate, closing = false;
		std::array<uint8_t, 4> head;
		std::string body;
		std::deque<std::string> sending;
	};

	asio::io_context context {1};
	// Keeps context.run() from returning while nothing is pending, as after setListening(false).
	asio::executor_work_guard<asio::io_context::executor_type> work {context.get_executor()};
	tcp::acceptor gate {context}, connector {context};
	// Holds the open connections; close() takes them out.
	std::set<std::shared_ptr<Client>> clients;
	std::map<std::string, SessionHandler> handlers;
	std::function<void(const std::string&, std::string_view)> played;
	std::vector<std::function<void(const std::string&)>> left;
	std::map<std::string, Failure> failures;
	std::vector<std::string> dictionary;
	int gatePort, connectorPort;

	mutable std::mutex lock;  // of what tests read
	std::map<std::string, int> counts;
	std::map<std::string, Json> messages;
	std::thread thread;

	Impl(int gatePort, int connectorPort) : gatePort(gatePort), connectorPort(connectorPort) {
		// Before the thread starts, so that both ports are known when the constructor returns.
		listen();
		handlers["gate.gateHandler.queryEntry"] = [this](auto&...) {
			// The member, not the parameter: that one may be 0, while listen() has stored the real
			// port here.
			return Json {{"code", 200}, {"host", "127.0.0.1"}, {"port", std::to_string(this->connectorPort)}};
		};
		handlers["connector.entryHandler.entry"] = [](auto&...) { return Json {{"code", 200}}; };
		handlers["area.reloadHandler.reload"] = [](auto&...) {
			return Json {{"code", 200}, {"utcMs", std::to_string(ServerClock::now())}, {"type", 1}};
		};
		thread = std::thread([this] { context.run(); });
	}

	~Impl() { stop(); }

	// Ends after the callback that is running. Not to be called on the servers' own thread, which
	// can't join itself, and run() must not follow: its action would stay queued and the wait
	// would never end.
	void stop() {
		context.stop();
		if (thread.joinable()) thread.join();
	}

	// Runs it on the servers' thread, at once when it is called there, and waits until it has.
	template <class F>
	void run(F action) {
		// dispatch rather than post: posted from the servers' own thread, the action would wait
		// behind the very call that waits for it. An exception in the action reaches the caller
		// through get().
		asio::dispatch(context, asio::use_future([&] { action(); })).get();
	}

	void listen() {
		auto open = [this](tcp::acceptor& acceptor, int& port) {
			acceptor.open(tcp::v4());
			// Lets setListening(true) take the same port again while old connections still linger
			// in the system.
			acceptor.set_option(tcp::acceptor::reuse_address(true));
			acceptor.bind({asio::ip::address_v4::loopback(), uint16_t(port)});
			acceptor.listen();
			// Port 0 becomes the one the system chose, and stays it when listening starts again.
			port = acceptor.local_endpoint().port();
			accept(acceptor);
		};
		open(gate, gatePort);
		open(connector, connectorPort);
	}

	void accept(tcp::acceptor& acceptor) {
		// An error, such as the acceptor being closed, ends this chain; listen() starts a new one.
		acceptor.async_accept([this, &acceptor](auto error, tcp::socket socket) {
			if (error) return;
			asio::error_code ignored;
			socket.set_option(tcp::no_delay(true), ignored);
			auto client = std::make_shared<Client>(*this, std::move(socket), &acceptor == &gate);
			clients.insert(client);
			client->readHead();
			accept(acceptor);
		});
	}

	template <class F>
	void forEach(F action) {
		// Over a copy, since the action may close a client and so erase it from the set.
		for (auto& client : std::set(clients))
			if (!client->atGate) action(*client);
	}

	// The pointer is good only while the client stays in the set, so use it at once, on the
	// servers' thread.
	Client* find(const std::string& uid) {
		for (auto& client : clients)
			if (!client->atGate && client->uid == uid) return client.get();
		return nullptr;
	}

	void count(const std::string& what, Json message = {}) {
		std::lock_guard guard(lock);
		++counts[what];
		messages[what] = std::move(message);
	}

	// --- what clients send ---

	void received(Client& client, uint8_t type, const std::string& body) {
		// Types that match nothing here are ignored. An exception from any of these branches
		// closes the connection in readHead().
		if (type == Handshake) return shakeHands(client, body);
		if (type == Heartbeat) {
			count("heartbeat");
			return answer(client, "heartbeat", package(Heartbeat, ""));
		}
		if (type == Game) {
			// The last message of "game" is the body's size as a number, not its content.
			count("game", body.size());
			if (played && !client.uid.empty()) played(client.uid, body);
			return;
		}
		if (type == Data) request(client, body);
	}

	void shakeHands(Client& client, const std::string& body) {
		count("handshake", parseFromOutside<Json>(body));
		Json codes = Json::object();
		// Codes start at 1: routes a and b become 1 and 2. request() and pushOf() count the same
		// way.
		for (size_t i = 0; i < dictionary.size(); ++i) codes[dictionary[i]] = i + 1;
		Json reply {{"code", codeFor("handshake", 200)},
		            {"sys", {{"heartbeat", 5}, {"dict", codes}}},
		            {"user", Json::object()}};
		answer(client, "handshake", package(Handshake, reply.dump()));
	}

	// Whoever enters again, from another connection, leaves the first one. It is told so: a game that only lost it
	// would come back and throw out the other window.
	void enter(Client& client, const std::string& uid) {
		// Connections that haven't entered have an empty uid too, and find() would take one of
		// them for the same player.
		if (uid.empty()) return;
		for (Client* before = find(uid); before && before != &client; before = find(uid)) {
			// Cleared first: the loop then finds it no more, and its close() doesn't report the
			// player as gone.
			before->uid.clear();
			before->send(package(Kick, ""), true);
		}
		client.uid = uid;
	}

	// Takes a message apart: flags, the id of a request, the route, then JSON. at() throws when
	// the body is too short, which ends the connection.
	void request(Client& client, const std::string& body) {
		size_t at = 1;
		// A first byte of 3 is a notification (3 >> 1 = 1) whose route is a number (bit 0).
		int type = body.at(0) >> 1 & 7;
		std::string id;  // as it came: the answer carries the same bytes
		// An id goes on while the high bit is set: for 0x81 0x01 both bytes are copied and at
		// moves from 1 to 3.
		if (type == Request) do
				id += body.at(at);
			while (body.at(at++) & 0x80);
		std::string route;
		if (body[0] & 1) {
			// Code 0 wraps around to a huge index, so at() throws for it as for a code past the
			// end.
			route = dictionary.at(size_t(uint8_t(body.at(at)) << 8 | uint8_t(body.at(at + 1))) - 1);
			at += 2;
		} else {
			size_t length = uint8_t(body.at(at));
			route = body.substr(at + 1, length);
			at += 1 + length;
		}
		auto message = parseFromOutside<Json>(std::string_view(body).substr(at));
		count(route, message);
		// Before the handler is called, so that it already gets the new uid.
		if (route == "connector.entryHandler.entry" && message.is_object()) enter(client, message.value("uid", ""));
		auto handler = handlers.find(route);
		if (handler == handlers.end()) return;
		Json reply = handler->second(message, client.uid);
		// A notification has no id to answer to; its handler runs, but the reply is dropped.
		if (type != Request || !reply.is_object()) return;
		// Asked before answer(), which may use up the failure's last time.
		if (int code = codeFor(route, 0)) reply["code"] = code;
		answer(client, route, package(Data, char(Response << 1) + id + reply.dump()));
	}

	// With routes a and b known, b gets code 2 and the head 7, 0, 2. An unknown route gets 3, past
	// the end, and is sent as 6, its length and its text; the length is one byte, so up to 255.
	std::string pushOf(const std::string& route, const Json& message) const {
		auto code = std::find(dictionary.begin(), dictionary.end(), route) - dictionary.begin() + 1;
		std::string head;
		if (size_t(code) <= dictionary.size())
			head = {char(Push << 1 | 1), char(code >> 8), char(code)};
		else
			head = std::string {char(Push << 1), char(route.size())} + route;
		return package(Data, head + message.dump());
	}

	// --- scripted failures ---

	int codeFor(const std::string& route, int usual) {
		// Only looks, without counting down. A code of 0 leaves the usual one.
		auto failure = failures.find(route);
		return failure != failures.end() && failure->second.times && failure->second.code ? failure->second.code
		                                                                                  : usual;
	}

	void answer(Client& client, const std::string& route, std::string bytes) {
		auto found = failures.find(route);
		if (found == failures.end() || !found->second.times) return client.send(std::move(bytes));
		// A copy, because a delayed answer must keep its failure whatever fail() or behave() do
		// meanwhile.
		auto failure = found->second;
		// With 2, the next two answers fail and the third is normal; -1 never counts down.
		if (found->second.times > 0) --found->second.times;
		auto timer = std::make_shared<asio::steady_timer>(context, std::chrono::milliseconds(failure.delayMs));
		// The callback holds its own timer, which would otherwise be cancelled on leaving this
		// function. silent goes before drop, and drop before cut.
		timer->async_wait([timer, failure, bytes, client = client.shared_from_this()](auto) {
			if (failure.silent) return;
			if (failure.drop) return client->close();
			client->send(failure.cut ? bytes.substr(0, bytes.size() / 2) : bytes, failure.cut);
		});
	}
};

SocketServers::SocketServers(int gatePort, int connectorPort) : impl(std::make_unique<Impl>(gatePort, connectorPort)) {}
SocketServers::~SocketServers() = default;

int SocketServers::gatePort() const {
	return impl->gatePort;
}
int SocketServers::connectorPort() const {
	return impl->connectorPort;
}

void SocketServers::handle(const std::string& route, Handler handler) {
	handleFor(route,
	          [handler = std::move(handler)](const Json& message, const std::string&) { return handler(message); });
}

void SocketServers::handleFor(const std::string& route, SessionHandler handler) {
	impl->run([&] { impl->handlers[route] = std::move(handler); });
}

void SocketServers::onGame(std::function<void(const std::string&, std::string_view)> handle) {
	impl->run([&] { impl->played = std::move(handle); });
}

// Adds a listener, where onGame() replaces the one there was.
void SocketServers::onLeft(std::function<void(const std::string&)> handle) {
	impl->run([&] { impl->left.push_back(std::move(handle)); });
}

void SocketServers::later(int ms, std::function<void()> run) {
	auto timer = std::make_shared<asio::steady_timer>(impl->context, std::chrono::milliseconds(ms));
	timer->async_wait([timer, run = std::move(run)](auto error) {
		if (!error) run();
	});
}

void SocketServers::every(int ms, std::function<bool()> run) {
	struct Beat : std::enable_shared_from_this<Beat> {
		Beat(asio::io_context& context, int ms, std::function<bool()> run)
		    : pause(ms), timer(context, pause), run(std::move(run)) {}
		void wait() {
			// Only the pending wait holds the Beat, so it is gone once run answers false.
			timer.async_wait([self = shared_from_this()](auto error) {
				if (error || !self->run()) return;
				// Counted from the first one, so that they don't drift.
				self->timer.expires_at(self->timer.expiry() + self->pause);
				self->wait();
			});
		}
		std::chrono::milliseconds pause;
		asio::steady_timer timer;
		std::function<bool()> run;  // one and the same each time: it may remember something
	};
	std::make_shared<Beat>(impl->context, ms, std::move(run))->wait();
}

void SocketServers::fail(const std::string& route, Failure failure) {
	impl->run([&] { impl->failures[route] = failure; });
}

void SocketServers::behave() {
	impl->run([&] { impl->failures.clear(); });
}

void SocketServers::push(const std::string& route, const Json& message) {
	impl->run([&] { impl->forEach([&](auto& client) { client.send(impl->pushOf(route, message)); }); });
}

void SocketServers::pushTo(const std::string& uid, const std::string& route, const Json& message) {
	impl->run([&] {
		if (auto* client = impl->find(uid)) client->send(impl->pushOf(route, message));
	});
}

void SocketServers::gameTo(const std::string& uid, const std::string& records) {
	impl->run([&] {
		if (auto* client = impl->find(uid)) client->send(package(Game, records));
	});
}

bool SocketServers::isOnline(const std::string& uid) const {
	bool online = false;
	impl->run([&] { online = impl->find(uid); });
	return online;
}

void SocketServers::game(std::string records) {
	raw(package(Game, records));
}
void SocketServers::kick() {
	raw(package(Kick, ""));
}

void SocketServers::raw(std::string bytes) {
	impl->run([&] { impl->forEach([&](auto& client) { client.send(bytes); }); });
}

void SocketServers::disconnectAll() {
	impl->run([&] { impl->forEach([](auto& client) { client.close(); }); });
}

void SocketServers::stop() {
	impl->stop();
}

void SocketServers::setListening(bool on) {
	impl->run([&] {
		// The gate's state stands for both acceptors, which open and close together.
		if (on == impl->gate.is_open()) return;
		if (on) return impl->listen();
		impl->gate.close();
		impl->connector.close();
		// Those at the gate too, unlike disconnectAll().
		for (auto& client : std::set(impl->clients)) client->close();
	});
}

void SocketServers::setDictionary(std::vector<std::string> routes) {
	impl->run([&] { impl->dictionary = std::move(routes); });
}

int SocketServers::requests(const std::string& route) const {
	// Needs the lock alone, not the servers' thread, so it still answers after stop().
	std::lock_guard guard(impl->lock);
	auto found = impl->counts.find(route);
	return found == impl->counts.end() ? 0 : found->second;
}

int SocketServers::connections() const {
	int count = 0;
	impl->run([&] { impl->forEach([&](auto&) { ++count; }); });
	return count;
}

Json SocketServers::lastMessage(const std::string& route) const {
	std::lock_guard guard(impl->lock);
	auto found = impl->messages.find(route);
	return found == impl->messages.end() ? Json() : found->second;
}
