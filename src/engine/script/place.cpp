/*
 * Turns a Place into an address each time it is needed. follow() begins at the Place's start and
 * takes one step per field or list element; an empty Spot means that the way leads nowhere any
 * more. The list helpers build new storage and swap it in for the old.
 */
#include "engine/script/place.h"

#include <algorithm>
#include <cstddef>

#include "engine/script/runtime.h"

namespace script_detail {
namespace {

Spot elementAt(const Spot& list, size_t index) {
	auto& type = *list.type->list;
	return index < type.size(list.at) ? Spot {type.at(list.at, index), type.element} : Spot {};
}

}  // namespace

const RecordType* fieldsOf(const FieldInfo& type) {
	using record_detail::field;
	static const RecordType vector {"Vec2",
	                                {field<float>("x", offsetof(Vec2, x)), field<float>("y", offsetof(Vec2, y))}};
	static const RecordType color {"Color",
	                               {field<float>("r", offsetof(Color, r)), field<float>("g", offsetof(Color, g)),
	                                field<float>("b", offsetof(Color, b)), field<float>("a", offsetof(Color, a))}};
	switch (type.kind) {
		case FieldKind::Record:
			return type.record();
		case FieldKind::Vector2:
			return &vector;
		case FieldKind::Colour:
			return &color;
		default:
			return nullptr;
	}
}

Spot fieldAt(void* record, const FieldInfo& field) {
	return {static_cast<char*>(record) + field.offset, &field};
}

Spot follow(const Place& p) {
	auto& calls = runtime().calls;
	// With neither a living owner nor a kept value, the data is there only while its call is still
	// among the running ones; after that `start` must not be read.
	if (!p.owner && !p.kept && std::find(calls.begin(), calls.end(), p.call) == calls.end()) return {};
	Spot spot {p.start, p.type};
	for (auto& step : p.steps) {
		// The index is checked against the list's present size: if a list has shrunk from 3
		// elements to 2, a step to index 2 ends in an empty Spot.
		spot = step.field ? fieldAt(spot.at, *step.field) : elementAt(spot, step.index);
		if (!spot) return {};
	}
	return spot;
}

std::shared_ptr<void> newList(const ListType& type) {
	return {type.make(), type.drop};
}

bool isFull(const Spot& list) {
	return list.type->list->isFull(list.at);
}

void replaceList(const Spot& to, std::shared_ptr<void> made) {
	// After the swap `made` holds the old elements, and it is these that `replaced` keeps alive.
	to.type->list->swap(to.at, made.get());
	runtime().replaced.push_back(std::move(made));
}

}  // namespace script_detail
