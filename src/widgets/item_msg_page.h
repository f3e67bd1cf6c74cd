#pragma once

#include <memory>
#include <string>

#include "engine/canvas/graphic.h"
#include "framework/pages/ui_page.h"
#include "tables/rows/common_rows.h"

// The widgets that tell about one item: icon, frame, name, what it is and what it is for. The item page has one on its
// object, panels have a GameItemMsg.
class ItemDetails : public Component {
public:
	// "4:21" or "4:21:1". One that names no item leaves only the template's pictures and a shrug.
	void Fill(const std::string& reference);

	Ref<Image> itemK, itemD, itemN;                 // frame, what lies behind the item, icon
	Ref<Text> itemName, itemC, tps, yongtu, count;  // the last: how many the player owns
	Ref<Object> penQi;                              // holds a spray, shown as it is sprayed
	DateVal dateVal;

protected:
	void Awake() override;

private:
	void ItemImage();
	void ItemText();
	void PenQiIcon();
};

// A panel about an item that a page carries inside itself. It has the item page's layout.
class GameItemMsg : public ItemDetails {
public:
	void SetData(std::string reference);  // and shows itself
	// Asks the server how many the player owns and writes it into the count.
	Routine Guide(bool isRetry);

	std::string data;

protected:
	void Awake() override;

private:
	void Close();
};

// Tells about an item over whatever page is open, and how many the player owns. Its data is what names the item:
// "1:100043:500", the count may be missing.
class ItemMsgPage : public UIPage {
public:
	ItemMsgPage();
	~ItemMsgPage() override;

	void Awake(Object& go) override;
	void Refresh() override;

private:
	class Controller;
	void Close();

	Ref<ItemDetails> details;
	std::unique_ptr<Controller> m_controller;
};
