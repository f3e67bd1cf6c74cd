#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "engine/core/math.h"
#include "engine/core/ref.h"

// Plain data described by one line:
//
//	struct ValCode : BaseVal { std::string text; FIELDS(ValCode, BaseVal, text) };
//
// The line builds a small table of names, kinds and offsets. Reading and writing JSON, filling a component
// from its template, copying it and reaching it from a script are each one function over that table.
// Use NoBase for a record that derives from nothing. A field whose key is a word of C++ gets an underscore behind
// it, which isn't part of the key: `typeid_`.

class Object;
class Component;
struct Asset;
struct RecordType;
struct FieldInfo;

enum class FieldKind : uint8_t {
	Bool,
	Int32,
	Int64,
	Float,
	Double,
	Text,
	MaybeText,  // a std::optional<std::string>: none is written as null
	Vector2,
	Colour,
	Enum,          // an Enum is read and written as its number
	Record,        // a nested record: `record` tells its type
	List,          // a std::vector: `list` tells how to reach its elements
	ObjectRef,     // a Ref<Object>
	ComponentRef,  // a Ref to a component: `component` casts to and from it
	AssetRef,      // a shared pointer to something loaded from content: `setAsset` casts to it
	Unknown        // present, but only C++ code touches it (callables, maps)
};

// How code that doesn't know the element type handles a std::vector.
struct ListType {
	FieldKind kind;
	const RecordType* (*record)();  // of the elements, when they are records
	const ListType* list;           // of the elements, when they are lists
	size_t (*size)(const void* list);
	void* (*at)(void* list, size_t index);
	void* (*append)(void* list);
	void (*clear)(void* list);
	void (*reserve)(void* list, size_t size);
	bool (*isFull)(const void* list);  // the next element moves all the others
	void (*swap)(void* list, void* other);
	void* (*make)();  // an empty one; `drop` it again
	void (*drop)(void* list);
	const FieldInfo* element;
};

struct ComponentRefType {
	Component* (*get)(const void* ref);
	bool (*set)(void* ref, Component* component);  // false when it is of another class
};

struct FieldInfo {
	std::string_view name;
	FieldKind kind;
	uint32_t offset;
	const RecordType* (*record)() = nullptr;
	const ListType* list = nullptr;
	const ComponentRefType* component = nullptr;
	bool (*setAsset)(void* to, const std::shared_ptr<Asset>& asset) = nullptr;  // false when it is of another kind
	std::string_view (*valueName)(int value) = nullptr;                         // of an Enum; empty beyond the last one
	void (*copy)(void* to, const void* from) = nullptr;                         // `from` may lie inside `to`

	bool isSameType(const FieldInfo& o) const {
		return kind == o.kind && record == o.record && list == o.list && copy == o.copy;
	}
};

struct RecordType {
	std::string_view name;
	std::vector<FieldInfo> fields;  // the base's first, then in order of declaration
	const FieldInfo* find(std::string_view field) const {
		for (auto& f : fields)
			if (f.name == field) return &f;
		return nullptr;
	}
};

struct NoBase {
	static const RecordType& recordType() {
		static const RecordType none;
		return none;
	}
};

template <class T>
concept IsRecord = requires {
	{ T::recordType() } -> std::same_as<const RecordType&>;
};

namespace record_detail {

template <class T>
struct IsVector : std::false_type {};
template <class T>
struct IsVector<std::vector<T>> : std::bool_constant<!std::is_same_v<T, bool>> {};
template <class T>
struct RefTarget {
	using type = void;
};
template <class T>
struct RefTarget<Ref<T>> {
	using type = T;
};

template <class T>
struct IsAsset : std::false_type {};
template <class T>
requires requires {
	sizeof(T);
}
struct IsAsset<std::shared_ptr<T>> : std::is_base_of<Asset, T> {};

template <class T>
constexpr FieldKind kindOf() {
	using Target = typename RefTarget<T>::type;
	if constexpr (std::is_same_v<T, bool>)
		return FieldKind::Bool;
	else if constexpr (std::is_enum_v<T> && sizeof(T) == 4)
		return FieldKind::Enum;
	else if constexpr (std::is_integral_v<T> && sizeof(T) == 4)
		return FieldKind::Int32;
	else if constexpr (std::is_integral_v<T> && sizeof(T) == 8)
		return FieldKind::Int64;
	else if constexpr (std::is_same_v<T, float>)
		return FieldKind::Float;
	else if constexpr (std::is_same_v<T, double>)
		return FieldKind::Double;
	else if constexpr (std::is_same_v<T, std::string>)
		return FieldKind::Text;
	else if constexpr (std::is_same_v<T, std::optional<std::string>>)
		return FieldKind::MaybeText;
	else if constexpr (std::is_same_v<T, Vec2>)
		return FieldKind::Vector2;
	else if constexpr (std::is_same_v<T, Color>)
		return FieldKind::Colour;
	else if constexpr (IsVector<T>::value)
		return FieldKind::List;
	else if constexpr (std::is_same_v<Target, Object>)
		return FieldKind::ObjectRef;
	else if constexpr (!std::is_void_v<Target>)
		return FieldKind::ComponentRef;
	else if constexpr (IsAsset<T>::value)
		return FieldKind::AssetRef;
	else if constexpr (IsRecord<T>)
		return FieldKind::Record;
	else
		return FieldKind::Unknown;
}

template <class T>
const RecordType* recordOf() {
	return &T::recordType();
}

template <class T>
const FieldInfo* typeOf();

template <class T>
const ListType* listOf() {
	using E = typename T::value_type;
	static const ListType type = [] {
		ListType t {};
		t.kind = kindOf<E>();
		if constexpr (kindOf<E>() == FieldKind::Record) t.record = &recordOf<E>;
		if constexpr (kindOf<E>() == FieldKind::List) t.list = listOf<E>();
		t.size = [](const void* l) { return static_cast<const T*>(l)->size(); };
		t.at = [](void* l, size_t i) -> void* { return &(*static_cast<T*>(l))[i]; };
		t.append = [](void* l) -> void* { return &static_cast<T*>(l)->emplace_back(); };
		t.clear = [](void* l) { static_cast<T*>(l)->clear(); };
		t.reserve = [](void* l, size_t size) { static_cast<T*>(l)->reserve(size); };
		t.isFull = [](const void* l) {
			auto& list = *static_cast<const T*>(l);
			return list.size() == list.capacity();
		};
		t.swap = [](void* l, void* other) { static_cast<T*>(l)->swap(*static_cast<T*>(other)); };
		t.make = []() -> void* { return new T; };
		t.drop = [](void* l) { delete static_cast<T*>(l); };
		t.element = typeOf<E>();
		return t;
	}();
	return &type;
}

template <class C>
const ComponentRefType* componentOf() {
	static const ComponentRefType type {
	    [](const void* ref) -> Component* { return static_cast<const Ref<C>*>(ref)->get(); },
	    [](void* ref, Component* c) {
		    auto* typed = dynamic_cast<C*>(c);
		    *static_cast<Ref<C>*>(ref) = Ref<C>(typed);
		    return typed || !c;
	    }};
	return &type;
}

template <class T>
bool setAssetRef(void* to, const std::shared_ptr<Asset>& asset) {
	auto typed = std::dynamic_pointer_cast<typename T::element_type>(asset);
	*static_cast<T*>(to) = typed;
	return typed || !asset;
}

// "Left" out of what the compiler says of Text::Align::Left; it puts a number where there is no such value.
template <auto V>
constexpr std::string_view valueNameOf() {
	std::string_view all = __PRETTY_FUNCTION__;
	size_t from = all.find("V = ") + 4;
	auto text = all.substr(from, all.find_first_of(";]", from) - from);
	text = text.substr(text.rfind(':') + 1);
	return text.find(')') == text.npos ? text : std::string_view();  // "(Text::Align)7"
}
template <class E>
std::string_view enumValueName(int value) {
	static constexpr auto names = []<int... I>(std::integer_sequence<int, I...>) {
		return std::array {valueNameOf<E(I)>()...};
	}
	(std::make_integer_sequence<int, 12>());
	return value >= 0 && value < int(names.size()) ? names[size_t(value)] : std::string_view();
}

template <class T>
[[gnu::noinline, gnu::cold]] FieldInfo field(std::string_view name, size_t offset) {
	if (name.ends_with('_')) name.remove_suffix(1);
	FieldInfo f {name, kindOf<T>(), uint32_t(offset)};
	if constexpr (kindOf<T>() == FieldKind::Record) f.record = &recordOf<T>;
	if constexpr (kindOf<T>() == FieldKind::List) f.list = listOf<T>();
	if constexpr (kindOf<T>() == FieldKind::ComponentRef) f.component = componentOf<typename RefTarget<T>::type>();
	if constexpr (kindOf<T>() == FieldKind::AssetRef) f.setAsset = &setAssetRef<T>;
	if constexpr (kindOf<T>() == FieldKind::Enum && !std::is_convertible_v<T, int>) f.valueName = &enumValueName<T>;
	if constexpr (std::is_copy_assignable_v<T>)
		f.copy = [](void* to, const void* from) { *static_cast<T*>(to) = T(*static_cast<const T*>(from)); };
	return f;
}

// A type by itself, without a name.
template <class T>
const FieldInfo* typeOf() {
	static const FieldInfo type = field<T>({}, 0);
	return &type;
}

inline RecordType describe(std::string_view name, const RecordType& base, std::initializer_list<FieldInfo> own) {
	RecordType type {name, base.fields};
	type.fields.insert(type.fields.end(), own.begin(), own.end());
	return type;
}

}  // namespace record_detail

#define FIELD_PARENS ()
#define FIELD_EXPAND(...) FIELD_EXPAND3(FIELD_EXPAND3(FIELD_EXPAND3(FIELD_EXPAND3(__VA_ARGS__))))
#define FIELD_EXPAND3(...) FIELD_EXPAND2(FIELD_EXPAND2(FIELD_EXPAND2(FIELD_EXPAND2(__VA_ARGS__))))
#define FIELD_EXPAND2(...) FIELD_EXPAND1(FIELD_EXPAND1(FIELD_EXPAND1(FIELD_EXPAND1(__VA_ARGS__))))
#define FIELD_EXPAND1(...) FIELD_EXPAND0(FIELD_EXPAND0(FIELD_EXPAND0(FIELD_EXPAND0(__VA_ARGS__))))
#define FIELD_EXPAND0(...) __VA_ARGS__
#define FIELD_EACH(Self, ...) __VA_OPT__(FIELD_EXPAND(FIELD_NEXT(Self, __VA_ARGS__)))
#define FIELD_NEXT(Self, name, ...)                                                    \
	record_detail::field<decltype(Self::name)>(#name, __builtin_offsetof(Self, name)), \
	    __VA_OPT__(FIELD_AGAIN FIELD_PARENS(Self, __VA_ARGS__))
#define FIELD_AGAIN() FIELD_NEXT

#define FIELDS(Self, Base, ...)                                                                      \
	static const RecordType& recordType() {                                                          \
		_Pragma("GCC diagnostic push")                                                               \
		    _Pragma("GCC diagnostic ignored \"-Winvalid-offsetof\"") static const RecordType type =  \
		        record_detail::describe(#Self, Base::recordType(), {FIELD_EACH(Self, __VA_ARGS__)}); \
		_Pragma("GCC diagnostic pop") return type;                                                   \
	}
