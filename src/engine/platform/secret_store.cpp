/*
 * Keeps passwords through libsecret, whose blocking calls run on threads of their own with a time
 * limit. Each access first checks for the in-memory map and, when it exists, leaves the service
 * alone. An error or a timeout marks the service unusable, and from then on requests to it answer
 * their failure value at once until the process ends.
 */
#include "engine/platform/secret_store.h"

#include <libsecret/secret.h>

#include <atomic>
#include <chrono>
#include <future>
#include <map>
#include <optional>
#include <thread>

#include "engine/core/log.h"

namespace {

// A service that is there answers in milliseconds; one that hangs is asked once only.
constexpr auto patience = std::chrono::seconds(2);
// Atomic because both the asking thread and the workers write it.
std::atomic<bool> unusable = false;

// That the map exists, even empty, is what switches the service off.
std::optional<std::map<std::string, std::string, std::less<>>> memory;

// The name and the "key" attribute are part of every lookup, so changing either would hide
// passwords stored before.
const SecretSchema* schema() {
	static const SecretSchema s = [] {
		SecretSchema made {};
		made.name = "arena.client";
		made.attributes[0] = {"key", SECRET_SCHEMA_ATTRIBUTE_STRING};
		return made;
	}();
	return &s;
}

// Shared by the caller and the worker; whoever finishes last releases the handle, so a late worker
// never holds a dead one.
struct Canceller {
	GCancellable* handle = g_cancellable_new();
	~Canceller() { g_object_unref(handle); }
};

void complain(GError* error) {
	if (!error) return;
	logWarning("password store: {}", error->message);
	unusable = true;
	g_error_free(error);
}

// Asks the service on a thread of its own, because its calls can wait for ever. Answers `failed` when it does.
template <class T, class F>
T ask(F question, T failed) {
	if (unusable) return failed;
	auto canceller = std::make_shared<Canceller>();
	std::promise<T> promise;
	auto answer = promise.get_future();
	// The thread may outlive this call after a timeout, so it owns all it uses; the questions copy
	// key and secret for the same reason.
	std::thread([question = std::move(question), canceller, promise = std::move(promise)]() mutable {
		promise.set_value(question(canceller->handle));
	}).detach();
	if (answer.wait_for(patience) == std::future_status::ready) return answer.get();
	unusable = true;
	g_cancellable_cancel(canceller->handle);
	logWarning("password store: no answer; passwords are not remembered");
	return failed;
}

}  // namespace

namespace SecretStore {

bool set(std::string_view key, std::string_view secret) {
	if (memory) return memory->insert_or_assign(std::string(key), std::string(secret)), true;
	return ask(
	    [key = std::string(key), secret = std::string(secret)](GCancellable* cancel) {
		    GError* error = nullptr;
		    bool kept = secret_password_store_sync(schema(), SECRET_COLLECTION_DEFAULT, "Arena", secret.c_str(), cancel,
		                                           &error, "key", key.c_str(), nullptr);
		    complain(error);
		    return kept;
	    },
	    false);
}

std::string get(std::string_view key) {
	if (memory) {
		auto it = memory->find(key);
		return it == memory->end() ? std::string() : it->second;
	}
	return ask(
	    [key = std::string(key)](GCancellable* cancel) {
		    GError* error = nullptr;
		    gchar* found = secret_password_lookup_sync(schema(), cancel, &error, "key", key.c_str(), nullptr);
		    complain(error);
		    // Copied before the library frees its text. No entry gives the empty text too, so a
		    // caller can't tell it from a failure.
		    std::string secret = found ? found : "";
		    secret_password_free(found);
		    return secret;
	    },
	    std::string());
}

void remove(std::string_view key) {
	if (memory) return void(memory->erase(std::string(key)));
	ask(
	    [key = std::string(key)](GCancellable* cancel) {
		    GError* error = nullptr;
		    bool gone = secret_password_clear_sync(schema(), cancel, &error, "key", key.c_str(), nullptr);
		    complain(error);
		    return gone;
	    },
	    false);
}

void useMemory() {
	// A second call starts again with an empty map.
	memory.emplace();
}

}  // namespace SecretStore
