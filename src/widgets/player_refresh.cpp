#include "widgets/player_refresh.h"

#include "framework/state/global_variables.h"
#include "framework/utils/utils.h"
#include "widgets/own_player.h"

namespace {

using Answer = JsonThirdUserData;

template <class Value>
struct Copied {
	Value Answer::*from;
	Value User::*to;
};
constexpr Copied<int> numbers[] = {
    {&Answer::head, &User::m_head},
    {&Answer::headframe, &User::m_headframe},
    {&Answer::level, &User::m_level},
    {&Answer::section, &User::section},
    {&Answer::fans, &User::m_fans},
    {&Answer::follow, &User::m_follow},
    {&Answer::like, &User::m_like},
    {&Answer::exp, &User::m_exp},
    {&Answer::isRecharge, &User::m_isRecharge},
    {&Answer::protect, &User::ProtectionCard},
    {&Answer::isprotect, &User::isProtection},
    {&Answer::isStrong, &User::Stronger},
};
constexpr Copied<std::string> texts[] = {
    {&Answer::nickname, &User::m_nickname},
    {&Answer::signature, &User::m_signature},
    {&Answer::createDate, &User::m_createDate},
    {&Answer::relname, &User::m_relname},
};

template <class T>
std::optional<T> record(const std::string& json) {
	return json.empty() ? std::nullopt : std::optional(Utils::StringToT<T>(json));
}

}  // namespace

PlayerRefresh::PlayerRefresh(const RespThirdGetData& answer)
    : heroes(Utils::partOf<std::vector<HeroData>>(answer.heroData)),
      lineups(Utils::partOf<std::vector<LineupData>>(answer.lineupData)),
      giftCards(Utils::partOf<std::vector<GiftCard>>(answer.giftCard)),
      luckyBags(Utils::partOf<std::vector<LuckyBags>>(answer.luckybag)),
      items(Utils::partOf<std::vector<Fragment>>(answer.fragment)),
      onlineRewards(Utils::partOf<std::vector<Countdown>>(answer.Countdown)),
      news(record<JsonThirdRedLabel>(answer.redlabel)),
      user(record<JsonThirdUserData>(answer.userData)),
      maxSection(answer.maxSection),
      firstWeekIsOver(answer.day == 1),
      hasLuckyBags(answer.isclose != 0),
      box1(answer.boxData.find('1') != std::string::npos),
      box2(answer.boxData.find('2') != std::string::npos) {
	auto boxes = Utils::partOf<std::vector<MflsBox>>(answer.mflsbox);
	if (!boxes.empty()) winBox = boxes.front();
}

void PlayerRefresh::Apply(SavedData& saved) const {
	saved.heroesList = heroes;
	saved.lineupDatas = lineups;
	saved.GiftCards = giftCards;
	saved.luckies = luckyBags;
	saved.fragments = items;

	User& player = saved.m_user;
	player.maxSection = maxSection;
	if (box1) player.m_box1 = 1;
	if (box2) player.m_box2 = 1;
	for (auto& item : items)
		if (item.gsid == saved.catIDk) player.fortuneCat = item.num;
	if (!user) return;
	OwnPlayer::setBalances(*user);
	for (auto& field : numbers) player.*field.to = (*user).*field.from;
	for (auto& field : texts) player.*field.to = (*user).*field.from;
}

ReqThirdGetData PlayerRefresh::question() {
	// Nobody gives the device's location away; the server wants one all the same.
	bool abroad = GlobalVariables::platform != 0;
	return {.user = 1, .hero = 1, .Lng = abroad ? 139. : 120., .Lat = abroad ? 35. : 31.};
}
