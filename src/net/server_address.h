#pragma once

#include <string>
#include <string_view>

// Where the servers are. Deployments set the addresses; without any, they are those of a server on this machine.
struct ServerAddress {
	static std::string clientUrl();  // host of the socket gate: setting "gate.host"
	static int clientPort();         // "gate.port"
	static std::string basicUrl();   // all API calls go below it: "api.base"
	static std::string updateUrl();  // ends with "/"; names of update files follow it: "update.base"

	static std::string getApiUrl(std::string_view api);
};
