#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/component.h"

// A service that tells which advertisement brought a player, and how far they came. Builds for a phone put their
// vendor's in place; this one writes to the log.
class Analytics {
public:
	static std::unique_ptr<Analytics> service;

	virtual ~Analytics() = default;
	virtual void start(const std::string& developerKey, std::string_view appId);
	virtual void event(std::string_view name, const std::map<std::string, std::string>& values);
};

// Reports logins and finished chapters of the tutorial.
class AnalyticsReporter : public Component {
public:
	static inline Ref<AnalyticsReporter> instance;

	void InitConnect();
	void Logins();
	void SetCourse(const std::string& text);  // the tutorial's finished chapters, "1,2,3": reports the last
	void Course(const std::string& id, const std::string& name);

private:
	void Awake() override;
};

// Chooses what is reported where. 1 is the install attribution; there is nothing else yet.
class PlatformManager : public Component {
public:
	void SetPlatform(int formNum);

private:
	void Awake() override { SetPlatform(1); }
};
