/*
 * Builds tabs and panels from prefabs or a loaded template and switches between them. Every choice
 * ends in select, which shows one panel and makes that tab's button non-interactable. The styles
 * have no link to the control: each frame they read the button on their parent and show the
 * matching look.
 */
#include "framework/controls/tab_control.h"

#include "engine/core/log.h"
#include "engine/core/patch.h"
#include "framework/audio/cues.h"
#include "framework/resources/resource_mgr.h"

void TabControl::Start() {
	PATCHABLE(TabControl::Start, this);
	for (auto& prefab : {tabPrefab, panelPrefab})
		if (prefab) prefab->setActive(false);
}

void TabControl::CreateTab(int id, std::string_view name, std::string_view panelPath) {
	PATCHABLE_OVERLOAD(void(TabControl::*)(int, std::string_view, std::string_view), TabControl::CreateTab, this, id,
	                   name, panelPath);
	if (!panelPath.empty()) {
		// The id is joined to the path: "panel" and 3 load "panel3". If that fails, the template
		// of an earlier tab stays in use, and panelPrefab serves only while there is none.
		auto path = fmt::format("{}{}", panelPath, id);
		if (auto found = ResourceMgr::Instance().Load<Template>(path))
			panelTemplate = found;
		else
			logError("there is no panel \"{}\"", path);
	}
	auto copy = [&](const Object* source, const Ref<Object>& container, std::string_view kind) -> Object& {
		Object& parent = container ? *container : object();
		Object& made = source ? instantiate(*source, &parent) : parent.addChild("");
		made.setScale(1);
		made.setLocalPosition({});
		made.setName(fmt::format("{}{}", kind, id));
		// Start switches the prefabs off, so each copy is switched on explicitly.
		made.setActive(true);
		return made;
	};
	Object& panel = copy(panelTemplate ? panelTemplate->root.get() : panelPrefab.get(), panelContainer, "panel");
	Object& tab = copy(tabPrefab.get(), tabContainer, "tab");
	tab.at<Text>("Text").setText(std::string(name));
	entries.push_back({tab, panel});
	// Holds Refs and tests the control on each click, since the button may outlive it.
	tab.getOrAdd<Button>().onClick([self = Ref(this), tab = Ref(tab)] {
		if (self) self->select(tab.get());
		SoundPlay::btnClick();
	});
	// Each new tab moves the choice back to the first one. This overload plays no click sound,
	// unlike the one that takes an index.
	SelectTab(entries.front());
}

void TabControl::SelectTab(size_t index) {
	PATCHABLE_OVERLOAD(void(TabControl::*)(size_t), TabControl::SelectTab, this, index);
	SoundPlay::btnClick();
	// An index past the end chooses nothing: all panels are hidden and all buttons react.
	select(index < entries.size() ? entries[index].tab.get() : nullptr);
}

void TabControl::SelectTab(const TabControlEntry& entry) {
	select(entry.tab.get());
}

void TabControl::select(const Object* tab) {
	PATCHABLE(TabControl::select, this, tab);
	for (auto& entry : entries) {
		// Without the test for null, an entry whose tab is gone would count as chosen when nothing
		// is.
		bool chosen = tab && entry.tab == tab;
		if (auto* button = entry.tab ? entry.tab->get<Selectable>() : nullptr) button->setInteractable(!chosen);
		if (entry.panel) entry.panel->setActive(chosen);
	}
}

// --- styles ---

void TabStyle::Update() {
	auto* tab = object().parent() ? object().parent()->get<Selectable>() : nullptr;
	if (tab) show(!tab->isInteractable());
}

void TabLabelStyle::Start() {
	text = &object().getOrAdd<Text>();
	std::string label = text->text();
	waiting = fmt::format("<color={}>{}</color> ", waitingColor, label);
	chosen = fmt::format("<color={}>{}</color> ", chosenColor, label);
}

void TabLabelStyle::show(bool isChosen) {
	auto& wanted = isChosen ? chosen : waiting;
	// Compares with the whole coloured string, so a text set from outside after Start is replaced
	// by the label taken there.
	if (!text || text->text() == wanted) return;
	text->setText(wanted);
	if (outlinesChosen) text->setOutline(isChosen);
}

void CheckTabImg::SetSprite(std::string_view ac_path, std::string_view disac_path) {
	PATCHABLE(CheckTabImg::SetSprite, this, ac_path, disac_path);
	ac_sprite = ResourceMgr::Instance().Load<Sprite>(ac_path);
	disac_sprite = ResourceMgr::Instance().Load<Sprite>(disac_path);
	isSet = true;
}

void CheckTabImg::show(bool isChosen) {
	// The chosen tab takes disac_sprite, the second path of SetSprite; the tabs that can still be
	// pressed take ac_sprite.
	auto& wanted = isChosen ? disac_sprite : ac_sprite;
	auto* image = object().get<Image>();
	if (isSet && image && image->sprite() != wanted) image->setSprite(wanted);
}
