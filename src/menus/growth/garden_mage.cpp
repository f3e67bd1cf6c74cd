/*
 * Animates the heroes of the garden. A GardenMage walks by a chain of tweens, each of which starts
 * the next when it ends. A Role1Atk runs a loop between animator and bolt: the swing ends, Update
 * shoots, the bolt lands, and OnDes starts the next swing.
 */
#include "growth/garden_mage.h"

#include "engine/motion/tween.h"

// --- at home ---

void GardenMage::Awake() {
	onClick(object(), "touch", [this] { tapped.fire(hero); });
}

void GardenMage::Show(bool isOwned) {
	auto& figure = object().at("figure");
	figure.at<Image>("body").setGrey(!isOwned);
	object().at<Button>("touch").setInteractable(isOwned);
	auto& anim = *figure.get<Animator>();
	anim.setSpeed(isOwned ? 1.f : 0.f);
	if (isOwned && !habit.empty()) anim.setBool(habit, true);
}

void GardenMage::Walk() {
	// The flag makes later calls harmless: a second chain of tweens would move him twice as far.
	if (std::exchange(isWalking, true) || round.size() < 3) return;
	object().at("figure").get<Animator>()->setBool("move", true);
	Step(0);
}

// He looks where he goes; up and down he keeps looking the same way.
void GardenMage::Step(size_t at) {
	// Three numbers make one leg. With six, the legs start at 0 and 3, and 6 goes back to 0. Legs
	// are relative moves, so a round that doesn't add up to zero would drift further each time.
	if (at + 3 > round.size()) at = 0;
	Vec2 way {round[at], round[at + 1]};
	auto& figure = object().at("figure");
	if (way.x != 0) figure.setScale({std::copysign(std::abs(figure.scale().x), way.x), figure.scale().y});
	Tween::moveBy(object(), way, round[at + 2]).ease(Ease::Linear).then([this, at] { Step(at + 3); });
}

void GardenMage::Say(const std::string& line) {
	Object& bubble = object().at("bubble");
	::setText(bubble, "text", line);
	bubble.setActive(true);
	object().setAsLastSibling();
}

void GardenMage::Quiet() {
	object().at("bubble").setActive(false);
}

// --- practice ---

void Role1Atk::Awake() {
	anim = object().at("figure").get<Animator>();
	if (!anim) return;
	anim->setBool("attack", true);
	anim->onStateExit.add([this](std::string_view state) {
		if (state == "attack") anim->setBool("attack", false);
	});
}

void Role1Atk::Update() {
	// Waits for the swing to end and for the last bolt to land. Speed 0, which GardenMage::Show
	// gives a figure that isn't owned, holds the shot back.
	if (!anim || anim->getBool("attack") || !flag || anim->getSpeed() == 0) return;
	flag = false;
	Atk();
}

void Role1Atk::Atk() {
	constexpr float wand = -60, target = -240, flight = .5f;
	go = ResourceMgr::Instance().CreateGameObject("growth/bolt", object());
	if (!go) return;
	go->setLocalPosition({wand, 0});
	// The flight may outlast this component, so the callback checks its reference first.
	Tween::moveTo(*go, {target, 0}, flight).ease(Ease::Linear).then([self = Ref<Role1Atk>(this)] {
		if (self) self->OnDes();
	});
}

void Role1Atk::OnDes() {
	constexpr float target = -300;
	if (go) go->destroy();
	if (auto* hit = ResourceMgr::Instance().CreateGameObject("growth/bolt_hit", object())) {
		hit->setLocalPosition({target, 0});
		hit->destroyAfter(.2);
	}
	flag = true;
	anim->setBool("attack", true);
}
