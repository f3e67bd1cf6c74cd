#pragma once

#include "tables/rows/base_val.h"

// An arena; its size is in map units. `boxNum` is the building id of its boxes, ":" and more.
struct MapEntity : BaseVal {
	std::string name, text;
	int type = 0, wallType = 0, bgm = 0, trapBuildId = 0, width = 0, height = 0;
	std::string boxNum, scoreIcon, Ab, mineralPerfab;
	FIELDS(MapEntity, BaseVal, name, text, type, wallType, bgm, trapBuildId, width, height, boxNum, scoreIcon, Ab,
	       mineralPerfab)
};

// A kind of building; its size is in map units, 90 a cell.
struct BuildEntity : BaseVal {
	std::string name_ch, name_nk;
	int typeid_ = 0, w = 0, h = 0;
	FIELDS(BuildEntity, BaseVal, name_ch, name_nk, typeid_, w, h)
};

// A building's place in an arena; each arena has an asset of these, named after it.
struct BuildMapEntity : BaseVal {
	int buildId = 0, x = 0, y = 0, hp = 0;
	FIELDS(BuildMapEntity, BaseVal, buildId, x, y, hp)
};

struct FloorEntity : BaseVal {
	int x = 0, y = 0;
	FIELDS(FloorEntity, BaseVal, x, y)
};

struct WallEntity : BaseVal {
	std::string name;
	int type = 0;
	FIELDS(WallEntity, BaseVal, name, type)
};

struct WallMapEntity : BaseVal {
	int wallId = 0;
	float x = 0, y = 0;
	FIELDS(WallMapEntity, BaseVal, wallId, x, y)
};

// Where the crystals of a training battle lie.
struct ValCoordinate : BaseVal {
	float x = 0, y = 0;
	int score = 0;
	FIELDS(ValCoordinate, BaseVal, x, y, score)
};

struct ValCoordinate2 : BaseVal {
	int box = 0, crystal = 0, x = 0, y = 0, score = 0;
	FIELDS(ValCoordinate2, BaseVal, box, crystal, x, y, score)
};

struct ValCrystalMine : BaseVal {
	int x = 0, y = 0, value = 0;
	FIELDS(ValCrystalMine, BaseVal, x, y, value)
};

struct ValBoss : BaseVal {
	std::string name;
	int hp = 0, perHp = 0, atk = 0, magicId = 0, score = 0, disAttack = 0, interval = 0, w = 0, h = 0, magic2Id = 0;
	FIELDS(ValBoss, BaseVal, name, hp, perHp, atk, magicId, score, disAttack, interval, w, h, magic2Id)
};

// Something to pick up in the arena.
struct ValBattlefieldProps : BaseVal {
	std::string name, icon;
	int type = 0, num = 0;
	FIELDS(ValBattlefieldProps, BaseVal, name, icon, type, num)
};
