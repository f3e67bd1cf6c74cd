#include "widgets/links.h"

#include "engine/platform/device.h"
#include "tables/global_configure_table.h"

bool openLink(std::string_view key) {
	return Device::openLink(GlobalConfigureTable::GetLink(key));
}
