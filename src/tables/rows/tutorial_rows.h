/*
 * Holds the steps of the tutorials and the texts that go with them, as plain rows whose fields
 * FIELDS lists again in the order of declaration.
 */
#pragma once

#include "tables/rows/base_val.h"

// One step of a tutorial; all rows with the same `guide` are its steps.
struct ValGuide : BaseVal {
	// `guide` repeats from step to step, so an index on it answers only the first row in file
	// order; the others take a walk over the table.
	int lev = 0, guide = 0, step = 0, scene = 0;
	std::string target, target_button;
	int type = 0;
	std::string value;
	int locker = 0;
	std::string coord_start, coord_npc, reward;
	int skip = 0, mask = 0;
	std::string name;
	FIELDS(ValGuide, BaseVal, lev, guide, step, scene, target, target_button, type, value, locker, coord_start,
	       coord_npc, reward, skip, mask, name)
};

struct ValGuide_dialogue : BaseVal {
	std::string left_npc, right_npc;
	int speaker = 0;
	std::string drama_dialog;
	int emotion = 0;
	std::string name;
	FIELDS(ValGuide_dialogue, BaseVal, left_npc, right_npc, speaker, drama_dialog, emotion, name)
};

struct ValGuideIntroduce : BaseVal {
	std::string text, name, icon_bottle, icon_skill;
	FIELDS(ValGuideIntroduce, BaseVal, text, name, icon_bottle, icon_skill)
};
