#pragma once

#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/ref.h"

// A callable that can be compared: two delegates are equal when they name the same method of the same
// object, or are copies of the same wrapped function. A method of a dead object is simply not called.
template <class... A>
class Delegate {
public:
	Delegate() = default;
	Delegate(std::nullptr_t) {}

	template <class T, class B, class R>
	requires std::is_base_of_v<B, T> Delegate(T* object, R (B::*method)(A...)) : target(object) {
		static_assert(sizeof(method) <= sizeof(key));
		std::memcpy(key.data(), &method, sizeof(method));
		if constexpr (std::is_base_of_v<Trackable, T>) {
			tracked = true;
			life = Ref<Trackable>(static_cast<Trackable*>(object));
		}
		invoke = [](const Delegate& self, A... args) {
			R (B::*m)(A...);
			std::memcpy(&m, self.key.data(), sizeof(m));
			(static_cast<T*>(self.target)->*m)(std::forward<A>(args)...);
		};
	}

	template <class F>
	requires(std::is_invocable_v<F&, A...> && !std::is_same_v<std::remove_cvref_t<F>, Delegate>) Delegate(F function)
	    : held(std::make_shared<std::function<void(A...)>>(std::move(function))) {
		target = held.get();
		invoke = [](const Delegate& self, A... args) { (*self.held)(std::forward<A>(args)...); };
	}

	explicit operator bool() const { return invoke != nullptr; }
	// False when the method's object has died.
	bool callable() const { return invoke && (!tracked || life); }
	void operator()(A... args) const {
		if (callable()) invoke(*this, std::forward<A>(args)...);
	}
	friend bool operator==(const Delegate& a, const Delegate& b) { return a.target == b.target && a.key == b.key; }

private:
	void* target = nullptr;
	std::array<unsigned char, 16> key {};
	void (*invoke)(const Delegate&, A...) = nullptr;
	std::shared_ptr<std::function<void(A...)>> held;
	Ref<Trackable> life;
	bool tracked = false;
};

// A list of delegates that something fires: clicks, value changes, state exits.
// Each is guarded by itself, so that one failing listener doesn't silence the others.
template <class... A>
class Signal {
public:
	Signal() = default;
	// Listeners are bound to one widget at run time; a copy of the widget starts without any.
	Signal(const Signal&) {}
	Signal& operator=(const Signal&) { return *this; }

	void add(Delegate<A...> listener) { list.push_back(std::move(listener)); }
	template <class T, class B, class R>
	void add(T* object, R (B::*method)(A...)) {
		list.emplace_back(object, method);
	}
	// Removes the first equal listener.
	void remove(const Delegate<A...>& listener) {
		for (size_t i = 0; i < list.size(); ++i)
			if (list[i] == listener) {
				list.erase(list.begin() + long(i));
				return;
			}
	}
	void clear() { list.clear(); }
	bool empty() const { return list.empty(); }
	size_t size() const { return list.size(); }
	void fire(A... args) const {
		if (list.empty()) return;
		auto now = list;
		for (auto& listener : now) guarded("listener", [&] { listener(args...); });
	}

private:
	std::vector<Delegate<A...>> list;
};
