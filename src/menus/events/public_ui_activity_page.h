#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "events/activity_model.h"
#include "framework/pages/ui_page.h"
#include "net/records/events.h"
#include "widgets/tab_row.h"

// The event centre: a button for each event that is open, and the chosen one in the layout of its kind; on a second tab
// the notices. The table says when events are open, the server how the player stands in them.
//
// Its data is the id of the event to show; none for the first one.
class PublicUIActivityPage : public UIPage {
public:
	PublicUIActivityPage();
	~PublicUIActivityPage() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;
	void Hide() override;

	// --- for the kinds of events ---
	void Ask(int activity);
	void Claim(ReqThirdActiveReward request, Selectable& button,
	           std::function<void(const RespThirdActiveReward&)> granted);
	void ShowDot(int activity, bool on);
	void Shade(bool on);  // nothing can be tapped while a wheel turns
	const std::string& CreateDate() const { return Createdate; }

private:
	class Controller;
	enum Tab { Activities, Notices };
	static constexpr int theList = 100;  // stands for no event in particular

	void OnAnswer(int activity, const RespThirdActive& answer);
	void OnList(const RespThirdActive& answer);
	void LoadTab(size_t tab);
	void ActivedActivity();
	void LoadActivityButton();
	void LoadDefault();
	void Choose(int activity);
	void MarkButton();
	void LoadOther();
	void ShowWords(const std::string& words);
	void ShowDots();
	void Close();
	Object* buttonOf(int activity) const;
	bool isOpen() const { return isActive() && gameObject; }

	TabRow tabs;
	Ref<Object> parentpanel, BtnParent;
	Ref<ActivityModel> shown;
	int ActivityID = theList;
	std::vector<int> ActivedNum;  // what is open now, in the order of the buttons
	std::set<int> Reddot;         // where something waits
	std::string Createdate;       // of the player
	std::unique_ptr<Controller> m_controller;
};
