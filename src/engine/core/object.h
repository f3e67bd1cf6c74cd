#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/core/ref.h"

// A node of the one tree that makes up everything on screen and in a fight: a name, a place, components and
// children. The tree owns objects, objects own components; everyone else holds a Ref.
//
// Places are in canvas units of the parent, y up. The main canvas is scaled by 0.01, so that 100 canvas units
// are one world unit, in menus and in fights alike.
class Object : public Trackable {
public:
	explicit Object(std::string name = "object");
	~Object() override;
	Object(const Object&) = delete;
	Object& operator=(const Object&) = delete;

	// A new, active child.
	Object& addChild(std::string name);
	// Ends this object and everything below it. It leaves its parent's lists at once, stays usable through
	// handles already held until the end of the frame, then its Refs read as none.
	void destroy();
	void destroyAfter(double gameSeconds);
	void destroyChildren();
	bool isDestroyed() const { return doomed; }

	const std::string& name() const { return label; }
	void setName(std::string name) { label = std::move(name); }
	std::string path() const;  // from the root, for logs

	// --- the tree ---
	Object* parent() const { return up; }
	enum class Keep { Local, World };
	// Local keeps the numbers of place, turn and size; World keeps the object where it is seen.
	void setParent(Object* parent, Keep keep = Keep::Local);
	size_t childCount() const { return kids.size(); }
	Object* child(size_t index) const { return index < kids.size() ? kids[index].get() : nullptr; }
	std::vector<Object*> children() const;  // a snapshot: safe to loop over while it changes
	size_t siblingIndex() const;
	void setSiblingIndex(size_t index);  // also the draw order: later draws over earlier
	void setAsLastSibling();
	Object& top();  // the highest ancestor below the root

	// By slash path: hidden children included, empty segments ignored. None when it isn't there.
	Object* find(std::string_view path) const;
	// The same, for what a page can't do without: a missing one is logged once and answered by an inert
	// stand-in, so that one missing picture never takes a page down.
	Object& at(std::string_view path) const;
	template <class T>
	T& at(std::string_view path) const {
		Object& o = at(path);
		if (T* c = o.get<T>()) return *c;
		return static_cast<T&>(standIn(path, ComponentClass::of<T>()));
	}

	// --- activity ---
	void setActive(bool on);
	bool isActive() const { return activeSelf; }        // its own switch
	bool isActiveInTree() const { return activeTree; }  // and that of all above it, up to the root

	const std::string& tag() const { return tagName; }
	void setTag(std::string tag);
	const std::string& layer() const { return layerName; }
	void setLayer(std::string layer);

	// --- components ---
	template <class T, class... A>
	T& add(A&&... args) {
		return static_cast<T&>(attach(std::make_unique<T>(std::forward<A>(args)...), ComponentClass::of<T>()));
	}
	Component* add(std::string_view className);  // none and a log line when no such class is registered
	template <class T>
	T* get() const {
		for (auto& c : parts)
			if (auto* t = dynamic_cast<T*>(c.get())) return t;
		return nullptr;
	}
	template <class T>
	T& getOrAdd() {
		if (T* c = get<T>()) return *c;
		return add<T>();
	}
	template <class T>
	T* getInParents() const {  // itself first
		for (auto* o = this; o; o = o->up)
			if (T* c = o->get<T>()) return c;
		return nullptr;
	}
	template <class T>
	T* getInChildren() const {  // itself first, hidden ones included
		if (T* c = get<T>()) return c;
		for (auto& k : kids)
			if (T* c = k->getInChildren<T>()) return c;
		return nullptr;
	}
	template <class T>
	void collect(std::vector<T*>& out) const {  // itself and all below
		for (auto& c : parts)
			if (auto* t = dynamic_cast<T*>(c.get())) out.push_back(t);
		for (auto& k : kids) k->collect<T>(out);
	}
	const std::vector<std::unique_ptr<Component>>& components() const { return parts; }
	void remove(Component& component);

	// Runs once, in game seconds. Unlike a routine it survives hiding, and ends with the object.
	uint64_t delay(double gameSeconds, std::function<void()> run);
	void cancelDelay(uint64_t id);

	// --- place ---
	// Position is measured from the anchor point on the parent's rectangle to the pivot. With the usual anchor
	// in the middle that is the distance from the parent's pivot.
	Vec2 position() const { return place; }
	void setPosition(Vec2 p);
	Vec2 localPosition() const;  // from the parent's pivot, whatever the anchor
	void setLocalPosition(Vec2 p);
	float rotation() const { return turn; }  // degrees, counter-clockwise
	void setRotation(float degrees);
	Vec2 scale() const { return grow; }  // negative mirrors
	void setScale(Vec2 s);
	void setScale(float s) { setScale({s, s}); }
	// Size beyond the anchors' span: the plain size unless the object stretches with its parent.
	Vec2 sizeDelta() const { return extent; }
	void setSize(Vec2 size);  // the resulting size, whatever the anchors
	void setSizeDelta(Vec2 delta);
	Vec2 size() const;
	Vec2 pivot() const { return pin; }
	void setPivot(Vec2 p);
	Vec2 anchorMin() const { return anchorLow; }
	Vec2 anchorMax() const { return anchorHigh; }
	void setAnchors(Vec2 min, Vec2 max);
	void stretch();          // fill the parent, no margins
	Rect localRect() const;  // around the pivot

	const Affine& worldTransform() const;
	Vec2 worldPosition() const;
	void setWorldPosition(Vec2 p);
	Vec2 toWorld(Vec2 local) const { return worldTransform().apply(local); }
	Vec2 toLocal(Vec2 world) const { return worldTransform().inverse().apply(world); }
	// Changes whenever anything that decides where it is drawn does, and with the layer.
	uint32_t placeVersion() const {
		if (stale) worldTransform();  // or the next move would go unnoticed
		return placed;
	}
	// Changes whenever a child comes, goes, is shown, hidden or put in another order.
	uint32_t childrenVersion() const { return arranged; }

	// Belongs to a loaded template: nothing on it ever runs.
	bool isTemplate() const;

private:
	friend class App;
	friend class Component;
	friend Object& instantiate(const Object& source, Object* parent);

	Component& attach(std::unique_ptr<Component> component, const ComponentClass& type);
	Component& standIn(std::string_view path, const ComponentClass& type) const;
	std::unique_ptr<Object> detach();
	void adopt(std::unique_ptr<Object> child);
	void refreshActivity();
	template <class F>
	void eachPart(F visit);
	void doom();
	void wake(Component& c);
	void sleep(Component& c);
	void tearDown();
	void moved();
	void resized();
	std::unique_ptr<Object> cloneTree() const;
	void remapTree(const Object& source) const;

	std::string label, tagName, layerName;
	Object* up = nullptr;
	std::vector<std::unique_ptr<Object>> kids;
	std::vector<std::unique_ptr<Component>> parts;
	bool activeSelf = true, activeTree = false, isRoot = false, doomed = false, finished = false;

	Vec2 place, extent {100, 100}, pin {.5f, .5f}, anchorLow {.5f, .5f}, anchorHigh {.5f, .5f}, grow {1, 1};
	float turn = 0;
	uint32_t placed = 1, arranged = 1;
	mutable bool stale = true;
	mutable Affine world;
	mutable Object* copy = nullptr;  // while a copy is being made
};

// Copies a template or a live object below the parent and activates it. The copy is named like the source plus
// "(Clone)" and keeps the components' fields; references inside the source point into the copy, and handlers
// bound at run time stay behind.
Object& instantiate(const Object& source, Object* parent);
