#include "engine/core/patch.h"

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
bool callOn(Component& c, std::string_view className, std::string_view method) {
	for (PatchSlot* s = head(); s; s = s->next) {
		size_t cut = s->name.rfind("::");
		if (cut == s->name.npos || s->name.substr(cut + 2) != method || !s->fits || !s->fits(c)) continue;
		if (s->name.substr(0, cut) != className && c.className() != className) continue;
		guarded(s->name, [&] { s->invoke({patch_detail::toScript(&c)}); });
		return true;
	}
	return false;
}
}  // namespace

bool callMethod(Object& from, std::string_view method) {
	size_t dot = method.rfind('.');
	if (dot != method.npos)
		for (Object* o = &from; o; o = o->parent())
			for (size_t i = 0; i < o->components().size(); ++i)
				if (callOn(*o->components()[i], method.substr(0, dot), method.substr(dot + 1))) return true;
	logError("{}: no method \"{}\" to call", from.path(), method);
	return false;
}
