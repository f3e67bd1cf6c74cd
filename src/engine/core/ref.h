#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

// Anything that can be pointed at while it may go away: objects, components, pages, controllers.
// A Ref to it reads as none from the moment it dies. Main thread only.
class Trackable {
public:
	Trackable() = default;
	Trackable(const Trackable&) {}
	Trackable& operator=(const Trackable&) { return *this; }
	virtual ~Trackable() { expireRefs(); }

protected:
	// Makes every Ref read as none now. An owner calls it before it tears its parts down.
	void expireRefs() {
		if (!life) return;
		life->alive = false;
		release(life);
		life = nullptr;
	}

private:
	friend class RefBase;
	struct Life {
		int holders = 1;
		bool alive = true;
	};
	static void release(Life* l) {
		if (l && --l->holders == 0) delete l;
	}
	mutable Life* life = nullptr;
};

class RefBase {
protected:
	using Life = Trackable::Life;
	RefBase() = default;
	explicit RefBase(const Trackable* t) {
		if (!t) return;
		if (!t->life) t->life = new Life;
		life = t->life;
		++life->holders;
	}
	RefBase(const RefBase& o) : life(o.life) {
		if (life) ++life->holders;
	}
	RefBase(RefBase&& o) noexcept : life(std::exchange(o.life, nullptr)) {}
	RefBase& operator=(const RefBase& o) {
		if (o.life) ++o.life->holders;
		Trackable::release(std::exchange(life, o.life));
		return *this;
	}
	RefBase& operator=(RefBase&& o) noexcept {
		std::swap(life, o.life);
		return *this;
	}
	~RefBase() { Trackable::release(life); }
	bool alive() const { return life && life->alive; }

private:
	Life* life = nullptr;
};

// A checked, non-owning handle.
template <class T>
class Ref : private RefBase {
public:
	Ref() = default;
	Ref(std::nullptr_t) {}
	Ref(T* target) : RefBase(target), target(target) {}
	Ref(T& target) : Ref(&target) {}
	template <class U>
	requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& o)
	    : Ref(static_cast<T*>(o.get())) {}

	T* get() const { return alive() ? target : nullptr; }
	T* operator->() const { return get(); }
	T& operator*() const { return *get(); }
	explicit operator bool() const { return get() != nullptr; }
	friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
	friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }

private:
	T* target = nullptr;
};
