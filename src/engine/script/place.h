#pragma once

#include <memory>
#include <vector>

#include "engine/core/object.h"
#include "engine/core/record.h"

// How a script holds on to the game's data. A Handle stands for an object, a component or a page, and reads as nil
// throughout once that is gone. A Place is a way to a record or list: from a Handle or from a value of the current
// call, field by field. It is followed anew at each access, so nothing it passes can have moved or died.

namespace script_detail {

struct Handle {
	Ref<Trackable> target;
	void* start = nullptr;               // where its fields count from
	const RecordType* record = nullptr;  // none when it names none
};

struct Spot {
	void* at = nullptr;
	const FieldInfo* type = nullptr;
	explicit operator bool() const { return at; }
};

struct Place {
	struct Step {
		const FieldInfo* field;  // none: the element of a list
		size_t index;
	};
	Ref<Trackable> owner;        // it lies in this object,
	std::shared_ptr<void> kept;  // or the script holds it itself,
	uint64_t call = 0;           // or it is there during this call of the game only
	void* start = nullptr;
	const FieldInfo* type = nullptr;  // of what lies at `start`, unless that is an object
	std::vector<Step> steps;
};

// The named fields of a record, a Vec2 or a Color.
const RecordType* fieldsOf(const FieldInfo& type);
Spot fieldAt(void* record, const FieldInfo& field);
// None when something on the way is gone.
Spot follow(const Place& place);

std::shared_ptr<void> newList(const ListType& type);
// Whether the next element of a list moves all others.
bool isFull(const Spot& list);
// The old storage stays for this frame, since the running call may be about one of its elements.
void replaceList(const Spot& to, std::shared_ptr<void> made);

}  // namespace script_detail
