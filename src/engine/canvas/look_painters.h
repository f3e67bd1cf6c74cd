#pragma once

#include <condition_variable>
#include <cstdint>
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

// Paint looks beside the game, so that no frame of a window waits for them. What is seen comes first, the quick ones
// before the others, then what a loading page hides.
class LookPainters {
public:
	struct Painted {
		LookOrder order;
		std::shared_ptr<const Bitmap> picture;
	};

	explicit LookPainters(const std::string& folder);  // of those kept from earlier
	~LookPainters();                                   // waits for those who are at it

	// All that a drawing lacks; what none lacks any more can wait. True when something is seen for the first time.
	bool order(std::vector<LookOrder> lacking);
	// Until all that is seen in that drawing is there, but no longer than that.
	void wait(double seconds);
	// Finished ones, of about that many pixels together.
	std::vector<Painted> take(int pixels);

private:
	struct Job {
		LookOrder order;
		uint64_t drawing = 0, number = 0;  // the last drawing that lacked it; its turn
		enum { Waiting, Begun, Done } state = Waiting;
		std::shared_ptr<const Bitmap> picture {};

		auto turn() const {  // the least comes first
			float size = order.size.x * order.size.y * order.sharp * order.sharp;
			return std::tuple(-int64_t(drawing), !order.isSeen, order.isSeen ? size : 0, number);
		}
	};
	using Jobs = std::unordered_map<std::string, Job>;
	void work();
	Jobs::iterator next();
	void carryOut(Jobs::iterator job, std::unique_lock<std::mutex>& hold);
	bool clearUp(std::unique_lock<std::mutex>& hold);

	LookFolder kept;
	std::mutex guard;
	std::condition_variable ordered, finished;
	Jobs jobs;
	// Pictures that were taken. They are freed here: the frame would wait for memory that belongs to another thread.
	std::vector<std::shared_ptr<const Bitmap>> taken;
	uint64_t drawing = 0, count = 0;
	bool isEnding = false;
	std::vector<std::thread> threads;
};
