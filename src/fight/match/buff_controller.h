#pragma once

#include <cstdint>
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/core/object.h"
#include "tables/rows/match_rows.h"

class RoleBarController;

// Kinds of buffs that keep a role from doing things.
struct BuffType {
	static constexpr int FROZEN = 2, BIND = 3, REPEL = 10, SILENCE = 13;
};

// The buffs that a role has, with the icons of the first three over its head. Each ends at a server time of its own.
class BuffController : public Component {
public:
	struct Buff {
		const ValBuffUp* row;
		int64_t endTime;
	};
	void AddBuff(const ValBuffUp& row, int64_t time);  // one that it has already only lasts longer
	void Undebuffer();
	const std::vector<Buff>& GetBuffList() const { return buffList; }

private:
	void Awake() override;
	void FixedUpdate() override;
	template <class Over>
	void endThose(Over isOver);
	void End(const ValBuffUp& buff);
	void ShowIcons();

	std::vector<Buff> buffList;  // in the order of their arrival
	std::vector<Ref<Image>> buffObjs;
	Ref<RoleBarController> roleBarController;
};
