#include "engine/core/patch.h"

namespace {
PatchSlot*& head() {
	static PatchSlot* list = nullptr;
	return list;
}
}  // namespace

bool (*runPatch)(PatchSlot&, std::vector<ScriptValue>&, ScriptValue&) = nullptr;

PatchSlot::PatchSlot(std::string_view name, ScriptValue (*invoke)(const std::vector<ScriptValue>&))
	: name(name), invoke(invoke), next(head()) {
	head() = this;
}

PatchSlot* PatchSlot::first() { return head(); }

PatchSlot* PatchSlot::find(std::string_view name) {
	for (PatchSlot* s = head(); s; s = s->next)
		if (s->name == name) return s;
	return nullptr;
}
