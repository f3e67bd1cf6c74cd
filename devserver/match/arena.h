#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "devserver/match/vec.h"

namespace duel {

// From a mage's place to the middle of the body and to the feet.
constexpr Vec toMiddle {40, 50}, toFeet {25, 20};

// The middle of a body is drawn above its feet. Buildings stand in the way that much higher, so that feet reach them
// from below and heads are seen behind them. The templates' colliders say the same.
constexpr float raised = 45;

// Something that stands on the map.
struct Build {
	enum Type { Crate = 1, Stage = 6, Trap = 7, Grass = 8, Chest = 9 };
	int id = 0, buildId = 0, type = 0;
	int x = 0, y = 0;  // cells
	int hp = 0;
	float w = 0, h = 0;

	Vec at() const { return {x * 90.f, y * 90.f}; }
	Vec middle() const { return at() + Vec {w / 2, h / 2}; }
	Vec target() const { return middle() + Vec {0, raised}; }  // for bolts
	bool isBox() const { return type == Crate || type == Chest; }
	bool isSolid() const { return type != Stage && type != Trap && type != Grass; }
	bool holds(Vec place) const {
		Vec d = place - at();
		return d.x >= 0 && d.y >= 0 && d.x <= w && d.y <= h;
	}
};

// The ground of a match: what stands where, where one can walk and how to get there. Places of mages are those of
// the middle of their bodies.
class Arena {
public:
	static constexpr float cell = 90;
	static constexpr float body = 36;  // a mage's radius

	Arena(const std::string& name, int groups);

	std::string name;
	float width = 0, height = 0;
	std::map<int, Build> builds;           // by id
	std::vector<std::vector<Vec>> spawns;  // by group
	Vec bossAt;
	std::vector<Vec> mines;
	int boxKind = 2;  // what comes when boxes are refreshed

	void add(const Build& build);
	void remove(int id);
	Build buildOf(int buildId) const;  // one of that kind, placed nowhere yet

	bool isFree(Vec middle) const;                           // a mage can stand there
	bool isTrap(Vec middle) const;                           // and would regret it
	const Build* solidAt(Vec place) const;                   // what a bolt would hit
	bool canWalk(Vec from, Vec to) const;                    // straight
	bool canShoot(Vec from, Vec to, int allowed = 0) const;  // but for that build
	Vec freeNear(Vec middle) const;
	// Corners on the way, the goal last; empty when there is none. It goes round traps unless that is very far.
	std::vector<Vec> way(Vec from, Vec to) const;

private:
	void block(const Build& build, int by);
	void gather(int groups);
	bool isPleasant(Vec from, Vec to) const;  // straight, and through no trap
	int nodeAt(Vec middle) const;
	Vec placeOf(int node) const;

	int columns = 0, rows = 0;          // cells
	int nodeColumns = 0, nodeRows = 0;  // places to go by: every half cell
	std::vector<int16_t> solid;         // by cell: a build's id
	std::vector<uint8_t> traps;         // by cell
	std::vector<uint8_t> walls;         // by node: how many things are in the way
	mutable std::vector<float> cost;    // of the search, kept for the next one
	mutable std::vector<int> from, seen;
	mutable int search = 0;
};

}  // namespace duel
