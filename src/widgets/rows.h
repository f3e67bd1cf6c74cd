#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/object.h"

// A list on the page: one row for each entry of the data, all copies of the row that the template has.
//
//	Rows<MailRow, JsonThirdEmail> rows;                                     // a member
//	rows.bind(at("list/Content/item"));                        // in Awake
//	rows.show(mails, [this](MailRow& row, JsonThirdEmail& mail) {
//		row.SetData(mail);
//		onClick(row.object(), "btn_get", [this, id = mail.id] { Take(id); });  // takes the place of the last one
//	});
//
// Directly in the content of a scroll view only the rows in sight exist, and they are filled anew as they come into
// sight. So an entry's state belongs into the data, not into its row: change the entry and call refresh(). The Layout
// on their parent says where rows go; those in a scroll view are all of one size. T is a component, or Object for a row
// that has none.
class RowsView : public Component {
public:
	void Show(size_t count, std::function<void(Object& row, size_t index)> fill, bool keepPosition);
	void Fill();                         // the rows in sight once more
	Object* rowOf(size_t index) const;   // none while it is out of sight
	void ScrollTo(size_t index);         // so that it can be seen
	static RowsView& of(Object& first);  // on the parent of the first row, which becomes the pattern and is hidden

private:
	struct Place;
	void LateUpdate() override;
	void arrange();
	std::vector<size_t> inSight() const;
	void fillRows(bool again);  // also those that show their entry already
	std::shared_ptr<Place> place;
};

template <class T, class Entry>
class Rows {
public:
	using Filler = std::function<void(T& row, Entry& entry)>;

	void bind(Object& first) { view = RowsView::of(first); }
	// From the top again; with `keepPosition` the player goes on where he was, if the list is still that long.
	void show(std::vector<Entry> list, Filler fill, bool keepPosition = false) {
		entries = std::make_shared<std::vector<Entry>>(std::move(list));
		if (!view) return;
		view->Show(
		    entries->size(),
		    [data = entries, fill = std::move(fill)](Object& row, size_t index) {
			    if (index < data->size()) fill(part(row), (*data)[index]);
		    },
		    keepPosition);
	}
	void clear() {
		show({}, [](T&, Entry&) {});
	}
	void refresh() {
		if (view) view->Fill();
	}
	// The data, to look things up and to change an entry before refresh().
	std::vector<Entry>& list() { return *entries; }
	T* rowOf(size_t index) const {
		Object* row = view ? view->rowOf(index) : nullptr;
		return row ? &part(*row) : nullptr;
	}
	void scrollTo(size_t index) {
		if (view) view->ScrollTo(index);
	}

private:
	static T& part(Object& row) {
		if constexpr (std::is_same_v<T, Object>)
			return row;
		else
			return row.getOrAdd<T>();
	}
	Ref<RowsView> view;
	std::shared_ptr<std::vector<Entry>> entries = std::make_shared<std::vector<Entry>>();
};
