/*
 * Reports logins and tutorial progress to the one Analytics service, which by default writes them
 * to the log. PlatformManager adds the reporter and has it start the service. The reporter goes
 * through the shared pointer at every call, so a service put in its place receives whatever
 * follows, but it must be there before InitConnect to be started.
 */
#include "phone/analytics.h"

#include "engine/core/object.h"
#include "engine/core/patch.h"
#include "engine/platform/settings.h"
#include "framework/utils/text.h"
#include "tables/global_configure_table.h"

std::unique_ptr<Analytics> Analytics::service = std::make_unique<Analytics>();

void Analytics::start(const std::string&, std::string_view appId) {
	logInfo("analytics: none on this device, {} is reported to the log", appId);
}

void Analytics::event(std::string_view name, const std::map<std::string, std::string>& values) {
	std::string all;
	// The map sorts by key, so chapter 3 comes out as content, then success=true, then
	// tutorial_id=3.
	for (auto& [key, value] : values) all += fmt::format(" {}={}", key, value);
	logInfo("analytics: {}{}", name, all);
}

void AnalyticsReporter::Awake() {
	PATCHABLE(AnalyticsReporter::Awake, this);
	instance = this;
}

void AnalyticsReporter::InitConnect() {
	PATCHABLE(AnalyticsReporter::InitConnect, this);
	Analytics::service->start(Settings::get("analytics.key"), "com.zorbi.games.womwom");
}

void AnalyticsReporter::Logins() {
	PATCHABLE(AnalyticsReporter::Logins, this);
	Analytics::service->event("login", {{"login", "1"}});
}

void AnalyticsReporter::SetCourse(const std::string& text) {
	PATCHABLE(AnalyticsReporter::SetCourse, this, text);
	auto chapter = parseInt(splitText(text, ',').back());
	if (!chapter) return;
	// A chapter without a row in the table isn't reported, and the first matching row ends the
	// search.
	for (auto& row : GlobalConfigureTable::valguides)
		if (row.guide == *chapter) return Course(std::to_string(*chapter), row.name);
}

void AnalyticsReporter::Course(const std::string& id, const std::string& name) {
	PATCHABLE(AnalyticsReporter::Course, this, id, name);
	Analytics::service->event("tutorial_completion", {{"success", "true"}, {"tutorial_id", id}, {"content", name}});
}

void PlatformManager::SetPlatform(int formNum) {
	PATCHABLE(PlatformManager::SetPlatform, this, formNum);
	if (formNum == 1) object().add<AnalyticsReporter>().InitConnect();
}
