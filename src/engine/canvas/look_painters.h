#pragma once

#include <condition_variable>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <tuple>
#include <unordered_map>
#include <vector>

#include "engine/canvas/bitmap.h"
#include "engine/canvas/look.h"
#include "engine/canvas/look_folder.h"
#include "engine/canvas/workers.h"

// Paint looks beside the game, so that no frame of a window waits for them. What is seen comes first, the quick ones
// before the others, then what a loading page hides.
class LookPainters {
public:
	struct Painted {
		LookOrder order;
		int width = 0, height = 0;
		std::shared_ptr<void> texture;  // or, where only the drawing thread can make one:
		std::shared_ptr<const Bitmap> picture;
	};
	using MakeTexture = std::function<std::shared_ptr<void>(const Bitmap&)>;

	LookPainters(const std::string& folder, MakeTexture make);  // of those kept from earlier
	~LookPainters();                                            // waits for those who are at it

	// All that a drawing lacks; what none lacks any more can wait. True when something is seen for the first time.
	bool order(std::vector<LookOrder> lacking);
	// Until all that is seen in that drawing is there, but no longer than that.
	void wait(double seconds);
	// Finished ones; of those without a texture about that many pixels together.
	std::vector<Painted> take(int pixels);
	void forgetUnseen();  // gives up what the last drawing didn't lack

private:
	struct Job {
		LookOrder order;
		uint64_t drawing = 0, number = 0;  // the last drawing that lacked it; its turn
		enum { Waiting, Begun, Done } state = Waiting;
		Painted painted {};

		auto turn() const {  // the least comes first
			float size = order.size.x * order.size.y * order.sharp * order.sharp;
			return std::tuple(-int64_t(drawing), !order.isSeen, order.isSeen ? size : 0, number);
		}
	};
	using Jobs = std::unordered_map<std::string, Job>;
	void work();
	Jobs::iterator next();
	void carryOut(Jobs::iterator job, std::unique_lock<std::mutex>& hold);
	template <class T>
	std::shared_ptr<T> lent(std::shared_ptr<T> memory);
	void freeReturned(std::unique_lock<std::mutex>& hold);

	LookFolder kept;
	const MakeTexture makeTexture;
	std::mutex guard;
	WakeUp ordered;
	std::condition_variable finished;
	// What the game has done with. It is freed here, as it was made: a frame would wait for another thread's memory.
	std::vector<std::shared_ptr<const void>> returned;
	Jobs jobs;
	uint64_t drawing = 0, count = 0;
	bool isEnding = false;
	std::vector<std::thread> threads;
};
