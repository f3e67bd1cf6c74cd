#pragma once

#include <ctime>

// Milliseconds that this thread has worked. Unlike the time that goes by, they are no more on a busy machine.
inline double workedMs() {
	timespec worked {};
	clock_gettime(CLOCK_THREAD_CPUTIME_ID, &worked);
	return double(worked.tv_sec) * 1e3 + double(worked.tv_nsec) * 1e-6;
}
