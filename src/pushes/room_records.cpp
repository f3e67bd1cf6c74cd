#include "pushes/room_records.h"

#include <nlohmann/json.hpp>

#include "framework/utils/message_values.h"

// One who leaves or moves comes by himself, those who join as a list.
GatherNews GatherNews::of(JsonObject message) {
	auto info = MessageValues::parsed(message, "info");
	if (info && info->is_object()) message["info"] = JsonObject::array({*info});
	GatherNews news;
	readMessage(message, news);
	return news;
}
