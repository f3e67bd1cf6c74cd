/*
 * Reads the server addresses from the settings, with defaults on this machine, and joins API paths
 * to the base.
 */
#include "net/server_address.h"

#include "engine/platform/settings.h"

std::string ServerAddress::clientUrl() {
	return Settings::get("gate.host", "127.0.0.1");
}

int ServerAddress::clientPort() {
	return Settings::getInt("gate.port", 3007);
}

std::string ServerAddress::basicUrl() {
	return Settings::get("api.base", "http://127.0.0.1:3080/android/main");
}

std::string ServerAddress::updateUrl() {
	return Settings::get("update.base", "http://127.0.0.1:3080/resource/offical_store_JP/");
}

std::string ServerAddress::getApiUrl(std::string_view api) {
	std::string url = basicUrl();
	// "rank" and "/rank" both give ".../android/main/rank"; "api.base" is therefore set without a
	// slash at its end.
	if (!api.starts_with('/')) url += '/';
	return url.append(api);
}
