#pragma once

namespace duel {

class Match;
struct Role;

// What heroes have learnt by meditating. It comes to them by itself when they need it, and then takes its time.
class Meditation {
public:
	explicit Meditation(Match& match) : match(match) {}
	void step();

private:
	bool helps(Role& role);  // false while there is no need
	Match& match;
};

}  // namespace duel
