/*
 * Places an object's active children in a row, a column or a grid, and can resize the object to
 * fit them. LateUpdate compares a fingerprint of the sizes involved with the one seen last and
 * calls refresh on a difference. Refresh cuts the children into rows, lets fit resize the object,
 * and then places them within the new rectangle. For children of one size, makeRoom works out the
 * same arrangement from a count alone.
 */
#include <algorithm>
#include <cmath>

#include "engine/canvas/widgets.h"

namespace {

std::vector<Object*> shown(const Object& parent) {
	std::vector<Object*> out;
	for (size_t i = 0; i < parent.childCount(); ++i)
		if (parent.child(i)->isActive()) out.push_back(parent.child(i));
	return out;
}

Vec2 scaledSize(const Object& o) {
	// A mirrored child has a negative scale but still takes up room.
	Vec2 s = o.size() * o.scale();
	return {std::fabs(s.x), std::fabs(s.y)};
}

// Puts the middle of a child's rectangle somewhere in its parent's.
void centerAt(Object& child, Vec2 place) {
	// The position is that of the child's origin, so the scaled way from there to its middle is
	// taken off.
	child.setLocalPosition(place - child.localRect().center() * child.scale());
}

}  // namespace

// Changes whenever something is to be placed anew.
size_t Layout::fingerprint() const {
	size_t sum = object().childrenVersion() + 1;
	auto mix = [&](Vec2 v) {
		sum = sum * 1000003 ^ std::hash<float> {}(v.x);
		sum = sum * 1000003 ^ std::hash<float> {}(v.y);
	};
	mix(object().size());
	if (object().parent()) mix(object().parent()->size());
	for (size_t i = 0; i < object().childCount(); ++i)
		if (object().child(i)->isActive()) mix(scaledSize(*object().child(i)));
	return sum;
}

void Layout::LateUpdate() {
	if (fingerprint() != seen) refresh();
}

size_t Layout::rowLength(size_t count, Vec2 unit) const {
	if (direction == Direction::Horizontal) return std::max<size_t>(count, 1);
	if (direction == Direction::Vertical) return 1;
	if (columns > 0) return size_t(columns);
	// One gap is added because n cells have n - 1 gaps: width 330, padding 10, spacing 10 and
	// cells of 70 give 320 / 80 = 4. The small addition below keeps a rounding error from losing a
	// column, and the result is at least 1, since refresh steps by it.
	float room = object().size().x - 2 * padding.x + spacing.x;
	return size_t(std::max(1.f, std::floor(room / std::max(unit.x + spacing.x, 1.f) + .001f)));
}

void Layout::fit(Vec2 content) {
	if (!fitContent) return;
	Vec2 size = object().size(), wanted = content + padding * 2;
	// A row that is shorter than its window fills it, and stands there as it is aligned.
	auto* window = object().parent() ? object().parent()->get<ScrollView>() : nullptr;
	if (window) wanted.x = std::max(wanted.x, object().parent()->size().x);
	object().setSize(direction == Direction::Horizontal ? Vec2 {wanted.x, size.y} : Vec2 {size.x, wanted.y});
}

Layout::Places Layout::makeRoom(size_t count, Vec2 size) {
	Vec2 unit = direction == Direction::Grid && cell.x > 0 && cell.y > 0 ? cell : size;
	Places places {rowLength(count, unit), {}, {unit.x + spacing.x, -unit.y - spacing.y}};
	auto length = [](size_t count, float unit, float gap) { return count ? float(count) * (unit + gap) - gap : 0; };
	// Rows are rounded up: 10 children at 4 a row need 3 rows.
	Vec2 total {length(std::min(count, places.perRow), unit.x, spacing.x),
	            length((count + places.perRow - 1) / places.perRow, unit.y, spacing.y)};
	fit(total);
	// Read after fit, which may have changed the size.
	Rect area = object().localRect();
	float side = float(align + 1) / 2;  // 0 left or top, 1 right or bottom
	Vec2 spare = area.size() - padding * 2 - total;
	// A height that was just fitted to the content has nothing to spare.
	float above = direction == Direction::Horizontal || !fitContent ? std::max(0.f, spare.y) * side : 0;
	// The middle of the first child, not its corner, which is why half a unit is added.
	places.first = {area.min.x + padding.x + spare.x * side + unit.x / 2, area.max.y - padding.y - above - unit.y / 2};
	return places;
}

void Layout::refresh() {
	auto all = shown(object());
	size_t count = all.size();
	Vec2 unit = cell.x > 0 && cell.y > 0 ? cell : count ? scaledSize(*all[0]) : Vec2 {};
	// Still right after fit, which leaves a grid's width alone.
	size_t perRow = rowLength(count, unit);

	// Rows from top to bottom, each with its width and height.
	struct Row {
		size_t from, to;
		Vec2 size;
	};
	std::vector<Row> rows;
	auto sizeOf = [&](size_t i) { return direction == Direction::Grid ? unit : scaledSize(*all[i]); };
	Vec2 total;
	for (size_t i = 0; i < count; i += perRow) {
		Row row {i, std::min(i + perRow, count), {}};
		for (size_t k = i; k < row.to; ++k) {
			row.size.x += sizeOf(k).x + (k > i ? spacing.x : 0);
			row.size.y = std::max(row.size.y, sizeOf(k).y);
		}
		total = {std::max(total.x, row.size.x), total.y + row.size.y + (i ? spacing.y : 0)};
		rows.push_back(row);
	}
	fit(total);

	Rect area = object().localRect();
	float side = float(align + 1) / 2;  // 0 left or top, 1 right or bottom
	float spare = std::max(0.f, area.size().y - 2 * padding.y - total.y);
	float y = area.max.y - padding.y - (direction == Direction::Horizontal || !fitContent ? spare * side : 0);
	for (auto& row : rows) {
		// A grid's last row begins where the others do.
		float width = direction == Direction::Grid ? total.x : row.size.x;
		float x = area.min.x + padding.x + (area.size().x - 2 * padding.x - width) * side;
		for (size_t k = row.from; k < row.to; ++k) {
			Vec2 s = sizeOf(k);
			// Here x is the child's left edge and y the row's upper edge, so lower children stand
			// in the middle of their row.
			centerAt(*all[k], {x + s.x / 2, y - row.size.y / 2});
			x += s.x + spacing.x;
		}
		y -= row.size.y + spacing.y;
	}
	// Taken after fit has resized the object; an earlier one would differ at the next LateUpdate
	// and place everything again.
	seen = fingerprint();
}
