#pragma once

#include <string>
#include <string_view>

#include "engine/core/record.h"

// JSON to and from records. Reading is lenient: a key that names no field is skipped and a value that doesn't
// convert leaves its field alone. Only text that isn't JSON fails.
// Few values convert: whole numbers to integers and floats, any number to a double, texts to texts. A number with a
// decimal point or an exponent leaves an int or float field alone, and so does a number in quotes.
bool readJson(std::string_view text, void* record, const RecordType& type, std::string* error = nullptr);
bool readJsonList(std::string_view text, void* list, const ListType& type, std::string* error = nullptr);
std::string writeJson(const void* record, const RecordType& type);
std::string writeJsonList(const void* list, const ListType& type);

// T is a record or a std::vector of anything a field can hold.
template <class T>
bool readJson(std::string_view text, T& out, std::string* error = nullptr) {
	if constexpr (IsRecord<T>)
		return readJson(text, &out, T::recordType(), error);
	else
		return readJsonList(text, &out, *record_detail::listOf<T>(), error);
}

template <class T>
std::string writeJson(const T& value) {
	if constexpr (IsRecord<T>)
		return writeJson(&value, T::recordType());
	else
		return writeJsonList(&value, *record_detail::listOf<T>());
}
