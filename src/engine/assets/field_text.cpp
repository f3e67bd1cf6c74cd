/*
 * Turns the words of a template into typed values. setFromText picks a reader by the kind of the
 * field and writes straight through the untyped pointer, so that pointer has to lead to a value of
 * just that kind. Lists come back to it for each of their items. A false answer means that the
 * text was refused, and the target may already have been changed by then.
 */
#include "engine/assets/field_text.h"

#include <charconv>

#include "engine/assets/assets.h"
#include "engine/assets/names.h"
#include "engine/canvas/sprite_table.h"
#include "engine/canvas/theme.h"

namespace {

template <class T>
bool number(std::string_view text, T& out) {
	// from_chars takes neither leading blanks nor a plus sign, so both go first. The check of the
	// end refuses leftovers: "12px" is no number, and neither is "3.5" for an integer.
	text = trimmed(text);
	if (text.starts_with('+')) text.remove_prefix(1);
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), out);
	return error == std::errc() && end == text.data() + text.size();
}

bool readEnum(std::string_view text, const FieldInfo& field, int& out) {
	for (int i = 0; field.valueName && !field.valueName(i).empty(); ++i)
		if (lowered(field.valueName(i)) == lowered(text)) {
			out = i;
			return true;
		}
	return number(text, out);
}

bool readColor(std::string_view text, Color& out) {
	if (!Theme::hasColor(text)) return false;
	out = Theme::color(text);
	return true;
}

bool readList(void* list, const ListType& type, std::string_view text) {
	// An empty text leaves an empty list and counts as success.
	type.clear(list);
	FieldInfo item {{}, type.kind, 0, type.record, type.list};
	for (auto part : split(text, ','))
		if (!setFromText(type.append(list), item, part)) return false;
	return true;
}

bool readAsset(void* value, const FieldInfo& field, std::string_view text) {
	if (text.empty()) return field.setAsset(value, nullptr);
	// The sprite named by the last part, "star" of "ui/star", is offered first; the path is loaded
	// as a resource only when the field refuses it.
	if (field.setAsset(value, SpriteTable::sprite(lastPart(text)))) return true;
	auto found = Assets::loadResource(text);
	return found && field.setAsset(value, found);
}

}  // namespace

bool readNumber(std::string_view text, float& out) {
	return number(text, out);
}

bool readVector(std::string_view text, Vec2& out) {
	size_t comma = text.find(',');
	if (comma == text.npos) return number(text, out.x) && (out.y = out.x, true);
	return number(text.substr(0, comma), out.x) && number(text.substr(comma + 1), out.y);
}

bool readBool(std::string_view text, bool& out) {
	out = text == "true" || text == "1";
	return out || text == "false" || text == "0";
}

bool setFromText(void* value, const FieldInfo& field, std::string_view text) {
	switch (field.kind) {
		case FieldKind::Bool:
			return readBool(text, *static_cast<bool*>(value));
		case FieldKind::Int32:
			return number(text, *static_cast<int32_t*>(value));
		case FieldKind::Int64:
			return number(text, *static_cast<int64_t*>(value));
		case FieldKind::Float:
			return number(text, *static_cast<float*>(value));
		case FieldKind::Double:
			return number(text, *static_cast<double*>(value));
		case FieldKind::Text:
			*static_cast<std::string*>(value) = text;
			return true;
		case FieldKind::Vector2:
			return readVector(text, *static_cast<Vec2*>(value));
		case FieldKind::Colour:
			return readColor(text, *static_cast<Color*>(value));
		case FieldKind::Enum:
			return readEnum(text, field, *static_cast<int*>(value));
		case FieldKind::List:
			return readList(value, *field.list, text);
		case FieldKind::AssetRef:
			return readAsset(value, field, text);
		default:
			return false;
	}
}
