#pragma once

#include <string>
#include <string_view>

#include "framework/state/saved_data.h"
#include "framework/utils/app_utils.h"

// What every request to the API begins with, filled in one place.
namespace ApiRequests {

// Two records spell the field another way.
template <class Request>
std::string& checkIdOf(Request& request) {
	if constexpr (requires { request.check; })
		return request.check;
	else
		return request.checkID;
}

template <class Request>
void begin(std::string_view api, Request& request) {
	request.isRetry = 0;
	checkIdOf(request) = AppUtils::apiCheckID(std::string(api));
	if constexpr (requires { request.token; })
		if (SavedData::s_instance) request.token = SavedData::s_instance->m_user.m_token;
}

}  // namespace ApiRequests
