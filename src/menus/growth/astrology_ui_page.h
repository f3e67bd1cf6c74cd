#pragma once

#include <array>
#include <map>
#include <memory>

#include "engine/core/clock.h"
#include "framework/pages/ui_page.h"
#include "net/records/heroes.h"

class AstrologyItemContent;
class HomeGuide;

// The older Observatory: one picks a box from a column and puts it into one of two crystal balls. The lesson about star
// boxes once was held here.
class AstrologyUIPage : public UIPage {
public:
	AstrologyUIPage();
	~AstrologyUIPage() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void ShowPrice(Object& card);  // the one in the middle of the column
	void GetBtnDown(int slot);     // he pays for what is in it

	static inline int times = 0;        // boxes opened in the lesson
	static inline std::string rewards;  // to be shown when the effect has ended
	// How many stars a day has for somebody: 1 to 3.
	static int fortune(const std::string& createDate, int month, int day);

private:
	class Controller;
	enum Start { PutIn = 1, PayNow, Open };
	struct Slot {
		int boxid = 0;  // 0 for none
		Milliseconds startTime = 0;
		std::string money;
	};
	struct Symbol {
		Ref<Object> object;
		Vec2 place, scale;
	};

	void BindSlot(int slot);
	void ShowBoxes(std::vector<JsonBOX> boxes, const std::vector<JsonOpenBOX>& open);
	void LoadAllBoxes();
	void LoadOpenBoxes();
	void Fill(int slot, int box, Milliseconds since);
	Routine Timer(int slot);
	void Pay(int slot);  // a look inside, and the price
	void Ask(Start start, int slot, int box);
	void Put(int slot, int box);
	void Opened(int slot, const std::string& fragment);
	void PlayEffect(int slot);
	void EndEffect();
	void HandHoming();
	void SimulatePutIn();
	void FateJuge();
	void Helps();
	void Close();
	HomeGuide* lesson() const;
	void PointAt(std::string_view path) const;
	int centreBox() const;
	Slot& slot(int number) { return slots[size_t(number - 1)]; }

	std::vector<JsonBOX> BoxList;
	std::map<int, int> BoxNum;              // how many of each
	std::map<const Object*, int> UniqueID;  // what the column's cards are
	std::array<Slot, 2> slots;
	std::vector<Symbol> Symbols;
	bool doubleclick = true;  // the balls may be tapped
	std::unique_ptr<Controller> m_controller;
};

// At the end of an animation of the lobby it leads to the older page.
class assist1 : public Component {
public:
	void Ass1();
};

// At the end of the opening's effect it shows what was in the box.
class assist3 : public Component {
public:
	void AS3();
};
