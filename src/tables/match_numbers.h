#pragma once

// The match's constants that come from the number table. The match's shared state (MapDataContent) derives from
// this, so that the fight reads them there. These values hold until the tables are loaded.
struct MatchNumbers {
	static inline int Integral[3] = {};  // up to which score a crystal is small, middle or big
	static inline int spCost = 30;       // spirit that a flash costs
	static inline int paintCost = 45;    // spirit that a spray costs
	static inline int magnetRang = 200;  // from how far crystals come to a role
	static inline int lockRang = 30;     // within which an enemy is locked as target
	static inline int comboTime = 5000;  // ms between two hits of a combo
};
