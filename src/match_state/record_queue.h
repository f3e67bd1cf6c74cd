#pragma once

#include <cstddef>
#include <utility>
#include <vector>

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
		T& slot = slots[(first + count++) & (slots.size() - 1)];
		slot = T {};
		return slot;
	}
	void push(T record) { append() = std::move(record); }

	T& front() { return slots[first]; }
	const T& operator[](size_t index) const { return slots[(first + index) & (slots.size() - 1)]; }
	// The first record, which leaves the queue. Only when there is one.
	T take() {
		T record = std::move(slots[first]);
		first = (first + 1) & (slots.size() - 1);
		--count;
		return record;
	}
	void clear() { first = count = 0; }

private:
	void grow() {
		std::vector<T> wider(slots.empty() ? 8 : slots.size() * 2);  // always a power of two
		for (size_t i = 0; i < count; ++i) wider[i] = std::move(slots[(first + i) & (slots.size() - 1)]);
		slots = std::move(wider);
		first = 0;
	}

	std::vector<T> slots;
	size_t first = 0, count = 0;
};
