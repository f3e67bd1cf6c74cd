#pragma once

#include <cstdint>
#include <string>

#include "engine/core/record.h"

// A row of a configuration table. A row's fields are named as the table's keys; a key the asset leaves out
// keeps 0 or the empty text.
struct BaseVal {
	int id = 0;
	FIELDS(BaseVal, NoBase, id)
};
