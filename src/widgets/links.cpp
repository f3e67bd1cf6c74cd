/*
 * A link that begins with a slash gets the configured site address in front; others are opened as
 * they stand.
 */
#include "widgets/links.h"

#include "engine/platform/device.h"
#include "engine/platform/settings.h"
#include "tables/global_configure_table.h"

bool openLink(std::string_view key) {
	std::string link = GlobalConfigureTable::GetLink(key);
	if (link.starts_with('/')) link = Settings::get("site.base", "https://wickmoor.example") + link;
	return Device::openLink(link);
}
