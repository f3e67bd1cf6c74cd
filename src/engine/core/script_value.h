#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/core/component.h"
#include "engine/core/record.h"
#include "engine/core/ref.h"

// A value on its way between the game and the script: an argument or result of a patchable method.
struct ScriptValue {
	enum class Kind : uint8_t {
		None,
		Bool,
		Integer,
		Number,
		Text,
		Tracked,  // an object, a component, a page
		Value,    // anything else of the game, by its place: a record, a list, a thing only C++ code understands
		Table     // a table that the script made, to fill a record or a list from
	};
	Kind kind = Kind::None;
	union {
		bool flag;
		int64_t integer = 0;
		double number;
		void* pointer;  // of a Tracked, the Trackable
	};
	std::string text;
	const FieldInfo* type = nullptr;     // what a Value is
	const RecordType* record = nullptr;  // a Tracked's named fields, counted from `start`
	void* start = nullptr;
	std::shared_ptr<void> kept;  // holds a Value or Table; a Value without it ends with the call
};

// Set by the script runtime: fills a record or list from a script's table.
extern void (*readScriptTable)(const ScriptValue& table, void* to, const FieldInfo& type);

namespace patch_detail {

template <class T>
constexpr bool isText = std::is_convertible_v<const T&, std::string_view>;
template <class T>
constexpr bool isTracked = std::is_base_of_v<Trackable, T>;
template <class T>
using RefTo = typename record_detail::RefTarget<T>::type;

template <class T>
ScriptValue valueAt(const T& value) {
	ScriptValue v;
	v.kind = ScriptValue::Kind::Value;
	v.pointer = const_cast<std::remove_cv_t<T>*>(&value);
	v.type = record_detail::typeOf<std::remove_cv_t<T>>();
	return v;
}

template <class T>
ScriptValue tracked(T* target) {
	ScriptValue v;
	if (!target) return v;
	v.kind = ScriptValue::Kind::Tracked;
	auto* plain = const_cast<std::remove_cv_t<T>*>(target);
	v.pointer = static_cast<Trackable*>(plain);
	v.start = plain;
	if constexpr (IsRecord<T>) v.record = &T::recordType();
	return v;
}

template <class T>
ScriptValue toScript(const T& value) {
	using P = std::remove_pointer_t<T>;
	ScriptValue v;
	if constexpr (std::is_same_v<T, bool>)
		v.kind = ScriptValue::Kind::Bool, v.flag = value;
	else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>)
		v.kind = ScriptValue::Kind::Integer, v.integer = int64_t(value);
	else if constexpr (std::is_floating_point_v<T>)
		v.kind = ScriptValue::Kind::Number, v.number = double(value);
	else if constexpr (isText<T>)
		v.kind = ScriptValue::Kind::Text, v.text = std::string_view(value);
	else if constexpr (isTracked<T>)
		return tracked(&value);
	else if constexpr (!std::is_void_v<RefTo<T>>)
		return tracked(value.get());
	else if constexpr (std::is_pointer_v<T>) {
		if constexpr (isTracked<P>)
			return tracked(value);
		else if constexpr (IsRecord<P>)
			return value ? valueAt(*value) : v;
		else
			return valueAt(value);
	} else
		return valueAt(value);
	return v;
}

// The result of a call: what came by value goes along.
template <class R>
ScriptValue resultToScript(R&& value) {
	using T = std::remove_cvref_t<R>;
	ScriptValue v = toScript(value);
	if constexpr (!std::is_lvalue_reference_v<R> && std::is_move_constructible_v<T>)
		if (v.kind == ScriptValue::Kind::Value && v.pointer == static_cast<void*>(&value)) {
			auto kept = std::make_shared<T>(std::move(value));
			v.pointer = kept.get();
			v.kept = std::move(kept);
		}
	return v;
}

// Where a value of exactly this type lies; none for one of another type.
template <class T>
T* placeOf(const ScriptValue& v) {
	if (v.kind != ScriptValue::Kind::Value || !v.type->isSameType(*record_detail::typeOf<T>())) return nullptr;
	return static_cast<T*>(v.pointer);
}

int64_t wholeNumber(double number);  // cut off; the nearest one there is when it's out of range

// What doesn't convert becomes the type's empty value.
template <class V>
V fromScript(const ScriptValue& v) {
	using K = ScriptValue::Kind;
	using P = std::remove_cv_t<std::remove_pointer_t<V>>;
	if constexpr (std::is_same_v<V, bool>)
		return v.kind == K::Bool && v.flag;
	else if constexpr (std::is_enum_v<V> || std::is_arithmetic_v<V>) {
		if (v.kind == K::Integer) return V(v.integer);
		if (v.kind != K::Number) return V {};
		if constexpr (std::is_floating_point_v<V>)
			return V(v.number);
		else
			return V(wholeNumber(v.number));
	} else if constexpr (std::is_same_v<V, const char*>)
		return v.text.c_str();
	else if constexpr (std::is_same_v<V, std::string> || std::is_same_v<V, std::string_view>)
		return V(v.text);
	else if constexpr (!std::is_void_v<RefTo<V>>)
		return V(fromScript<RefTo<V>*>(v));
	else if constexpr (std::is_pointer_v<V> && isTracked<P>)
		return v.kind == K::Tracked ? dynamic_cast<P*>(static_cast<Trackable*>(v.pointer)) : nullptr;
	else if constexpr (std::is_pointer_v<V> && IsRecord<P>)
		return placeOf<P>(v);
	else {
		if (V* place = placeOf<V>(v)) return *place;
		V made {};
		if (v.kind == K::Table && readScriptTable) readScriptTable(v, &made, *record_detail::typeOf<V>());
		return made;
	}
}

template <class V>
constexpr bool isMakeable = !isTracked<V> && std::is_default_constructible_v<V> && std::is_copy_constructible_v<V>;

// An argument of type A made from a script's value. Where the method takes a reference, the script's value itself
// is handed on, so that what the method changes is changed.
template <class A>
class Argument {
	using V = std::remove_cvref_t<A>;

public:
	explicit Argument(const ScriptValue& v) {
		if constexpr (isTracked<V>)
			target = fromScript<V*>(v);
		else if constexpr (std::is_lvalue_reference_v<A>)
			target = placeOf<V>(v);
		if constexpr (isMakeable<V>)
			if (!target) target = &own.emplace(fromScript<V>(v));
		if (!target) throw std::runtime_error("an argument has the wrong type");
	}
	Argument(const Argument&) = delete;
	A&& get() { return static_cast<A&&>(*target); }

private:
	struct Nothing {};
	std::optional<std::conditional_t<isMakeable<V>, V, Nothing>> own;
	V* target = nullptr;
};

}  // namespace patch_detail
