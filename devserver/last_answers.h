#pragma once

#include <algorithm>
#include <chrono>
#include <deque>
#include <map>
#include <nlohmann/json.hpp>
#include <string>

// What was answered in the last minutes, for whoever asks again because the answer got lost: what he wanted is done
// already. Each player has his own; those who aren't signed in share one list, where the whole request has to be the
// same.
class LastAnswers {
public:
	using json = nlohmann::json;

	static std::string keyOf(const std::string& api, const std::string& checkId, json request, bool isSignedIn) {
		if (isSignedIn) return api + ' ' + checkId;
		request.erase("isRetry");
		return api + ' ' + request.dump(-1, ' ', false, json::error_handler_t::replace);
	}
	const json* find(const std::string& uid, const std::string& key) const {
		auto own = all.find(uid);
		if (own == all.end()) return nullptr;
		auto found = std::ranges::find(own->second, key, &Answer::key);
		return found == own->second.end() ? nullptr : &found->answer;
	}
	void keep(const std::string& uid, std::string key, const json& answer) {
		constexpr auto longEnough = std::chrono::minutes(5);
		constexpr size_t most = 64, longest = 4096;
		auto now = std::chrono::steady_clock::now();
		std::erase_if(all, [&](auto& own) { return own.second.back().when + longEnough < now; });
		if (key.size() > longest) return;
		auto& own = all[uid];
		own.push_back({std::move(key), answer, now});
		if (own.size() > most) own.pop_front();
	}

private:
	struct Answer {
		std::string key;
		json answer;
		std::chrono::steady_clock::time_point when;
	};
	std::map<std::string, std::deque<Answer>> all;  // by uid, the newest last
};
