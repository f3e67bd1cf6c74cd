/*
 * Shares numbered parts of a task between the calling thread and a few waiting ones. Workers::run
 * queues a Job, wakes helpers and joins in itself; everyone draws the next number from the job's
 * counter until none is left. The caller then sleeps until the parts still under way are done.
 */
#include "engine/canvas/workers.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace {

struct Job {
	const int count;
	const std::function<void(int)>& part;  // the caller's, who stays until all are done
	std::atomic<int> next = 0, done = 0;

	void help() {
		for (int i; (i = next++) < count;) {
			part(i);
			if (++done == count) done.notify_all();
		}
	}
};

// Threads that wait for work; starting new ones would take longer than most of it.
class Workers {
public:
	Workers() {
		// Counts from 1 because the caller works too: 4 cores give 3 threads. If the number is
		// unknown, 0, the caller does everything.
		for (unsigned i = 1; i < std::min(std::thread::hardware_concurrency(), 8u); ++i)
			threads.emplace_back([this] { work(); });
	}
	~Workers() {
		{
			std::lock_guard lock(guard);
			isEnding = true;
		}
		news.all();
		for (auto& t : threads) t.join();
	}
	void run(int count, const std::function<void(int)>& part) {
		// Shared, since a worker may still draw a number after the caller has left. That number is
		// past count, so part, gone by then, isn't touched.
		auto job = std::shared_ptr<Job>(new Job {count, part});
		if (!threads.empty() && count > 1) {
			{
				std::lock_guard lock(guard);
				jobs.push_back(job);
			}
			for (int i = 1; i < std::min(count, int(threads.size()) + 1); ++i) news.one();
		}
		job->help();
		for (int done; (done = job->done) < count;) job->done.wait(done);
	}

private:
	void work() {
		std::unique_lock lock(guard);
		for (;;) {
			while (!isEnding && jobs.empty()) news.wait(lock);
			if (isEnding) return;
			auto job = jobs.front();
			lock.unlock();
			job->help();
			lock.lock();
			std::erase(jobs, job);  // nothing is left to begin
		}
	}

	std::mutex guard;
	WakeUp news;
	std::deque<std::shared_ptr<Job>> jobs;
	std::vector<std::thread> threads;
	bool isEnding = false;
};

}  // namespace

void inParallel(int count, const std::function<void(int)>& part) {
	static Workers workers;
	workers.run(count, part);
}
