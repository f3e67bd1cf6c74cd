#pragma once

#include <string>
#include <vector>

#include "engine/canvas/widgets.h"
#include "engine/core/routine.h"
#include "net/records/heroes.h"
#include "tables/rows/heroes_rows.h"

class AstrologyUIPage2;
class StartShow;

// The numbers of star boxes, by key.
int starBoxNumber(std::string_view key);
// What it costs not to wait for one box (mode 1) or five (2). It falls with every full minute.
int speedUpPrice(const ValAstrology& kind, int mode, int secondsLeft);

// One kind of star box. He begins to open one or five, waits or pays, and then taps the sky while they open.
class BoxItem : public Component {
public:
	void Setdata(const JsonBOX* owned);
	void SetId(AstrologyUIPage2& page, int id, int luckyStars);
	void Init();     // no card is chosen any more
	void Openbox();  // the detail pop-up says that he pays

	int boxid = 0;
	std::string money;               // what opening it now costs
	std::vector<Vec2> vec2;          // where stars hide now, on the opening layer
	std::vector<Ref<Object>> Items;  // marks of those found

private:
	enum Start { Begin = 1, PayNow, OpenDue };
	enum Style { One = 1, Five };
	enum Stage { First = 1, Last };

	void Awake() override;
	void OnEnable() override;
	void OnHide() override;
	void Showbox();
	void Init2();
	Routine Timer();
	bool ShowTime();
	void Choose();
	void PointAtNext();
	void Unlock(Style style);
	void SpeedUp(Style style);
	void goumai(Style style);
	void openbox(Start start, Style style);
	static Routine Ask(Ref<BoxItem> card, ReqThirdBoxReward request, Style style);
	static Routine OpenShow(Ref<BoxItem> card, ReqThirdBoxReward request, Style style);
	void SendOpenBoxPost(const RespThirdBoxReward& answer, const ReqThirdBoxReward& request, Style style);
	void BeginShow(const ReqThirdBoxReward& request, Style style);
	void EndShow();
	void LoadBaoji(Style style);
	void BaojiDel();
	Object& part(std::string_view path) const { return object().at(path); }

	JsonBOX box;
	int startnum = 0;
	Style paying = One;  // what the detail pop-up is about
	Ref<AstrologyUIPage2> astrologyUIPage2;
	Ref<Object> OpenBoxShow, xiaotishi;
	Ref<StartShow> startShow;
};

// What is done while a box opens: the player taps the sky. A hidden star is worth more than nothing, and whenever the
// bar is full it bursts.
class StartShow : public Component, public PointerHandler {
public:
	void Setdata(BoxItem& card);  // from nothing
	int num = 0;                  // points so far

private:
	void Awake() override;
	bool wants(PointerStep step) const override { return step == PointerStep::Down; }
	void feel(PointerStep step, const PointerEvent& event) override;
	Object& Put(std::string_view what, Vec2 at);
	void ShowBar();

	int score1 = 50, score2 = 10, j = 0;
	Ref<BoxItem> boxItem;
};
