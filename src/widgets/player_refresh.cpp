/*
 * Splits one server answer into typed parts and copies those that are present into the shared
 * SavedData. Data goes from the answer's JSON texts through part into optional members, and from
 * there through take and the two field tables into the saved lists and User. Take runs both steps
 * in that order and returns the parsed parts, so a caller can read what isn't stored, such as
 * onlineRewards, winBox and news.
 */
#include "widgets/player_refresh.h"

#include "framework/state/global_variables.h"
#include "framework/utils/utils.h"
#include "widgets/own_player.h"

namespace {

using Answer = JsonThirdUserData;

// Pairs a member of the answer with the User member that gets its value. Both share one type, so a
// text can't be paired with a number; a further field to copy needs just a row in the matching
// table.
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

// An empty text gives nullopt, which take reads as "keep the old list". A list that was sent but
// holds nothing is still a value, and replaces the old one.
template <class T>
std::optional<T> part(const std::string& json) {
	return json.empty() ? std::nullopt : std::optional(Utils::StringToT<T>(json));
}

template <class T>
void take(std::vector<T>& list, const std::optional<std::vector<T>>& news) {
	if (news) list = *news;
}

}  // namespace

PlayerRefresh::PlayerRefresh(const RespThirdGetData& answer)
    : heroes(part<std::vector<HeroData>>(answer.heroData)),
      lineups(part<std::vector<LineupData>>(answer.lineupData)),
      giftCards(part<std::vector<GiftCard>>(answer.giftCard)),
      luckyBags(part<std::vector<LuckyBags>>(answer.luckybag)),
      items(part<std::vector<Fragment>>(answer.fragment)),
      onlineRewards(Utils::partOf<std::vector<Countdown>>(answer.Countdown)),
      news(part<JsonThirdRedLabel>(answer.redlabel)),
      user(part<JsonThirdUserData>(answer.userData)),
      maxSection(answer.maxSection),
      firstWeekIsOver(answer.day == 1),
      hasLuckyBags(answer.isclose != 0),
      box1(answer.boxData.find('1') != std::string::npos),
      box2(answer.boxData.find('2') != std::string::npos) {
	auto boxes = Utils::partOf<std::vector<MflsBox>>(answer.mflsbox);
	// Just the first box counts; with none sent, winBox keeps its defaults.
	if (!boxes.empty()) winBox = boxes.front();
}

PlayerRefresh PlayerRefresh::Take(const RespThirdGetData& answer) {
	PlayerRefresh news(answer);
	// Without a SavedData instance the answer is still parsed and returned, but stored nowhere.
	if (SavedData::s_instance) news.Apply(*SavedData::s_instance);
	return news;
}

void PlayerRefresh::Apply(SavedData& saved) const {
	take(saved.heroesList, heroes);
	take(saved.lineupDatas, lineups);
	take(saved.GiftCards, giftCards);
	take(saved.luckies, luckyBags);
	take(saved.fragments, items);

	User& player = saved.m_user;
	// Zero counts as left out here. The box flags below are set but not cleared, so an answer
	// without '1' leaves m_box1 as it was.
	if (maxSection) player.maxSection = maxSection;
	if (box1) player.m_box1 = 1;
	if (box2) player.m_box2 = 1;
	// Has to follow the take of fragments, so that it counts the new items when they came. With no
	// matching gsid, fortuneCat keeps its number.
	for (auto& item : saved.fragments)
		if (item.gsid == saved.catIDk) player.fortuneCat = item.num;
	// What stands above works without the user part; the balances and the field tables below need
	// it.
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
