/*
 * Describes the present state of a match as one JSON object, from which a client can build the
 * whole scene. startMessage collects mages, boxes, stages, crystals, items, paint and the boss,
 * and leaves each mage to recordOf; both only read. Units differ by kind: mages and the boss are
 * placed in hundredths, crystals and items in whole map units. Some keys appear only when there is
 * something to put under them.
 */
#include "devserver/match/match.h"

namespace duel {

Json Match::recordOf(const Role& role) const {
	// Cuts off instead of rounding: 12.5 becomes 1250, and 0.019 becomes 1.
	auto hundredths = [](float value) { return int(value * 100); };
	// Four numbers in a fixed order, such as "3_1_0_50" for task 3 at level 1 with a count of 0
	// and a reward of 50.
	std::string task = std::to_string(role.task) + "_" + std::to_string(role.taskLevel) + "_" +
	                   std::to_string(role.taskCount) + "_" + std::to_string(role.taskReward);
	// Goods and counts like "5:2;7:1", the form that entriesIn reads.
	std::string items;
	for (auto [goods, count] : role.items)
		items += (items.empty() ? "" : ";") + std::to_string(goods) + ":" + std::to_string(count);
	Json record {
	    {"id", role.id},
	    {"uid", role.who.uid},
	    {"skin", role.who.skin},
	    {"magicBook", role.who.magicBook},
	    {"magicSkill", role.spell},
	    {"magicLev", role.spellLevel},
	    {"magicCount", role.uses},
	    {"spirit", int(role.spirit)},
	    {"maxSpirit", role.maxSpirit},
	    {"attackSkin", role.who.attackSkin},
	    {"genius", role.who.genius},
	    {"pet", role.who.pet},
	    {"footprint", role.who.footprint},
	    {"dx", role.way.x},
	    {"dy", role.way.y},
	    {"x", hundredths(role.at.x)},
	    {"y", hundredths(role.at.y)},
	    {"v", role.speed},
	    {"maxHp", role.maxHp},
	    {"hp", role.hp},
	    {"nickname", role.who.nickname},
	    {"head", role.who.head},
	    {"group", role.who.group},
	    {"level", role.level},
	    {"lookAtId", role.lookAt},
	    {"score", role.score},
	    {"skillScore", role.skillScore},
	    {"kill", role.kills},
	    {"killed", role.deaths},
	    {"assists", role.assists},
	    {"invisible", role.visible},
	    {"invincible", int(role.isInvincible)},
	    {"isAI", int(role.who.isBot)},
	    {"passiveSkill", role.passives},
	};
	// Left out altogether when the match has no tasks, as are the items of a mage that carries
	// none.
	if (hasTasks()) record["task"] = task;
	if (!items.empty()) record["items"] = items;
	return record;
}

Json Match::startMessage() const {
	Json mages = Json::array(), boxes = Json::array(), stages = Json::object(), lying = Json::object(),
	     items = Json::object();
	// The dead stay in the list with their hp; only those who have gone are skipped.
	for (auto& role : roles)
		if (!role->isGone) mages.push_back(recordOf(*role));
	// at throws on an unknown id, so each new box has to be among the arena's builds.
	for (int id : ground.newBoxes) {
		auto& box = arena.builds.at(id);
		boxes.push_back({{"id", id}, {"buildId", box.buildId}, {"x", box.x}, {"y", box.y}, {"hp", box.hp}});
	}
	// JSON objects have text for keys, so ids are written out here and below.
	for (auto [stage, altar] : ground.stages) stages[std::to_string(stage)] = altar;
	for (auto& [id, crystal] : crystals.lying)
		lying[std::to_string(id)] = {
		    {"x", int(crystal.at.x)}, {"y", int(crystal.at.y)}, {"gsid", id}, {"score", crystal.score}};
	for (auto& [id, item] : ground.items)
		items[std::to_string(id)] = {
		    {"itemID", item.goods}, {"itemNum", item.count}, {"itemX", int(item.at.x)}, {"itemY", int(item.at.y)}};
	std::string broken;
	// Ids joined by commas, "4,9", and no key at all while nothing is broken.
	for (int id : ground.brokenBoxes) broken += (broken.empty() ? "" : ",") + std::to_string(id);

	Json message {
	    {"map", arena.name}, {"endTime", std::to_string(end)}, {"roomNum", plan.roomNum}, {"playerInfo", mages},
	    {"boxList", boxes},  {"magicStage", stages},           {"crystal", lying},        {"footprint", ground.paints},
	    {"items", items}};
	if (!broken.empty()) message["box"] = broken;
	if (boss.isThere())
		message["boss"] = {
		    {"rId", Boss::id}, {"x", int(boss.at.x * 100)}, {"y", int(boss.at.y * 100)}, {"hp", boss.hp}};
	return message;
}

}  // namespace duel
