/*
 * Drives the game frame by frame: step() moves the time on, then runs phase hooks, component
 * callbacks, routines and delayed calls in a fixed order, and lets bury() free the dead objects
 * last. Components take part through slots in call lists, routines through one task list that
 * advance() resumes and runRoutines() sweeps. Callbacks may change these lists while they are
 * being walked, so loops go by index, removals leave holes or flags, and the real clearing waits
 * for a later pass.
 */
#include "engine/core/app.h"

#include <algorithm>
#include <stdexcept>

namespace {
App* current = nullptr;
}

App::App() : tree(std::make_unique<Object>("root")) {
	if (current) throw std::logic_error("one App at a time");
	current = this;
	tree->isRoot = true;
	tree->refreshActivity();
}

App::~App() {
	// Callbacks of the dying tree can still reach instance() and the engine parts, so both outlive
	// it and current is cleared last.
	tree->tearDown();
	bury();
	for (auto task : tasks) task.destroy();
	tasks.clear();
	tree.reset();
	engineParts.clear();
	current = nullptr;
}

App& App::instance() {
	if (!current) throw std::logic_error("no App is running");
	return *current;
}

bool App::exists() {
	return current;
}

// --- the frame ---

void App::step(double dt) {
	Clock::advance(dt);
	delta = dt;
	now += dt;
	++frames;

	hooks(Phase::Inbox);
	hooks(Phase::Input);
	runStarts();
	physicsDebt = std::min(physicsDebt + delta, 0.2);  // after a long pause the fight doesn't race to catch up
	// At most ten steps run in one frame. With frames of 0.05 s the first runs two steps and keeps
	// 0.01, the next has 0.06 and runs three. The 1e-9 keeps a rounding error from putting off a
	// step.
	while (physicsDebt >= physicsStep - 1e-9) {
		physicsDebt -= physicsStep;
		hooks(Phase::Physics);
		call(fixedUpdates, &Component::fixedSlot, &Component::FixedUpdate, "FixedUpdate");
		hooks(Phase::Contacts);
	}
	runStarts();
	hooks(Phase::Update);
	call(updates, &Component::updateSlot, &Component::Update, "Update");
	hooks(Phase::Routines);
	runRoutines();
	runDelayed();
	hooks(Phase::Tweens);
	hooks(Phase::Animators);
	call(lateUpdates, &Component::lateSlot, &Component::LateUpdate, "LateUpdate");
	hooks(Phase::Draw);
	bury();
}

void App::run(double seconds, double dt) {
	for (double left = seconds; left > dt / 2; left -= dt) step(dt);
}

void App::onPhase(Phase phase, std::function<void()> run) {
	phaseHooks[size_t(phase)].push_back(std::move(run));
}

void App::hooks(Phase phase) {
	auto& list = phaseHooks[size_t(phase)];
	for (size_t i = 0; i < list.size(); ++i) guarded("frame", [&] { list[i](); });
}

void App::runStarts() {
	// Entries that a Start appends are handled in the same pass. Dead or switched-off ones are
	// dropped; call() starts a late one before its first frame callback.
	for (size_t i = 0; i < starts.size(); ++i) {
		Component* c = starts[i].get();
		if (c && !c->started && c->running) start(*c);
	}
	starts.clear();
}

void App::start(Component& c) {
	c.started = true;
	if (c.type->hasStart) guarded(c.className(), [&] { c.Start(); });
}

void App::call(CallList& list, int Component::*slot, void (Component::*method)(), std::string_view what) {
	list.compact(slot);
	// Components enabled during the loop join in the next frame.
	for (size_t i = 0, count = list.items.size(); i < count; ++i) {
		Component* c = list.items[i];
		if (!c) continue;
		if (!c->started) [[unlikely]] {  // enabled earlier in this frame
			start(*c);
			if (list.items[i] != c) continue;
		}
		try {
			(c->*method)();
		} catch (...) {
			logCaught(fmt::format("{}.{}", c->className(), what));
		}
	}
}

int App::CallList::add(Component* c) {
	items.push_back(c);
	return int(items.size()) - 1;
}

void App::CallList::remove(int& slot) {
	if (slot < 0) return;
	// Erasing would shift the slots of later components and upset a call() loop in progress, so
	// the hole waits for compact().
	items[size_t(slot)] = nullptr;
	holes = true;
	slot = -1;
}

void App::CallList::compact(int Component::*slot) {
	if (!holes) return;
	holes = false;
	size_t kept = 0;
	for (Component* c : items)
		if (c) {
			// [A, null, C] becomes [A, C] and C's slot goes from 2 to 1, so a later remove() still
			// hits the right entry.
			c->*slot = int(kept);
			items[kept++] = c;
		}
	items.resize(kept);
}

void App::bury() {
	// Objects that reach the graveyard during a teardown are taken in the next round. Each batch
	// stays in memory until its delayed calls are dropped, since that check still reads the
	// objects.
	while (!graveyard.empty() || !removedParts.empty()) {
		auto dead = std::move(graveyard);
		graveyard.clear();
		for (auto& o : dead) o->tearDown();
		auto forget = [](auto& forget, Object& o) -> void {
			o.expireRefs();
			for (auto& c : o.parts) c->expireRefs();
			for (auto& k : o.kids) forget(forget, *k);
		};
		for (auto& o : dead) forget(forget, *o);
		std::erase_if(delayed, [&](auto& d) { return !d.object || d.object->finished; });
		removedParts.clear();
	}
}

void App::pause(bool background) {
	std::vector<Component*> all;
	tree->collect<Component>(all);
	for (Component* c : all)
		if (c->running) guarded(c->className(), [&] { c->OnAppPause(background); });
}

// --- finding ---

std::vector<Object*> App::findAllByTag(std::string_view tag) {
	std::vector<Object*> out;
	if (auto found = tagged.find(std::string(tag)); found != tagged.end())
		for (Object* o : found->second)
			if (!o->doomed) out.push_back(o);
	return out;
}

Object* App::findByTag(std::string_view tag) {
	auto all = findAllByTag(tag);
	return all.empty() ? nullptr : all[0];
}

Object* App::findByName(std::string_view name) {
	auto search = [&](auto& search, Object& o) -> Object* {
		if (!o.activeTree) return nullptr;
		if (o.label == name) return &o;
		for (auto& k : o.kids)
			if (Object* found = search(search, *k)) return found;
		return nullptr;
	};
	return search(search, *tree);
}

// --- routines and delayed calls ---

RoutineId App::startRoutine(Component& host, Routine routine, std::string_view name, const Trackable* by) {
	if (!host.object().isActiveInTree()) {
		logWarning("{}: a routine can't run on a hidden object", host.className());
		return 0;
	}
	auto task = routine.release();
	if (!task) return 0;
	auto& p = task.promise();
	RoutineId id = p.id = nextId++;
	p.host = &host;
	p.name = name;
	p.by = by;
	++host.routines;
	// Listed before its first stretch runs, so that code inside it can already find and stop it.
	// It may be finished by the time the id is returned.
	tasks.push_back(task);
	advance(task);
	return id;
}

// Runs a routine on from its wait to the next one, or to its end. An awaited inner routine goes first.
void App::advance(Routine::Handle task) {
	// If A awaits B, the walk finds B with A as parent. When B ends, A's link is cleared and the
	// loop resumes A at once, without losing a frame.
	auto& top = task.promise();
	// Keeps runRoutines() from resuming or destroying a routine that is still on the call stack.
	top.busy = true;
	for (;;) {
		Routine::Handle parent = nullptr, inner = task;
		while (inner.promise().awaited) {
			parent = inner;
			inner = inner.promise().awaited;
		}
		// A used wait must not be asked again; with none set, runRoutines() takes the routine as
		// due.
		inner.promise().wait = nullptr;
		inner.resume();
		if (!inner.done()) {
			if (inner.promise().awaited && !top.stopped) continue;  // it began to await another one, which runs at once
			break;
		}
		if (!parent) {
			top.stopped = true;
			if (top.failure)
				guarded(top.host ? top.host->className() : "routine", [&] { std::rethrow_exception(top.failure); });
			break;
		}
		parent.promise().awaited = nullptr;  // and go on with the one that waited for it
		if (top.stopped) break;
	}
	top.busy = false;
}

void App::runRoutines() {
	// Routines started during this pass have already run to their first wait, so the fixed count
	// leaves them for the next frame.
	for (size_t i = 0, count = tasks.size(); i < count; ++i) {
		auto task = tasks[i];
		auto& p = task.promise();
		if (p.stopped || p.busy) continue;
		auto inner = task;
		while (inner.promise().awaited) inner = inner.promise().awaited;
		bool due = false;
		try {
			due = !inner.promise().wait || inner.promise().wait->due();
		} catch (...) {
			logCaught(p.host->className());
			p.stopped = true;
		}
		if (due && !p.stopped) advance(task);
	}
	// Stopped routines are destroyed here and not at the stop itself, because a routine may stop
	// itself while it runs.
	size_t kept = 0;
	for (size_t i = 0; i < tasks.size(); ++i) {
		auto task = tasks[i];
		auto& p = task.promise();
		if (!p.stopped || p.busy) {
			tasks[kept++] = task;
			continue;
		}
		if (p.host) --p.host->routines;
		task.destroy();
	}
	tasks.resize(kept);
}

void App::endRoutinesOf(Component& host) {
	for (auto task : tasks)
		if (auto& p = task.promise(); p.host == &host) {
			p.stopped = true;
			p.host = nullptr;  // it may be gone before the scheduler sweeps
		}
	host.routines = 0;
}

void App::stopRoutine(RoutineId id) {
	for (auto task : tasks)
		if (task.promise().id == id) task.promise().stopped = true;
}

void App::stopRoutinesOf(const Trackable& starter) {
	for (auto task : tasks)
		if (task.promise().by == &starter) task.promise().stopped = true;
}

bool App::isRoutineRunning(RoutineId id) const {
	for (auto task : tasks)
		if (task.promise().id == id) return !task.promise().stopped;
	return false;
}

void App::runDelayed() {
	auto due = [&](auto& d) { return d.object && d.due <= now + 1e-9; };
	// Due calls move to a list of their own, so that one which schedules another doesn't disturb
	// the loop; the new one waits for a later frame. Equal times keep their order.
	for (auto& d : delayed)
		if (due(d)) ringing.push_back(std::move(d)), d.object = nullptr;
	std::erase_if(delayed, [](auto& d) { return !d.object; });
	std::stable_sort(ringing.begin(), ringing.end(), [](auto& a, auto& b) { return a.due < b.due; });
	for (auto& d : ringing)
		if (d.object && !d.object->doomed) guarded(d.object->name(), [&] { d.run(); });
	ringing.clear();
}

// --- waits ---

bool Routine::await_suspend(Handle outer) {
	// Only links the two; advance() sees the link and resumes the inner one in the same call.
	outer.promise().awaited = handle;
	return true;
}

namespace routine_detail {
bool NextFrame::due() {
	return App::instance().frame() > from;
}
bool GameTime::due() {
	return App::instance().time() >= until - 1e-9;
}
bool RealTime::due() {
	return Clock::realSeconds() >= until;
}
double realNow() {
	return Clock::realSeconds();
}
}  // namespace routine_detail

routine_detail::NextFrame nextFrame() {
	routine_detail::NextFrame wait;
	wait.from = App::instance().frame();
	return wait;
}

routine_detail::GameTime seconds(double time) {
	routine_detail::GameTime wait;
	// seconds(0) begun in Update is already due in the same frame's Routines phase, unlike
	// nextFrame().
	wait.until = App::instance().time() + time;
	return wait;
}

routine_detail::RealTime realSeconds(double time) {
	routine_detail::RealTime wait;
	wait.until = Clock::realSeconds() + time;
	return wait;
}
