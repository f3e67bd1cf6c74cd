/*
 * Carries out the small widget jobs of pages: filling texts from the language table, binding
 * clicks and showing toasts. Paths are looked up below the object that is passed in, and language
 * texts go through textOf, which asks the languageText hook.
 */
#include "framework/pages/binding.h"

#include "engine/canvas/graphic.h"
#include "engine/canvas/widgets.h"
#include "engine/motion/tween.h"
#include "framework/audio/cues.h"
#include "framework/resources/resource_mgr.h"

// An unset hook and an empty text both count as missing and give the fallback.
std::string textOf(std::string_view key, std::string_view missing) {
	std::string text = languageText ? languageText(key) : std::string();
	return text.empty() ? std::string(missing) : text;
}

// With the unit "day", 1 looks up "day_one", while 0 and 7 look up "day". Number and text are
// joined without a space, so the table has to bring its own.
std::string counted(int64_t count, std::string_view unit) {
	return std::to_string(count) + textOf(count == 1 ? std::string(unit) + "_one" : std::string(unit));
}

void fillLabel(const Object& below, const Label& label) {
	setText(below, label.path, textOf(label.key));
}

void setText(const Object& below, std::string_view path, std::string text) {
	below.at<Text>(path).setText(std::move(text));
}

void onClick(const Object& below, std::string_view path, Delegate<> handler) {
	below.at(path).getOrAdd<Button>().setAction([handler = std::move(handler)] {
		SoundPlay::btnClick();
		handler();
	});
}

// As wide as its words, up to a width where they break into lines; the spark sits on the upper edge.
static void fitToast(const Object& toast, const Text& label) {
	constexpr float widest = 900, narrowest = 260;
	constexpr Vec2 border {80, 28};
	Object& background = toast.at("bg_toast");
	background.setSize({widest, background.size().y});
	Vec2 words = label.preferredSize() + border;
	// Words 300 wide give 380 with the border, 100 give the minimum of 260, and 1000 stop at 900.
	// The height only grows beyond what the template has.
	background.setSize({std::clamp(words.x, narrowest, widest), std::max(words.y, background.size().y)});
	toast.at("tu_toast").setPosition({0, background.size().y / 2});
}

void showToast(Object& parent, std::string_view text) {
	constexpr float rise = 300, life = 1.5f;
	Object* toast = ResourceMgr::Instance().CreateGameObject("NoHotFix/publicRes/prefabs/Toast/toast", parent);
	if (!toast) return;
	toast->setActive(true);
	toast->setScale(1);
	for (auto path : {"bg_toast", "tu_toast"}) toast->at<Image>(path).setAlpha(1);
	auto& label = toast->at<Text>("bg_toast/tx_toast");
	label.setAlpha(1);
	label.setText(std::string(text));
	fitToast(*toast, label);
	toast->setLocalPosition({0, -100});
	// Quickly up and out of the way: it is often about a field that the player is to correct.
	Tween::moveBy(*toast, {0, rise}, life).ease(Ease::OutBack);
	toast->destroyAfter(life);
}
