#pragma once

#include <string_view>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/core/script_value.h"

// Hot patches: the downloaded script can replace any method of a patchable class. The first line of such a
// method names it and hands on its arguments:
//
//	int PlayerBag::Count(int id) { PATCHABLE(PlayerBag::Count, this, id); ... }
//	Milliseconds TimeUtils::utcNowMs() { PATCHABLE(TimeUtils::utcNowMs); ... }
//
// With no patch installed that costs one well-predicted branch. When a patch fails, the method's own body runs.
// Overloaded methods say which one; routines and constructors (after their fields and base) have forms of their own:
//
//	PATCHABLE_OVERLOAD(void (UIPage::*)(bool), UIPage::Show, this, fromBundle);	 // the script: "UIPage::Show(bool)"
//	PATCHABLE_ROUTINE(CountDown::Tick, this);
//	PATCHABLE_CONSTRUCTOR(StoreUIPage);				// in StoreUIPage::StoreUIPage()

struct PatchSlot {
	std::string_view name;  // "PlayerBag::Count"
	bool installed = false;
	int script = 0;         // the script's function, as the script runtime keeps it
	bool original = false;  // the next test lets the call through to the method's own body
	// Calls the method, or exactly this class's body of it; the first value is the object, for instance methods.
	// None for constructors.
	using Invoke = ScriptValue (*)(const std::vector<ScriptValue>& args, bool ownBody);
	Invoke invoke;
	bool (*fits)(Component& c);  // whether the component has the method; none for other classes' methods
	PatchSlot* next;             // all slots of the program form one list

	PatchSlot(std::string_view name, Invoke invoke, bool (*fits)(Component&) = nullptr);
	// The body of the method itself, past any patch.
	ScriptValue callOriginal(const std::vector<ScriptValue>& args);

	static PatchSlot* first();
	static PatchSlot* find(std::string_view name);
};

// Set by the script runtime: calls the installed function. False when it failed; the failure is logged.
extern bool (*runPatch)(PatchSlot& slot, std::vector<ScriptValue>& args, ScriptValue& result);

// Calls a method that content names as "Class.Method" or "Class.Method(argument)": a template's clicks, an
// animation's key points. It must be patchable and runs on the nearest component of that class, on the object itself
// or above it. False, with a line in the log, when there is none.
bool callMethod(Object& from, std::string_view method);

namespace patch_detail {

template <class... A>
struct Types {};

// Stands for the object of a static method.
struct NoSelf {};

template <class M>
struct Signature;
template <class R, class... A>
struct Signature<R (*)(A...)> {
	using Result = R;
	using Self = NoSelf;
	using Args = Types<A...>;
	using Indices = std::index_sequence_for<A...>;
	using Body = std::nullptr_t;
};
template <class R, class C, class... A>
struct Signature<R (C::*)(A...)> {
	using Result = R;
	using Self = C;
	using Args = Types<A...>;
	using Indices = std::index_sequence_for<A...>;
	using Body = R (*)(C*, A&&...);
	template <class OwnBody>
	static R run(C* self, A&&... a) {
		return OwnBody {}(self, std::forward<A>(a)...);
	}
};
template <class R, class C, class... A>
struct Signature<R (C::*)(A...) const> : Signature<R (C::*)(A...)> {};

// Hands a call's result to the script. A routine starts on its component.
template <class R, class Self, class F>
ScriptValue resultOf([[maybe_unused]] Self* self, F&& call) {
	if constexpr (std::is_void_v<R>)
		return call(), ScriptValue();
	else if constexpr (!std::is_same_v<R, Routine>)
		return resultToScript<R>(call());
	else if constexpr (std::is_base_of_v<Component, Self>)
		return self->start(call()), ScriptValue();
	else
		throw std::runtime_error("a script can't start this routine");
}

inline const ScriptValue& argumentAt(const std::vector<ScriptValue>& args, size_t i) {
	static const ScriptValue none {};
	return i < args.size() ? args[i] : none;
}

// Shared by all methods with the same signature. `body`, when given, is called instead of `method`.
template <class M, class... A, size_t... I>
ScriptValue callWith(const std::vector<ScriptValue>& args, M method, typename Signature<M>::Body body, Types<A...>,
                     std::index_sequence<I...>) {
	using S = Signature<M>;
	using Self = typename S::Self;
	using R = typename S::Result;
	if constexpr (std::is_same_v<Self, NoSelf>) {
		std::tuple<Argument<A>...> values(argumentAt(args, I)...);
		return resultOf<R, Self>(nullptr, [&]() -> R { return method(std::get<I>(values).get()...); });
	} else {
		auto* self = fromScript<Self*>(argumentAt(args, 0));
		if (!self) throw std::runtime_error("the first argument isn't such an object, or it is gone");
		std::tuple<Argument<A>...> values(argumentAt(args, I + 1)...);
		return resultOf<R>(self, [&]() -> R {
			if (body) return body(self, std::get<I>(values).get()...);
			return (self->*method)(std::get<I>(values).get()...);
		});
	}
}

// OwnBody calls the method by its class's name, which reaches that body even when a derived class overrides it.
template <auto M, class OwnBody>
ScriptValue invoke(const std::vector<ScriptValue>& args, bool ownBody) {
	using S = Signature<decltype(M)>;
	typename S::Body body = nullptr;
	if constexpr (!std::is_same_v<OwnBody, NoSelf>)
		if (ownBody) body = &S::template run<OwnBody>;
	return callWith(args, M, body, typename S::Args(), typename S::Indices());
}

template <class Self>
constexpr auto fitsClass() {
	bool (*test)(Component&) = nullptr;
	if constexpr (std::is_base_of_v<Component, Self>)
		test = [](Component& c) { return dynamic_cast<Self*>(&c) != nullptr; };
	return test;
}

template <auto M, class Name, class OwnBody>
struct Slot {
	static inline PatchSlot slot {Name::text(), &invoke<M, OwnBody>,
	                              fitsClass<typename Signature<decltype(M)>::Self>()};
};

template <class Name>
struct ConstructorSlot {
	static inline PatchSlot slot {Name::text(), nullptr};
};

// Whether the script's answer can stand for the method's result; it always can for plain values.
template <class R>
bool canAnswer(const ScriptValue& value) {
	using V = std::remove_cvref_t<R>;
	if constexpr (std::is_void_v<R>)
		return true;
	else if constexpr (isTracked<V> && std::is_reference_v<R>)
		return fromScript<V*>(value) != nullptr;
	else
		return isMakeable<V>;
}

// What the patch that ran last answered; taken at once. Here, so that an unpatched method needs no room for it.
inline ScriptValue lastAnswer;

// False when the method's own body is to run.
template <class R, class... A>
[[gnu::noinline, gnu::cold]] bool run(PatchSlot& slot, const A&... args) {
	if (std::exchange(slot.original, false)) return false;
	std::vector<ScriptValue> values;
	values.reserve(sizeof...(A));
	(values.push_back(toScript(args)), ...);
	ScriptValue result;
	if (!runPatch || !runPatch(slot, values, result)) return false;
	bool fits = canAnswer<R>(result);
	lastAnswer = std::move(result);
	if (fits) return true;
	logError("{}: the patch's answer isn't what the method returns", slot.name);
	return false;
}

// Where a method returns a reference, something of its own keeps what the script answered.
template <class R, class Name>
using Keeper = std::conditional_t<std::is_reference_v<R>, Name, void>;

template <class R, class Keeper>
[[gnu::noinline, gnu::cold]] R answer() {
	using V = std::remove_cvref_t<R>;
	ScriptValue value = std::exchange(lastAnswer, {});
	if constexpr (std::is_void_v<R>)
		return;
	else if constexpr (isTracked<V> && std::is_reference_v<R>)
		return *fromScript<V*>(value);
	else if constexpr (!isMakeable<V>)
		throw std::logic_error("not an answer");  // canAnswer has said no
	else if constexpr (!std::is_reference_v<R>)
		return fromScript<V>(value);
	else {
		if (V* place = placeOf<V>(value); place && !value.kept) return *place;
		static V kept;
		return kept = fromScript<V>(value);
	}
}

}  // namespace patch_detail

#define PATCHABLE(method, ...) PATCH_TEST_((&method), method, method __VA_OPT__(, ) __VA_ARGS__)
#define PATCHABLE_OVERLOAD(pointerType, method, ...) \
	PATCH_TEST_((static_cast<pointerType>(&method)), method, method(pointerType) __VA_OPT__(, ) __VA_ARGS__)

#define PATCH_TEST_(pointer, method, label, ...)                                                   \
	do {                                                                                           \
		PATCH_SLOT_(pointer, method, label __VA_OPT__(, ) __VA_ARGS__);                            \
		if (patchSlot_.installed) [[unlikely]] {                                                   \
			using Result_ = typename patch_detail::Signature<decltype(pointer)>::Result;           \
			if (patch_detail::run<Result_>(patchSlot_ __VA_OPT__(, ) __VA_ARGS__))                 \
				return patch_detail::answer<Result_, patch_detail::Keeper<Result_, PatchName_>>(); \
		}                                                                                          \
	} while (0)

#define PATCHABLE_ROUTINE(method, ...)                                                     \
	do {                                                                                   \
		PATCH_SLOT_((&method), method, method __VA_OPT__(, ) __VA_ARGS__);                 \
		if (patchSlot_.installed) [[unlikely]] {                                           \
			if (patch_detail::run<void>(patchSlot_ __VA_OPT__(, ) __VA_ARGS__)) co_return; \
		}                                                                                  \
	} while (0)

#define PATCHABLE_CONSTRUCTOR(Class, ...)                                                     \
	do {                                                                                      \
		struct PatchName_ {                                                                   \
			static constexpr std::string_view text() { return #Class "::" #Class; }           \
		};                                                                                    \
		auto& patchSlot_ = patch_detail::ConstructorSlot<PatchName_>::slot;                   \
		if (patchSlot_.installed) [[unlikely]] {                                              \
			if (patch_detail::run<void>(patchSlot_, this __VA_OPT__(, ) __VA_ARGS__)) return; \
		}                                                                                     \
	} while (0)

#define PATCH_SLOT_(pointer, method, label, ...)                    \
	struct PatchName_ {                                             \
		static constexpr std::string_view text() { return #label; } \
	};                                                              \
	auto& patchSlot_ = patch_detail::Slot<pointer, PatchName_, PATCH_BODY_(__VA_ARGS__)(method)>::slot

// The way to a method's own body: by its name on the object when the first argument is `this`.
#define PATCH_BODY_(...) PATCH_FIRST_(__VA_ARGS__, )
#define PATCH_FIRST_(first, ...) PATCH_SECOND_(PATCH_FIRST_IS_##first, PATCH_STATIC_BODY_, )
#define PATCH_SECOND_(...) PATCH_SECOND_OF_(__VA_ARGS__)
#define PATCH_SECOND_OF_(first, second, ...) second
#define PATCH_FIRST_IS_this , PATCH_OWN_BODY_
#define PATCH_STATIC_BODY_(method) patch_detail::NoSelf
#define PATCH_OWN_BODY_(method) \
	decltype([](auto* self, auto&&... a) -> decltype(auto) { return self->method(std::forward<decltype(a)>(a)...); })
