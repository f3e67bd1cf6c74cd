/*
 * Reads JSON text into records and lists whose layout is described at run time, and writes them
 * back as text. Reading parses the whole text first, then walks the parsed tree: readRecord and
 * readList work out where an item belongs and readValue stores it there, calling them again for
 * nested values. Writing takes the same path through writeRecord, writeList and writeValue, which
 * append to one string. The parsed tree lives in a parser kept per thread, so it must be used up
 * before that thread parses again.
 */
#include "engine/core/json.h"

#include <fmt/format.h>
#include <simdjson.h>

#include <algorithm>
#include <utility>
#include <vector>

namespace {

namespace dom = simdjson::dom;

void readValue(void* to, FieldKind kind, const RecordType* (*record)(), const ListType* list,
               const dom::element& value);

// The keys of the record read last and the fields they name (none: skipped). The rows of a table nearly always have
// the same keys in the same order, so that a row costs one comparison a key.
struct KeyOrder {
	struct Key {
		std::string_view name;
		const FieldInfo* field;
	};
	std::vector<Key> keys;

	// Positions must count up from 0, as in readRecord, so that one is at most keys.size(). After
	// a row with id and hp, a row with id and name keeps the first entry and replaces the second;
	// a third row like it then needs no lookup.
	const FieldInfo* fieldAt(size_t position, std::string_view name, const RecordType& type) {
		if (position == keys.size())
			keys.push_back({name, type.find(name)});
		else if (keys[position].name != name)
			keys[position] = {name, type.find(name)};
		return keys[position].field;
	}
};

void readRecord(void* to, const RecordType& type, const dom::element& value, KeyOrder& order) {
	dom::object object;
	// Anything but an object leaves the record as it was. Fields whose keys don't occur keep their
	// values too, and of a key given twice the last value that converts stays.
	if (value.get(object)) return;
	size_t position = 0;
	for (const auto& [key, item] : object)
		if (auto* field = order.fieldAt(position++, key, type))
			readValue(static_cast<char*>(to) + field->offset, field->kind, field->record, field->list, item);
}

void readList(void* to, const ListType& type, const dom::element& value) {
	dom::array array;
	if (value.get(array)) return;
	// The old items are dropped only once the value is known to be an array; a null or a number
	// keeps them.
	type.clear(to);
	type.reserve(to, array.size());
	KeyOrder order;
	// An item is appended before it is read, so one that doesn't convert still takes its place:
	// [1, "x", 3] into a list of integers gives three items.
	for (const dom::element& item : array) {
		if (type.kind == FieldKind::Record)
			readRecord(type.append(to), *type.record(), item, order);
		else
			readValue(type.append(to), type.kind, type.record, type.list, item);
	}
}

// Nothing in the game counts further, and two such numbers can still be added.
int64_t clamped(int64_t number) {
	constexpr int64_t most = 1'000'000'000;
	return std::clamp(number, -most, most);
}

template <class T>
void readInteger(void* to, const dom::element& value) {
	// For an int32_t, 2,000,000,000 fits and is stored as 1,000,000,000, while 3,000,000,000
	// doesn't fit and leaves the field alone. 64-bit fields take the number unclamped.
	int64_t number;
	if (!value.get(number) && std::in_range<T>(number))
		*static_cast<T*>(to) = T(sizeof(T) < 8 ? clamped(number) : number);
}

// Runs for every field of every row, so all that it calls is put into it.
[[gnu::flatten]] void readValue(void* to, FieldKind kind, const RecordType* (*record)(), const ListType* list,
                                const dom::element& value) {
	switch (kind) {
		case FieldKind::Bool: {
			bool flag;
			if (!value.get(flag)) *static_cast<bool*>(to) = flag;
			break;
		}
		case FieldKind::Int32:
		// Stored through an int32_t, so the enum must be 32 bits wide. A number that names no
		// enumerator is stored as well.
		case FieldKind::Enum:
			readInteger<int32_t>(to, value);
			break;
		case FieldKind::Int64:
			readInteger<int64_t>(to, value);
			break;
		case FieldKind::Float: {
			int64_t number;
			// No range check comes first, so 3,000,000,000 becomes 1,000,000,000 here instead of
			// being skipped.
			if (!value.get(number)) *static_cast<float*>(to) = float(clamped(number));
			break;
		}
		case FieldKind::Double: {
			double number;
			if (!value.get(number)) *static_cast<double*>(to) = number;
			break;
		}
		case FieldKind::Text: {
			std::string_view text;
			if (!value.get(text)) *static_cast<std::string*>(to) = text;
			break;
		}
		case FieldKind::MaybeText: {
			std::string_view text;
			if (!value.get(text)) *static_cast<std::optional<std::string>*>(to) = text;
			break;
		}
		case FieldKind::Record: {
			KeyOrder order;
			readRecord(to, *record(), value, order);
			break;
		}
		case FieldKind::List:
			readList(to, *list, value);
			break;
		default:
			break;
	}
}

// One parser a thread keeps its buffers between calls.
bool parse(std::string_view text, dom::element& root, std::string* error) {
	static thread_local dom::parser parser;
	// The text needs no padding at its end, since simdjson copies it into a padded buffer by
	// default.
	auto code = parser.parse(text.data(), text.size()).get(root);
	if (code && error) *error = simdjson::error_message(code);
	return !code;
}

void writeText(std::string& out, std::string_view text) {
	out += '"';
	for (char c : text) {
		switch (c) {
			case '"':
				out += "\\\"";
				break;
			case '\\':
				out += "\\\\";
				break;
			case '\n':
				out += "\\n";
				break;
			case '\r':
				out += "\\r";
				break;
			case '\t':
				out += "\\t";
				break;
			default:
				if (static_cast<unsigned char>(c) < 0x20)
					out += fmt::format("\\u{:04x}", int(c));
				else
					out += c;
		}
	}
	out += '"';
}

void writeRecord(std::string& out, const void* from, const RecordType& type);
void writeList(std::string& out, const void* from, const ListType& type);

void writeValue(std::string& out, const void* from, FieldKind kind, const RecordType* (*record)(),
                const ListType* list) {
	auto back = std::back_inserter(out);
	switch (kind) {
		case FieldKind::Bool:
			out += *static_cast<const bool*>(from) ? "true" : "false";
			break;
		case FieldKind::Int32:
		case FieldKind::Enum:
			fmt::format_to(back, "{}", *static_cast<const int32_t*>(from));
			break;
		case FieldKind::Int64:
			fmt::format_to(back, "{}", *static_cast<const int64_t*>(from));
			break;
		case FieldKind::Float:
		case FieldKind::Double: {
			double n = kind == FieldKind::Float ? *static_cast<const float*>(from) : *static_cast<const double*>(from);
			// JSON has no infinity and no NaN. A float is narrowed back before it is formatted, so
			// that 0.1f gives 0.1 and not the longer digits of its double.
			if (!std::isfinite(n))
				out += "0";
			else if (kind == FieldKind::Float)
				fmt::format_to(back, "{}", float(n));
			else
				fmt::format_to(back, "{}", n);
			break;
		}
		case FieldKind::Text:
			writeText(out, *static_cast<const std::string*>(from));
			break;
		case FieldKind::MaybeText: {
			auto& text = *static_cast<const std::optional<std::string>*>(from);
			text ? writeText(out, *text) : void(out += "null");
			break;
		}
		case FieldKind::Record:
			writeRecord(out, from, *record());
			break;
		case FieldKind::List:
			writeList(out, from, *list);
			break;
		// Reached by list items of a kind that isn't data; writing something keeps the array well
		// formed.
		default:
			out += "null";
	}
}

// The first test leans on the order of FieldKind: whatever is declared up to MaybeText counts as
// data.
bool isData(FieldKind kind) {
	return kind <= FieldKind::MaybeText || kind == FieldKind::Enum || kind == FieldKind::Record ||
	       kind == FieldKind::List;
}

void writeRecord(std::string& out, const void* from, const RecordType& type) {
	out += '{';
	bool first = true;
	for (auto& field : type.fields) {
		if (!isData(field.kind)) continue;
		// The comma hangs on what was written, not on the field's index, since skipped fields
		// would leave stray commas.
		if (!first) out += ',';
		first = false;
		writeText(out, field.name);
		out += ':';
		writeValue(out, static_cast<const char*>(from) + field.offset, field.kind, field.record, field.list);
	}
	out += '}';
}

void writeList(std::string& out, const void* from, const ListType& type) {
	out += '[';
	for (size_t i = 0, n = type.size(from); i < n; ++i) {
		if (i) out += ',';
		writeValue(out, type.at(const_cast<void*>(from), i), type.kind, type.record, type.list);
	}
	out += ']';
}

}  // namespace

bool readJson(std::string_view text, void* record, const RecordType& type, std::string* error) {
	dom::element root;
	// True means only that the text parsed: with a root that isn't an object, the record stays
	// untouched and the answer is still true.
	if (!parse(text, root, error)) return false;
	KeyOrder order;
	readRecord(record, type, root, order);
	return true;
}

bool readJsonList(std::string_view text, void* list, const ListType& type, std::string* error) {
	dom::element root;
	if (!parse(text, root, error)) return false;
	readList(list, type, root);
	return true;
}

std::string writeJson(const void* record, const RecordType& type) {
	std::string out;
	writeRecord(out, record, type);
	return out;
}

std::string writeJsonList(const void* list, const ListType& type) {
	std::string out;
	writeList(out, list, type);
	return out;
}
