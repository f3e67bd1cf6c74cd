/*
 * Shows a long list with few row objects by reusing those that have left the sight. Show stores
 * the count and the fill function, arrange gets the places from the Layout, inSight works out
 * which entries the window covers, and fillRows gives each of these a row. In a scroll view
 * LateUpdate repeats the last two steps every frame. Outside one, all entries get a row and the
 * Layout places them.
 */
#include "widgets/rows.h"

#include <algorithm>

#include "engine/canvas/widgets.h"

struct RowsView::Place {
	static constexpr size_t nothing = size_t(-1);
	struct Row {
		Ref<Object> object;
		size_t index = nothing;  // of the entry that it shows
	};
	Ref<Object> pattern;
	Ref<ScrollView> scroll;  // none when all rows are made
	std::function<void(Object& row, size_t index)> fill;
	size_t count = 0;
	std::vector<Row> rows;
	Layout::Places places;
	Vec2 room;           // the list's size when they were found
	bool isNew = false;  // what it shows has yet to be filled
};

RowsView& RowsView::of(Object& first) {
	Object& list = *first.parent();
	auto& view = list.getOrAdd<RowsView>();
	// Binding the same first row again keeps the rows and the data; another first row starts with
	// a new Place.
	if (view.place && view.place->pattern == &first) return view;
	view.place = std::make_shared<Place>();
	view.place->pattern = first;
	first.setActive(false);
	auto* scroll = list.getInParents<ScrollView>();
	// Only a list that is itself the scroll view's content is limited to the rows in sight.
	if (!scroll || scroll->contentObject() != &list) return view;
	view.place->scroll = scroll;
	list.getOrAdd<Layout>().setEnabled(false);  // it tells the places, but has only few rows to see
	return view;
}

void RowsView::Show(size_t count, std::function<void(Object&, size_t)> fill, bool keepPosition) {
	place->count = count;
	place->fill = std::move(fill);
	if (place->scroll) {
		// Must come before Fill, because inSight and fillRows work with the places found here.
		arrange();
		if (!keepPosition) place->scroll->setPosition({0, 1});
		place->scroll->scroll({});  // back from beyond its end
	}
	Fill();
}

void RowsView::arrange() {
	Vec2 size = place->pattern->size() * place->pattern->scale();
	place->places = object().get<Layout>()->makeRoom(place->count, size);
	place->room = object().size();
}

// Rows wake up when they are seen for the first time, so a hidden list is filled when it is shown.
void RowsView::Fill() {
	place->isNew = !object().isActiveInTree();
	if (!place->isNew) fillRows(true);
}

void RowsView::LateUpdate() {
	// Nothing to do until of and Show have both been called.
	if (!place || !place->fill) return;
	bool isResized = place->scroll && place->room != object().size();
	// A new size can change how many rows fit side by side, so places are found again and every
	// row in sight is filled and placed again.
	if (isResized) arrange();
	if (place->isNew || isResized) return Fill();
	if (place->scroll) fillRows(false);
}

std::vector<size_t> RowsView::inSight() const {
	std::vector<size_t> found;
	if (!place->scroll) {
		for (size_t i = 0; i < place->count; ++i) found.push_back(i);
		return found;
	}
	// One more on each side, for what a finger moves before the next frame.
	auto& [perRow, first, step] = place->places;
	Object& window = place->scroll->object();
	// Taking the window's corners into the list's own space accounts for both scroll position and
	// scale.
	Vec2 from = object().toLocal(window.toWorld(window.localRect().min));
	Vec2 to = object().toLocal(window.toWorld(window.localRect().max));
	auto range = [](float from, float to, float step, size_t count) {
		if (step == 0) return std::pair(size_t(0), count);  // all in one place
		// Min and max allow for negative steps, as when lines run downwards. With a step of -100
		// and a window from -250 to -650, the quotients 2.5 and 6.5 become 2 and 7, and the result
		// is 2 up to but not including 8.
		float low = std::floor(std::min(from / step, to / step)), high = std::ceil(std::max(from / step, to / step));
		auto within = [&](float at) { return size_t(std::clamp(at, 0.f, float(count))); };
		return std::pair(within(low), within(high + 1));
	};
	// Rounds up, so 7 entries at 3 per line make 3 lines.
	size_t lines = (place->count + perRow - 1) / perRow;
	auto [left, right] = range(from.x - first.x, to.x - first.x, step.x, perRow);
	auto [top, bottom] = range(from.y - first.y, to.y - first.y, step.y, lines);
	// Indices are found in rising order, which the binary search in fillRows relies on.
	for (size_t line = top; line < bottom; ++line)
		for (size_t i = line * perRow + left; i < std::min(line * perRow + right, place->count); ++i)
			found.push_back(i);
	return found;
}

void RowsView::fillRows(bool again) {
	auto now = place;  // a row may show the list anew
	// A copy, since a row that calls Show while being filled replaces the stored function during
	// its own call.
	auto fill = now->fill;
	auto wanted = inSight();
	auto& rows = now->rows;
	std::erase_if(rows, [](auto& row) { return !row.object; });
	// Rows out of sight are freed before any are handed out, so that they can be used again
	// instead of making new ones.
	for (auto& row : rows)
		if (!std::ranges::binary_search(wanted, row.index)) row.index = Place::nothing;
	for (size_t index : wanted) {
		auto row = std::ranges::find(rows, index, &Place::Row::index);
		if (row != rows.end() && !again) continue;
		// An entry keeps its own row if it has one, else takes a free row; a new copy is made only
		// when none is free.
		if (row == rows.end()) row = std::ranges::find(rows, Place::nothing, &Place::Row::index);
		if (row == rows.end()) row = rows.insert(row, {instantiate(*now->pattern, &object())});
		row->index = index;
		Object& shown = *row->object;
		shown.setActive(true);
		// Places are centres, so the offset of the row's own centre is taken off, whatever its
		// pivot.
		if (now->scroll) shown.setLocalPosition(now->places[index] - shown.localRect().center() * shown.scale());
		fill(shown, index);
	}
	// Hidden only now, when it is known which freed rows found no new entry.
	for (auto& row : rows)
		if (row.index == Place::nothing && row.object) row.object->setActive(false);
	// Rows in a scroll view were placed above; elsewhere the Layout has to count the active rows
	// again.
	auto* layout = now->scroll ? nullptr : object().get<Layout>();
	if (layout && layout->isEnabled()) layout->refresh();
}

Object* RowsView::rowOf(size_t index) const {
	if (!place || place->isNew) return nullptr;
	auto row = std::ranges::find(place->rows, index, &Place::Row::index);
	return row == place->rows.end() ? nullptr : row->object.get();
}

void RowsView::ScrollTo(size_t index) {
	if (!place || !place->scroll || index >= place->count) return;
	Object& window = place->scroll->object();
	Vec2 half = place->pattern->size() * place->pattern->scale() / 2, middle = place->places[index];
	Vec2 low = window.toLocal(object().toWorld(middle - half)), high = window.toLocal(object().toWorld(middle + half));
	Rect view = window.localRect();
	auto way = [](float low, float high, float from, float to) {
		// The distance that brings the row just inside: in a window from 0 to 100, a row from 120
		// to 150 gives -50, and one already inside gives 0.
		return low < from ? from - low : high > to ? to - high : 0;
	};
	place->scroll->scroll({way(low.x, high.x, view.min.x, view.max.x), way(low.y, high.y, view.min.y, view.max.y)});
	// Fills at once rather than in the next LateUpdate, so that rowOf can find the row right after
	// this call.
	if (object().isActiveInTree()) fillRows(false);
}
