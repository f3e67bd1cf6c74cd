#include "devserver/menus/menus.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>

using json = nlohmann::json;

void addMenuRoutes(DevServer& servers) {
	for (auto* add : {
	         addPlayerRoutes,
	         addStrongerRoutes,
	         addHeroRoutes,
	         addTalentRoutes,
	         addAwakeningRoutes,
	         addStarBoxRoutes,
	         addShopRoutes,
	         addMailRoutes,
	         addFriendRoutes,
	         addSignInRoutes,
	         addFirstWeekRoutes,
	         addEventRoutes,
	         addProfileRoutes,
	         addBoardRoutes,
	         addFeedbackRoutes,
	         addQuestRoutes,
	         addLivenessRoutes,
	         addChatRoutes,
	         addTutorialRoutes,
	     })
		add(servers);
}

int numberOf(const json& request, const char* key, int missing) {
	auto found = request.find(key);
	if (found == request.end()) return missing;
	if (found->is_string()) return std::atoi(found->get_ref<const std::string&>().c_str());
	if (found->is_boolean()) return found->get<bool>();
	if (!found->is_number()) return missing;
	constexpr double least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
	return int(std::clamp(found->get<double>(), least, most));
}

std::string textOf(const json& request, const char* key) {
	auto found = request.find(key);
	if (found == request.end() || found->is_null()) return {};
	return found->is_string() ? found->get<std::string>() : found->dump();
}
