/*
 * Runs TCP connections on a network thread of their own. Calls on SocketLink post work to that
 * thread, and what happens comes back as events in a SocketInbox, which a lock guards because both
 * sides use it. A connection goes from Connecting through Connected and Handshaking to Working,
 * and messages with a route are sent in the last of these alone. A SocketThread must outlive the
 * links made with it, since they hold a reference to its context.
 */
#include "net/socket_link.h"

#include <asio.hpp>
#include <deque>
#include <thread>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "net/socket_package.h"

using Kind = SocketEvent::Kind;
using std::chrono::milliseconds;

void SocketInbox::put(SocketEvent event) {
	std::lock_guard guard(lock);
	events.push_back(std::move(event));
}

std::vector<SocketEvent> SocketInbox::takeAll() {
	std::lock_guard guard(lock);
	// Takes the list and leaves an empty one under the same lock, so no event is lost or delivered
	// twice.
	return std::exchange(events, {});
}

// --- the thread ---

struct SocketThread::Impl {
	asio::io_context context {1};
	// Keeps run() from returning while there is nothing to do.
	asio::executor_work_guard<asio::io_context::executor_type> work {context.get_executor()};
	// Declared last, so the context and its work exist when the thread starts. An exception from a
	// handler leaves run() without stopping the context, and the loop can enter it again.
	std::thread thread {[this] {
		while (!context.stopped()) guarded("network", [this] { context.run(); });
	}};
};

SocketThread::SocketThread() : impl(std::make_unique<Impl>()) {}

SocketThread::~SocketThread() {
	// Without the stop, the work guard would keep run() going and join() would never return.
	impl->context.stop();
	impl->thread.join();
}

// --- one connection; all of this runs on the network thread ---

struct SocketLink::Impl : std::enable_shared_from_this<Impl> {
	enum class State { Connecting, Connected, Handshaking, Working, Closed };
	using Clock = std::chrono::steady_clock;  // a changed wall clock neither drops a connection nor hides a dead one

	asio::io_context& context;
	std::shared_ptr<SocketInbox> inbox;
	uint32_t number;
	SocketTimes times;
	State state = State::Connecting;
	asio::ip::tcp::resolver resolver {context};
	asio::ip::tcp::socket socket {context};
	asio::steady_timer timer {context};  // the limit for connecting, then the heartbeat
	std::array<char, 16384> buffer;
	PackageCutter cutter {[this](const Package& package) { processMessage(package); }};
	MessageProtocol protocol;
	std::deque<std::string> sending;  // the first is on its way
	Clock::time_point lastTime;       // of the last heartbeat or message

	Impl(asio::io_context& context, std::shared_ptr<SocketInbox> inbox, uint32_t number, SocketTimes times)
	    : context(context), inbox(std::move(inbox)), number(number), times(times) {}

	void tell(Kind kind, Message message = {}, std::string_view body = {}) {
		inbox->put({kind, number, ::Clock::realSeconds(), std::move(message), std::string(body)});
	}

	void close() {
		if (state == State::Closed) return;
		// Set before the cancelling, so handlers of aborted operations find the connection closed
		// and do nothing.
		state = State::Closed;
		asio::error_code ignored;
		resolver.cancel();
		timer.cancel();
		socket.shutdown(socket.shutdown_both, ignored);
		socket.close(ignored);
	}

	// Reports one reason at most: a second failure finds the state Closed and adds no event.
	// close() alone reports nothing.
	void end(Kind kind, std::string_view why) {
		if (state == State::Closed) return;
		logWarning("connection {}: {}", number, why);
		close();
		tell(kind);
	}

	// A completion handler that does nothing once the connection is closed.
	template <class... A>
	auto whileOpen(void (Impl::*handler)(const asio::error_code&, A...)) {
		// The captured pointer keeps the object, with its buffers, alive until the pending
		// operation has finished.
		return [self = shared_from_this(), handler](const asio::error_code& error, A... rest) {
			if (self->state != State::Closed) (self.get()->*handler)(error, rest...);
		};
	}

	// --- connecting ---

	using Addresses = asio::ip::tcp::resolver::results_type;
	using Address = asio::ip::tcp::endpoint;

	void open(const std::string& host, int port) {
		// Set before resolving, so one limit covers both the name lookup and the connecting.
		timer.expires_after(milliseconds(times.connect));
		timer.async_wait(whileOpen(&Impl::onLimit));
		resolver.async_resolve(asio::ip::tcp::v4(), host, std::to_string(port), whileOpen(&Impl::onResolved));
	}

	void onLimit(const asio::error_code& error) {
		// Cancelling can come too late for a wait that has already expired. Its handler then runs
		// without an error, and the state shows that the connection was made in time.
		if (!error && state == State::Connecting) end(Kind::TimedOut, "TimeOut");
	}

	void onResolved(const asio::error_code& error, Addresses addresses) {
		if (error) return end(Kind::Unreachable, error.message());
		asio::async_connect(socket, addresses, whileOpen(&Impl::onConnected));
	}

	void onConnected(const asio::error_code& error, Address) {
		if (error) return end(Kind::Unreachable, error.message());
		asio::error_code ignored;
		socket.set_option(asio::ip::tcp::no_delay(true), ignored);
		timer.cancel();
		state = State::Connected;
		tell(Kind::Connected);
		receive();
	}

	// --- receiving and sending ---

	void receive() { socket.async_read_some(asio::buffer(buffer), whileOpen(&Impl::onReceived)); }

	void onReceived(const asio::error_code& error, size_t count) {
		if (error) return end(Kind::Lost, error.message());
		try {
			cutter.processBytes({buffer.data(), count});
		} catch (const std::exception& failure) {
			return end(Kind::Lost, failure.what());
		}
		receive();
	}

	void send(std::string package) {
		if (state == State::Closed || state == State::Connecting) return;
		sending.push_back(std::move(package));
		// One write at a time, or packages could mix. The first package finds the queue empty and
		// starts; a second makes the size 2 and waits until onSent() has removed the first.
		if (sending.size() == 1) sendNext();
	}

	// The buffer points into the first string. A deque keeps that string in place while others are
	// appended, and it is popped only after the write.
	void sendNext() { asio::async_write(socket, asio::buffer(sending.front()), whileOpen(&Impl::onSent)); }

	void onSent(const asio::error_code& error, size_t) {
		if (error) return end(Kind::Lost, error.message());
		sending.pop_front();
		if (!sending.empty()) sendNext();
	}

	// --- the protocol ---

	void shakeHands(const JsonObject& user) {
		if (state != State::Connected) return;
		JsonObject hello {{"sys", {{"version", "0.3.0"}, {"type", "quillo-socket"}}}, {"user", user}};
		send(PackageProtocol::encode(PackageType::PKG_HANDSHAKE, writeObject(hello)));
		state = State::Handshaking;
	}

	void processMessage(const Package& package) {
		switch (package.type) {
			case PackageType::PKG_HANDSHAKE:
				if (state == State::Handshaking) processHandshake(package.body);
				return;
			case PackageType::PKG_HEARTBEAT:
				lastTime = Clock::now();
				return;
			case PackageType::PKG_DATA:
				if (state == State::Working) processData(package.body);
				return;
			case PackageType::PKG_KICK:
				// Only reported; this doesn't close the connection.
				return tell(Kind::Kicked);
			case PackageType::PKG_GAME:
				return tell(Kind::Game, {}, package.body);
			default:
				return;
		}
	}

	void processHandshake(std::string_view body) {
		auto answer = parseObject(body);
		auto part = [](const JsonObject& from, const char* key) { return from.value(key, JsonObject::object()); };
		if (!answer || numberIn(*answer, "code") != 200 || !answer->contains("sys"))
			throw std::runtime_error("Handshake error! Please check your handshake config.");
		auto sys = part(*answer, "sys"), protos = part(sys, "protos");
		protocol = MessageProtocol(part(sys, "dict"), part(protos, "server"), part(protos, "client"));
		// Queued before the state becomes Working, so the acknowledgement goes out ahead of any
		// message with a route.
		send(PackageProtocol::encode(PackageType::PKG_HANDSHAKE_ACK));
		state = State::Working;
		lastTime = Clock::now();
		beat();
		tell(Kind::Handshaken, {MessageType::MSG_RESPONSE, {}, 0, part(*answer, "user")});
	}

	void processData(std::string_view body) {
		lastTime = Clock::now();
		auto message = protocol.decode(body);
		if (!message) throw std::runtime_error("a message that makes no sense");
		tell(Kind::Message, std::move(*message));
	}

	void beat() {
		timer.expires_after(milliseconds(times.heartbeat));
		timer.async_wait(whileOpen(&Impl::onBeat));
	}

	void onBeat(const asio::error_code& error) {
		if (error) return;
		// With a heartbeat of 3000 ms, silence of over 12000 ms ends the connection. It is checked
		// once a beat, so noticing can take until about 15000.
		if (Clock::now() - lastTime > milliseconds(4 * times.heartbeat)) return end(Kind::Lost, "heart超时");
		send(PackageProtocol::encode(PackageType::PKG_HEARTBEAT));
		beat();
	}
};

// --- calls from the main thread ---

SocketLink::SocketLink(SocketThread& thread, std::shared_ptr<SocketInbox> inbox, uint32_t number, SocketTimes times)
    : impl(std::make_shared<Impl>(thread.impl->context, std::move(inbox), number, times)) {}

// Only posts the closing; the posted call shares the Impl, which lives on until it has run.
SocketLink::~SocketLink() {
	close();
}

void SocketLink::open(std::string host, int port) {
	asio::post(impl->context, [impl = impl, host = std::move(host), port] { impl->open(host, port); });
}

void SocketLink::shakeHands(JsonObject user) {
	asio::post(impl->context, [impl = impl, user = std::move(user)] { impl->shakeHands(user); });
}

void SocketLink::send(std::string route, uint32_t id, JsonObject message) {
	asio::post(impl->context, [impl = impl, route = std::move(route), id, message = std::move(message)] {
		// Checked and encoded on the network thread, where the handshake sets the protocol. Before
		// that, a message is dropped without notice.
		if (impl->state != Impl::State::Working) return;
		guarded(route, [&] {
			impl->send(PackageProtocol::encode(PackageType::PKG_DATA, impl->protocol.encode(route, id, message)));
		});
	});
}

// A finished package needs no protocol, so it is accepted from Connected on, even before the
// handshake.
void SocketLink::send(std::string package) {
	asio::post(impl->context,
	           [impl = impl, package = std::move(package)]() mutable { impl->send(std::move(package)); });
}

void SocketLink::close() {
	asio::post(impl->context, [impl = impl] { impl->close(); });
}
