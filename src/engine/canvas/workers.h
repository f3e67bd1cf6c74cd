#pragma once

#include <functional>

// Runs part(0) to part(count - 1), shared among the processor's cores, and returns when all are done. Any thread may
// call it.
void inParallel(int count, const std::function<void(int)>& part);
