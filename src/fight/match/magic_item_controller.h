#pragma once

#include "engine/core/component.h"

// What lies on a magic stage or fell out of a box, as the server knows it.
class MagicItemController : public Component {
public:
	int GetBuildId() const { return buildId; }
	void SetBuildId(int id) { buildId = id; }
	int GetGoodsID() const { return goodsId; }
	void SetGoodsID(int id) { goodsId = id; }
	int GetGoodsIDNum() const { return goodsIdNum; }
	void SetGoodsIDNum(int count) { goodsIdNum = count; }

private:
	int buildId = 0;  // the stage's placement, or the number that the box item got
	int goodsId = 0, goodsIdNum = 0;
};
