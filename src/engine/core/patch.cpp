#include "engine/core/patch.h"

#include <charconv>

namespace {
PatchSlot*& head() {
	static PatchSlot* list = nullptr;
	return list;
}
}  // namespace

bool (*runPatch)(PatchSlot&, std::vector<ScriptValue>&, ScriptValue&) = nullptr;

PatchSlot::PatchSlot(std::string_view name, ScriptValue (*invoke)(const std::vector<ScriptValue>&),
					 bool (*fits)(Component&))
	: name(name), invoke(invoke), fits(fits), next(head()) {
	head() = this;
}

PatchSlot* PatchSlot::first() { return head(); }

PatchSlot* PatchSlot::find(std::string_view name) {
	for (PatchSlot* s = head(); s; s = s->next)
		if (s->name == name) return s;
	return nullptr;
}

namespace {
// The method may be the class's own or one it has from a base.
bool callOn(Component& c, std::string_view className, std::string_view method, const ScriptValue& argument) {
	for (PatchSlot* s = head(); s; s = s->next) {
		size_t cut = s->name.rfind("::");
		if (cut == s->name.npos || s->name.substr(cut + 2) != method || !s->fits || !s->fits(c)) continue;
		if (s->name.substr(0, cut) != className && c.className() != className) continue;
		guarded(s->name, [&] { s->invoke({patch_detail::toScript(&c), argument}); });
		return true;
	}
	return false;
}

ScriptValue readArgument(std::string_view text) {
	int64_t number;
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	if (error == std::errc() && end == text.data() + text.size()) return patch_detail::toScript(number);
	return patch_detail::toScript(text);
}
}  // namespace

bool callMethod(Object& from, std::string_view text) {
	std::string_view method = text.substr(0, text.find('('));
	ScriptValue argument;
	if (method != text) argument = readArgument(text.substr(method.size() + 1, text.rfind(')') - method.size() - 1));
	size_t dot = method.rfind('.');
	if (dot != method.npos)
		for (Object* o = &from; o; o = o->parent())
			for (size_t i = 0; i < o->components().size(); ++i)
				if (callOn(*o->components()[i], method.substr(0, dot), method.substr(dot + 1), argument)) return true;
	logError("{}: no method \"{}\" to call", from.path(), text);
	return false;
}
