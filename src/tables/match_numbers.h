#pragma once

// The match's constants that come from the number table. The match's shared state (MapDataContent) derives from
// this, so that the fight reads them there. These values hold until the tables are loaded.
struct MatchNumbers {
	static inline int Integral[3] = {};	 // score of a small, a middle and a big crystal
	static inline int spCost = 30;		 // spirit that a flash costs
	static inline int paintCost = 45;	 // spirit that a spray costs
	static inline int magnetRang = 200;	 // how far a magnet pet reaches
	static inline int lockRang = 30;
	static inline int comboTime = 5000;	 // ms between two hits of a combo
};
