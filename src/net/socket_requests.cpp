/*
 * Sends records to the game server and brings each request to one outcome at most: answered,
 * refused or lost. send builds a Call that the client's callback owns, and the SocketRequest it
 * returns adds the button and the handlers to that same Call. The answer, the clock and the end of
 * the last owner compete to finish it, and the first one sets done. On the way in, readMessage
 * reshapes a message to suit the record's fields and leaves the filling to readJson.
 */
#include "net/socket_requests.h"

#include <nlohmann/json.hpp>

#include "engine/core/app.h"
#include "framework/pages/binding.h"
#include "framework/pages/ui_page.h"
#include "framework/pages/ui_root.h"
#include "framework/state/saved_context.h"
#include "framework/utils/message_values.h"
#include "framework/utils/text.h"
#include "tables/global_configure_table.h"

namespace {

// The same value as the plain JSON that a field of this kind is read from.
JsonObject plain(const JsonObject& value, const FieldInfo& field);

JsonObject plainRecord(const JsonObject& record, const RecordType& type) {
	JsonObject out = JsonObject::object();
	for (auto& field : type.fields) {
		std::string key(field.name);
		// One trailing underscore belongs to the C++ name alone: a field type_ is looked up as
		// "type".
		if (key.ends_with('_')) key.pop_back();
		if (auto found = record.find(key); found != record.end()) out[key] = plain(*found, field);
	}
	return out;
}

JsonObject plain(const JsonObject& value, const FieldInfo& field) {
	switch (field.kind) {
		case FieldKind::Int32:
		case FieldKind::Int64:
		case FieldKind::Enum:
			// Digits become a number, so "42" gives 42; text that doesn't parse goes on unchanged.
			if (value.is_string())
				if (auto number = parseInt<int64_t>(value.get_ref<const std::string&>())) return *number;
			return value;
		case FieldKind::Text:
			return value.is_null() || value.is_string() ? value : JsonObject(writeObject(value));
		case FieldKind::Record:
		case FieldKind::List: {
			JsonObject inner = value.is_string() ? MessageValues::parse<JsonObject>(value.get<std::string>()) : value;
			if (field.kind == FieldKind::Record)
				return inner.is_object() ? plainRecord(inner, *field.record()) : JsonObject();
			if (!inner.is_array()) return {};
			// Each element goes through the same conversion, so a list of records sent as texts is
			// unpacked too.
			for (auto& element : inner) element = plain(element, *field.list->element);
			return inner;
		}
		default:
			return value;
	}
}

}  // namespace

void readMessage(const JsonObject& message, void* record, const RecordType& type) {
	if (message.is_object()) readJson(writeObject(plainRecord(message, type)), record, type);
}

// Whoever holds it waits: the connection, until the answer comes or it ends, and the clock.
struct SocketRequest::Call {
	~Call() {
		// Runs when the last owner lets go, as when the client drops its callbacks; after an
		// outcome, done makes it do nothing.
		guarded("a request without an answer", [this] { miss(); });
	}

	void unlock() {
		// Set before any handler runs, so that a handler that ends the connection can't bring
		// about a second outcome.
		done = true;
		if (button) button->setInteractable(true);
	}
	void answer(const JsonObject& message) {
		if (done) return;
		unlock();
		if (!isWanted()) return;
		int code = MessageValues::number(message, "code").value_or(0);
		if (code == 200) return answered(message);
		if (refused) return refused(code, message);
		if (UIRoot::Instance) showToast(*UIRoot::Instance->popupRoot, codeText(code));
	}
	void miss() {
		if (done) return;
		unlock();
		if (isWanted() && lost) lost();
	}

	// A page outlives its object. Only the invitations do without one: he still sits in the friend's room.
	bool isWanted() const {
		auto* page = dynamic_cast<UIPage*>(asker.get());
		return asker && (!page || page->gameObject || page->type == UIType::Fixed);
	}

	Ref<Trackable> asker;
	std::function<void(const JsonObject&)> answered;
	std::function<void(int, const JsonObject&)> refused;
	std::function<void()> lost;
	Ref<Selectable> button;
	bool done = false;
};

SocketRequest& SocketRequest::lock(Selectable& button) {
	call->button = button;
	// After an outcome nothing would enable the button again.
	if (!call->done) button.setInteractable(false);
	return *this;
}

SocketRequest& SocketRequest::onRefused(std::function<void(int)> handle) {
	return onRefusal([handle = std::move(handle)](int code, const JsonObject&) { handle(code); });
}

SocketRequest& SocketRequest::onRefusal(std::function<void(int, const JsonObject&)> handle) {
	call->refused = std::move(handle);
	return *this;
}

SocketRequest& SocketRequest::onLost(std::function<void()> handle) {
	call->lost = std::move(handle);
	return *this;
}

SocketRequest SocketRequests::send(const std::string& route, const void* record, const RecordType& type,
                                   Answered answered) {
	return send(route, JsonObject::parse(writeJson(record, type)), std::move(answered));
}

SocketRequest SocketRequests::send(const std::string& route, const JsonObject& message, Answered answered) {
	constexpr double patience = 10;  // seconds
	auto call = std::make_shared<SocketRequest::Call>();
	call->asker = asker;
	call->answered = std::move(answered);
	// Without a client the returned SocketRequest is the sole owner, and onLost runs once that is
	// let go.
	if (auto* client = static_cast<TamberClient*>(SavedContext::s_client.get()))
		client->request(route, message, [call](const JsonObject& answer) { call->answer(answer); });
	// Held weakly: an owning timer would keep the Call alive, and a dropped connection would be
	// noticed only after the ten seconds.
	App::instance().root().delay(patience, [late = std::weak_ptr(call)] {
		if (auto call = late.lock()) call->miss();
	});
	return SocketRequest(std::move(call));
}
