/*
 * Keeps the tree of objects: who owns whom, which components run, where an object is placed and
 * how a tree is copied. Changes of parent or switch end in refreshActivity, which compares the
 * wanted state with the last one and wakes or puts to sleep components on the way down. Places are
 * worked out late: setters mark a subtree stale through moved, and worldTransform recomputes when
 * asked. Destroyed objects of the running tree and removed components are handed to App instead of
 * being freed on the spot, because a callback of theirs may still be on the stack.
 */
#include "engine/core/object.h"

#include <set>

#include "engine/core/app.h"

Object::Object(std::string name) : label(std::move(name)) {}

Object::~Object() {
	// Refs end first, so that no destructor below reaches a half-destroyed object through one.
	// Children go before the components, and those from the last added to the first.
	expireRefs();
	kids.clear();
	while (!parts.empty()) parts.pop_back();
}

// --- the tree ---

Object& Object::addChild(std::string name) {
	auto child = std::make_unique<Object>(std::move(name));
	child->layerName = layerName;
	Object& made = *child;
	adopt(std::move(child));
	return made;
}

void Object::adopt(std::unique_ptr<Object> child) {
	Object& c = *child;
	c.up = this;
	kids.push_back(std::move(child));
	++arranged;
	c.moved();
	// Last, because it reads the parent's state and may run Awake and OnEnable, which can change
	// the tree again.
	c.refreshActivity();
}

std::unique_ptr<Object> Object::detach() {
	if (!up) return nullptr;
	auto it = std::find_if(up->kids.begin(), up->kids.end(), [&](auto& k) { return k.get() == this; });
	if (it == up->kids.end()) return nullptr;
	auto self = std::move(*it);
	up->kids.erase(it);
	++up->arranged;
	// The parent pointer stays set: destroy calls isTemplate after this, which climbs by it to
	// find out which tree the object came from.
	return self;
}

void Object::destroy() {
	if (doomed || isRoot) return;
	auto self = detach();
	if (!self) {
		logError("{}: only objects of the tree can be destroyed", label);
		return;
	}
	if (isTemplate()) return;  // part of a template: gone at once, nothing ever ran on it
	// No callback runs here. The mark on the whole subtree makes a second destroy return at once
	// and keeps setParent from bringing an object back.
	doom();
	App::instance().graveyard.push_back(std::move(self));
}

void Object::doom() {
	doomed = true;
	for (auto& k : kids) k->doom();
}

void Object::destroyAfter(double gameSeconds) {
	delay(gameSeconds, [this] { destroy(); });
}

void Object::destroyChildren() {
	for (Object* c : children()) c->destroy();
}

std::string Object::path() const {
	if (!up || up->isRoot) return label;
	return up->path() + "/" + label;
}

// An object with no parent that isn't the root counts as a template too, and so does all that
// hangs below it.
bool Object::isTemplate() const {
	const Object* o = this;
	while (o->up) o = o->up;
	return !o->isRoot;
}

void Object::setParent(Object* parent, Keep keep) {
	if (!parent) parent = &App::instance().root();
	if (parent == up || doomed || parent->doomed) return;
	for (Object* o = parent; o; o = o->up)
		if (o == this) {
			logError("{} can't become a child of itself", path());
			return;
		}
	// Taken before the parent changes, since the transform is worked out through it.
	Affine seen = worldTransform();
	auto self = detach();
	if (!self) return;
	up = parent;
	parent->kids.push_back(std::move(self));
	++parent->arranged;
	if (keep == Keep::World) {
		// What is seen is the parent's transform times the local one, so the parent's inverse
		// leaves the local one. Its first column gives the turn and the column lengths give the
		// scale. Columns (0, 2) and (-3, 0) make a turn of 90 and a scale of (2, 3); with (3, 0)
		// as the second, the determinant is -6 and the scale is (2, -3). A skew has no place in
		// these numbers and is lost.
		Affine local = parent->worldTransform().inverse() * seen;
		Vec2 right {local.a, local.b}, above {local.c, local.d};
		float mirrored = local.a * local.d - local.b * local.c < 0 ? -1.f : 1.f;
		turn = std::atan2(right.y, right.x) * 57.29577951f;
		grow = {right.length(), above.length() * mirrored};
		setLocalPosition({local.tx, local.ty});
	}
	// Needed even if the numbers stayed the same, because the ancestors that the cached transforms
	// were made from are others now.
	moved();
	refreshActivity();
}

std::vector<Object*> Object::children() const {
	std::vector<Object*> out;
	out.reserve(kids.size());
	for (auto& k : kids) out.push_back(k.get());
	return out;
}

size_t Object::siblingIndex() const {
	if (!up) return 0;
	for (size_t i = 0; i < up->kids.size(); ++i)
		if (up->kids[i].get() == this) return i;
	return 0;
}

void Object::setSiblingIndex(size_t index) {
	if (!up) return;
	auto& all = up->kids;
	size_t from = siblingIndex();
	// siblingIndex also answers 0 when the object isn't in the list, so the place is checked
	// before anything is shifted.
	if (from >= all.size() || all[from].get() != this) return;
	size_t to = std::min(index, all.size() - 1);
	auto it = all.begin();
	// The others keep their order: moving a in a, b, c, d to index 2 gives b, c, a, d. An index
	// past the end means the last place.
	if (from < to)
		std::rotate(it + long(from), it + long(from) + 1, it + long(to) + 1);
	else
		std::rotate(it + long(to), it + long(from), it + long(from) + 1);
	++up->arranged;
}

void Object::setAsLastSibling() {
	setSiblingIndex(size_t(-1));
}

Object& Object::top() {
	Object* o = this;
	while (o->up && !o->up->isRoot) o = o->up;
	return *o;
}

// An empty path gives the object itself, and among children of the same name the first wins.
// "a//b/" finds the same as "a/b".
Object* Object::find(std::string_view path) const {
	const Object* o = this;
	while (!path.empty()) {
		size_t cut = path.find('/');
		auto segment = path.substr(0, cut);
		path = cut == path.npos ? std::string_view() : path.substr(cut + 1);
		if (segment.empty()) continue;
		const Object* next = nullptr;
		for (auto& k : o->kids)
			if (k->label == segment) {
				next = k.get();
				break;
			}
		if (!next) return nullptr;
		o = next;
	}
	return const_cast<Object*>(o);
}

namespace {
Object& standInObject() {
	// It has no parent, so it never becomes active and components attached to it don't wake. All
	// callers share it: what one writes there, another reads.
	static Object inert("stand-in");
	return inert;
}
void missing(const Object& from, std::string_view path, std::string_view what) {
	static std::set<std::string> told;
	if (&from == &standInObject()) return;
	auto line = fmt::format("{} has no {} at \"{}\"", from.path(), what, path);
	if (told.insert(line).second) logError("{}", line);
}
}  // namespace

Object& Object::at(std::string_view path) const {
	if (Object* found = find(path)) return *found;
	missing(*this, path, "object");
	return standInObject();
}

Component& Object::standIn(std::string_view path, const ComponentClass& type) const {
	Object& inert = standInObject();
	// Logs only a missing component; when the object itself is missing, at has already said so.
	if (find(path)) missing(*this, path, type.name);
	for (auto& c : inert.parts)
		if (c->type == &type) return *c;
	if (!type.make) throw std::logic_error("no stand-in for " + std::string(type.name));
	return inert.attach(type.make(), type);
}

// --- activity ---

void Object::setActive(bool on) {
	if (activeSelf == on) return;
	activeSelf = on;
	if (up) ++up->arranged;
	refreshActivity();
}

// Callbacks may add and remove components meanwhile.
template <class F>
void Object::eachPart(F visit) {
	// The index moves on only if the same component is still there. When a visit removes it, the
	// next one has slid into its place and would otherwise be skipped. Components added meanwhile
	// are visited too.
	for (size_t i = 0; i < parts.size();) {
		Component* c = parts[i].get();
		visit(*c);
		if (i < parts.size() && parts[i].get() == c) ++i;
	}
}

void Object::refreshActivity() {
	bool now = activeSelf && !finished && (isRoot || (up && up->activeTree));
	// Stops the walk: children depend on this object's state, so without a change here nothing
	// below needs a look.
	if (now == activeTree) return;
	activeTree = now;
	if (!tagName.empty()) {
		// The lists by tag hold active objects only; setTag keeps to the same rule.
		auto& list = App::instance().tagged[tagName];
		if (now)
			list.push_back(this);
		else
			std::erase(list, this);
	}
	eachPart([&](Component& c) {
		if (activeTree != now) return;  // a callback turned it round
		now ? wake(c) : sleep(c);
		if (now) return;
		if (c.routines) App::instance().endRoutinesOf(c);
		guarded(c.className(), [&] { c.OnHide(); });
	});
	// Callbacks may change the list meanwhile. A short one is kept without asking for memory: skills come and go.
	std::array<Object*, 16> few;
	std::vector<Object*> many;
	size_t count = kids.size();
	if (count > few.size()) many = children();
	for (size_t i = 0; i < count && many.empty(); ++i) few[i] = kids[i].get();
	Object** all = many.empty() ? few.data() : many.data();
	// A child that a callback moved elsewhere is left out, since setParent has already refreshed
	// it there.
	for (size_t i = 0; i < count; ++i)
		if (all[i]->up == this) all[i]->refreshActivity();
}

void Object::wake(Component& c) {
	if (!c.awake) {
		// Set before the call, so that an Awake which hides and shows its object isn't run twice.
		c.awake = true;
		guarded(c.className(), [&] { c.Awake(); });
	}
	// Asked after Awake, which may have disabled the component, hidden the object or already got
	// it running through a nested call.
	if (!c.enabled || c.running || !activeTree) return;
	c.running = true;
	App& app = App::instance();
	if (c.type->hasUpdate) c.updateSlot = app.updates.add(&c);
	if (c.type->hasFixedUpdate) c.fixedSlot = app.fixedUpdates.add(&c);
	if (c.type->hasLateUpdate) c.lateSlot = app.lateUpdates.add(&c);
	if (c.type->hasStart && !c.started) app.starts.emplace_back(&c);
	// Comes after the registrations, so that an OnEnable which disables its component lets sleep
	// take them all back.
	guarded(c.className(), [&] { c.OnEnable(); });
}

void Object::sleep(Component& c) {
	if (!c.running) return;
	// Cleared before the callback, so that hiding the object again from OnDisable finds nothing
	// left to do.
	c.running = false;
	App& app = App::instance();
	app.updates.remove(c.updateSlot);
	app.fixedUpdates.remove(c.fixedSlot);
	app.lateUpdates.remove(c.lateSlot);
	guarded(c.className(), [&] { c.OnDisable(); });
}

void Object::tearDown() {
	if (finished) return;
	doom();
	// Forces refreshActivity to find the object inactive, so an active subtree gets its OnDisable
	// and OnHide calls before the first OnDestroy. OnDestroy then runs from the parent down, and
	// only for components that once woke.
	finished = true;
	refreshActivity();
	auto end = [](auto& end, Object& o) -> void {
		o.finished = o.doomed = true;
		o.eachPart([](Component& c) {
			if (c.awake) guarded(c.className(), [&] { c.OnDestroy(); });
		});
		for (Object* k : o.children()) end(end, *k);
	};
	end(end, *this);
}

void Object::setTag(std::string tag) {
	if (activeTree) {
		auto& all = App::instance().tagged;
		if (!tagName.empty()) std::erase(all[tagName], this);
		if (!tag.empty()) all[tag].push_back(this);
	}
	tagName = std::move(tag);
}

void Object::setLayer(std::string layer) {
	if (layerName == layer) return;
	layerName = std::move(layer);
	// Counts as a move so that placeVersion changes. Existing children keep their own layer.
	moved();
}

// --- components ---

Component& Object::attach(std::unique_ptr<Component> component, const ComponentClass& type) {
	Component& c = *component;
	// Owner and type come before wake, which reads the type. On an active object Awake and
	// OnEnable have run by the time this returns.
	c.owner = this;
	c.type = &type;
	parts.push_back(std::move(component));
	if (activeTree) wake(c);
	return c;
}

Component* Object::add(std::string_view className) {
	auto* type = ComponentClass::find(className);
	if (!type || !type->make) {
		logError("{}: no component class \"{}\"", path(), className);
		return nullptr;
	}
	return &attach(type->make(), *type);
}

void Object::remove(Component& component) {
	auto it = std::find_if(parts.begin(), parts.end(), [&](auto& p) { return p.get() == &component; });
	if (it == parts.end()) return;
	// Taken out of the list first, so that callbacks no longer find it on the object, while this
	// pointer keeps it alive through them.
	auto part = std::move(*it);
	parts.erase(it);
	sleep(component);
	component.enabled = false;  // for good, should it be removed by its own Awake
	if (component.routines) App::instance().endRoutinesOf(component);
	if (component.awake) guarded(component.className(), [&] { component.OnDestroy(); });
	component.expireRefs();
	if (App::exists()) App::instance().removedParts.push_back(std::move(part));
}

uint64_t Object::delay(double gameSeconds, std::function<void()> run) {
	App& app = App::instance();
	app.delayed.push_back({app.nextId, app.now + gameSeconds, this, std::move(run)});
	return app.nextId++;
}

void Object::cancelDelay(uint64_t id) {
	App& app = App::instance();
	// The entry loses its object but stays in the list, so a loop over either list isn't
	// disturbed. An id that belongs to another object is ignored.
	for (auto* list : {&app.delayed, &app.ringing})
		for (auto& d : *list)
			if (d.id == id && d.object == this) d.object = nullptr;
}

// --- place ---

void Object::moved() {
	// worldTransform refreshes ancestors before the object itself, so below a stale object
	// everything is stale already. Setting several values in a row therefore walks the subtree
	// once.
	if (stale) return;
	stale = true;
	++placed;
	for (auto& k : kids) k->moved();
}

void Object::setPosition(Vec2 p) {
	if (place == p) return;
	place = p;
	moved();
}

Vec2 Object::localPosition() const {
	// With the anchor on the parent's pivot both measures agree, which spares asking for the
	// parent's size. Otherwise, in a parent of 200 by 100 with a centred pivot, anchors at (0, 0)
	// and a place of (10, 10) give (-100, -50) + (10, 10) = (-90, -40).
	if (!up || anchorLow != anchorHigh || anchorLow != up->pin) {
		if (!up) return place;
		Vec2 span = up->size(), anchor = anchorLow + (anchorHigh - anchorLow) * pin;
		return (anchor - up->pin) * span + place;
	}
	return place;
}

void Object::setLocalPosition(Vec2 p) {
	// The gap between the two measures doesn't depend on the place, so shifting by the missing
	// distance is exact: to bring that (-90, -40) to (0, 0), the place goes from (10, 10) to (100,
	// 50).
	setPosition(place + p - localPosition());
}

void Object::setRotation(float degrees) {
	if (turn == degrees) return;
	turn = degrees;
	moved();
}

void Object::setScale(Vec2 s) {
	if (grow == s) return;
	grow = s;
	moved();
}

void Object::setSizeDelta(Vec2 delta) {
	if (extent == delta) return;
	extent = delta;
	moved();
}

Vec2 Object::size() const {
	if (!up || anchorLow == anchorHigh) return extent;
	// In a parent 200 wide, anchors from 0 to 1 and an extent of -20 give 180. An axis whose
	// anchors coincide adds nothing from the parent.
	return up->size() * (anchorHigh - anchorLow) + extent;
}

void Object::setSize(Vec2 size) {
	// Size less extent is the share that comes from the parent, so only the rest is stored.
	setSizeDelta(size - (this->size() - extent));
}

void Object::setPivot(Vec2 p) {
	if (pin == p) return;
	pin = p;
	moved();
}

void Object::setAnchors(Vec2 min, Vec2 max) {
	if (anchorLow == min && anchorHigh == max) return;
	anchorLow = min;
	anchorHigh = max;
	moved();
}

void Object::stretch() {
	setAnchors({0, 0}, {1, 1});
	setPosition({});
	setSizeDelta({});
}

Rect Object::localRect() const {
	Vec2 s = size();
	return {-pin * s, (Vec2 {1, 1} - pin) * s};
}

const Affine& Object::worldTransform() const {
	if (stale) {
		Affine local = Affine::from(localPosition(), turn, grow);
		world = up ? up->worldTransform() * local : local;
		stale = false;
	}
	return world;
}

Vec2 Object::worldPosition() const {
	auto& w = worldTransform();
	return {w.tx, w.ty};
}

void Object::setWorldPosition(Vec2 p) {
	setLocalPosition(up ? up->toLocal(p) : p);
}

// --- copies ---

std::unique_ptr<Object> Object::cloneTree() const {
	auto o = std::make_unique<Object>(label);
	// Remembered on the source, so that remapTree can turn a reference to it into one to the copy.
	copy = o.get();
	o->tagName = tagName;
	o->layerName = layerName;
	o->activeSelf = activeSelf;
	o->place = place;
	o->extent = extent;
	o->pin = pin;
	o->anchorLow = anchorLow;
	o->anchorHigh = anchorHigh;
	o->grow = grow;
	o->turn = turn;
	o->parts.reserve(parts.size());
	for (auto& part : parts) {
		if (!part->type->make) {
			logError("{}: {} can't be copied", path(), part->className());
			continue;
		}
		auto made = part->type->make();
		// Set by hand instead of through attach. Only fields with a copy function are carried
		// over; the rest stays as make left it.
		made->owner = o.get();
		made->type = part->type;
		made->enabled = part->enabled;
		for (auto& f : part->type->record->fields)
			if (f.copy)
				f.copy(reinterpret_cast<char*>(made.get()) + f.offset,
				       reinterpret_cast<const char*>(part.get()) + f.offset);
		o->parts.push_back(std::move(made));
	}
	o->kids.reserve(kids.size());
	for (auto& k : kids) {
		auto kid = k->cloneTree();
		kid->up = o.get();
		o->kids.push_back(std::move(kid));
	}
	return o;
}

void Object::remapTree(const Object& source) const {
	auto remap = [](void* value, FieldKind kind, const ComponentRefType* cast) {
		if (kind == FieldKind::ObjectRef) {
			auto& ref = *static_cast<Ref<Object>*>(value);
			// Without a copy the target lies outside the source, and the reference goes on
			// pointing there.
			if (ref && ref->copy) ref = ref->copy;
		} else if (Component* c = cast->get(value); c && c->owner->copy) {
			auto& from = c->owner->parts;
			for (size_t i = 0; i < from.size(); ++i)
				if (from[i].get() == c) cast->set(value, c->owner->copy->parts[i].get());
		}
	};
	for (auto& part : parts) {
		for (auto& f : part->type->record->fields) {
			char* value = reinterpret_cast<char*>(part.get()) + f.offset;
			if (f.kind == FieldKind::ObjectRef || f.kind == FieldKind::ComponentRef) remap(value, f.kind, f.component);
			if (f.kind == FieldKind::List && f.list->kind == FieldKind::ObjectRef)
				for (size_t i = 0; i < f.list->size(value); ++i) remap(f.list->at(value, i), f.list->kind, nullptr);
		}
		guarded(part->className(), [&] { ComponentClass::fieldsSet(*part); });
	}
	// cloneTree copied the children one for one and in order, so the same index finds the source
	// of each.
	for (size_t i = 0; i < kids.size(); ++i) kids[i]->remapTree(*source.kids[i]);
}

Object& instantiate(const Object& source, Object* parent) {
	auto made = source.cloneTree();
	// Needs the finished copy of the whole tree, because a reference may point to an object that
	// is copied later than its holder.
	made->remapTree(source);
	auto forget = [](auto& forget, const Object& o) -> void {
		o.copy = nullptr;
		for (auto& k : o.kids) forget(forget, *k);
	};
	// Must happen before the copy wakes: an Awake may instantiate again, and a leftover pointer
	// would draw its references into this copy.
	forget(forget, source);
	made->label += "(Clone)";
	// Adopting comes last, so that Awake and OnEnable find fields and references complete.
	Object& out = *made;
	(parent ? parent : &App::instance().root())->adopt(std::move(made));
	return out;
}
