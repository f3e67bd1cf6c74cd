#pragma once

#include <string>

// Global flags of a run: nothing here outlives it.
struct GlobalVariables {
	static inline int platform = 2;    // 2 is the guest-account build
	static inline int platformOL = 1;  // sent with account logins
	static inline std::string IEMI;    // the device's id; never log it
	static inline int quite = 0;       // 1 after logging out: the start page then asks instead of logging in

	// The tutorial's chapters, as its table counts them. Those after the lessons lead through the menus: HomeGuide.
	enum Chapter { Story = 1, Walk, Attack, Blink, Spells, FirstBox, Traps, Items, Strength, StrongerSpells };
	static inline int currentguide = 0;  // the lesson being played
	static inline int guide = 0;         // the last finished chapter; 0 until the player has chosen whether to take it
	static inline int guidetype = 0;
	static constexpr int skipped = 1;  // of `guidetype`
	static inline std::string guides;
	static inline bool guidefirst = false;
	static inline int num = 0, boxId = 0;
	static inline bool isTriggerEnter = false;
	static inline int isAdd = 0;

	static inline std::string ainickname;
	static inline int aihead = 0;
	static inline bool starfirst = false;
	static inline bool isEmail = false;  // the mail page is open
	static inline bool isRevive = false;

	static inline int reloadType = 0;  // 1 after a reconnection put the player back into a room
	static inline int timeLt = 0;      // seconds until the online reward, as logging in told; the lobby takes them over
	static inline int loadFromSceneId = 0, loadToSceneId = 0;
	static inline float screenWidth = 0, screenHeight = 0;  // pixels
};
