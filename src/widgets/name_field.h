#pragma once

#include "engine/canvas/widgets.h"
#include "tables/global_configure_table.h"

// On an input for somebody's name: it takes as many letters as a name may have.
class NameField : public Component {
private:
	void Awake() override {
		constexpr int nameLength = 27;
		if (auto* row = GlobalConfigureTable::NumDic.find(nameLength)) object().get<InputField>()->setLimit(row->num);
	}
};
