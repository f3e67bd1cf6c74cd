#include "engine/core/patch.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {
PatchSlot*& head() {
	static PatchSlot* list = nullptr;
	return list;
}
}  // namespace

bool (*runPatch)(PatchSlot&, std::vector<ScriptValue>&, ScriptValue&) = nullptr;
void (*readScriptTable)(const ScriptValue&, void*, const FieldInfo&) = nullptr;

int64_t patch_detail::wholeNumber(double number) {
	constexpr double most = 9223372036854774784.0;  // the largest below 2^63
	return std::isnan(number) ? 0 : int64_t(std::clamp(number, -most, most));
}

PatchSlot::PatchSlot(std::string_view name, Invoke invoke, bool (*fits)(Component&))
    : name(name), invoke(invoke), fits(fits), next(head()) {
	head() = this;
}

PatchSlot* PatchSlot::first() {
	return head();
}

ScriptValue PatchSlot::callOriginal(const std::vector<ScriptValue>& args) {
	if (!invoke) throw std::runtime_error("a constructor can't be called");
	struct LetThrough {
		bool& flag;
		~LetThrough() { flag = false; }
	} once {original};
	original = installed;
	return invoke(args, true);
}

namespace {
// "UIPage::Show(void (UIPage::*)(bool))" is told as "UIPage::Show(bool)"; blanks don't matter.
std::string spoken(std::string_view name) {
	std::string out(name);
	if (size_t type = out.find('('), arguments = out.rfind(")("); arguments != out.npos)
		out = out.substr(0, type) + out.substr(arguments + 1, out.rfind(')') - arguments - 1);
	std::erase(out, ' ');
	return out;
}
}  // namespace

PatchSlot* PatchSlot::find(std::string_view name) {
	std::string wanted = spoken(name);
	for (PatchSlot* s = head(); s; s = s->next)
		if (s->name == name || (s->name.ends_with(')') && spoken(s->name) == wanted)) return s;
	return nullptr;
}

namespace {
// The method may be the class's own or one it has from a base.
bool callOn(Component& c, std::string_view className, std::string_view method, const ScriptValue& argument) {
	for (PatchSlot* s = head(); s; s = s->next) {
		size_t cut = s->name.rfind("::");
		if (cut == s->name.npos || s->name.substr(cut + 2) != method || !s->fits || !s->fits(c)) continue;
		if (s->name.substr(0, cut) != className && c.className() != className) continue;
		guarded(s->name, [&] { s->invoke({patch_detail::toScript(&c), argument}, false); });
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
