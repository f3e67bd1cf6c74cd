/*
 * Worker threads turn look orders into pictures, and the drawing side gathers what is ready.
 * order() files jobs by key and wakes the workers; each worker picks the most urgent waiting job,
 * loads it from the folder or paints it, and leaves it Done for take(). `guard` protects the jobs,
 * the returned memory and the ending flag, and is let go during slow work. A job goes from Waiting
 * to Begun to Done, and only take() removes one that was begun.
 */
#include "engine/canvas/look_painters.h"

#include <sys/resource.h>

#include <algorithm>
#include <chrono>

#include "engine/canvas/sprite_table.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"

namespace {
constexpr double worthKeeping = 0.002;  // seconds of painting
}

LookPainters::LookPainters(const std::string& folder, MakeTexture make) : kept(folder), makeTexture(std::move(make)) {
	SpriteTable::has({});  // is read when first asked, which must be over before there are threads
	// One core is left over: 4 cores give 3 threads, 16 give 7, and an unknown count of 0 still
	// gives 1.
	for (unsigned i = 0, most = std::clamp(std::thread::hardware_concurrency(), 2u, 8u) - 1; i < most; ++i)
		threads.emplace_back([this] { work(); });
}

LookPainters::~LookPainters() {
	{
		// Set under the guard, so that no worker can check the flag and fall asleep in between.
		// Jobs still waiting are dropped.
		std::scoped_lock hold(guard);
		isEnding = true;
	}
	ordered.all();
	for (auto& t : threads) t.join();
}

bool LookPainters::order(std::vector<LookOrder> lacking) {
	bool isNew = false;
	{
		std::scoped_lock hold(guard);
		++drawing;
		for (auto& order : lacking) {
			// A key that is already filed keeps its job and its number, thus its place among
			// equals; only its drawing and visibility are renewed.
			auto [entry, added] = jobs.try_emplace(order.key);
			Job& job = entry->second;
			job.drawing = drawing;
			isNew |= order.isSeen && (added || !job.order.isSeen);
			if (added) job.number = ++count;
			if (added)
				job.order = std::move(order);
			else
				job.order.isSeen = order.isSeen;
		}
		if (jobs.empty()) return false;
	}
	ordered.all();
	return isNew;
}

void LookPainters::wait(double seconds) {
	std::unique_lock hold(guard);
	finished.wait_for(hold, std::chrono::duration<double>(seconds), [&] {
		return std::ranges::none_of(jobs, [&](auto& entry) {
			auto& job = entry.second;
			return job.order.isSeen && job.drawing == drawing && job.state != Job::Done;
		});
	});
}

std::vector<LookPainters::Painted> LookPainters::take(int pixels) {
	std::vector<Painted> out;
	std::scoped_lock hold(guard);
	for (auto i = jobs.begin(); i != jobs.end() && pixels > 0;) {
		auto& job = i->second;
		if (job.state != Job::Done) {
			++i;
			continue;
		}
		// Only pictures without a texture use up the budget, and the last may overshoot it: with
		// 1000 pixels, two of 600 both go out.
		if (job.painted.picture) pixels -= job.painted.width * job.painted.height;
		job.painted.order = std::move(job.order);
		out.push_back(std::move(job.painted));
		i = jobs.erase(i);
	}
	return out;
}

void LookPainters::forgetUnseen() {
	std::scoped_lock hold(guard);
	// Begun jobs must stay, since carryOut() looks them up again by key.
	std::erase_if(jobs,
	              [&](auto& entry) { return entry.second.state == Job::Waiting && entry.second.drawing < drawing; });
}

// --- on their threads ---

void LookPainters::work() {
	// The frames go first when there are fewer cores than work. Linux counts this for each thread.
	setpriority(PRIO_PROCESS, 0, getpriority(PRIO_PROCESS, 0) + 10);
	for (std::unique_lock hold(guard); !isEnding;) {
		if (!returned.empty())
			freeReturned(hold);
		else if (auto job = next(); job != jobs.end())
			carryOut(job, hold);
		else
			ordered.wait(hold);
	}
}

LookPainters::Jobs::iterator LookPainters::next() {
	auto best = jobs.end();
	for (auto i = jobs.begin(); i != jobs.end(); ++i)
		if (i->second.state == Job::Waiting && (best == jobs.end() || i->second.turn() < best->second.turn())) best = i;
	return best;
}

void LookPainters::carryOut(Jobs::iterator job, std::unique_lock<std::mutex>& hold) {
	job->second.state = Job::Begun;
	// A copy, because other threads may change the job or rehash the map once the guard is open.
	const LookOrder order = job->second.order;
	hold.unlock();
	Bitmap made;
	bool isNew = false;
	guarded("a look", [&] {
		made = kept.find(order.key);
		if (made.width) return;
		double start = Clock::realSeconds();
		made = order.paint();
		isNew = Clock::realSeconds() - start > worthKeeping;
	});
	// A single pixel stands in for a failed look, so the job still gets Done and wait() isn't held
	// up.
	if (!made.width) made = Bitmap(1, 1);
	auto picture = std::make_shared<const Bitmap>(std::move(made));
	Painted painted {{}, picture->width, picture->height, lent(makeTexture(*picture)), nullptr};
	if (!painted.texture) painted.picture = lent(picture);
	hold.lock();
	auto& mine = jobs.at(order.key);
	mine.painted = std::move(painted);
	mine.state = Job::Done;
	finished.notify_all();
	hold.unlock();
	// Written after the result is announced, so that nobody waits for the disk.
	if (isNew) guarded("kept looks", [&] { kept.keep(order.key, *picture); });
	picture = nullptr;
	hold.lock();
}

// Comes back when nobody uses it any more.
template <class T>
std::shared_ptr<T> LookPainters::lent(std::shared_ptr<T> memory) {
	if (!memory) return nullptr;
	T* at = memory.get();
	// Takes the guard, so the last owner mustn't let go while holding it, nor after this object is
	// gone.
	return {at, [this, memory = std::move(memory)](T*) mutable {
		        std::scoped_lock hold(guard);
		        returned.push_back(std::move(memory));
		        ordered.one();
	        }};
}

void LookPainters::freeReturned(std::unique_lock<std::mutex>& hold) {
	auto old = std::exchange(returned, {});
	hold.unlock();
	old.clear();
	hold.lock();
}
