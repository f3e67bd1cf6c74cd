#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/delegate.h"
#include "engine/core/record.h"
#include "engine/core/ref.h"
#include "engine/core/routine.h"

class Object;

// Behaviour attached to an object. Override the callbacks you need; the others cost nothing.
//
// A component that templates fill or that copies must keep names its fields with FIELDS(Self, Base, ...).
// It must be the first base of a class that has several.
class Component : public Trackable {
public:
	static const RecordType& recordType() { return NoBase::recordType(); }

	~Component() override;
	Component& operator=(const Component&) = delete;

	Object& object() const { return *owner; }

	// Only enabled components of objects that are active in the tree get callbacks.
	bool isEnabled() const { return enabled; }
	void setEnabled(bool on);
	bool isRunning() const { return running; }

	// Starts a routine on this component and runs it up to its first wait. The name serves stopRoutine;
	// pass a literal. The owner serves App::stopRoutinesOf when the host isn't the one who started it.
	RoutineId start(Routine routine, std::string_view name = {}, const Trackable* by = nullptr);
	void stopRoutine(RoutineId id);
	void stopRoutine(std::string_view name);  // all of this component's with that name
	void stopRoutines();

	// Class name it was added by, for logs and scripts.
	std::string_view className() const;

protected:
	Component() = default;
	Component(const Component&) = default;

	virtual void Awake() {}  // once, inside add<T>() or at first activation; the parent is set
	virtual void OnEnable() {}
	virtual void Start() {}        // once, before the first frame callback
	virtual void FixedUpdate() {}  // every physics step of 0.02 s
	virtual void Update() {}
	virtual void LateUpdate() {}
	virtual void OnDisable() {}
	virtual void OnHide() {}  // its object is no longer active in the tree; also told while switched off itself
	virtual void OnDestroy() {}
	// Fields were written by a template, a copy or a script: recompute what follows from them.
	virtual void OnFieldsSet() {}
	// The app went to the background, or came back.
	virtual void OnAppPause(bool paused) { (void)paused; }

private:
	friend class Object;
	friend class App;
	friend struct ComponentClass;

	Object* owner = nullptr;
	const struct ComponentClass* type = nullptr;
	bool enabled = true, awake = false, running = false, started = false;
	int updateSlot = -1, fixedSlot = -1, lateSlot = -1;
	int routines = 0;  // how many run on it
};

// What the tree needs to know of a component class: how to make one, its fields, which frame callbacks it has.
struct ComponentClass {
	std::string_view name;
	std::unique_ptr<Component> (*make)() = nullptr;
	const RecordType* record = nullptr;
	bool hasStart = false, hasUpdate = false, hasFixedUpdate = false, hasLateUpdate = false;

	template <class T>
	static const ComponentClass& of();

	// Classes that templates and scripts add by name. Each folder registers its own from one function.
	template <class T>
	static void registerAs(std::string_view name) {
		add(name, of<T>());
	}
	static const ComponentClass* find(std::string_view name);
	static const ComponentClass& ofObject(const Component& c) { return *c.type; }

	// For the template reader and scripts.
	static void fieldsSet(Component& c) { c.OnFieldsSet(); }
	static const ComponentClass* typeOf(const Component& c) { return c.type; }  // none inside its constructor

private:
	static void add(std::string_view name, const ComponentClass& type);
};

#define REGISTER_COMPONENT(Class) ComponentClass::registerAs<Class>(#Class)

namespace component_detail {
// Tells which frame callbacks a class has of its own. Deriving makes protected ones nameable; a private
// override can't be named, so it counts too.
template <class T>
struct Callbacks : T {
	using Plain = void (Component::*)();
	static consteval bool start() {
		return !requires {
			requires std::is_same_v<decltype(&Callbacks::Start), Plain>;
		};
	}
	static consteval bool update() {
		return !requires {
			requires std::is_same_v<decltype(&Callbacks::Update), Plain>;
		};
	}
	static consteval bool fixedUpdate() {
		return !requires {
			requires std::is_same_v<decltype(&Callbacks::FixedUpdate), Plain>;
		};
	}
	static consteval bool lateUpdate() {
		return !requires {
			requires std::is_same_v<decltype(&Callbacks::LateUpdate), Plain>;
		};
	}
};
// "Text" out of what the compiler says of a function template's argument.
constexpr std::string_view classNameIn(std::string_view pretty) {
	size_t from = pretty.find("T = ") + 4;
	size_t to = pretty.find_first_of(";]", from);
	return pretty.substr(from, to - from);
}
template <class T>
constexpr std::string_view nameOf() {
	return classNameIn(__PRETTY_FUNCTION__);
}
}  // namespace component_detail

template <class T>
const ComponentClass& ComponentClass::of() {
	static_assert(std::is_base_of_v<Component, T>);
	static const ComponentClass type = [] {
		using Has = component_detail::Callbacks<T>;
		ComponentClass c;
		c.name = component_detail::nameOf<T>();
		if constexpr (std::is_default_constructible_v<T>)
			c.make = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
		c.record = &T::recordType();
		c.hasStart = Has::start();
		c.hasUpdate = Has::update();
		c.hasFixedUpdate = Has::fixedUpdate();
		c.hasLateUpdate = Has::lateUpdate();
		return c;
	}();
	return type;
}
