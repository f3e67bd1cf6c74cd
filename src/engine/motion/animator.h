#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/core/component.h"

// One state of an animation: how long it takes, what it calls on the way, where it goes from there. Templates
// write these as small tables; an attack's length is game logic, so all of it runs without a display.
//
// A state named "any" is never played: its transitions hold in every other state, and come first.
struct AnimationState {
	struct Event {
		float at;            // seconds from the state's start
		std::string method;  // told to onEvent; "Class.Method" is also called, on the object or above it
	};
	struct Transition {
		std::string to;
		std::string parameter;  // empty: when the state has played out
		int value = 1;          // what the parameter must be; triggers count as 1 and are used up
		bool atEnd = false;     // also wait until the state has played out
	};
	// Moves a widget below the animator between keys: "x", "y", "scale", "wide", "high" (the scale of one
	// direction), "rotation", "alpha", "active", "fill".
	// A widget returns to its own value in states that don't move it.
	struct Track {
		std::string path, property;
		std::vector<std::pair<float, float>> keys;  // seconds, value; in order of time
	};
	std::string name;
	float length = 1;
	bool loop = false;
	std::vector<Event> events;  // in order of time
	std::vector<Transition> transitions;
	std::vector<Track> tracks;
};

struct AnimationTable : Asset {
	std::vector<AnimationState> states;  // the first is the default
};

// Plays an animation table on its object. Switched off it stands still; a hidden object rewinds to the default
// state and forgets its parameters.
class Animator : public Component {
public:
	Signal<std::string_view> onStateExit;  // the state left, when the next one has begun
	Signal<std::string_view> onEvent;

	void setTable(AssetPtr<AnimationTable> table);
	void play(std::string_view state);  // from its start
	std::string_view state() const;
	bool isIn(std::string_view name) const { return state() == name; }
	// Times the state has played: 0.5 is half way; 1 or more when it has played out.
	float normalizedTime() const;

	// Parameters take effect when the frame comes to the animators.
	void setBool(std::string_view name, bool value) { setInt(name, value); }
	bool getBool(std::string_view name) const { return getInt(name) != 0; }
	void setInt(std::string_view name, int value) { set(name, value, false); }
	int getInt(std::string_view name) const;
	void setTrigger(std::string_view name) { set(name, 1, true); }
	void resetTrigger(std::string_view name) { setInt(name, 0); }
	void setSpeed(float factor) { speed = factor; }  // 0 stands still
	float getSpeed() const { return speed; }

	FIELDS(Animator, Component, table, speed)

private:
	friend class Animators;
	struct Parameter {
		std::string name;
		int value = 0;
		bool trigger = false;
	};
	// A property that some state moves.
	struct Channel {
		const AnimationState::Track* named;  // by the first track that does
		const AnimationState::Track* track;  // of the present state; none when that leaves it alone
		Ref<Object> target;
		float own;  // its value when no state moves it
	};
	using Transition = AnimationState::Transition;

	void OnEnable() override;
	void OnHide() override;
	Parameter* find(std::string_view name);
	void set(std::string_view name, int value, bool trigger);
	const AnimationState* current() const;
	void advance(double seconds);
	bool fireEvents(const AnimationState& state, double until);
	const Transition* dueTransition(const AnimationState& state, bool ended);
	bool holds(const Transition& transition, bool ended);
	void begin(size_t state);
	void enter(std::string_view name);
	void findChannels();
	void bindTracks();
	void show();
	void pose();

	AssetPtr<AnimationTable> table;
	float speed = 1;
	size_t now = 0;
	double passed = 0, runStart = 0;  // seconds in the state; when its present run began
	size_t nextEvent = 0;
	unsigned entries = 0;  // counts the states entered
	uint64_t fresh = 0;    // the frame it began in, which doesn't count
	bool listed = false;
	std::vector<Parameter> parameters;
	std::vector<Channel> channels;
};
