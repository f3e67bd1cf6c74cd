#pragma once

#include <atomic>
#include <functional>
#include <mutex>

// Wakes threads that have nothing to do. A condition variable would make the caller wait for those that are still on
// their way from the last call, which take long when the processor is busy.
class WakeUp {
public:
	void one() { ++calls, calls.notify_one(); }
	void all() { ++calls, calls.notify_all(); }
	// Until the next call after the lock was taken, which protects what is waited for.
	void wait(std::unique_lock<std::mutex>& hold) {
		int heard = calls;
		hold.unlock();
		calls.wait(heard);
		hold.lock();
	}

private:
	std::atomic<int> calls = 0;
};

// Runs part(0) to part(count - 1), shared among the processor's cores, and returns when all are done. Any thread may
// call it.
void inParallel(int count, const std::function<void(int)>& part);
