/*
 * Draws the server's answer on the main page. ShowState leads: first what needs no user record,
 * then what reads it, part by part. Stars are drawn through their covers, and a star that has just
 * changed keeps its cover active while the animator moves it. ShowLocks springs at most one lock
 * per state, either at once or through the routine ExplainUnlock, which EndUnlock stops when the
 * page hides or begins anew. A preference per player, and a set that lasts as long as the program,
 * tell which locks are done with.
 */
#include <set>

#include "engine/canvas/scene_view.h"
#include "engine/motion/particles.h"
#include "engine/platform/preferences.h"
#include "framework/framework.h"
#include "lobby/main_ui_page.h"
#include "lobby/main_ui_panel.h"
#include "tables/global_configure_table.h"
#include "widgets/home_guide.h"
#include "widgets/league_rank.h"
#include "widgets/models.h"
#include "widgets/own_player.h"
#include "widgets/red_dots.h"
#include "widgets/talents.h"

namespace {

using News = JsonThirdRedLabel;
// Only dots that follow a single field of the news stand here. Those that also depend on the
// player's flags or belongings are set by hand in ShowNews, ShowSomethingToMake, ShowOffers and
// ShowLocks.
constexpr RedDot<News> dots[] = {
    {"lefticons/main_btn_7day/xiaohongdian", &News::magic},
    {"group_sidebar/bg_signin/xiaohongdian", &News::isSignIn},
    {"btn_awaken/xiaohongdian", &News::awakennum},
    {"btn_astrologydiog", &News::astrology},
    {"btn_friends/xiaohongdian", &News::fans},
    {"group_sidebar/bg_email/xiaohongdian", &News::mail},
    {"group_sidebar/bg_activity/xiaohongdian", &News::active},
    {"group_sidebar/btn_luckybox/xiaohongdian", &News::lucky},
    {"group_sidebar/bg_quest/xiaohongdian", &News::tasknum},
    {"btn_liveness/xiaoaohongdian", &News::liveness},
};

// A hero or collection item that the player has the fragments for, but not the thing itself. Outfits aren't made where
// the dot leads.
bool canMake(const SavedData& saved, int category) {
	enum { heroFragment = 1, neither = 2, outfitFragment = 7 };
	// Heroes have a list of their own, while owned collection items lie in the same list as the
	// fragments and are told apart by their surface.
	auto owns = [&](int id) {
		if (category == ItemKind::Heroes)
			return std::ranges::any_of(saved.heroesList, [&](auto& h) { return h.gsid == id; });
		return std::ranges::any_of(saved.fragments,
		                           [&](auto& item) { return item.surface == ItemKind::Collection && item.gsid == id; });
	};
	return std::ranges::any_of(saved.fragments, [&](auto& item) {
		auto* fragment = item.surface == ItemKind::Materials
		                     ? GlobalConfigureTable::GetGlobalById(ItemKind::Materials, item.gsid)
		                     : nullptr;
		// The last condition pairs type with category: type 1 passes only when heroes are asked
		// for, and the remaining types only for the collection.
		if (!fragment || fragment->type == neither || fragment->type == outfitFragment ||
		    (fragment->type == heroFragment) != (category == ItemKind::Heroes))
			return false;
		auto* whole = GlobalConfigureTable::GetGlobalById(category, fragment->rel);
		// The sum of the whole thing is its price in fragments: with a sum of 30, 30 pieces are
		// enough and 29 are not.
		return whole && item.num >= whole->sum && !owns(whole->id);
	});
}

// Asks what lies at the button's centre and climbs from there through the parents. A hit on a
// child of the button counts; anything lying over it leads past the button to null, and so to
// false.
bool canBeTapped(const Object& button) {
	Object* hit = hitTree(App::instance().root(), button.toWorld(button.localRect().center()));
	while (hit && hit != &button) hit = hit->parent();
	return hit;
}

}  // namespace

void MainUIPage::ShowState(const PlayerRefresh& news) {
	PATCHABLE(MainUIPage::ShowState, this, news);
	if (news.firstWeekIsOver) at("lefticons/main_btn_7day").setActive(false);
	at("group_sidebar/btn_luckybox").setActive(news.hasLuckyBags);
	// Only the first state after an entry starts the offer, not one fetched after a win box. An
	// older offer may still be waiting for its turn, so it is stopped first.
	if (std::exchange(isEntered, false)) {
		stopRoutine("OfferLuckyBag");
		start(OfferLuckyBag(), "OfferLuckyBag");
	}
	ShowSomethingToMake();
	if (news.news) ShowNews(*news.news);
	// An answer may lack the user record, and then everything below keeps its former look.
	if (!news.user) return;

	gameObject->at<MainUIPanel>("").ShowPlayer();
	showOwnHero(at("hero"));
	for (auto part : {"shousheng", "main_dh_rongyaoduijue/lit"})  // the ribbon, and the light on it
		at("btn_main/btn_rongyaoduijue").at(part).setActive(news.user->iswinFst == 0);
	at("btn_up").setActive(news.user->isStrong == 0);
	ShowLiveness(news.user->integral);
	ShowWinBox(news.winBox);
	at("btn_chat/xiaoaohongdian").setActive(user().fortuneCat >= 1);
	ShowOffers(news);
	// Must follow the steps that show or hide icons on the left, the week's button above and
	// ShowOffers, or gaps would remain.
	LayIcons();
	ShowLocks(news.user->guideAwaken == 1);
	// Taking the change out clears it, so a star won or lost moves once and the next state draws
	// it at rest.
	ShowRank(std::exchange(LeagueRank::change, LeagueRank::None));
	AddExp();
}

void MainUIPage::ShowNews(const JsonThirdRedLabel& news) {
	PATCHABLE(MainUIPage::ShowNews, this, news);
	showRedDots(*gameObject, news, dots);
	at("lefticons/bigpack/xiaohongdian").setActive(!user().isBigPack);
	at("btn_up/xiaohongdian").setActive(news.stronger > 0 || !user().isStronger);
	constexpr std::string_view boxes[] = {"main_mofaxiangliyoudongjing", "NormalRoot_kongKong"};
	// The value picks the text, 1 the first and 2 the second. With any other the old words stay.
	if (news.astrology == 1 || news.astrology == 2)
		setText("btn_astrologydiog/text_zhanxing", textOf(boxes[news.astrology - 1]));
}

void MainUIPage::ShowSomethingToMake() {
	PATCHABLE(MainUIPage::ShowSomethingToMake, this);
	auto& saved = *SavedData::s_instance;
	// With no items at all the dot is left as it was.
	if (saved.fragments.empty()) return;
	bool forCollection = canMake(saved, ItemKind::Collection);
	if (forCollection) user().isCollect = true;
	at("btn_enchanter/xiaohongdian").setActive(forCollection || canMake(saved, ItemKind::Heroes));
}

// The fire burns higher the more the player has done today.
void MainUIPage::ShowLiveness(int points) {
	PATCHABLE(MainUIPage::ShowLiveness, this, points);
	constexpr Vec2 flame {26, 46};
	setText("btn_liveness/num", std::to_string(points));
	auto& fire = at<Particles>("btn_liveness/fire");
	fire.object().setActive(points != 0);
	const ValLivenessDay* reached = nullptr;
	// Finds the highest step reached without relying on the table's order: with steps at 20, 50
	// and 80, 60 points give the one at 50. Below the lowest step the fire burns with the settings
	// it had.
	for (auto& day : GlobalConfigureTable::LivenessDayDic)
		if (day.score <= points && (!reached || day.score > reached->score)) reached = &day;
	if (!reached) return;
	float life = std::strtof(reached->startLifetime.c_str(), nullptr);
	// The table keeps these numbers as text. A lifetime of "1.0" lets the particles live between
	// 0.7 and 1.0.
	fire.setLife({life * .7f, life});
	fire.setWidth(flame * std::strtof(reached->startSize.c_str(), nullptr));
}

void MainUIPage::ShowOffers(const PlayerRefresh& news) {
	PATCHABLE(MainUIPage::ShowOffers, this, news);
	constexpr int onlineRewards = 5;  // a day
	// The first record decides: up to 5 the icon stays, from 6 on it goes. Without records it
	// isn't touched.
	if (!news.onlineRewards.empty())
		at("lefticons/zaixianjiangli").setActive(news.onlineRewards.front().ReceiveTimes <= onlineRewards);
	at("lefticons/firstpay").setActive(user().m_isRecharge != 1);
	at("lefticons/firstpay/xiaohongdian").setActive(!user().isFirstPay);
}

void MainUIPage::LayIcons() {
	PATCHABLE(MainUIPage::LayIcons, this);
	size_t place = 0;
	// Only visible icons use up a place: of three with the middle one hidden, the first takes
	// place 0 and the third place 1. Icons beyond the noted places stay where they are.
	for (auto* icon : at("lefticons").children())
		if (icon->isActive() && place < pro_pos.size()) icon->setPosition(pro_pos[place++]);
}

// --- stars ---

void MainUIPage::RestStars(const Stars& covers) {
	for (auto& cover : covers) {
		auto* animator = cover->get<Animator>();
		if (!animator) continue;
		// The rest pose is set before the animator is switched off, so a cover stopped halfway
		// doesn't stay that way.
		animator->play("rest");
		animator->setEnabled(false);
	}
}

void MainUIPage::ShowStars(const Stars& covers, int earned, LeagueRank::StarChange change) {
	// With 2 stars after a win, the cover at index 1 moves: it is shown although the star is
	// earned, so that it can be seen coming off. With 1 star after a loss, index 1 moves as well,
	// this time back on. An index outside the covers, such as 3 stars after a loss, means no
	// motion.
	int moving = change == LeagueRank::Won ? earned - 1 : earned;  // its cover comes off, or back on
	bool moves = change != LeagueRank::None && moving >= 0 && moving < int(covers.size());
	for (int i = 0; i < int(covers.size()); ++i) covers[size_t(i)]->setActive(i >= earned || (moves && i == moving));
	if (!moves) return;
	if (auto* animator = covers[size_t(moving)]->get<Animator>()) {
		animator->setBool("up", change == LeagueRank::Won);
		animator->setEnabled(true);
	}
}

void MainUIPage::ShowRank(LeagueRank::StarChange change) {
	PATCHABLE(MainUIPage::ShowRank, this, change);
	auto rank = LeagueRank::of(user().section);
	// A section without a rank leaves badge and stars as they were.
	if (!rank) return;
	at<RankBadge>("btn_main/btn_duanwei").Show(user().section);
	ShowStars(star, rank.stars, change);
}

void MainUIPage::ShowWinBox(const MflsBox& box) {
	PATCHABLE(MainUIPage::ShowWinBox, this, box);
	boxtimes = box.Surplus;
	// The old count is swapped out to notice a rise: from 1 to 2 the second cover comes off in
	// motion. A rise by two moves only the last of them, and beyond 3 there is no cover to move.
	int starsBefore = std::exchange(user().m_mflsbox, box.boxnum);
	setText("main_btn_goldbox/text_num2", std::to_string(boxtimes));
	ShowStars(xingxing, box.boxnum, box.boxnum > starsBefore && box.boxnum <= 3 ? LeagueRank::Won : LeagueRank::None);
	at("main_btn_goldbox/img_tips").setActive(box.boxnum > 2);
}

void MainUIPage::BoxOpened() {
	PATCHABLE(MainUIPage::BoxOpened, this);
	// The controller has already taken off the three spent stars, so this is the remainder.
	int left = user().m_mflsbox;
	RestStars(xingxing);  // the covers that had come off are whole again
	ShowStars(xingxing, left);
	at("main_btn_goldbox/img_tips").setActive(left > 2);
	Object& sparks = at("main_btn_goldbox/aixin_04");
	// Switched off first, so that switching it on starts the effect anew even if it was still
	// active.
	sparks.setActive(false);
	sparks.setActive(left == 0);
}

// --- features that open with time ---

struct MainUIPage::Unlock {
	std::string_view lock, seen;  // the preference that remembers it, followed by the player's uid
	int guide;                    // that explains it; 0: nothing to explain

	// The uid keeps players on one device apart: "qh_" and uid 123 make "qh_123".
	std::string key() const { return std::string(seen) + user().m_uid; }
	// A lock that sprang without a guide counts as seen only until the program ends, since the set
	// isn't saved.
	bool isSeen() const { return Preferences::getInt(key()) == 1 || unexplained.contains(key()); }
	void remember() const {
		Preferences::setInt(key(), 1);
		Preferences::saveSoon();
	}

	// Opened while there was no guide to explain them: it shall do so one day, but the lock needn't spring every time.
	static inline std::set<std::string> unexplained;
};

void MainUIPage::ShowLocks(bool awakeningIsReady) {
	PATCHABLE(MainUIPage::ShowLocks, this, awakeningIsReady);
	// These must be static: ExplainUnlock keeps a reference to one of them and goes on running
	// after this method has returned.
	static constexpr Unlock talents {"btn_talent/main_dh_suoding", "qh_", 201},
	    lastLight {"btn_main/btn_mofashouwangzhe/main_dh_suoding", "swz_", 0},
	    awakening {"btn_awaken/main_dh_suoding", "jx_", 200};
	auto levelIsReached = [](int gate) {
		auto* row = GlobalConfigureTable::GetOpenById(gate);
		// A missing row means not reached, the opposite of IsOpen.
		return row && user().m_level >= row->num;
	};
	for (auto* unlock : {&talents, &lastLight, &awakening})
		if (unlock->isSeen()) at(unlock->lock).setActive(false);

	// One at a time, so that each is noticed.
	if (!talents.isSeen() && levelIsReached(34) && !isguide)
		UnlockWithGuide(talents);
	else if (!lastLight.isSeen() && levelIsReached(33)) {
		// Nothing explains this one, so it is remembered at once and springs a single time. The
		// lock itself stays active for its animation, and the next state finds it seen and hides
		// it.
		lastLight.remember();
		at<Animator>(lastLight.lock).setEnabled(true);
		at(lastLight.lock).at("Text").setActive(false);
		SoundPlay::share_unlock();
	} else if (!awakening.isSeen() && awakeningIsReady && !isguide)
		UnlockWithGuide(awakening);

	// Read after the loop above has hidden the seen locks. While the lock is still there, the dot
	// stays dark.
	at("btn_talent/xiaohongdian").setActive(!user().isTalent && !at(talents.lock).isActive() && canGrowTalent());
}

void MainUIPage::UnlockWithGuide(const Unlock& what) {
	// Set before the routine starts, because another state may arrive while it waits and must not
	// begin a second explanation.
	isguide = true;
	explaining = start(ExplainUnlock(what));
}

Routine MainUIPage::ExplainUnlock(const Unlock& what) {
	PATCHABLE_ROUTINE(MainUIPage::ExplainUnlock, this, what);
	Object& button = *at(what.lock).parent();
	co_await until([&] { return canBeTapped(button); });  // the day's news may lie over it
	at<Animator>(what.lock).setEnabled(true);
	SoundPlay::share_unlock();
	// This covers the page while the lock springs, and each way out has to take it off again: the
	// end of this routine or EndUnlock.
	at("Image").setActive(true);
	co_await seconds(0.5);
	// No guide may be available. The key then goes into the set, so that the lock stays away for
	// this run but the explanation is tried again after a restart.
	if (auto* guide = HomeGuide::on(*gameObject->parent()))
		guide->Explain(what.guide);
	else
		Unlock::unexplained.insert(what.key());
	at("Image").setActive(false);
	at(what.lock).setActive(false);
}

// The page goes or begins anew before the feature was explained: next time, then. Nothing may stay covered.
void MainUIPage::EndUnlock() {
	// After a finished explanation isguide stays true, so this page explains no second feature.
	// Only one cut short is reset, and a later state may start it again.
	if (!App::instance().isRoutineRunning(explaining)) return;
	App::instance().stopRoutine(explaining);
	at("Image").setActive(false);
	isguide = false;
}
