#pragma once

#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/core/object.h"

// Hot patches: the downloaded script can replace any method of a patchable class. The first line of such a
// method names it and hands on its arguments:
//
//	int PlayerBag::Count(int id) { PATCHABLE(PlayerBag::Count, this, id); ... }
//	Milliseconds TimeUtils::utcNowMs() { PATCHABLE(TimeUtils::utcNowMs); ... }
//
// With no patch installed that costs one well-predicted branch. When a patch fails, the method's own body runs.
// Overloaded methods say which one; constructors (after their fields and base) have a form of their own:
//
//	PATCHABLE_OVERLOAD(void (UIPage::*)(bool), UIPage::Show, this, fromBundle);
//	PATCHABLE_CONSTRUCTOR(StoreUIPage);				// in StoreUIPage::StoreUIPage()

// A value on its way between the game and the script.
struct ScriptValue {
	enum class Kind : uint8_t { None, Bool, Integer, Number, Text, Object, Component, Tracked, Record };
	Kind kind = Kind::None;
	union {
		bool flag;
		int64_t integer = 0;
		double number;
		void* pointer;	// a record: only valid during the call
	};
	const RecordType* record = nullptr;
	std::string text;
};

struct PatchSlot {
	std::string_view name;	// "PlayerBag::Count"
	bool installed = false;
	int script = 0;			// the script's function, as the script runtime keeps it
	bool original = false;	// the script calls the method's own body: the next test lets it through
	// Calls the method itself; the first value is the object, for instance methods.
	ScriptValue (*invoke)(const std::vector<ScriptValue>& args) = nullptr;
	bool (*fits)(Component& c) = nullptr;  // whether the component has the method; none for other classes' methods
	PatchSlot* next = nullptr;	// all slots of the program form one list

	PatchSlot(std::string_view name, ScriptValue (*invoke)(const std::vector<ScriptValue>&),
			  bool (*fits)(Component&) = nullptr);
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

template <class T>
ScriptValue toScript(const T& value) {
	using P = std::remove_cv_t<std::remove_pointer_t<std::remove_cvref_t<T>>>;
	ScriptValue v;
	if constexpr (std::is_same_v<T, bool>) v.kind = ScriptValue::Kind::Bool, v.flag = value;
	else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>)
		v.kind = ScriptValue::Kind::Integer, v.integer = int64_t(value);
	else if constexpr (std::is_floating_point_v<T>) v.kind = ScriptValue::Kind::Number, v.number = double(value);
	else if constexpr (std::is_convertible_v<T, std::string_view>)
		v.kind = ScriptValue::Kind::Text, v.text = std::string_view(value);
	else if constexpr (std::is_pointer_v<T>) {
		if (!value) return v;
		v.pointer = const_cast<P*>(value);
		if constexpr (std::is_same_v<P, Object>) v.kind = ScriptValue::Kind::Object;
		else if constexpr (std::is_base_of_v<Component, P>)
			v.kind = ScriptValue::Kind::Component, v.pointer = static_cast<Component*>(const_cast<P*>(value));
		else if constexpr (IsRecord<P>) v.kind = ScriptValue::Kind::Record, v.record = &P::recordType();
		else if constexpr (std::is_base_of_v<Trackable, P>)
			v.kind = ScriptValue::Kind::Tracked, v.pointer = static_cast<Trackable*>(const_cast<P*>(value));
		else v.pointer = nullptr;
	} else if constexpr (std::is_same_v<T, Object> || std::is_base_of_v<Component, T> || IsRecord<T>)
		return toScript(&value);
	return v;
}

template <class T>
std::remove_cvref_t<T> fromScript(const ScriptValue& v) {
	using V = std::remove_cvref_t<T>;
	using P = std::remove_cv_t<std::remove_pointer_t<V>>;
	using K = ScriptValue::Kind;
	if constexpr (std::is_same_v<V, bool>) return v.kind == K::Bool && v.flag;
	else if constexpr (std::is_enum_v<V> || std::is_arithmetic_v<V>) {
		if (v.kind == K::Integer) return V(v.integer);
		if (v.kind == K::Number) return std::is_floating_point_v<V> ? V(v.number) : V(int64_t(v.number));
		return V {};
	} else if constexpr (std::is_same_v<V, std::string>) return v.text;
	else if constexpr (std::is_same_v<V, std::string_view> || std::is_same_v<V, const char*>) return v.text.c_str();
	else if constexpr (std::is_pointer_v<V>) {
		if constexpr (std::is_same_v<P, Object>) return v.kind == K::Object ? static_cast<Object*>(v.pointer) : nullptr;
		else if constexpr (std::is_base_of_v<Component, P>)
			return v.kind == K::Component ? dynamic_cast<P*>(static_cast<Component*>(v.pointer)) : nullptr;
		else if constexpr (std::is_base_of_v<Trackable, P> && std::is_polymorphic_v<P>)
			return v.kind == K::Tracked ? dynamic_cast<P*>(static_cast<Trackable*>(v.pointer)) : nullptr;
		else return nullptr;
	} else if constexpr (IsRecord<V> && std::is_copy_constructible_v<V>) {
		return v.kind == K::Record && v.record == &V::recordType() ? *static_cast<V*>(v.pointer) : V {};
	} else return V {};
}

template <class M>
struct Signature;
template <class R, class... A>
struct Signature<R (*)(A...)> {
	using Result = R;
	using Self = void;
	using Args = std::tuple<std::remove_cvref_t<A>...>;
};
template <class R, class C, class... A>
struct Signature<R (C::*)(A...)> {
	using Result = R;
	using Self = C;
	using Args = std::tuple<std::remove_cvref_t<A>...>;
};
template <class R, class C, class... A>
struct Signature<R (C::*)(A...) const> : Signature<R (C::*)(A...)> {};

// A script can call the original only when everything it needs can be carried over.
template <auto M>
ScriptValue invokeOriginal(const std::vector<ScriptValue>& args) {
	using S = Signature<decltype(M)>;
	constexpr size_t count = std::tuple_size_v<typename S::Args>;
	constexpr size_t shift = std::is_void_v<typename S::Self> ? 0 : 1;
	static const ScriptValue none {};
	auto arg = [&](size_t i) -> const ScriptValue& { return i < args.size() ? args[i] : none; };
	return [&]<size_t... I>(std::index_sequence<I...>) -> ScriptValue {
		if constexpr ((std::is_default_constructible_v<std::tuple_element_t<I, typename S::Args>> && ...)) {
			std::tuple<std::tuple_element_t<I, typename S::Args>...> values {
				fromScript<std::tuple_element_t<I, typename S::Args>>(arg(I + shift))...};
			auto call = [&]() -> decltype(auto) {
				if constexpr (shift == 0) return M(std::get<I>(values)...);
				else {
					auto* self = fromScript<typename S::Self*>(arg(0));
					if (!self) throw std::runtime_error("the first argument isn't such an object");
					return (self->*M)(std::get<I>(values)...);
				}
			};
			if constexpr (std::is_void_v<typename S::Result>) return call(), ScriptValue();
			else return toScript<std::remove_cvref_t<typename S::Result>>(call());
		} else throw std::runtime_error("this method can't be called from a script");
	}(std::make_index_sequence<count>());
}

template <class Self>
constexpr auto fitsClass() {
	bool (*test)(Component&) = nullptr;
	if constexpr (std::is_base_of_v<Component, Self>)
		test = [](Component& c) { return dynamic_cast<Self*>(&c) != nullptr; };
	return test;
}

constexpr std::string_view plainName(std::string_view text) {
	while (!text.empty() && (text.front() == '&' || text.front() == ' ')) text.remove_prefix(1);
	return text;
}

template <auto M, class Name>
struct Slot {
	static inline PatchSlot slot {plainName(Name::text()), &invokeOriginal<M>,
								  fitsClass<typename Signature<decltype(M)>::Self>()};
};

template <class Name>
struct ConstructorSlot {
	static inline PatchSlot slot {plainName(Name::text()), nullptr};
};

template <class... A>
bool run(PatchSlot& slot, ScriptValue& result, const A&... args) {
	if (slot.original) {
		slot.original = false;
		return false;
	}
	std::vector<ScriptValue> values;
	values.reserve(sizeof...(A));
	(values.push_back(toScript(args)), ...);
	return runPatch && runPatch(slot, values, result);
}

template <class R>
R answer(const ScriptValue& value) {
	if constexpr (std::is_void_v<R>) return;
	else if constexpr (std::is_reference_v<R>) {
		static std::remove_cvref_t<R> kept;
		return kept = fromScript<R>(value);
	} else return fromScript<R>(value);
}

}  // namespace patch_detail

#define PATCHABLE(method, ...) PATCH_TEST_((&method), method __VA_OPT__(, ) __VA_ARGS__)
#define PATCHABLE_OVERLOAD(pointerType, method, ...) \
	PATCH_TEST_((static_cast<pointerType>(&method)), method(pointerType) __VA_OPT__(, ) __VA_ARGS__)

#define PATCH_TEST_(pointer, label, ...)                                                                  \
	do {                                                                                                  \
		struct PatchName_ {                                                                               \
			static constexpr std::string_view text() { return #label; }                                   \
		};                                                                                                \
		auto& patchSlot_ = patch_detail::Slot<pointer, PatchName_>::slot;                                 \
		if (patchSlot_.installed) [[unlikely]] {                                                          \
			ScriptValue patchResult_;                                                                     \
			if (patch_detail::run(patchSlot_, patchResult_ __VA_OPT__(, ) __VA_ARGS__))                   \
				return patch_detail::answer<typename patch_detail::Signature<decltype(pointer)>::Result>( \
					patchResult_);                                                                        \
		}                                                                                                 \
	} while (0)

#define PATCHABLE_CONSTRUCTOR(Class, ...)                                                                \
	do {                                                                                                 \
		struct PatchName_ {                                                                              \
			static constexpr std::string_view text() { return #Class "::" #Class; }                      \
		};                                                                                               \
		auto& patchSlot_ = patch_detail::ConstructorSlot<PatchName_>::slot;                              \
		if (patchSlot_.installed) [[unlikely]] {                                                         \
			ScriptValue patchResult_;                                                                    \
			if (patch_detail::run(patchSlot_, patchResult_, this __VA_OPT__(, ) __VA_ARGS__)) return;    \
		}                                                                                                \
	} while (0)
