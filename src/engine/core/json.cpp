#include "engine/core/json.h"

#include <simdjson.h>

#include <charconv>
#include <limits>

#include <fmt/format.h>

namespace {

namespace dom = simdjson::dom;

void readValue(void* to, FieldKind kind, const RecordType* (*record)(), const ListType* list, dom::element value);

void readRecord(void* to, const RecordType& type, dom::element value) {
	dom::object object;
	if (value.get(object)) return;
	// Rows nearly always name their fields in the order of declaration, so look there first.
	size_t next = 0, count = type.fields.size();
	for (auto [key, item] : object) {
		for (size_t tried = 0; tried < count; ++tried) {
			size_t at = next + tried < count ? next + tried : next + tried - count;
			const FieldInfo& field = type.fields[at];
			if (field.name != key) continue;
			readValue(static_cast<char*>(to) + field.offset, field.kind, field.record, field.list, item);
			next = at + 1 < count ? at + 1 : 0;
			break;
		}
	}
}

void readList(void* to, const ListType& type, dom::element value) {
	dom::array array;
	if (value.get(array)) return;
	type.clear(to);
	for (dom::element item : array) readValue(type.append(to), type.kind, type.record, type.list, item);
}

template <class T>
bool asInteger(dom::element value, T& to) {
	int64_t number;
	if (!value.get(number)) {
		if (number < std::numeric_limits<T>::min() || number > std::numeric_limits<T>::max()) return false;
		to = T(number);
		return true;
	}
	// Whole numbers also come as text.
	std::string_view text;
	if (value.get(text)) return false;
	T parsed;
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), parsed);
	if (error != std::errc() || end != text.data() + text.size()) return false;
	to = parsed;
	return true;
}

template <class T>
void asFloat(dom::element value, T& to) {
	double number;
	if (!value.get(number)) {
		to = T(number);
		return;
	}
	std::string_view text;
	if (value.get(text)) return;
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	if (error == std::errc() && end == text.data() + text.size()) to = T(number);
}

void asText(dom::element value, std::string& to) {
	std::string_view text;
	if (!value.get(text)) {
		to = text;
		return;
	}
	bool flag;
	if (!value.get(flag)) to = flag ? "True" : "False";
	else if (!value.is_null()) to = simdjson::minify(value);
}

void readValue(void* to, FieldKind kind, const RecordType* (*record)(), const ListType* list, dom::element value) {
	switch (kind) {
		case FieldKind::Bool: {
			bool flag;
			if (!value.get(flag)) *static_cast<bool*>(to) = flag;
			break;
		}
		case FieldKind::Int32:
		case FieldKind::Enum: asInteger(value, *static_cast<int32_t*>(to)); break;
		case FieldKind::Int64: asInteger(value, *static_cast<int64_t*>(to)); break;
		case FieldKind::Float: asFloat(value, *static_cast<float*>(to)); break;
		case FieldKind::Double: asFloat(value, *static_cast<double*>(to)); break;
		case FieldKind::Text: asText(value, *static_cast<std::string*>(to)); break;
		case FieldKind::MaybeText:
			if (!value.is_null()) asText(value, static_cast<std::optional<std::string>*>(to)->emplace());
			break;
		case FieldKind::Record: readRecord(to, *record(), value); break;
		case FieldKind::List: readList(to, *list, value); break;
		default: break;
	}
}

// One parser a thread keeps its buffers between calls.
bool parse(std::string_view text, dom::element& root, std::string* error) {
	static thread_local dom::parser parser;
	auto code = parser.parse(text.data(), text.size()).get(root);
	if (code && error) *error = simdjson::error_message(code);
	return !code;
}

void writeText(std::string& out, std::string_view text) {
	out += '"';
	for (char c : text) {
		switch (c) {
			case '"': out += "\\\""; break;
			case '\\': out += "\\\\"; break;
			case '\n': out += "\\n"; break;
			case '\r': out += "\\r"; break;
			case '\t': out += "\\t"; break;
			default:
				if (static_cast<unsigned char>(c) < 0x20) out += fmt::format("\\u{:04x}", int(c));
				else out += c;
		}
	}
	out += '"';
}

void writeRecord(std::string& out, const void* from, const RecordType& type);
void writeList(std::string& out, const void* from, const ListType& type);

void writeValue(std::string& out, const void* from, FieldKind kind, const RecordType* (*record)(), const ListType* list) {
	auto back = std::back_inserter(out);
	switch (kind) {
		case FieldKind::Bool: out += *static_cast<const bool*>(from) ? "true" : "false"; break;
		case FieldKind::Int32:
		case FieldKind::Enum: fmt::format_to(back, "{}", *static_cast<const int32_t*>(from)); break;
		case FieldKind::Int64: fmt::format_to(back, "{}", *static_cast<const int64_t*>(from)); break;
		case FieldKind::Float:
		case FieldKind::Double: {
			double n = kind == FieldKind::Float ? *static_cast<const float*>(from) : *static_cast<const double*>(from);
			if (!std::isfinite(n)) out += "0";
			else if (kind == FieldKind::Float) fmt::format_to(back, "{}", float(n));
			else fmt::format_to(back, "{}", n);
			break;
		}
		case FieldKind::Text: writeText(out, *static_cast<const std::string*>(from)); break;
		case FieldKind::MaybeText: {
			auto& text = *static_cast<const std::optional<std::string>*>(from);
			text ? writeText(out, *text) : void(out += "null");
			break;
		}
		case FieldKind::Record: writeRecord(out, from, *record()); break;
		case FieldKind::List: writeList(out, from, *list); break;
		default: out += "null";
	}
}

bool isData(FieldKind kind) {
	return kind <= FieldKind::MaybeText || kind == FieldKind::Enum || kind == FieldKind::Record || kind == FieldKind::List;
}

void writeRecord(std::string& out, const void* from, const RecordType& type) {
	out += '{';
	bool first = true;
	for (auto& field : type.fields) {
		if (!isData(field.kind)) continue;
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
	if (!parse(text, root, error)) return false;
	readRecord(record, type, root);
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
