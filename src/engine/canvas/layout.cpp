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
	Vec2 s = o.size() * o.scale();
	return {std::fabs(s.x), std::fabs(s.y)};
}

// Puts the middle of a child's rectangle somewhere in its parent's.
void centerAt(Object& child, Vec2 place) {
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
	for (size_t i = 0; i < object().childCount(); ++i)
		if (object().child(i)->isActive()) mix(scaledSize(*object().child(i)));
	return sum;
}

void Layout::LateUpdate() {
	if (fingerprint() != seen) refresh();
}

void Layout::refresh() {
	auto all = shown(object());
	size_t count = all.size(), perRow = 1;
	Vec2 unit = cell.x > 0 && cell.y > 0 ? cell : count ? scaledSize(*all[0]) : Vec2 {};
	if (direction == Direction::Horizontal) perRow = std::max<size_t>(count, 1);
	if (direction == Direction::Grid) {
		float room = object().size().x - 2 * padding.x + spacing.x;
		perRow = columns > 0 ? size_t(columns)
		                     : size_t(std::max(1.f, std::floor(room / std::max(unit.x + spacing.x, 1.f) + .001f)));
	}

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
	if (fitContent) {
		Vec2 size = object().size(), wanted = total + padding * 2;
		if (direction == Direction::Horizontal)
			object().setSize({wanted.x, size.y});
		else
			object().setSize({size.x, wanted.y});
	}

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
			centerAt(*all[k], {x + s.x / 2, y - row.size.y / 2});
			x += s.x + spacing.x;
		}
		y -= row.size.y + spacing.y;
	}
	seen = fingerprint();
}
