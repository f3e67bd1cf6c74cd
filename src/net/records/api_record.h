#pragma once

#include <string>

#include "engine/core/record.h"

// What the HTTP API server is asked and what it answers. The records are plain: their fields are the JSON's keys,
// in the order of the FIELDS line. Lists and records inside an answer come as text that holds JSON again; the
// page that needs one reads it.

// The head of a request before anyone is signed in. A repeated request keeps its check id, so that the server
// doesn't do the same thing twice.
struct ApiOpenRequest {
	int isRetry = 0;
	std::string checkID;

	FIELDS(ApiOpenRequest, NoBase, isRetry, checkID)
};

// The head of all others: the token says who asks.
struct ApiRequest : ApiOpenRequest {
	std::string token;

	FIELDS(ApiRequest, ApiOpenRequest, token)
};

// The head of an answer. 200 is success; any other code has its text in the code table.
struct RespThirdBase {
	int code = 0;
	std::string utcMs;  // the server's clock, as decimal digits

	FIELDS(RespThirdBase, NoBase, code, utcMs)
};

// One entry of a reward list.
struct rewards {
	int surface = 0, gsid = 0, num = 0, type = 0;

	FIELDS(rewards, NoBase, surface, gsid, num, type)
};
