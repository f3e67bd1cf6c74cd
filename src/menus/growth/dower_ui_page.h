#pragma once

#include <map>
#include <memory>

#include "framework/pages/ui_page.h"
#include "growth/dower_ui_plane.h"
#include "tables/rows/heroes_rows.h"

// The tree of talents, which all heroes share. Points and coins let one grow, and the next ones open; magic stones
// turn everything back into points.
class DowerUIPage : public UIPage {
public:
	DowerUIPage();
	~DowerUIPage() override;

	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

private:
	class Controller;
	enum Step { One = 1, ToTheTop };  // as the server counts

	void BindButtons();
	void ClickShowSomething(int talent);
	void ShowHui(int talent);  // one that is still locked
	void ShowTalent(const ValTalent& talent, int level);
	void AllXuanZ();
	void ShowButtons();
	void HaveTF(const std::string& genius);
	void CanLite(int talent);  // opens what grows from it
	void Intensify(Step step);
	void IntensifyOK(int talent, int level);
	void WashBegin();
	void WashOK();
	void Helps();

	int level(int talent) const;

	std::map<int, int> levels;          // of the open talents, by their number
	int clickint = DowerUIPlane::root;  // the one that can grow now
	int peeked = 0;                     // a locked one that is being looked at
	bool isGrowing = false;             // an answer is awaited
	Ref<DowerUIPlane> tree;
	Ref<NumMove> numMove;
	std::unique_ptr<Controller> m_controller;
};
