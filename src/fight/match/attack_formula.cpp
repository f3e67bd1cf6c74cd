/*
 * Computes a strength by one of six formulas, chosen by type; an unknown type gives 0. The rows
 * are fetched inside lambdas, so a formula checks only those that it uses: type 5 never looks at
 * lv.
 */
#include "match/attack_formula.h"

#include "tables/global_configure_table.h"

namespace {

template <class Row>
const Row& rowAt(const List<Row>& rows, int position) {
	if (position < 1 || size_t(position) > rows.size())
		throw std::out_of_range(fmt::format("the table has no row {}", position));
	return rows[size_t(position) - 1];
}

// The last row with the key wins; a missing key counts as 0.
float number(std::string_view key) {
	int last = 0;
	for (auto& row : GlobalConfigureTable::nums)
		if (row.key == key) last = row.num;
	return float(last);
}

float strengthOf(int type, int id, int lv, float juli, int jnlv) {
	auto atk = [&] { return float(rowAt(GlobalConfigureTable::valRoleBattles, lv).atk); };
	auto hurt = [&] { return float(rowAt(GlobalConfigureTable::magics, id).hurt); };
	auto scaled = [&] { return hurt() / atk() * atk(); };
	switch (type) {
		case 0:
			return id == 1 ? atk() : 0;
		case 1:
			return scaled() + atk();
		case 2:
			return scaled();
		case 3: {
			float near = number("dragon_dis");
			// If dragon_dis were 200, a juli of 300 would add half of dragon_hurt, and one of 200
			// nothing.
			return number("dragon_hurt") * ((juli - near) / near) + scaled() + atk();
		}
		case 4:
			return number("jianGe_SH") / float(rowAt(GlobalConfigureTable::magics, id).speed) * float(jnlv - 1);
		case 5:
			return hurt();
		default:
			return 0;
	}
}

}  // namespace

FixedNumber AttackFormula::Attack(int type, int id, int lv, float juli, int jnlv) {
	PATCHABLE(AttackFormula::Attack, type, id, lv, juli, jnlv);
	float strength = strengthOf(type, id, lv, juli, jnlv);
	// With an atk of 0, scaled becomes NaN and ends as 0 here.
	return std::isfinite(strength) ? strength : 0;  // rows may hold zeros where a formula divides
}
