#pragma once

#include <map>
#include <nlohmann/json.hpp>

#include "devserver/match/arena.h"
#include "devserver/match/role.h"

namespace duel {

class Match;

// What the map itself holds ready: boxes and what falls out of them, magic stages, traps and grass, paint.
class Ground {
public:
	explicit Ground(Match& match) : match(match) {}

	void prepare();
	void step(int ms);

	void hitBox(Role& role, int id);
	void takeItem(Role& role, int id);
	bool takeSpell(Role& role, int stage);
	void enter(Role& role, int build, bool isIn);  // a trap or grass
	void paint(Role& role);

	struct Item {
		int goods = 0, count = 1;
		Vec at;
	};
	std::map<int, Item> items;     // by the id they were sent with
	std::map<int, int> stages;     // stage -> what stands on it
	std::vector<int> brokenBoxes;  // of the map's own
	std::vector<int> newBoxes;
	nlohmann::ordered_json paints = nlohmann::ordered_json::array();

private:
	void refreshBoxes();
	void refillStages();
	void lookForBots();
	void drop(const Build& box);
	void use(Role& role, const Item& item);
	int randomAltar();
	Match& match;
	std::map<int, Time> emptySince;
	Time nextBoxes = 0, nextLook = 0;
	int lastBox = 1000, lastItem = 0;
};

}  // namespace duel
