/*
 * Plays out what a league match did to the player's rank. Awake takes the standing from before the
 * match and the one in the player's own result, draws the old one, and ShowStart2 then picks a
 * course: a new rank, points moving within the same rank, or nothing to count. Add and Reduce are
 * the counting routines, one point at a time, and both write the same bar. Change and Stop follow
 * when the rank itself differs: they wait, end the first count through `moving`, redraw with the
 * new rank and start a second count.
 */
#include "hud/ranking_ui_controller.h"

#include "engine/motion/tween.h"
#include "framework/audio/cues.h"
#include "hud/battle.h"
#include "hud/game_ui_controller.h"
#include "hud/leave_match.h"

static constexpr double pointTime = .1;

void RankingUIController::Awake() {
	PATCHABLE(RankingUIController::Awake, this);
	icon1 = object().at<Image>("ranking_tu_icon");
	icon2 = object().at<Image>("ranking_tu_icon/ranking_tu_iconchange");
	duanwei = object().at<Text>("ranking_text_yingyongqingtong");
	jindutiao = object().at<Image>("ranking_ban_jingyantiao/jingyantiao");
	for (int i = 0; i < 3; ++i) xing[i] = object().at(fmt::format("main_zs_aixinsheng_0{}", i + 1));
	for (auto part : {"ranking_tu_icon/ranking_tu_iconchange", "ranking_text_zengjialiang", "ranking_text_jiansaoliang",
	                  "ranking_dh_duanweika"})
		object().at(part).setActive(false);
	fillLabel(object(), {"ranking_text_dianjirenyi", "PopupRoot_dianJi"});
	object().at("ranking_ban_heimu").getOrAdd<Button>().onClick(this, &RankingUIController::Close);

	auto* own = ownResult();
	sectionBefore = object().getInParents<GameUIController>()->sectionBefore;
	// With no result of the player's own, both sections are equal and ShowStart2 takes the course
	// where nothing moves.
	section = own ? own->section : sectionBefore;
	rank = LeagueRank::ofAny(sectionBefore);
	rank2 = LeagueRank::ofAny(section);
	if (!rank) return;
	ShowStart(rank);
	ShowBar(rank.points, rank.span);
	ShowStart2();
}

void RankingUIController::ShowStart(const LeagueRank& standing) {
	PATCHABLE(RankingUIController::ShowStart, this, standing);
	for (auto& icon : {icon1, icon2}) icon->setSprite(rankPicture(standing.row));
	duanwei->setText(standing->title);
	for (int i = 0; i < 3; ++i) {
		xing[i]->get<Animator>()->setEnabled(false);
		xing[i]->setScale(1);
		// The cover of an earned star turns transparent: with 2 stars, covers 0 and 1 get alpha 0
		// and cover 2 stays at 1.
		xing[i]->get<Image>()->setAlpha(i < standing.stars ? 0 : 1);
	}
}

void RankingUIController::ShowStart2() {
	PATCHABLE(RankingUIController::ShowStart2, this);
	// Cleared first, because a new rank or an unchanged section returns below without setting it.
	// Only a different number of stars within one rank makes it Won or Lost.
	LeagueRank::change = LeagueRank::None;
	if (rank.row != rank2.row) {
		bool isUp = rank2->score > rank->score;
		isUp ? SoundPlay::grading_upgrade() : SoundPlay::grading_falling();
		// The old rank's bar runs to its end first: full on the way up, empty on the way down. The
		// routine started next brings in the new rank.
		moving = start(isUp ? Add(rank.points, rank.span, rank.span) : Reduce(rank.points, 0, rank.span));
		start(isUp ? Change() : Stop());
		return;
	}
	if (section == sectionBefore) {
		constexpr int last = 3;
		object().at("ranking_dh_duanweika").setActive(section && MapDataContent::PlayerRank == last);
		return;
	}
	if (rank.stars < rank2.stars) {
		LeagueRank::change = LeagueRank::Won;
		SoundPlay::grading_jiaxing();
	} else if (rank.stars > rank2.stars) {
		LeagueRank::change = LeagueRank::Lost;
		SoundPlay::grading_jianxing();
	}
	ShowChange();
	moving = start(section > sectionBefore ? Add(rank.points, rank2.points, rank.span)
	                                       : Reduce(rank.points, rank2.points, rank.span));
}

// How many points came or went.
void RankingUIController::ShowChange() {
	PATCHABLE(RankingUIController::ShowChange, this);
	bool isLoss = section < sectionBefore;
	Object& number = object().at(isLoss ? "ranking_text_jiansaoliang" : "ranking_text_zengjialiang");
	// The format keeps the sign for gains too: from 120 to 145 reads +25, from 120 to 95 reads
	// -25.
	number.get<Text>()->setText(fmt::format("{:+}", section - sectionBefore));
	number.setActive(true);
	number.setScale(.3f);
	Tween::scaleTo(number, {1, 1}, .4f).ease(Ease::OutBack);
	if (isLoss) number.add<RankNumEffect>();
}

void RankNumEffect::Update() {
	constexpr float fadesFrom = -100, gone = -5;
	Vec2 at = object().localPosition();
	if (at.y >= gone) return object().setActive(false);
	auto& text = *object().get<Text>();
	// Ten updates at .1 each take a full alpha to 0, about 30 units of the climb, so the number is
	// invisible well before it reaches `gone`.
	if (at.y > fadesFrom) text.setAlpha(std::max(text.alpha() - .1f, 0.f));
	object().setLocalPosition(at + Vec2 {0, 3});
}

void RankingUIController::ShowBar(int points, int span) {
	// A span of 0 or less counts as a full bar, which also keeps the division from meeting zero.
	jindutiao->setFillAmount(span > 0 ? std::clamp(float(points) / float(span), 0.f, 1.f) : 1);
}

void RankingUIController::LightStar(int star, bool on) {
	PATCHABLE(RankingUIController::LightStar, this, star, on);
	if (star < 0 || star >= int(xing.size())) return;
	auto& animator = *xing[star]->get<Animator>();
	animator.setEnabled(true);
	animator.play(on ? "won" : "lost");
}

Routine RankingUIController::Add(int jindu, int jindu2, int fencha) {
	PATCHABLE_ROUTINE(RankingUIController::Add, this, jindu, jindu2, fencha);
	// The wait sits in the loop's step, so the first point moves at once and 20 points take about
	// 2 seconds. Equal ends only draw the bar.
	for (ShowBar(jindu, fencha); jindu < jindu2; co_await seconds(pointTime)) {
		// Taken before the point is added, so a step from one star to two lights index 1.
		int stars = LeagueRank::starsAt(jindu, fencha);
		ShowBar(++jindu, fencha);
		while (stars < LeagueRank::starsAt(jindu, fencha)) LightStar(stars++, true);
	}
}

Routine RankingUIController::Reduce(int jindu, int jindu2, int fencha) {
	PATCHABLE_ROUTINE(RankingUIController::Reduce, this, jindu, jindu2, fencha);
	for (ShowBar(jindu, fencha); jindu > jindu2; co_await seconds(pointTime)) {
		// Going down, the index is lowered before use: from two stars to one puts out index 1, the
		// same star that Add would light.
		int stars = LeagueRank::starsAt(jindu, fencha);
		ShowBar(--jindu, fencha);
		while (stars > LeagueRank::starsAt(jindu, fencha)) LightStar(--stars, false);
	}
}

Routine RankingUIController::Change() {
	PATCHABLE_ROUTINE(RankingUIController::Change, this);
	co_await seconds(1.8);
	icon2->object().setActive(true);
	co_await seconds(.4);
	icon2->object().setActive(false);
	co_await seconds(.2);
	// By now 2.4 seconds have passed, enough for about 24 points. A longer count would still be
	// running and would write the old rank's points over the new bar.
	stopRoutine(moving);
	LeagueRank fresh = rank2;
	// The new rank starts without stars, since the count from 0 lights each one as its points are
	// reached.
	fresh.stars = 0;
	ShowStart(fresh);
	icon1->object().setScale(1.6f);
	Tween::scaleTo(icon1->object(), {1, 1}, .5f).ease(Ease::OutBounce);
	ShowChange();
	moving = start(Add(0, rank2.points, rank2.span));
}

Routine RankingUIController::Stop() {
	PATCHABLE_ROUTINE(RankingUIController::Stop, this);
	co_await seconds(1.2);
	stopRoutine(moving);
	LeagueRank full = rank2;
	// The mirror of Change: the lower rank starts with a full bar and all three stars, and Reduce
	// puts out those that the remaining points don't cover.
	full.stars = 3;
	ShowStart(full);
	ShowChange();
	moving = start(Reduce(rank2.span, rank2.points, rank2.span));
}

void RankingUIController::Close() {
	PATCHABLE(RankingUIController::Close, this);
	// Only the first tap leaves the match; the flag is set in the same step that tests it.
	if (!std::exchange(isClose, true)) leaveMatch(object());
}
