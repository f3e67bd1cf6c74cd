#pragma once

#include <vector>

#include "engine/assets/asset.h"
#include "tables/rows/common_rows.h"

// The paintings behind the update page and behind the loading page. The update scene reads them from the data
// bundle before the tables are loaded; they stay for the whole run.
namespace Backgrounds {
inline std::vector<ValBackground> updating, loading;
SpritePtr random(const std::vector<ValBackground>& rows);  // none when there are no rows
}  // namespace Backgrounds
