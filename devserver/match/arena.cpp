/*
 * Turns a map's design rows into a grid of cells and a finer one of nodes, and answers from them
 * where a mage can stand, walk and shoot. add and remove keep the layers in step: solid has build
 * ids by cell for bolts and standing, walls counts by node what blocks the path search. The
 * constructor has to size the layers before it places builds, and place builds before gather looks
 * for free spawns. way runs A* over the nodes and then straightens the result; its scratch arrays
 * belong to the arena, so two searches of one arena must not overlap.
 */
#include "devserver/match/arena.h"

#include <array>
#include <queue>

#include "devserver/tables.h"

namespace duel {

using json = nlohmann::json;

namespace {

constexpr float step = Arena::cell / 2;

// Takes numbers written as text, too: "90" reads as 90, and text that is no number as 0.
int number(const json& row, const char* key, int missing = 0) {
	auto value = row.find(key);
	return value == row.end()   ? missing
	       : value->is_string() ? std::atoi(value->get<std::string>().c_str())
	                            : value->get<int>();
}

// Without a match it gives a lasting empty object, so callers can hold the reference and fall back
// on their defaults.
const json& rowOf(const char* table, const char* key, const json& value) {
	static const json none = json::object();
	for (auto& row : designTable(table))
		if (row.value(key, json()) == value) return row;
	return none;
}

}  // namespace

Arena::Arena(const std::string& name, int groups) : name(name) {
	auto& row = rowOf("val_map", "name", name);
	width = float(number(row, "width", 3600));
	height = float(number(row, "height", 2160));
	boxKind = std::atoi(row.value("boxNum", "2").c_str());
	// One more than fits, for places on the far edge: a width of 3600 gives 41 cells and 81 nodes
	// in a row.
	columns = int(width / cell) + 1;
	rows = int(height / cell) + 1;
	nodeColumns = int(width / step) + 1;
	nodeRows = int(height / step) + 1;
	solid.assign(size_t(columns * rows), 0);
	traps.assign(size_t(columns * rows), 0);
	size_t nodes = size_t(nodeColumns * nodeRows);
	walls.assign(nodes, 0);
	cost.resize(nodes);
	from.resize(nodes);
	seen.resize(nodes);

	for (auto& placed : designTable(name)) {
		Build build = buildOf(number(placed, "buildId"));
		build.id = number(placed, "id");
		build.x = number(placed, "x");
		build.y = number(placed, "y");
		build.hp = number(placed, "hp");
		// Kinds without a row in the table have type 0 and are not placed.
		if (build.type) add(build);
	}

	gather(groups);
}

// Two sides begin at opposite ends; more than that, or everybody alone, all around.
void Arena::gather(int groups) {
	auto& places = designTable(name + "_spawns");
	auto read = [&](const json& list, Vec shift) {
		std::vector<Vec> out;
		for (auto& place : list) out.push_back(Vec {place.at(0).get<float>(), place.at(1).get<float>()} + shift);
		return out;
	};
	if (places.is_object()) {
		bossAt = read(json::array({places.at("boss")}), {}).front();
		mines = read(places.at("mines"), {});
		// If the table has too few groups, none of them is used and the loop below finds homes for
		// all.
		if (groups <= int(places.at("groups").size()))
			for (auto& group : places["groups"]) spawns.push_back(read(group, toMiddle));
	}
	auto free = places.is_object() ? read(places.value("free", json::array()), toMiddle) : std::vector<Vec>();
	Vec middle {width / 2, height / 2};
	auto around = [&](float turn, float far) {
		return freeNear(middle + Vec {std::cos(turn) * width * far, std::sin(turn) * height * far});
	};
	constexpr float circle = 6.2831853f;
	// On a map of 3600 by 2160 without free places, two groups get homes near (3312, 1080) and
	// (288, 1080).
	while (int(spawns.size()) < std::max(2, groups)) {
		size_t index = spawns.size();
		Vec home =
		    index < free.size() ? free[index] : around(circle * float(index) / float(std::max(2, groups)), 0.42f);
		auto& spawn = spawns.emplace_back();
		// Each i is a square in a pattern of 3 by 3, 130 apart: 4 is the middle, 6 lies at (-130,
		// 130).
		for (int i : {4, 6, 8, 0, 2, 1, 3, 5, 7})  // the first ones with room for their names
			spawn.push_back(freeNear(home + Vec {float(i % 3 - 1), float(i / 3 - 1)} * 130));
	}
	if (mines.empty())
		for (int i = 0; i < 4; ++i) mines.push_back(around(circle * (float(i) / 4 + 0.125f), 0.25f));
	// Takes off what Boss::middle adds, so that the boss's middle is the map's.
	if (bossAt == Vec()) bossAt = middle - Vec {130, 80};
}

Build Arena::buildOf(int buildId) const {
	auto& kind = rowOf("val_builddate", "id", buildId);
	return {.buildId = buildId,
	        .type = number(kind, "typeid"),
	        .w = float(number(kind, "w")),
	        .h = float(number(kind, "h"))};
}

void Arena::add(const Build& build) {
	builds[build.id] = build;
	if (build.isSolid()) block(build, 1);
	if (build.type == Build::Trap && build.x >= 0 && build.y >= 0 && build.x < columns && build.y < rows)
		traps[size_t(build.y * columns + build.x)] = 1;
}

void Arena::remove(int id) {
	auto found = builds.find(id);
	if (found == builds.end()) return;
	// Done while the build is still in the map, since block reads its place and size.
	if (found->second.isSolid()) block(found->second, -1);
	builds.erase(found);
}

void Arena::block(const Build& build, int by) {
	for (int y = build.y; y < build.y + std::max(1, int(build.h / cell + 0.5f)); ++y)
		for (int x = build.x; x < build.x + std::max(1, int(build.w / cell + 0.5f)); ++x)
			if (x >= 0 && y >= 0 && x < columns && y < rows)
				solid[size_t(y * columns + x)] = int16_t(by > 0 ? build.id : 0);
	Vec low = build.at() + Vec {-body, raised - body},
	    high = build.at() + Vec {build.w + body, build.h + raised + body};
	// Only nodes strictly inside the widened box count: a build at x = 1, 90 wide, reaches from 54
	// to 216, which takes columns 2 to 4. They are counted, not just marked, so that removing one
	// build leaves its neighbour's walls standing.
	for (int y = std::max(0, int(std::floor(low.y / step)) + 1); y < nodeRows && float(y) * step < high.y; ++y)
		for (int x = std::max(0, int(std::floor(low.x / step)) + 1); x < nodeColumns && float(x) * step < high.x; ++x)
			walls[size_t(y * nodeColumns + x)] = uint8_t(walls[size_t(y * nodeColumns + x)] + by);
}

const Build* Arena::solidAt(Vec place) const {
	place.y -= raised;
	int x = int(std::floor(place.x / cell)), y = int(std::floor(place.y / cell));
	if (x < 0 || y < 0 || x >= columns || y >= rows) return nullptr;
	int id = solid[size_t(y * columns + x)];
	if (!id) return nullptr;
	auto found = builds.find(id);
	return found == builds.end() ? nullptr : &found->second;
}

bool Arena::isFree(Vec middle) const {
	if (middle.x < body || middle.y < body || middle.x > width - body || middle.y > height - body) return false;
	middle.y -= raised;
	// No index gets below 0: the topmost place allowed, 36, gives (36 - 45 - 36) / 90 = -0.5,
	// which the cast cuts to 0.
	int left = int((middle.x - body) / cell), right = int((middle.x + body) / cell);
	int low = int((middle.y - body) / cell), high = int((middle.y + body) / cell);
	for (int y = low; y <= high; ++y)
		for (int x = left; x <= right; ++x) {
			if (x >= columns || y >= rows || !solid[size_t(y * columns + x)]) continue;
			Vec nearest {std::clamp(middle.x, float(x) * cell, float(x + 1) * cell),
			             std::clamp(middle.y, float(y) * cell, float(y + 1) * cell)};
			if (distance(nearest, middle) < body) return false;
		}
	return true;
}

bool Arena::isTrap(Vec middle) const {
	Vec feet = middle - toMiddle + toFeet;
	int x = int(std::floor(feet.x / cell)), y = int(std::floor(feet.y / cell));
	return x >= 0 && y >= 0 && x < columns && y < rows && traps[size_t(y * columns + x)];
}

bool Arena::isPleasant(Vec from, Vec to) const {
	int steps = int(distance(from, to) / 25) + 1;
	// The start is not tested, so whoever stands in a trap can still walk straight out of it.
	for (int i = 1; i <= steps; ++i)
		if (isTrap(from + (to - from) * (float(i) / float(steps)))) return false;
	return canWalk(from, to);
}

bool Arena::canWalk(Vec from, Vec to) const {
	int steps = int(distance(from, to) / 25) + 1;
	for (int i = 1; i <= steps; ++i)
		if (!isFree(from + (to - from) * (float(i) / float(steps)))) return false;
	return true;
}

bool Arena::canShoot(Vec from, Vec to, int allowed) const {
	// Neither end is tested, only places between them, at most 30 apart.
	int steps = int(distance(from, to) / 30) + 1;
	for (int i = 1; i < steps; ++i)
		if (auto* build = solidAt(from + (to - from) * (float(i) / float(steps))); build && build->id != allowed)
			return false;
	return true;
}

int Arena::nodeAt(Vec middle) const {
	// Keeps off the outermost nodes, so that all eight neighbours have an index inside the array.
	int x = std::clamp(int(middle.x / step + 0.5f), 1, nodeColumns - 2);
	int y = std::clamp(int(middle.y / step + 0.5f), 1, nodeRows - 2);
	return y * nodeColumns + x;
}
Vec Arena::placeOf(int node) const {
	return Vec {float(node % nodeColumns), float(node / nodeColumns)} * step;
}

Vec Arena::freeNear(Vec middle) const {
	if (isFree(middle)) return middle;
	// Rings half a cell apart, the nearest first: 8 places on the first, 16 on the second, up to
	// 1035 away.
	for (int ring = 1; ring < 24; ++ring)
		for (int i = 0; i < 8 * ring; ++i) {
			float turn = 6.2831853f * float(i) / float(8 * ring);
			Vec place = middle + Vec {std::cos(turn), std::sin(turn)} * (float(ring) * step);
			if (isFree(place)) return place;
		}
	return {width / 2, height / 2};
}

std::vector<Vec> Arena::way(Vec start, Vec goal) const {
	if (isPleasant(start, goal)) return {goal};
	goal = freeNear(goal);
	// A mage may stand where no node is free: begin at the nearest one that can be walked to.
	int first = nodeAt(freeNear(start)), last = nodeAt(goal);
	// A free place may still round to a node inside a wall; then an open neighbour stands in for
	// it.
	for (int* node : {&first, &last})
		if (walls[size_t(*node)])
			for (int around : {1, -1, nodeColumns, -nodeColumns, nodeColumns + 1, nodeColumns - 1, 1 - nodeColumns,
			                   -nodeColumns - 1})
				if (int other = *node + around; other > 0 && other < int(walls.size()) && !walls[size_t(other)]) {
					*node = other;
					break;
				}

	struct Open {
		float guess;
		int node;
		// Turned round, because the heap keeps its greatest on top and the search wants the
		// smallest guess.
		bool operator<(const Open& o) const { return guess > o.guess; }
	};
	static thread_local std::vector<Open> open;
	open.clear();
	// A new number makes all marks of earlier searches stale, which saves clearing the arrays.
	++search;
	auto reach = [&](int node, float way, int by) {
		size_t n = size_t(node);
		if (seen[n] == search && cost[n] <= way) return;
		seen[n] = search;
		cost[n] = way;
		from[n] = by;
		open.push_back({way + distance(placeOf(node), placeOf(last)), node});
		std::push_heap(open.begin(), open.end());
	};
	reach(first, 0, -1);
	while (!open.empty()) {
		auto [guess, node] = open.front();
		std::pop_heap(open.begin(), open.end());
		open.pop_back();
		if (node == last) break;
		float way = cost[size_t(node)];
		if (guess > way + distance(placeOf(node), placeOf(last)) + 0.1f) continue;  // found a shorter one since
		int x = node % nodeColumns, y = node / nodeColumns;
		auto isOpen = [&](int dx, int dy) {
			int nx = x + dx, ny = y + dy;
			return nx > 0 && ny > 0 && nx < nodeColumns - 1 && ny < nodeRows - 1 &&
			       !walls[size_t(ny * nodeColumns + nx)];
		};
		for (int dy = -1; dy <= 1; ++dy)
			for (int dx = -1; dx <= 1; ++dx) {
				// A diagonal step needs both nodes beside it open, or the body would cut a corner.
				if ((!dx && !dy) || !isOpen(dx, dy) || !isOpen(dx, 0) || !isOpen(0, dy)) continue;
				int next = node + dy * nodeColumns + dx;
				constexpr float reluctance = 8;
				// A straight step of 45 into a trap counts as 360, so a moderate detour wins, but
				// a trap still beats no way at all.
				float effort = (dx && dy ? step * 1.4142f : step) * (isTrap(placeOf(next)) ? reluctance : 1);
				reach(next, way + effort, node);
			}
	}
	if (seen[size_t(last)] != search) return {};

	std::vector<Vec> nodes {goal};
	// The first node has -1 for its origin, which ends the walk back.
	for (int node = last; node >= 0; node = from[size_t(node)]) nodes.push_back(placeOf(node));
	std::reverse(nodes.begin(), nodes.end());
	// Only the corners.
	std::vector<Vec> corners;
	Vec at = start;
	for (size_t i = 0; i < nodes.size();) {
		// nodes[i] is taken untested, so every round gets on. Up to 12 more are skipped while the
		// straight line to them stays pleasant.
		size_t far = i;
		while (far + 1 < nodes.size() && far < i + 12 && isPleasant(at, nodes[far + 1])) ++far;
		corners.push_back(at = nodes[far]);
		i = far + 1;
	}
	return corners;
}

}  // namespace duel
