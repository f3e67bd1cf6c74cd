#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/core/object.h"

struct Bitmap;

// The main canvas: scales its object so that the whole reference area of 1280 x 720 stays visible, and widens
// what is left over ("expand"). Children on layer "UI", the roots of pages, stay in view wherever a fight's camera
// goes.
class Canvas : public Component {
public:
	static constexpr Vec2 reference {1280, 720};
	Vec2 size() const { return object().size(); }  // in canvas units, never less than the reference

private:
	void OnEnable() override { Update(); }
	void Update() override;
	void LateUpdate() override;
};

// What part of the world is seen. Menus look at the canvas; a fight moves and zooms it.
class Camera : public Component {
public:
	float zoom = 1;
	Color background {0, 0, 0, 1};
	Rect viewport {{0, 0}, {1, 1}};  // part of the screen it fills; a shake moves it
	Vec2 pixelSize() const;

	static Camera* main();  // the first one that is active
	FIELDS(Camera, Component, zoom, background)

private:
	void OnEnable() override;
	void OnDisable() override;
};

// The window or its stand-in: draws the tree, turns input into clicks and drags. Tests create one without a
// display, tap widgets by path and save what is seen; it draws only when asked to, so that frames stay cheap.
// Create it after the App.
class Screen {
public:
	struct Options {
		int width = 1280, height = 720;
		bool window = false;
		std::string title;
	};
	explicit Screen(Options options);
	~Screen();
	static Screen* current();

	Vec2 size() const;  // in pixels
	Vec2 canvasToWorld(Vec2 canvas) const;
	Vec2 worldToCanvas(Vec2 world) const;

	// --- input, as a player gives it; places in canvas units, the middle of the screen is 0, 0 ---
	using Finger = std::int64_t;
	static constexpr Finger mouse = -1;
	void press(Vec2 at, Finger finger = mouse);
	void moveTo(Vec2 at, Finger finger = mouse);
	void release(Vec2 at, Finger finger = mouse);
	void letGo();  // all fingers, without a click
	void tap(Vec2 at) { press(at), release(at); }
	void type(std::string_view text);
	void key(std::string_view name);  // "Backspace", "Return", "Escape"; down until the next frame has run
	void wheel(Vec2 at, Vec2 turns);
	bool isDown() const;                          // any finger
	bool wentDown() const;                        // in this frame
	bool isKeyDown(std::string_view name) const;  // SDL's key names: "W", "Left", "Space"
	Vec2 pointer() const;                         // canvas units, of whichever finger moved last
	// What is written on the key that an English keyboard calls so; nothing if that is no Latin letter.
	std::string letterOn(std::string_view key) const;

	// Taps the middle of the object at that path below the main canvas. False when it isn't there, is hidden,
	// or something else lies over it: the reason is logged.
	bool tap(std::string_view path);
	// What a tap at that place would reach.
	Object* hit(Vec2 canvas) const;

	void draw();
	// While a loading page covers everything, what is new below is painted bit by bit and the page keeps moving.
	void setCover(Object* page);
	void forgetUnseen();                    // gives the memory of pictures back that are no longer shown
	bool isPainted() const;                 // nothing was left for the next frame
	Bitmap picture();                       // draws first
	bool savePng(const std::string& file);  // draws first
	// Work done since the last call, for tests and benches: nothing may grow when nothing changed.
	struct Counts {
		int textLayouts = 0, atlasDraws = 0, batches = 0;
	};
	Counts takeCounts();

private:
	class Impl;
	std::unique_ptr<Impl> impl;
};
