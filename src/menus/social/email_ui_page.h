#pragma once

#include <memory>
#include <vector>

#include "framework/pages/ui_page.h"
#include "net/records/social.h"
#include "widgets/item_cell.h"
#include "widgets/rows.h"

// A letter in the list: whether it has been opened, what it is about, when it came.
class UIEmailItem : public Component {
public:
	void Refresh(const JsonThirdEmail& mail, bool isChosen);

private:
	void Awake() override;
	std::string id;
};

// The player's mailbox. An opened letter is read beside the list; what came with it is taken there, or all at once.
class EmailUIPage : public UIPage {
public:
	enum Status { Unread = 0, Read = 1, Spent = 3, Taken = 4 };  // the last two hold nothing more

	EmailUIPage();
	~EmailUIPage() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;
	void Hide() override;

	void OnClickItem(const std::string& id);

	// "Keeps for: 7 days 6 hours"
	static std::string validity(const JsonThirdEmail& mail, Milliseconds now);

private:
	class Controller;
	void addItem(std::vector<JsonThirdEmail> mails);
	void RefreshDesc();
	void Take();
	void TakeAll();
	void Received(const std::vector<JsonThirdEmail>& letters, bool isEverything);
	bool isTaking() const;
	void EmailDel();
	JsonThirdEmail* mailOf(const std::string& id);
	static bool hasGifts(const JsonThirdEmail& mail);

	Rows<UIEmailItem, JsonThirdEmail> Items;
	Rows<ItemCell, std::string> RewardList;
	Ref<Object> Desc, maotouyin;  // the open letter; the owl that has none
	std::string openId;           // of the letter that is open
	std::string emailId;          // of the last one taken or marked read
	std::unique_ptr<Controller> m_controller;
};
