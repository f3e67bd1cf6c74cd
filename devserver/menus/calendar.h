#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "devserver/http_server.h"

// When events take place. The tables say how long each one runs; here it comes again every few days, so that there is
// always one that has just begun and one that is about to end. Players learn the dates from the tables, so those are
// published anew every day.
struct Calendar {
	static nlohmann::json activities();      // val_activity with the dates of the run that today belongs to
	static nlohmann::json advertisements();  // val_activity_ads, as long as what they advertise
	static nlohmann::json activity(int id);  // null when there is none

	// The first day of its run, to tell one from the next; 0 for what is always open.
	static int64_t runOf(const nlohmann::json& activity);
	// For a player who came to the city at that time: "2026-12-25 18:30:00".
	static bool isOpen(const nlohmann::json& activity, const std::string& createDate);

	static bool isLastDay(const nlohmann::json& activity);

	static void publish(HttpServer& http, const std::string& bundles);  // from the folder of the packed ones
};
