#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <utility>
#include <vector>

// Records are numbered as they come in, whatever queue they wait in, so that what belongs together can be taken in the
// order in which it was said.
using RecordNumber = uint64_t;
constexpr RecordNumber noRecord = std::numeric_limits<RecordNumber>::max();  // later than all
inline RecordNumber lastRecord = 0;

// First in, first out, in storage that is kept when the queue runs empty: a running match fills and drains a
// dozen of these in every frame without asking for memory.
template <class T>
class RecordQueue {
public:
	bool empty() const { return count == 0; }
	size_t size() const { return count; }

	// A blank record at the end, to be filled in place.
	T& append() {
		if (count == slots.size()) grow();
		Slot& slot = slots[(first + count++) & (slots.size() - 1)];
		slot = {T {}, ++lastRecord};
		return slot.record;
	}
	void push(T record) { append() = std::move(record); }

	T& front() { return slots[first].record; }
	const T& operator[](size_t index) const { return slots[(first + index) & (slots.size() - 1)].record; }
	RecordNumber number() const { return empty() ? noRecord : slots[first].number; }  // of the first
	// The first record, which leaves the queue. Only when there is one.
	T take() {
		T record = std::move(slots[first].record);
		first = (first + 1) & (slots.size() - 1);
		--count;
		return record;
	}
	void clear() { first = count = 0; }
	void forgetBefore(RecordNumber number) {
		while (!empty() && this->number() < number) take();
	}

private:
	struct Slot {
		T record;
		RecordNumber number = 0;
	};
	void grow() {
		std::vector<Slot> wider(slots.empty() ? 8 : slots.size() * 2);  // always a power of two
		for (size_t i = 0; i < count; ++i) wider[i] = std::move(slots[(first + i) & (slots.size() - 1)]);
		slots = std::move(wider);
		first = 0;
	}

	std::vector<Slot> slots;
	size_t first = 0, count = 0;
};
