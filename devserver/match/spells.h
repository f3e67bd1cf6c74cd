#pragma once

#include <map>
#include <vector>

#include "devserver/match/role.h"
#include "devserver/match/rules.h"

namespace duel {

class Match;

// What flies and what stands around because somebody attacked or cast. Clients say what the projectiles and circles
// of their own mages touch; for everybody else the server looks itself.
class Spells {
public:
	explicit Spells(Match& match) : match(match) {}

	static constexpr int bolt = 1, wish = 3, thorns = 5, tornado = 6, comet = 14;

	struct Effect {
		int owner = 0;
		const Rules::Spell* spell = nullptr;
		int level = 1;
		bool isJudged = false;  // by a client
		Vec origin, at, way;
		float radius = 0, left = 0;  // left of the range
		Time from = 0, until = 0;
		std::map<int, Time> touched;  // whom, until when they count as inside
		Time nextPulse = 0;
	};

	void step(int ms);
	bool attack(Role& role, Vec aim);
	bool cast(Role& role, int other, Vec aim);
	// A client has seen it happen. Nothing comes of what can't have.
	void touch(Role& role, int other, int spell);

	const std::vector<Effect>& active() const { return effects; }
	int damageOf(const Role& role, const Rules::Spell& spell, int level) const;

private:
	Effect effectOf(const Role& role, const Rules::Spell& spell, int level) const;
	bool fly(Effect& effect, int ms);  // false when it has ended
	bool stand(Effect& effect);
	void strike(const Effect& effect, Role& owner, Role& victim, Vec way);
	void help(Effect& effect, Role& owner);
	Match& match;
	std::vector<Effect> effects;
};

}  // namespace duel
