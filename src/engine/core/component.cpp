/*
 * Lets a component be switched on or off and manage its routines through the running App, and
 * keeps the table that finds component classes by name.
 */
#include "engine/core/component.h"

#include <map>

#include "engine/core/app.h"
#include "engine/core/object.h"

Component::~Component() = default;

void Component::setEnabled(bool on) {
	if (enabled == on) return;
	enabled = on;
	// On an object that is hidden or not set yet, only the flag changes.
	if (!owner || !owner->isActiveInTree()) return;
	if (on)
		owner->wake(*this);
	else
		owner->sleep(*this);
}

std::string_view Component::className() const {
	return type ? type->name : std::string_view();
}

RoutineId Component::start(Routine routine, std::string_view name, const Trackable* by) {
	return App::instance().startRoutine(*this, std::move(routine), name, by);
}

void Component::stopRoutine(RoutineId id) {
	App::instance().stopRoutine(id);
}

void Component::stopRoutine(std::string_view name) {
	// Only flagged here; runRoutines() destroys them later and counts the host down.
	for (auto task : App::instance().tasks)
		if (auto& p = task.promise(); p.host == this && p.name == name) p.stopped = true;
}

void Component::stopRoutines() {
	App::instance().endRoutinesOf(*this);
}

namespace {
std::map<std::string, const ComponentClass*, std::less<>>& registry() {
	// Made on first use, so registering works however early it happens.
	static std::map<std::string, const ComponentClass*, std::less<>> all;
	return all;
}
}  // namespace

void ComponentClass::add(std::string_view name, const ComponentClass& type) {
	// A name registered again replaces the earlier class.
	registry()[std::string(name)] = &type;
}

const ComponentClass* ComponentClass::find(std::string_view name) {
	auto found = registry().find(name);
	return found == registry().end() ? nullptr : found->second;
}
