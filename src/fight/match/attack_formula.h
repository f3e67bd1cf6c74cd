#pragma once

#include "match/fixed_number.h"

// How strong an attack is, as the tables have it.
struct AttackFormula {
	// `type` is the kind of formula, `id` and `lv` count the rows of the skills and of the levels from 1, `jnlv` is the
	// skill's level, `juli` a distance. Throws for a row that isn't there.
	static FixedNumber Attack(int type, int id, int lv, float juli, int jnlv);
};
