#pragma once

#include <string>

#include "engine/core/record.h"

// Switches of a build, read from its configuration text.
struct Config {
	bool m_devLog = true;
	int m_serverType = 0;  // 0 production, 1 outside test network, 2 inside test network
	std::string m_loginSdkType;
	bool m_fps = false, m_noApkUpdate = false, m_noUpdate = false, m_noGuide = false;
	std::string m_uid;

	FIELDS(Config, NoBase, m_devLog, m_serverType, m_loginSdkType, m_fps, m_noApkUpdate, m_noUpdate, m_noGuide, m_uid)
};

struct Version {
	std::string m_verName = "0.4.6";
	int m_verCode = 0;
	std::string m_resVer, m_apiName;

	FIELDS(Version, NoBase, m_verName, m_verCode, m_resVer, m_apiName)
};
