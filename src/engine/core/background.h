#pragma once

#include <chrono>
#include <future>

#include "engine/core/routine.h"

// For a routine that waits for work on another thread, which would cost frames here:
//
//	auto whole = std::async(std::launch::async, [file] { return BundleFiles::isWhole(file); });
//	co_await finished(whole);
//	if (whole.get()) ...
template <class T>
auto finished(const std::future<T>& work) {
	return until([&work] { return work.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
}
