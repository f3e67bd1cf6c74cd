/*
 * Turns queued kill records into banners that cross the screen. The controller takes a record when
 * the feed is free, copies the template for its title and gives the copy a KillNoticeEffect, which
 * moves it and destroys it at the end. Both classes share MapDataContent::nextNotice: a kill's
 * banner claims it in Begin and gives it back on its way out.
 */
#include "hud/kill_notice_controller.h"

#include "hud/battle.h"
#include "hud/fading.h"

void KillNoticeController::Awake() {
	PATCHABLE(KillNoticeController::Awake, this);
	killTitles[0] = object().at("fight");
	for (size_t i = 1; i < killTitles.size(); ++i) killTitles[i] = object().at(fmt::format("item{}", i - 1));
	bossNotice = object().at("boss");
	fillLabel(*bossNotice, {"tx_kill", "fight_quanyuanzhuyi"});
	fillLabel(*bossNotice, {"text_boss", "fight_chuanshuoztgsmysymf"});
	MapDataContent::nextNotice = true;  // the last match may have ended under a banner
}

void KillNoticeController::Update() {
	if (MapDataContent::gameInitOver) Notice();
}

void KillNoticeController::Notice() {
	PATCHABLE(KillNoticeController::Notice, this);
	if (MapDataContent::noticeList.empty() || !MapDataContent::nextNotice) return;
	SoundPlay::fight_record();
	auto notice = MapDataContent::noticeList.take();
	// Keeps an unexpected title inside the array: 0 picks "fight", 3 picks "item2", and 9 becomes
	// 7, which is "item6".
	size_t title = size_t(std::clamp(notice.titleId, 0.f, float(killTitles.size() - 1)));
	auto& banner = instantiate(*killTitles[title], &object()).add<KillNoticeEffect>();
	banner.SetName(notice);
	banner.Begin(true);
}

void KillNoticeController::BossNotice() {
	PATCHABLE(KillNoticeController::BossNotice, this);
	instantiate(*bossNotice, &object()).add<KillNoticeEffect>().Begin(false);
}

void KillNoticeEffect::SetName(const KillNotice& notice) {
	PATCHABLE(KillNoticeEffect::SetName, this, notice);
	auto show = [&](std::string_view path, const std::string& name, int group) {
		auto& text = object().at<Text>(path);
		text.setPlain(true);
		text.setText(name);
		text.setColor(group == SavedData::s_instance->room.group ? side::own : side::enemy);
	};
	show("jishazhe_fight", notice.killer, notice.killerGroup);
	show("beijisha_fight", notice.victim, notice.victimGroup);
}

void KillNoticeEffect::Begin(bool letsNextStart) {
	PATCHABLE(KillNoticeEffect::Begin, this, letsNextStart);
	constexpr float wayIn = 150;
	object().setActive(true);
	holdsFeed = isFading = letsNextStart;
	if (holdsFeed) MapDataContent::nextNotice = false;
	object().setPosition(object().position() - Vec2 {wayIn, 0});
	fade(0);
}

// Below -10 the banner speeds up frame by frame, then it stands for 30 frames, then it leaves at 4
// world units, or 400 canvas units, a second. On the 11th frame of leaving addT reaches 41 and the
// feed is freed, so the next banner can follow before this one is gone.
void KillNoticeEffect::Update() {
	constexpr float rest = -10, gone = 150;  // places, in canvas units
	constexpr int held = 30, nextFrom = 40;
	if (object().localPosition().x < rest) {
		move(addV);
		addV += .5f;
		fade(.2f);
	} else if (addT < held)
		++addT;
	else if (object().localPosition().x < gone) {
		move(4);
		fade(-.1f);
		if (++addT > nextFrom) letNextStart();
	} else
		object().destroy();
}

void KillNoticeEffect::move(float worldUnits) {
	constexpr float canvasUnits = 100;
	object().setPosition(object().position() + Vec2 {worldUnits * canvasUnits * App::instance().deltaTime(), 0});
}

void KillNoticeEffect::fade(float change) {
	alpha = std::clamp(alpha + change, .1f, 1.f);
	if (isFading) fadeChildren(object(), alpha);
}

// Works once per banner. OnDestroy calls it again, and without the exchange a banner that has
// already let go would free the feed while its successor holds it.
void KillNoticeEffect::letNextStart() {
	if (std::exchange(holdsFeed, false)) MapDataContent::nextNotice = true;
}
