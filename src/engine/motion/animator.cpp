/*
 * Runs state machines that move widgets on a clock. Once a frame the Animators part hands each
 * listed, running animator the time gone by; advance() fires the events passed on the way, takes
 * the transitions due, and pose() writes the keyed values into the widgets. A state is entered
 * through begin(), which resets the clock and shows the new state's tracks. Events, signals and
 * property setters can call back into an animator, so tables are held and entries counted across
 * such calls.
 */
#include "engine/motion/animator.h"

#include "engine/canvas/graphic.h"
#include "engine/core/app.h"
#include "engine/core/patch.h"

// The animators of the running game that are shown and switched on.
class Animators {
public:
	explicit Animators(App& app) : app(app) {
		app.onPhase(Phase::Animators, [this] { advance(); });
	}

	void add(Animator& a) {
		// Set even when it is already listed, so that one switched off and on again also gets 0
		// seconds in this frame.
		a.fresh = app.frame();
		if (std::exchange(a.listed, true)) return;
		list.emplace_back(a);
	}

private:
	void advance() {
		// By index and up to the old count, since a callback may add animators and make the list
		// grow; those wait for the next frame.
		for (size_t i = 0, count = list.size(); i < count; ++i) {
			Animator* a = list[i].get();
			if (!a || !a->isRunning()) continue;
			guarded("animator", [&] { a->advance(a->fresh == app.frame() ? 0 : app.deltaTime()); });
		}
		std::erase_if(list, [](auto& a) {
			if (a && a->isRunning()) return false;
			if (a) a->listed = false;
			return true;
		});
	}

	App& app;
	std::vector<Ref<Animator>> list;
};

// --- what tracks move ---

namespace {
struct Property {
	std::string_view name;
	float (*get)(Object& o);
	void (*set)(Object& o, float value);
	bool jumps = false;  // takes each key's value as it comes, nothing in between
};

const Property properties[] = {
    {"x", [](Object& o) { return o.position().x; },
     [](Object& o, float v) {
	     o.setPosition({v, o.position().y});
     }},
    {"y", [](Object& o) { return o.position().y; },
     [](Object& o, float v) {
	     o.setPosition({o.position().x, v});
     }},
    {"scale", [](Object& o) { return o.scale().x; }, [](Object& o, float v) { o.setScale(v); }},
    {"wide", [](Object& o) { return o.scale().x; },
     [](Object& o, float v) {
	     o.setScale({v, o.scale().y});
     }},
    {"high", [](Object& o) { return o.scale().y; },
     [](Object& o, float v) {
	     o.setScale({o.scale().x, v});
     }},
    {"rotation", [](Object& o) { return o.rotation(); }, [](Object& o, float v) { o.setRotation(v); }},
    {"active", [](Object& o) { return float(o.isActive()); }, [](Object& o, float v) { o.setActive(v > .5f); }, true},
    {"alpha",
     [](Object& o) {
	     auto* g = o.get<Graphic>();
	     return g ? g->alpha() : 1;
     },
     [](Object& o, float v) {
	     if (auto* g = o.get<Graphic>()) g->setAlpha(v);
     }},
    {"fill",
     [](Object& o) {
	     auto* i = o.get<Image>();
	     return i ? i->fillAmount() : 1;
     },
     [](Object& o, float v) {
	     if (auto* i = o.get<Image>()) i->setFillAmount(v);
     }},
};

// Null for an unknown name. findChannels() drops such tracks, so bindTracks() and pose() use the
// result unchecked.
const Property* findProperty(std::string_view name) {
	for (auto& p : properties)
		if (p.name == name) return &p;
	return nullptr;
}

// The keys must not be empty. Before the first key its value holds, after the last key the last
// value. With keys (0, 10) and (2, 30), time 0.5 gives 10 + 20 * 0.5 / 2 = 15, or 10 for a
// property that jumps. The next key lies after `time`, so the divisor stays above zero even when
// two keys share a time.
float valueAt(const AnimationState::Track& track, float time, bool jumps) {
	auto& keys = track.keys;
	size_t next = 0;
	while (next < keys.size() && keys[next].first <= time) ++next;
	if (next == 0) return keys.front().second;
	auto [from, value] = keys[next - 1];
	if (jumps || next == keys.size()) return value;
	return value + (keys[next].second - value) * (time - from) / (keys[next].first - from);
}
}  // namespace

void Animator::findChannels() {
	channels.clear();
	for (auto& s : table->states)
		for (auto& t : s.tracks) {
			bool known = std::any_of(channels.begin(), channels.end(), [&](auto& c) {
				return c.named->path == t.path && c.named->property == t.property;
			});
			if (known || t.keys.empty()) continue;
			if (findProperty(t.property))
				channels.push_back({&t, nullptr, nullptr, 0});
			else
				logError("{}: an animation can't move \"{}\"", object().path(), t.property);
		}
}

// Finds what the present state moves, and gives back what it doesn't.
void Animator::bindTracks() {
	for (auto& c : channels) {
		auto* property = findProperty(c.named->property);
		if (!c.target) c.target = object().find(c.named->path);
		if (!c.target) continue;
		auto before = std::exchange(c.track, nullptr);
		for (auto& t : current()->tracks)
			if (t.path == c.named->path && t.property == c.named->property && !t.keys.empty()) c.track = &t;
		// Read only when a track takes over from none. Between two states that both move the
		// property, this would pick up the animation's value instead.
		if (!before && c.track) c.own = property->get(*c.target);
		if (before && !c.track) property->set(*c.target, c.own);
	}
}

void Animator::show() {
	if (!isRunning() || !current()) return;
	if (channels.empty()) findChannels();
	bindTracks();
	pose();
}

void Animator::pose() {
	float time = float(passed - runStart);
	// By index: hiding something may lead anywhere, even to another table.
	for (size_t i = 0; i < channels.size(); ++i) {
		auto& c = channels[i];
		if (!c.track || !c.target) continue;
		auto* property = findProperty(c.track->property);
		property->set(*c.target, valueAt(*c.track, time, property->jumps));
	}
}

// --- states ---

const AnimationState* Animator::current() const {
	return table && now < table->states.size() ? &table->states[now] : nullptr;
}

void Animator::setTable(AssetPtr<AnimationTable> next) {
	table = std::move(next);
	// Channels point into the old table's tracks, so they must go before begin() binds again.
	channels.clear();
	begin(0);
}

std::string_view Animator::state() const {
	return current() ? std::string_view(current()->name) : std::string_view();
}

float Animator::normalizedTime() const {
	// Loops add up, since they don't reset `passed`: 5 seconds into a state of length 2 gives 2.5.
	return current() ? float(passed / std::max(current()->length, 1e-3f)) : 0;
}

void Animator::OnEnable() {
	App::instance().part<Animators>().add(*this);
	show();
}

void Animator::OnHide() {
	parameters.clear();
	begin(0);
}

void Animator::begin(size_t state) {
	now = state;
	passed = runStart = 0;
	nextEvent = 0;
	// Counted also when the same state is entered again, which fireEvents() couldn't tell from
	// `now`.
	++entries;
	show();
}

void Animator::enter(std::string_view name) {
	auto& all = table->states;
	auto to = std::find_if(all.begin(), all.end(), [&](auto& s) { return s.name == name; });
	if (to == all.end()) return logError("{}: no animation state \"{}\"", object().path(), name);
	// begin() can switch widgets on or off and so run code that sets another table; the name of
	// the state left must outlive that.
	auto held = table;
	size_t left = now;
	begin(size_t(to - all.begin()));
	if (left != now) onStateExit.fire(held->states[left].name);
}

void Animator::play(std::string_view state) {
	if (!current()) return;
	fresh = App::instance().frame();
	enter(state);
}

// --- time ---

void Animator::advance(double seconds) {
	// `state`, and the transition's name given to enter(), point into this table while callbacks
	// may set another.
	auto held = table;
	double left = seconds * std::max(speed, 0.f);
	// Each turn plays to the end of a run at most, so that a long frame skips nothing.
	for (int turn = 0; turn < 1000 && current(); ++turn) {
		auto& state = *current();
		double end = runStart + std::max(state.length, 1e-3f);
		// A loop of length 1 at 0.9 with 0.3 left goes to 1.0 in this turn and keeps 0.2; the next
		// run begins at 1.0 and stops at 1.2. A state already played out takes all the rest at
		// once.
		double until = passed < end ? std::min(passed + left, end) : passed + left;
		left += passed - until;
		if (!fireEvents(state, until)) break;
		passed = until;
		bool ended = passed >= end;
		if (auto* t = dueTransition(state, ended)) {
			enter(t->to);
		} else if (ended && state.loop) {
			runStart = end;
			nextEvent = 0;
		}
		if (left <= 0 || !isRunning()) break;
	}
	if (isRunning()) pose();
}

// False when an event stopped the animator or sent it elsewhere; it then stands where the event was.
bool Animator::fireEvents(const AnimationState& state, double until) {
	while (nextEvent < state.events.size() && runStart + state.events[nextEvent].at <= until) {
		// Counted on before the event is told, so that one which stops the animator isn't told
		// again when it resumes.
		auto& e = state.events[nextEvent++];
		passed = std::max(passed, runStart + e.at);
		unsigned entry = entries;
		onEvent.fire(e.method);
		if (e.method.find('.') != e.method.npos) callMethod(object(), e.method);
		if (entry != entries || !isRunning() || speed <= 0) return false;
	}
	return true;
}

const AnimationState::Transition* Animator::dueTransition(const AnimationState& state, bool ended) {
	for (auto& s : table->states) {
		if (s.name != "any") continue;
		// The target is compared first, because holds() uses up a trigger: a state already playing
		// must neither restart nor consume it.
		for (auto& t : s.transitions)
			if (t.to != state.name && holds(t, ended)) return &t;
	}
	for (auto& t : state.transitions)
		if (holds(t, ended)) return &t;
	return nullptr;
}

bool Animator::holds(const Transition& t, bool ended) {
	if (t.parameter.empty()) return ended;
	// Tested before the parameter, so that a trigger set early is kept until the state has played
	// out.
	if (t.atEnd && !ended) return false;
	auto* p = find(t.parameter);
	if ((p ? p->value : 0) != t.value) return false;
	if (p && p->trigger) p->value = 0;
	return true;
}

Animator::Parameter* Animator::find(std::string_view name) {
	for (auto& p : parameters)
		if (p.name == name) return &p;
	return nullptr;
}

void Animator::set(std::string_view name, int value, bool trigger) {
	auto* p = find(name);
	if (!p) p = &parameters.emplace_back(Parameter {std::string(name)});
	p->value = value;
	// The last call decides: setInt() on a trigger's name makes it a plain value that transitions
	// don't use up.
	p->trigger = trigger;
}

int Animator::getInt(std::string_view name) const {
	for (auto& p : parameters)
		if (p.name == name) return p.value;
	return 0;
}
