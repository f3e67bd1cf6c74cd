/*
 * Flies a picked-up crystal or item to the role that got it and removes it there. SetData names
 * the object and stores its worth. SetUid then gives the picker and enables the component, which
 * is what sets Update going. Update looks the picker up, moves towards him frame by frame and, for
 * a crystal with a score that the local player gets, leaves a rising number over his role.
 */
#include "map/exp_data_controller.h"

#include "engine/canvas/theme.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"

void ExpDataController::SetData(std::string id, int score) {
	PATCHABLE(ExpDataController::SetData, this, id, score);
	object().setName(id);
	this->id = std::move(id);
	this->score = score;
}

void ExpDataController::SetUid(const std::string& uid) {
	PATCHABLE(ExpDataController::SetUid, this, uid);
	this->uid = uid;
	setEnabled(true);
}

void ExpDataController::Update() {
	constexpr float patience = 2;  // seconds
	float seconds = App::instance().deltaTime();
	if (!player) {
		player = object().parent()->parent()->get<GameController>()->GetRoleByUid(uid);
		// A picker who can't be found is looked for again each frame; after two seconds of that
		// the object goes without a flight.
		if (!player && (waited += seconds) > patience) object().destroy();
		if (!player) return;
	}
	constexpr float arrived = 50, far = 200, speed = 500;  // map units
	Vec2 at = object().localPosition();
	Vec2 way = player->object().localPosition() + MapDataContent::centerOffset * 100 - at;
	float distance = way.length();
	if (distance > arrived) {
		// 300 units away and with a frame of .02 seconds this is 20 units. The step is capped at
		// the distance, so that a long frame can't carry it past the role.
		float step = seconds * speed * (distance > far ? 2 : 1);
		object().setLocalPosition(at + way.normalized() * std::min(step, distance));
		return;
	}
	if (score && uid == SavedData::s_instance->m_user.m_uid) ShowScore();
	object().destroy();
}

void ExpDataController::ShowScore() {
	PATCHABLE(ExpDataController::ShowScore, this);
	Object& label = player->object().addChild("scoreTxt");
	label.setSize({100, 20});
	label.setScale(.1f);
	label.setLocalPosition({-15, 145});
	auto& text = label.add<Text>();
	text.setCatchesPointer(false);
	text.setOutline(true);
	text.setColor(Theme::color("good"));
	text.setText(fmt::format("+{}", score));
	label.add<ExpEffect>();
}

// Its steps are counted in frames.
void ExpEffect::Update() {
	// The scale grows from .1 to .7 in three frames; from the fourth on the label also rises. From
	// 145 it takes eight steps of 2 to 161 and goes in the frame after. The odd start matters: at
	// exactly 160 it would neither rise nor be removed.
	PATCHABLE(ExpEffect::Update, this);
	float size = object().scale().x;
	Vec2 at = object().localPosition();
	if (size < 1) object().setScale(size + .2f);
	if (size >= .6f && at.y < 160) {
		object().setLocalPosition({at.x, at.y + 2});
		auto& text = *object().get<Text>();
		text.setAlpha(text.alpha() - .1f);
	}
	if (at.y > 160) object().destroy();
}
