#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/canvas/widgets.h"
#include "engine/core/component.h"

struct TabControlEntry {
	Ref<Object> tab, panel;
};

// Describes one tab; pages keep a list of these and create a tab for each.
struct TabIndex {
	int id = 0;
	std::string tabname;
	std::string panelPath;  // the panel's template without the id at its end; empty for the control's own
};

// A bar of tabs, each with a panel. The chosen tab is the one whose button doesn't react.
class TabControl : public Component {
public:
	void CreateTab(int id, std::string_view name, std::string_view panelPath = {});
	void CreateTab(const TabIndex& tab) { CreateTab(tab.id, tab.tabname, tab.panelPath); }
	void AddEntry(TabControlEntry entry) { entries.push_back(entry); }  // made elsewhere
	void SelectTab(size_t index);
	void SelectTab(const TabControlEntry& entry);

	std::vector<TabControlEntry> entries;

	FIELDS(TabControl, Component, tabPrefab, panelPrefab, tabContainer, panelContainer)

private:
	void Start() override;
	void select(const Object* tab);
	Ref<Object> tabPrefab, panelPrefab, tabContainer, panelContainer;
	AssetPtr<Template> panelTemplate;  // of the last tab that named one
};

// --- how a tab looks while it is chosen and while it isn't; on the text or image below the tab's button ---

class TabStyle : public Component {
protected:
	void Update() override;
	virtual void show(bool isChosen) = 0;
};

// Colours the label that the text has when it starts.
class TabLabelStyle : public TabStyle {
protected:
	TabLabelStyle(std::string_view waitingColor, std::string_view chosenColor, bool outlinesChosen = false)
	    : waitingColor(waitingColor), chosenColor(chosenColor), outlinesChosen(outlinesChosen) {}

private:
	void Start() override;
	void show(bool isChosen) override;
	std::string_view waitingColor, chosenColor;
	bool outlinesChosen;
	std::string waiting, chosen;
	Ref<Text> text;
};

struct CheckFontColor : TabLabelStyle {
	CheckFontColor() : TabLabelStyle("#DCC3A5FF", "#733B2EFF") {}
};

struct CheckInfoFontColor : TabLabelStyle {
	CheckInfoFontColor() : TabLabelStyle("#a07f68", "#FFE073FF", true) {}
};

class CheckTabImg : public TabStyle {
public:
	void SetSprite(std::string_view ac_path, std::string_view disac_path);

private:
	void show(bool isChosen) override;
	SpritePtr ac_sprite, disac_sprite;
	bool isSet = false;
};
