/*
 * Drives pages through a Stage as a player would and checks what they answer and how they are
 * drawn. Input comes either from calls to the screen or, where it has a window, from events pushed
 * into SDL's queue and taken up by the next app.step. Drawing is judged by counts of the work
 * done, by the areas that changed, and by pixels held against a formula or a second, complete
 * drawing. SDL's queue and windows belong to the whole process, while each test builds its own
 * Stage.
 */
#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "engine/canvas/bitmap.h"
#include "engine/canvas/caret.h"
#include "engine/canvas/raster.h"
#include "engine/canvas/scene_view.h"
#include "stage.h"
#include "tests/picture.h"

TEST(SamplePage, EveryWidgetAnswersTheFinger) {
	Stage stage;
	// The names go by the order of Stage's members, so a member added or moved there breaks this
	// line.
	auto& [app, screen, canvas] = stage;
	Object& window = stage.openSample().at("window");
	// The capture needs an initialiser because before C++20 a lambda can't capture a structured
	// binding.
	auto tap = [&screen = screen](std::string path) { return screen.tap("sample(Clone)/window/" + path); };

	int played = 0, refused = 0;
	window.at<Button>("left/play").onClick([&] { ++played; });
	window.at<Button>("left/closed").onClick([&] { ++refused; });
	EXPECT_TRUE(tap("left/play"));
	// The closed button still takes the tap, hence true, but its handler must not run.
	EXPECT_TRUE(tap("left/closed"));
	EXPECT_EQ(played, 1);
	EXPECT_EQ(refused, 0);

	EXPECT_TRUE(tap("left/sound"));
	EXPECT_TRUE(window.at<Toggle>("left/sound").isOn());
	EXPECT_TRUE(tap("left/teams/newts"));
	EXPECT_TRUE(tap("left/teams/newts"));  // stays on: a team has to be chosen
	EXPECT_TRUE(window.at<Toggle>("left/teams/newts").isOn());
	EXPECT_FALSE(window.at<Toggle>("left/teams/moths").isOn());

	EXPECT_TRUE(tap("middle/name"));
	screen.type("Marzipan the Second");
	screen.key("Backspace");
	// The field holds 12 characters: typing ends at "Marzipan the", and Backspace takes the e.
	EXPECT_EQ(window.at<InputField>("middle/name").text(), "Marzipan th");
	auto& name = window.at<InputField>("middle/name");
	// With everything marked, the next typing replaces the old text. The line break in the middle
	// becomes one blank and the one at the end is dropped.
	Caret::markAll();
	screen.type("Sir\r\nBun\n");
	EXPECT_EQ(name.text(), "Sir Bun");
	// Left puts the caret before the n, Backspace removes the u, Home and Right go behind the S,
	// and Delete removes the i. That leaves "Sr Bn", with the caret where "ee" goes in.
	for (auto key : {"Left", "Backspace", "Home", "Right", "Delete"}) screen.key(key);
	screen.type("ee");
	EXPECT_EQ(name.text(), "Seer Bn");
	EXPECT_TRUE(tap("middle/password"));
	// Letters of two bytes and markup have to be kept as typed, while the text on show must not
	// give them away.
	screen.type("öl<color=#FF0000>");
	EXPECT_EQ(window.at<InputField>("middle/password").text(), "öl<color=#FF0000>");
	EXPECT_EQ(window.at<Text>("middle/password/text").text().find("color"), std::string::npos);

	Vec2 knob = stage.middleOf(window.at("middle/volume/knob"));
	screen.press(knob);
	// Far beyond the end of the bar, so the value has to stop at its maximum of 10.
	screen.moveTo(knob + Vec2 {400, 0});
	screen.release(knob + Vec2 {400, 0});
	EXPECT_EQ(window.at<Slider>("middle/volume").value(), 10);

	app.run(.5);
	EXPECT_TRUE(savePicture(screen, "canvas_sample"));
}

TEST(SamplePage, DrawingItAgainCostsNoLayoutAndNoPainting) {
	Stage stage;
	stage.openSample();
	stage.screen.draw();
	auto first = stage.screen.takeCounts();
	EXPECT_GT(first.textLayouts, 10);
	EXPECT_GT(first.atlasDraws, 50);
	stage.screen.draw();
	// The counts begin anew with each takeCounts, so these are the second drawing's alone. With
	// nothing changed it has to manage with the layouts and atlas pictures of the first.
	auto again = stage.screen.takeCounts();
	EXPECT_EQ(again.textLayouts, 0);
	EXPECT_EQ(again.atlasDraws, 0);
	EXPECT_LT(again.batches, 20);
}

TEST(Screen, LooksTheSameInAWindow) {
	Bitmap pictures[2];
	for (bool window : {false, true}) {
		Stage stage(640, 360, window);
		stage.openSample();
		// The bool is the index: 0 is the screen in memory, 1 the window.
		pictures[window] = stage.screen.picture();
	}
	// Has to hold before the loop, which reads both pictures up to the size of the first.
	ASSERT_EQ(pictures[0].bytes.size(), pictures[1].bytes.size());
	double sum = 0;
	for (size_t i = 0; i < pictures[0].bytes.size(); ++i) sum += std::abs(pictures[0].bytes[i] - pictures[1].bytes[i]);
	// The mean difference per byte, out of 255. The two ways of drawing may differ a little, but
	// not in what they show.
	EXPECT_LT(sum / double(pictures[0].bytes.size()), 3);
}

TEST(Screen, AWindowWaitsForNoLandscape) {
	for (int seed : {1, 2, 3}) {
		Stage stage(1280, 720, true);
		auto scene = std::make_shared<Sprite>();
		scene->size = {1280, 720};
		// The seed goes into the text of the look, so each round asks for a picture that the
		// rounds before didn't paint.
		scene->look = fmt::format("rect fill:#ff0000; clouds seed:{0}; aurora seed:{0}; town seed:{0} towers:.9", seed);
		stage.add("scene", {}, {1280, 720}).get<Image>()->setSprite(scene);
		stage.app.step(.02);
		// One step shows a frame although the landscape isn't ready yet.
		EXPECT_FALSE(stage.screen.isPainted());
		if (seed == 1) {
			// Asking for the picture waits until all of it is painted, as the next line checks.
			Bitmap whole = stage.screen.picture();
			EXPECT_TRUE(stage.screen.isPainted());
			// The ground is pure red, 255 in the first channel, so a lower value means that
			// something was painted over it.
			EXPECT_LT(whole.at(640, 700)[0], 200) << "the town stands there";
		}
	}  // the others are closed in the middle of it
}

// A comet that falls through the picture turns while it grows beyond the window.
TEST(Screen, AWindowShowsLargeTurnedPicturesWhole) {
	auto red = std::make_shared<Sprite>();
	red->look = "rect fill:#ff0000";
	// From a picture that fits the window to some that reach beyond it, among them a long narrow
	// one.
	for (Vec2 size : {Vec2 {200, 200}, Vec2 {700, 700}, Vec2 {1990, 1300}, Vec2 {1990, 120}}) {
		Stage stage(1280, 720, true);
		Object& comet = stage.add("comet", {40, 20}, size);
		comet.get<Image>()->setSprite(red);
		comet.setRotation(33);
		stage.app.step(.02);
		Bitmap seen = stage.screen.picture();
		int wrong = 0;
		for (int y = 0; y < seen.height; ++y)
			for (int x = 0; x < seen.width; ++x) {
				// Takes the middle of the pixel into the comet's own, unturned space. The canvas
				// has its origin in the middle and y upwards, so pixel (0, 0) is at (-639.5,
				// 359.5).
				Vec2 place = comet.toLocal(stage.screen.canvasToWorld({float(x) - 639.5f, 359.5f - float(y)}));
				Vec2 beyond {std::abs(place.x) - size.x / 2, std::abs(place.y) - size.y / 2};
				// How far the point lies outside the nearest border, negative inside. For a size
				// of 200, a place of (90, 0) gives max(-10, -100) = -10.
				float edge = std::max(beyond.x, beyond.y);
				// A strip of two units on both sides of the border is left out, as smoothing mixes
				// the colours there. Elsewhere the pixel has to be fully red or not red at all.
				wrong += std::abs(edge) > 2 && seen.at(x, y)[0] != (edge < 0 ? 255 : 0);
			}
		EXPECT_EQ(wrong, 0) << size.x;
	}
}

TEST(Screen, DrawsOnlyWhatMoves) {
	Stage stage;
	Object& page = stage.openSample();
	Atlas atlas;
	Painter painter(atlas);
	Raster raster(1280, 720);
	// Draws the tree into the one raster kept for the whole test and returns the share of the
	// picture that it reports as changed: 1 for the first drawing, 0 when nothing moved.
	auto drawnPart = [&] {
		drawTree(stage.app.root(), stage.screen.size(), {}, painter);
		raster.draw(painter, atlas, {});
		double sum = 0;
		for (auto& area : raster.changes()) sum += (area.x1 - area.x0) * (area.y1 - area.y0);
		return sum / (1280 * 720);
	};
	EXPECT_EQ(drawnPart(), 1);
	EXPECT_EQ(drawnPart(), 0);
	page.at("window/middle/coin").setRotation(10);
	double coin = drawnPart();
	EXPECT_GT(coin, 0);
	EXPECT_LT(coin, .05);
}

// Without a graphics card only what changed is brought to the window.
TEST(Screen, AWindowIsNeverStale) {
	Stage stage(700, 400, true);
	SDL_Window* window = nullptr;
	// SDL numbers its windows from 1 upwards and returns null for those that are gone, so this
	// finds the stage's window as long as it is the only one open. It wouldn't end if there were
	// none.
	for (uint32_t id = 1; !window; ++id) window = SDL_GetWindowFromID(id);
	Object& page = stage.openSample();
	Object &moved = stage.add("moved", {-100, 50}, {300, 200}), &light = stage.add("light", {200, 0}, {150, 150});
	moved.get<Image>()->setStyle("panel");
	light.get<Image>()->setMaterial({"additive", {}, {}});
	light.get<Image>()->setColor({1, .8f, .2f, .5f});

	// The new size reaches the screen only when the app takes up SDL's event, so it steps until
	// both agree.
	auto resize = [&](int width, int height) {
		SDL_SetWindowSize(window, width, height);
		while (stage.screen.size() != Vec2 {float(width), float(height)}) stage.app.step(.02);
	};
	struct Change {
		const char* what;
		std::function<void()> make;
	};
	// Carried out in this order on one stage, each on top of those before; the page goes last
	// because "below" still needs it. "drawn, not shown" draws the light without a step, so the
	// raster has seen a state that the window never got.
	const Change changes[] {
	    {"nothing", [] {}},
	    {"moved",
	     [&] {
		     moved.setPosition({-93.4f, 61});
	     }},
	    {"turned", [&] { moved.setRotation(20); }},
	    {"below",
	     [&] {
		     page.at("window/left").setPosition({3, 3});
	     }},
	    {"order", [&] { moved.setSiblingIndex(0); }},
	    {"colour", [&] { light.get<Image>()->setAlpha(.2f); }},
	    {"gone", [&] { light.setActive(false); }},
	    {"drawn, not shown", [&] { light.setActive(true), stage.screen.draw(), light.setActive(false); }},
	    {"another size", [&] { resize(640, 480); }},
	    {"back again", [&] { resize(700, 400); }},
	    {"another page", [&] { page.destroy(); }},
	};
	Atlas atlas;
	Painter painter(atlas);
	stage.app.step(.02);
	for (auto& change : changes) {
		change.make();
		// At least one step, to bring the change to the window, and then as many as unfinished
		// pictures need; an earlier comparison would find gaps.
		do stage.app.step(.02);
		while (!stage.screen.isPainted());
		Vec2 size = stage.screen.size();
		// Asked for anew each time, because a change of size makes the old surface invalid.
		SDL_Surface* shown = SDL_GetWindowSurface(window);
		ASSERT_EQ((Vec2 {float(shown->w), float(shown->h)}), size) << change.what;

		drawTree(stage.app.root(), size, {}, painter);
		// A new raster knows no earlier frame and so paints everything, which is what the window
		// has to look like.
		Raster whole(shown->w, shown->h, true);
		whole.draw(painter, atlas, {0, 0, 0, 1});
		int wrong = 0;
		for (int y = 0; y < shown->h; ++y) {
			// The pitch counts bytes and may be more than four times the width, so the row is
			// found before the cast to pixels.
			auto* row = reinterpret_cast<const uint32_t*>(static_cast<const char*>(shown->pixels) + y * shown->pitch);
			for (int x = 0; x < shown->w; ++x)
				for (int part : {0, 8, 16}) {
					// Takes one of the three lower bytes; the highest isn't a colour that the
					// window shows and isn't compared.
					auto value = [&](uint32_t pixel) { return int(pixel >> part & 255); };
					// Pictures lie elsewhere in this atlas, which rounds some pixels the other way.
					wrong += std::abs(value(row[x]) - value(whole.pixels()[y * shown->w + x])) > 1;
				}
		}
		EXPECT_EQ(wrong, 0) << change.what;
	}
}

TEST(ScrollView, FollowsTheFingerAndSpringsBack) {
	Stage stage;
	auto& [app, screen, canvas] = stage;
	Object& list = stage.openSample().at("window/list");
	auto& view = *list.get<ScrollView>();
	Vec2 middle = stage.middleOf(list);
	int clicks = 0;
	for (auto* button : list.at("Content").children()) button->get<Button>()->onClick([&] { ++clicks; });
	// The position is 1 at the upper end and 0 at the lower.
	EXPECT_FLOAT_EQ(view.position().y, 1);
	// Moves in five parts with a step after each, so the list sees a finger under way and not one
	// jump. The finger stays down: releasing is left to the caller.
	auto drag = [&, &app = app, &screen = screen](Vec2 by) {
		screen.press(middle);
		for (int i = 1; i <= 5; ++i) {
			screen.moveTo(middle + by * (float(i) / 5));
			app.step(.02);
		}
	};

	drag({0, -150});
	EXPECT_GT(view.position().y, 1.01f);  // pulled past its upper end
	screen.release(middle + Vec2 {0, -150});
	app.run(1);
	EXPECT_NEAR(view.position().y, 1, .001);

	drag({0, 150});
	screen.release(middle + Vec2 {0, 150});
	// Upwards by 150 goes further down the list, which may coast on after the release but not past
	// its lower end.
	app.run(2);
	EXPECT_LT(view.position().y, .8f);
	EXPECT_GE(view.position().y, 0);
	EXPECT_EQ(clicks, 0);  // what was dragged wasn't clicked
	// The same place without a drag is a click, on exactly one button.
	screen.tap(middle);
	EXPECT_EQ(clicks, 1);

	view.setPosition({0, 0});
	EXPECT_NEAR(view.position().y, 0, .001);
	EXPECT_FALSE(screen.tap("sample(Clone)/window/list/Content/hero_pip"));  // behind the mask now
}

TEST(Slider, FiresOnceForEachRealChange) {
	App app;
	auto& slider = app.root().addChild("slider").add<Slider>();
	std::vector<float> told;
	slider.changed.add([&](float v) { told.push_back(v); });
	slider.setRange(0, 10);
	slider.setValue(4);
	slider.setValue(4);
	slider.setRange(0, 100);
	slider.setRange(6, 100);  // pushes the value up
	slider.setValue(500);
	// Only three calls tell something: 4 once although it is set twice, 6 when the lower end rises
	// above it, and 100 as what is left of 500. A range that still contains the value tells
	// nothing.
	EXPECT_EQ(told, (std::vector<float> {4, 6, 100}));
}

namespace {
// Turns a picture's answer round: points inside its object's rectangle are refused and those
// outside accepted.
struct Hole : Component, HitFilter {
	bool acceptsHit(Vec2 world) const override { return !object().localRect().contains(object().toLocal(world)); }
};
}  // namespace

TEST(Pointer, ReachesTheTopmostThatWantsIt) {
	Stage stage;
	auto& [app, screen, canvas] = stage;
	std::string log;
	Object& below = stage.add("below", {0, 0}, {200, 200});
	below.add<Button>().onClick([&] { log += "below "; });
	Object& cover = stage.add("cover", {50, 0}, {100, 200});
	// The cover reaches from 0 to 100 across and the button from -100 to 100, so both lie under
	// this point, the cover on top as the later child.
	screen.tap(Vec2 {50, 0});
	EXPECT_EQ(log, "");  // a picture that catches the pointer, and has no use for it
	EXPECT_FALSE(screen.tap("below"));
	cover.get<Image>()->setCatchesPointer(false);
	screen.tap(Vec2 {50, 0});
	EXPECT_EQ(log, "below ");

	// An opaque sheet with a hole that lets clicks through to what lies below.
	Object& sheet = stage.add("sheet", {0, 0}, {1000, 600});
	Object& hole = sheet.addChild("hole");
	hole.setSize({60, 60});
	log.clear();
	screen.tap(Vec2 {0, 0});
	EXPECT_EQ(log, "");
	sheet.add<Hole>();
	// The filter goes by the sheet's own rectangle. At 60 by 60 the middle lies within it, so the
	// sheet refuses the tap and the button gets it.
	sheet.setSize({60, 60});
	screen.tap(Vec2 {0, 0});
	EXPECT_EQ(log, "below ");
	sheet.destroy();

	// Released elsewhere, it isn't a click; the press still ends where it began.
	auto& target = below.add<PointerTarget>();
	target.onDown.add([&](const PointerEvent&) { log += "down "; });
	target.onUp.add([&](const PointerEvent&) { log += "up "; });
	log.clear();
	screen.press({0, 0});
	screen.release({400, 0});
	EXPECT_EQ(log, "down up ");

	// A handler may destroy its own page.
	log.clear();
	// This handler joins the first one, which still writes "below ". The target's events come
	// before the click.
	below.get<Button>()->onClick([&] { below.destroy(); });
	screen.tap(Vec2 {0, 0});
	EXPECT_EQ(log, "down up below ");
	app.step(.02);
	EXPECT_FALSE(canvas.find("below"));
}

// As SDL tells of touches: each comes as the mouse's too.
TEST(Pointer, ATouchOnTheWindowCountsOnce) {
	Stage stage(1280, 720, true);
	std::string log;
	auto& target = stage.add("target", {0, 0}, {200, 200}).add<PointerTarget>();
	target.onDown.add([&](const PointerEvent&) { log += "down "; });
	target.onUp.add([&](const PointerEvent&) { log += "up "; });
	target.onClick.add([&](const PointerEvent&) { log += "click "; });
	// Pushes the mouse event that SDL derives from a touch and then the finger's own, and lets one
	// step take up both.
	auto touch = [&](Uint32 type, Uint32 mouseType) {
		SDL_Event finger {}, mouse {};
		finger.type = type;
		finger.tfinger.touchId = 1, finger.tfinger.fingerId = 7;
		// Finger places run from 0 to 1 over the window, so this is the middle, where the target
		// is.
		finger.tfinger.x = finger.tfinger.y = .5f;
		mouse.type = mouseType;
		// This id marks a mouse event as made from a touch, by which it can be told from a real
		// mouse.
		mouse.button.which = SDL_TOUCH_MOUSEID, mouse.button.button = SDL_BUTTON_LEFT;
		SDL_PushEvent(&mouse);
		SDL_PushEvent(&finger);
		stage.app.step(.02);
	};
	touch(SDL_FINGERDOWN, SDL_MOUSEBUTTONDOWN);
	touch(SDL_FINGERUP, SDL_MOUSEBUTTONUP);
	EXPECT_EQ(log, "down up click ");

	log.clear();
	touch(SDL_FINGERDOWN, SDL_MOUSEBUTTONDOWN);
	SDL_Event away {};
	away.type = SDL_WINDOWEVENT;
	// Losing the focus has to end the press: the target hears its up, but no click, and the finger
	// lifted later adds nothing.
	away.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
	SDL_PushEvent(&away);
	stage.app.step(.02);
	EXPECT_FALSE(stage.screen.isDown());
	touch(SDL_FINGERUP, SDL_MOUSEBUTTONUP);
	EXPECT_EQ(log, "down up ") << "who leaves the game clicks nothing";
}

// As SDL tells of keys: what they write follows them, that of shortcuts too where the letters aren't Latin.
TEST(Typing, GoesByTheKeyboardThatThePlayerHas) {
	Stage stage(1280, 720, true);
	auto& name = stage.openSample().at<InputField>("window/middle/name");
	// One stroke as SDL reports it: the key, then the text that it writes, if there is any, then a
	// step.
	auto press = [&](SDL_Scancode place, SDL_Keycode letter, int mod, const std::string& written) {
		SDL_Event key {}, text {};
		key.type = SDL_KEYDOWN;
		key.key.keysym = {place, letter, Uint16(mod), 0};
		text.type = SDL_TEXTINPUT;
		// The event is all zeros and one byte stays free, so the text remains terminated.
		written.copy(text.text.text, sizeof(text.text.text) - 1);
		SDL_PushEvent(&key);
		if (!written.empty()) SDL_PushEvent(&text);
		stage.app.step(.02);
	};
	EXPECT_FALSE(SDL_IsTextInputActive()) << "an input method would keep the keys that steer";
	name.focus();
	// SDL's key codes for letters are their Unicode values, so this is the м that lies where V is
	// on a Latin keyboard.
	press(SDL_SCANCODE_V, 0x43C, 0, "м");
	EXPECT_TRUE(SDL_IsTextInputActive());
	// Control with the key at A's place marks everything although its letter is ф, and the text
	// that comes along must not be written.
	press(SDL_SCANCODE_A, 0x444, KMOD_LCTRL, "ф");
	press(SDL_SCANCODE_C, SDLK_c, KMOD_LCTRL, "");
	press(SDL_SCANCODE_A, 0x444, 0, "ф");
	// Control with the right Alt is how AltGr can arrive. It writes a character here and must not
	// be taken for a shortcut.
	press(SDL_SCANCODE_Q, SDLK_q, KMOD_LCTRL | KMOD_RALT, "@");
	// The ф replaced everything that was marked, and the @ follows it.
	EXPECT_EQ(name.text(), "ф@");
	name.object().setActive(false);
	stage.app.step(.02);
	EXPECT_FALSE(SDL_IsTextInputActive());
}

TEST(Canvas, ShowsTheWholeReferenceAreaAtAnyShape) {
	// The smaller of width / 1280 and height / 720 sets the scale. For 2560 by 1080 that is 1.5,
	// giving 1706.67 by 720; for 1024 by 768 it is .8, giving 1280 by 960.
	struct {
		int width, height;
		Vec2 size;
	} cases[] {{1280, 720, {1280, 720}}, {2560, 1080, {1706.67f, 720}}, {1024, 768, {1280, 960}}};
	for (auto& c : cases) {
		Stage stage(c.width, c.height);
		stage.app.step(.02);
		EXPECT_NEAR(stage.canvas.size().x, c.size.x, .01);
		EXPECT_NEAR(stage.canvas.size().y, c.size.y, .01);
		Vec2 corner = stage.screen.worldToCanvas(stage.canvas.toWorld(c.size * .5f));
		EXPECT_NEAR(corner.x, c.size.x / 2, .05);
	}
}

TEST(Canvas, PagesStayInViewWhileTheCameraFollowsAFight) {
	Stage stage;
	Object& fighter = stage.add("fighter", {3000, 500}, {100, 100});
	// As a child of the fighter the camera sits 3000 units out, so the middle of the view is the
	// fighter.
	fighter.addChild("Camera").add<Camera>().zoom = 2;
	Object& popups = stage.canvas.addChild("PopupRoot");
	popups.setLayer("UI");
	popups.stretch();
	Object& dialog = popups.addChild("dialog");
	dialog.add<Image>();
	dialog.add<Button>();
	stage.app.step(.02);
	EXPECT_TRUE(stage.screen.tap("PopupRoot/dialog"));
	EXPECT_NEAR(stage.middleOf(fighter).length(), 0, .01);
	// The popups belong to a canvas that the camera has left far behind, yet the dialog has to be
	// in the middle of the view as well.
	EXPECT_NEAR(stage.middleOf(dialog).length(), 0, .01);
}
