#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/component.h"
#include "engine/core/object.h"

// The steps of a frame, in order. Parts of the engine and the network inbox hook themselves in; game code uses
// component callbacks, routines and delayed calls instead.
enum class Phase { Inbox, Input, Physics, Contacts, Update, Routines, Tweens, Animators, LateUpdate, Draw, Count };

// The running game: the tree's root, time, and the frame. One exists at a time; tests make their own.
class App {
public:
	static constexpr double physicsStep = 0.02;

	App();
	~App();
	static App& instance();
	static bool exists();

	Object& root() { return *tree; }
	// Exactly one frame of that many seconds. Drawing is a hook of its own, so a test that adds none draws nothing.
	void step(double dt);
	void run(double seconds, double dt = 1 / 60.0);  // frames until that much time has passed: for tests

	double time() const { return now; }  // game seconds since the start
	float deltaTime() const { return float(delta); }
	uint64_t frame() const { return frames; }

	void onPhase(Phase phase, std::function<void()> run);
	// A part of the engine that belongs to one running game: tweens, animators, contacts. Made from the App on
	// first use, when it hooks itself into the frame; gone with the App, after the tree.
	template <class T>
	T& part() {
		static const size_t index = partTypes++;
		if (index >= engineParts.size()) engineParts.resize(index + 1);
		if (!engineParts[index]) engineParts[index] = std::make_shared<T>(*this);
		return *static_cast<T*>(engineParts[index].get());
	}
	Object* findByTag(std::string_view tag);  // the first active one
	std::vector<Object*> findAllByTag(std::string_view tag);
	Object* findByName(std::string_view name);  // active ones only, anywhere in the tree

	void stopRoutine(RoutineId id);
	void stopRoutinesOf(const Trackable& starter);  // those started with `by`
	bool isRoutineRunning(RoutineId id) const;

	void pause(bool background);  // tells every component
	void quit() { quitting = true; }
	bool isQuitting() const { return quitting; }

private:
	friend class Object;
	friend class Component;

	struct Delayed {
		uint64_t id;
		double due;
		Object* object;
		std::function<void()> run;
	};
	// Components with one frame callback, in the order they were enabled. A disabled one leaves a hole.
	struct CallList {
		std::vector<Component*> items;
		bool holes = false;
		int add(Component* c);
		void remove(int& slot);
		void compact(int Component::*slot);
	};

	void call(CallList& list, int Component::*slot, void (Component::*method)(), std::string_view what);
	void runStarts();
	static void start(Component& c);
	void runRoutines();
	void runDelayed();
	void advance(Routine::Handle task);
	void endRoutinesOf(Component& host);
	void bury();
	void hooks(Phase phase);
	RoutineId startRoutine(Component& host, Routine routine, std::string_view name, const Trackable* by);

	static inline size_t partTypes = 0;
	std::vector<std::shared_ptr<void>> engineParts;
	std::unique_ptr<Object> tree;
	std::vector<std::unique_ptr<Object>> graveyard;
	std::vector<std::unique_ptr<Component>> removedParts;
	std::array<std::deque<std::function<void()>>, size_t(Phase::Count)> phaseHooks;  // they stay put while one is added
	CallList updates, fixedUpdates, lateUpdates;
	std::vector<Ref<Component>> starts;
	std::vector<Routine::Handle> tasks;
	std::vector<Delayed> delayed, ringing;  // waiting; due in this frame
	std::unordered_map<std::string, std::vector<Object*>> tagged;
	double now = 0, delta = 0, physicsDebt = 0;
	uint64_t frames = 0, nextId = 1;
	bool quitting = false;
};
