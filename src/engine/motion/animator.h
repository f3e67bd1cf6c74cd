#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/core/component.h"

// One state of an animation: how long it takes, what it calls on the way, where it goes from there. Templates
// write these as small tables; an attack's length is game logic, so all of it runs without a display.
struct AnimationState {
	struct Event {
		float at;			 // seconds from the state's start
		std::string method;	 // told to onEvent
	};
	struct Transition {
		std::string to;
		std::string parameter;	// empty: when the state has played out
		int value = 1;			// what the parameter must be; triggers count as 1 and are used up
		bool atEnd = false;		// also wait until the state has played out
	};
	// Moves a widget below the animator between keys: "x", "y", "scale", "rotation", "alpha", "active", "fill".
	struct Track {
		std::string path, property;
		std::vector<std::pair<float, float>> keys;	// seconds, value
	};
	std::string name;
	float length = 1;
	bool loop = false;
	std::vector<Event> events;
	std::vector<Transition> transitions;
	std::vector<Track> tracks;
};

struct AnimationTable : Asset {
	std::vector<AnimationState> states;	 // the first is the default
};

// Plays an animation table on its object. A hidden object rewinds to the default state.
class Animator : public Component {
public:
	Signal<std::string_view> onStateExit;  // the state left
	Signal<std::string_view> onEvent;

	void setTable(AssetPtr<AnimationTable> table);
	void play(std::string_view state);
	std::string_view state() const;
	bool isIn(std::string_view name) const { return state() == name; }
	// Times the state has played: 0.5 is half way; 1 or more when it has played out.
	float normalizedTime() const;
	float stateLength() const;

	void setBool(std::string_view name, bool value) { setInt(name, value); }
	void setInt(std::string_view name, int value);
	int getInt(std::string_view name) const;
	void setTrigger(std::string_view name);
	void setSpeed(float factor) { speed = factor; }
	float getSpeed() const { return speed; }

	FIELDS(Animator, Component, table, speed)

private:
	friend class Animators;
	struct Parameter {
		std::string name;
		int value = 0;
		bool trigger = false;
	};
	void OnEnable() override;
	void OnDisable() override;
	void advance(float seconds);
	void enter(size_t state);

	AssetPtr<AnimationTable> table;
	float speed = 1;
	size_t now = 0;
	float passed = 0;
	size_t nextEvent = 0;
	std::vector<Parameter> parameters;
};
