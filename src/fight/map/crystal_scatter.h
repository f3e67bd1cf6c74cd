#pragma once

#include "match_state/records.h"

// How dropped crystals fall: around the source, in hundreds, tens and ones. Every client reckons places and numbers
// from the same record and so shows the same crystals. `place(at, id, score)` makes one; the record's `numStart` ends
// up at the last crystal's number.
template <class Place>
void scatterCrystals(int value, CrystalData& drop, Vec2 source, float radius, Place place) {
	const int hundreds = value / 100, tens = value % 100 / 10, ones = value % 10;
	for (int i = 1; i <= hundreds + tens + ones; ++i) {
		int seed = int(uint32_t(drop.rSeed) * uint32_t(i));  // it wraps, on the servers too
		float angle = float(seed) * 3.14f / 360;
		int score = i <= hundreds ? 100 : i <= hundreds + tens ? 10 : 1;
		place(source + Vec2 {std::cos(angle), std::sin(angle)} * radius, ++drop.numStart, score);
	}
}
