#include "devserver/match/temper.h"

#include <array>

namespace duel {

Temper temperOf(int hero) {
	static constexpr std::array<Temper, 13> tempers = {{
	    {},
	    {0.75f, 0.55f, 0.25f, 0.60f, 0.40f},  // Pip: short, and it is not to be mentioned
	    {0.40f, 0.65f, 0.70f, 0.35f, 0.55f},  // Bramble would rather be weeding
	    {0.50f, 0.55f, 0.50f, 0.30f, 0.60f},  // Nell
	    {0.35f, 0.50f, 0.85f, 0.90f, 0.65f},  // Corvin keeps a list
	    {0.80f, 0.50f, 0.30f, 0.50f, 0.75f},  // Hazel: when in doubt, thunder
	    {0.35f, 0.60f, 0.75f, 0.20f, 0.40f},  // Tobias
	    {0.30f, 0.35f, 0.60f, 0.25f, 0.90f},  // Mirabel is somewhere else
	    {0.55f, 0.70f, 0.90f, 0.40f, 0.30f},  // Gideon does things in order
	    {0.65f, 0.45f, 0.65f, 0.75f, 0.95f},  // Sable
	    {0.65f, 0.35f, 0.80f, 0.30f, 0.70f},  // Ottoline has seen this before
	    {0.45f, 0.75f, 0.40f, 0.35f, 0.60f},  // Wren: everything that shines
	    {0.70f, 0.90f, 0.30f, 0.55f, 0.50f},  // Fenwick is a dragon, after all
	}};
	return tempers[hero > 0 && hero < int(tempers.size()) ? unsigned(hero) : 0];
}

}  // namespace duel
