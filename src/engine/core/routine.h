#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <string_view>
#include <utility>

#include "engine/core/ref.h"

class Component;

// What a routine waits for; the scheduler asks it once a frame, when due routines run.
struct Wait {
	virtual bool due() = 0;

protected:
	~Wait() = default;
};

// Work that spans frames:
//
//	Routine CountDown::Tick() { for (;;) { ...; co_await seconds(1); } }
//	start(Tick());
//
// Starting runs it up to its first wait. It ends with its host component: when that is destroyed or its
// object hidden. A routine may also be awaited by another one (`co_await Tick();`), which then owns it.
class [[nodiscard]] Routine {
public:
	struct promise_type {
		Wait* wait = nullptr;
		std::coroutine_handle<promise_type> awaited;  // the inner routine this one waits for
		std::exception_ptr failure;

		// The scheduler's notes on a started routine. They live here so that starting one allocates only once.
		uint64_t id = 0;
		Component* host = nullptr;
		std::string_view name;
		const Trackable* by = nullptr;
		bool stopped = false, busy = false;

		Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
		std::suspend_always initial_suspend() noexcept { return {}; }
		std::suspend_always final_suspend() noexcept { return {}; }
		void return_void() {}
		void unhandled_exception() { failure = std::current_exception(); }
	};
	using Handle = std::coroutine_handle<promise_type>;

	Routine(Routine&& o) noexcept : handle(std::exchange(o.handle, nullptr)) {}
	Routine& operator=(Routine&& o) noexcept {
		std::swap(handle, o.handle);
		return *this;
	}
	~Routine() {
		if (handle) handle.destroy();
	}
	Handle release() { return std::exchange(handle, nullptr); }

	// Awaiting a routine inside another.
	bool await_ready() const { return !handle || handle.done(); }
	bool await_suspend(Handle outer);
	void await_resume() const {
		if (handle && handle.promise().failure) std::rethrow_exception(handle.promise().failure);
	}

private:
	explicit Routine(Handle h) : handle(h) {}
	Handle handle;
};

// Names a started routine. 0 is none; a handle of a finished one is harmless.
using RoutineId = uint64_t;

namespace routine_detail {
struct Suspend : Wait {
	bool await_ready() const { return false; }
	void await_suspend(Routine::Handle h) { h.promise().wait = this; }
	void await_resume() const {}
};
struct NextFrame : Suspend {
	uint64_t from = 0;
	bool due() override;
};
struct GameTime : Suspend {
	double until;
	bool due() override;
};
struct RealTime : Suspend {
	double until;
	bool due() override;
};
template <class F>
struct Condition : Wait {
	F test;
	double limit;  // real time; the wait gives up then
	bool met = false;
	Condition(F f, double limit) : test(std::move(f)), limit(limit) {}
	bool await_ready() { return met = test(); }
	void await_suspend(Routine::Handle h) { h.promise().wait = this; }
	bool await_resume() const { return met; }
	bool due() override;
};
double realNow();
template <class F>
bool Condition<F>::due() {
	return (met = test()) || realNow() >= limit;
}
}  // namespace routine_detail

routine_detail::NextFrame nextFrame();
// Game seconds; they stop while the game's time stands still.
routine_detail::GameTime seconds(double time);
routine_detail::RealTime realSeconds(double time);
// Waits until the condition holds and answers true, or gives up after `limit` real seconds and answers false.
template <class F>
routine_detail::Condition<F> until(F condition, double limit = 1e18) {
	return {std::move(condition), routine_detail::realNow() + limit};
}
