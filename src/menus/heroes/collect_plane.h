#pragma once

#include <vector>

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"
#include "net/records/heroes.h"
#include "tables/rows/heroes_rows.h"

// The four parts of the collection, as the server numbers them, and what goes with each.
struct CollectKind {
	int category;           // 1 to 4
	int type;               // of its rows in the collection
	int pieces;             // the type of the materials that it is made of
	int LineupData::*slot;  // where a lineup has it
	std::string_view tab, key;

	static const CollectKind& of(int category);
	static const CollectKind all[4];
};

// Its picture, or the pet that moves, on the "icon" and "model" of an object.
void showCollected(Object& stage, const ValCollect& row);

// Something to collect: the player's or still in pieces.
class CollectPlaneItem : public Component {
public:
	struct Entry {
		const ValCollect* row = nullptr;
		int pieces = 0;
		bool ishave = false;
		bool isUse = false;  // in the lineup at hand
		bool CanHc() const { return !ishave && row->sum > 0 && pieces >= row->sum; }
	};
	void SetDate(const Entry& entry, bool isChosen);
	const Entry& entry() const { return shown; }

private:
	void Awake() override;
	Entry shown;
};

// What a tap on something to collect does; its template calls these by name.
class CollectUIItem : public Component {
public:
	void ClickItem();
	void CollectMessage();
	void ClickHC();
	void ClickSZ();
};

// The light over something that has just been put together. When it has gone out, experience sets off.
class HecHengOk1 : public Component {
	void OnEnable() override { i = 0; }
	void Update() override;
	int i = 0;
};

// All there is to collect in one part of the collection: what the lineup has comes first, then what the player owns.
class CollectPlane : public Component {
public:
	void TypeForClick(int category, int lineup);  // another part; nothing is known yet of what the player has there
	void DetrisNum(const std::vector<Data>& datas);
	void ShangzIng();       // the lineup has changed
	void Choose(int item);  // none: the first one
	CollectPlaneItem* find(int item) const;
	size_t size() const { return entries.size(); }

	std::vector<Ref<CollectPlaneItem>> items;  // cells for the largest part; only the first size() are in use

private:
	void Awake() override;
	void Arrange();
	void ShowLarge(const ValCollect& row);  // beside the others
	std::vector<CollectPlaneItem::Entry> entries;
	int type = 1, zhenRID = 1;
	int chosen = 0;
	int large = 0;
};
