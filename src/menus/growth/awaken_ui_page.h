#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/pages/ui_page.h"
#include "growth/awaken_choices.h"
#include "growth/fate_slots.h"
#include "net/records/heroes.h"
#include "widgets/tab_row.h"

// Awakens one of the player's heroes. Materials bring the next level and a choice of three bonuses; for magic stones
// each of them can be changed; and whoever is fully awake can meditate, which gives a skill for two days. Its data is
// the hero's place in HeroChoice::str_list; without it, it leads to the garden.
class AwakenUIPage : public UIPage {
public:
	AwakenUIPage();
	~AwakenUIPage() override;

	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

private:
	class Controller;
	enum Tab { Attributes, Fate, Meditation };
	enum Choice { ABonus = 1, AFate, AMeditation };  // as the server counts
	static constexpr int top = 7;

	void BindButtons();
	void ShowHero();
	void Turn(int by);  // to the next hero
	void Open(size_t tab);
	void ShowGuide();
	void Helps();

	// What the server tells of him.
	void Init(const RespThirdHero& answer);
	void LoadMaterial();
	void ShowAttributes();
	void TianFu();
	void MingXiang();
	void SkillDisPlay();
	Milliseconds MeditationLeft() const;

	// What the player does.
	void Upgrade();
	void ChangeFate();
	void AskForFate(int price);
	void Meditate();
	void Refuse(int code);
	bool isOpenFrom(int button);  // tells from which level on, if it isn't

	// What comes of it.
	void Offer(int hero, int kind, int slot, const std::string& points);
	void OfferSkills(int hero, const std::string& points);
	void Choosing(bool isWaiting);
	bool CanChoose();
	Object* Success(std::string_view panel, std::string_view key);
	void Awakened();
	void Meditated();

	int HeroID = 0, HeroPos = 0;
	int known = 0;  // the hero that the card is of
	RespThirdHero card;
	std::vector<HeroBonus> skills;
	std::map<int, int> AwakenMaterials;
	bool ifEnough = false;
	bool isOpen = false;         // he was chosen; it's a return when there is no data then
	bool isBusy = false;         // an answer is awaited that may cost something
	bool flag_huangdong = true;  // the last refusal has been read
	Ref<BonusChoice> TalentSelect;
	Ref<Object> fate;
	Ref<FateSlots> slots;
	TabRow tabs;
	size_t shownTab = Attributes;
	std::unique_ptr<Controller> m_controller;
};
