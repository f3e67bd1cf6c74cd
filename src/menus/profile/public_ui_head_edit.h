#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/canvas/widgets.h"
#include "framework/pages/ui_page.h"
#include "widgets/rows.h"
#include "widgets/tab_row.h"
#include "widgets/ui_head_add.h"

// An avatar or a frame in the picker. What the player doesn't own is grey or locked.
class UIHeadImgItem : public Component {
public:
	void ShowAvatar(int id, bool isOwned);
	void ShowFrame(int id, bool isOwned);
	void Highlight(bool on) { img_active->setActive(on); }

	int data = 0;  // its item id
	Ref<Object> portrait, suo, img_active;

	FIELDS(UIHeadImgItem, Component, portrait, suo, img_active)
};

// Where the player chooses the avatar and the frame that everybody sees. A tap on a cell tries it on; another one
// tells about it.
class PublicUIHeadEdit : public UIPage {
public:
	PublicUIHeadEdit();
	~PublicUIHeadEdit() override;

	void Awake(Object& go) override;
	void Refresh() override;
	void Hide() override;

private:
	class Controller;
	enum Type { Avatars = 3, Frames = 4 };  // as the server counts

	struct Choice {
		std::vector<int> owned, others;
		int selected = 0;
		void Fill(int category, std::string_view ownedIds);
	};

	void Owned(std::string_view avatarIds, std::string_view frameIds);
	void ShowTab(size_t tab);
	void ShowCells();
	void ShowCell(UIHeadImgItem& cell, int id);
	void OnClickItem(UIHeadImgItem& cell);
	void ShowDesc();
	void Confirm();
	void Saved(int what, int id);
	void Close();
	Choice& choice() { return type == Avatars ? avatars : frames; }
	int category() const { return type + 2; }

	std::unique_ptr<Controller> m_controller;
	int type = Avatars;
	int opening = 0;  // answers to an earlier one are stale
	Choice avatars, frames;
	Rows<UIHeadImgItem, int> cells;
	TabRow tabs;
};
