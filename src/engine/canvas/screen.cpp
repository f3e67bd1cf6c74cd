/*
 * Joins the tree of objects to SDL and the renderer. In each frame of a window the input phase
 * turns SDL's events into calls of Screen's own press, moveTo, release, wheel and type; the draw
 * phase then moves the fingers on, draws, and forgets which keys and presses were new. Places are
 * measured in three ways: in canvas units from the middle of the screen with y upwards, in pixels
 * from the upper left corner, and in the world as the main camera sees it. Without a window
 * nothing is drawn until somebody asks for it.
 */
#include "engine/canvas/screen.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <map>
#include <set>

#include "engine/assets/names.h"
#include "engine/canvas/caret.h"
#include "engine/canvas/keys.h"
#include "engine/canvas/look_painters.h"
#include "engine/canvas/painter.h"
#include "engine/canvas/png.h"
#include "engine/canvas/pointer_input.h"
#include "engine/canvas/renderer.h"
#include "engine/canvas/scene_view.h"
#include "engine/canvas/text_layout.h"
#include "engine/canvas/widgets.h"
#include "engine/core/app.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/platform/paths.h"

namespace {

constexpr SDL_Keycode lastLatin = 0x24F;  // with accents and all

Screen* currentScreen = nullptr;

// The enabled cameras in the order in which they were enabled. The first is the main one; when it
// is disabled, the next takes its place.
std::vector<Camera*>& cameras() {
	static std::vector<Camera*> all;
	return all;
}

}  // namespace

// --- canvas and camera ---

void Canvas::Update() {
	Vec2 pixels = Screen::current() ? Screen::current()->size() : reference;
	// Undoes the factor of 100 in `worldToPixels`, so that one unit of the canvas is one pixel at
	// the reference size.
	object().setScale(.01f);
	// The tighter side keeps its reference length and the other grows: on a screen twice as wide
	// as the reference and equally high, the divisor is 1 and the canvas becomes twice as wide.
	object().setSizeDelta(pixels / std::min(pixels.x / reference.x, pixels.y / reference.y));
}

void Canvas::LateUpdate() {
	Camera* camera = Camera::main();
	if (!camera) return;
	for (size_t i = 0; i < object().childCount(); ++i) {
		Object& root = *object().child(i);
		// The camera's own object is left out, or it would be scaled by its own zoom.
		if (root.layer() != "UI" || &root == &camera->object()) continue;
		root.setWorldPosition(camera->object().worldPosition());
		// Cancels the zoom in `worldToPixels`: at zoom 2 the root is half as large in the world
		// and looks the same on the screen.
		root.setScale(1 / camera->zoom);
	}
}

void Camera::OnEnable() {
	cameras().push_back(this);
}
void Camera::OnDisable() {
	std::erase(cameras(), this);
}
Camera* Camera::main() {
	return cameras().empty() ? nullptr : cameras().front();
}
Vec2 Camera::pixelSize() const {
	return Screen::current() ? Screen::current()->size() : Canvas::reference;
}

// --- the screen ---

class Screen::Impl {
public:
	// Members are built in the order of their declaration, so the renderer is there before the
	// others and the painter that use it, and it is destroyed after them. Without a window there
	// are no others; they are reached for only when the painter has ordered something or isn't
	// complete.
	Impl(Screen& owner, const Options& options)
	    : owner(owner),
	      hasWindow(options.window),
	      renderer(options.window ? Renderer::inWindow(options.title, options.width, options.height)
	                              : Renderer::inMemory(options.width, options.height)),
	      others(options.window ? std::make_unique<LookPainters>(
	                                  Paths::persistentData() + "/looks",
	                                  [this](const Bitmap& picture) { return renderer->texture(picture); })
	                            : nullptr),
	      painter(atlas, others.get()) {}

	PointerEvent at(Vec2 canvas) {
		// Press, move and release of every finger pass through here, so this is the last place of
		// any of them. The wheel, whose event is read without a place, turns there.
		pointer = canvas;
		PointerEvent e;
		e.screen = canvas;
		e.world = owner.canvasToWorld(canvas);
		e.time = Clock::realSeconds();
		return e;
	}
	// Makes the entry when the finger is new, even if it only moves. `endFrame` takes it out again
	// once the finger is up and its button has sprung back.
	PointerInput& finger(Finger id) { return fingers.try_emplace(id, fingers).first->second; }
	// Of the canvas, from shares of the window's width and height.
	Vec2 fromWindow(float x, float y) const {
		Vec2 size = renderer->size();
		float scale = std::min(size.x / Canvas::reference.x, size.y / Canvas::reference.y);
		// From the middle, with y upwards: in 800 by 600 pixels at scale 2, the shares .75 and .25
		// give 100 and 75.
		return Vec2 {(x - .5f) * size.x, (.5f - y) * size.y} / scale;
	}
	Vec2 fromMouse(int x, int y) const {
		int w = 1, h = 1;
		// The mouse is told in the window's units, which on dense displays aren't pixels. Shares
		// of the window's size fit both.
		if (SDL_Window* window = SDL_GetMouseFocus()) SDL_GetWindowSize(window, &w, &h);
		return fromWindow(float(x) / float(w), float(y) / float(h));
	}

	void readEvents();
	void readPointer(const SDL_Event& e);
	void keyDown(SDL_Keycode code);
	void shortcut(const SDL_Keysym& key);  // with the control key
	void endFrame();
	void draw(const Object* cover = nullptr);
	void forgetUnseen() {
		atlas.forgetUnseen();
		if (others) others->forgetUnseen();
	}
	Object* mainCanvas() const;

	Screen& owner;
	const bool hasWindow;
	std::unique_ptr<Renderer> renderer;
	std::unique_ptr<LookPainters> others;
	Atlas atlas;  // its textures are the renderer's and the others'
	Painter painter;
	Fingers fingers;
	Vec2 pointer;
	std::set<std::string> tappedKeys;
	// The first holds until the end of the frame; while the second is set, nothing is drawn.
	bool pressedNow = false, isMinimized = false;
	Ref<Object> cover;
	double frameBegan = 0;
	Vec2 drawnSize;
	Counts counts;
};

// By the key's place, so that other keyboards steer with the same fingers.
static void steer(SDL_Scancode place, bool down) {
	static const std::map<SDL_Scancode, Keys::Key> keys {
	    {SDL_SCANCODE_A, Keys::Left}, {SDL_SCANCODE_D, Keys::Right},   {SDL_SCANCODE_W, Keys::Up},
	    {SDL_SCANCODE_S, Keys::Down}, {SDL_SCANCODE_LEFT, Keys::Left}, {SDL_SCANCODE_RIGHT, Keys::Right},
	    {SDL_SCANCODE_UP, Keys::Up},  {SDL_SCANCODE_DOWN, Keys::Down},
	};
	// With a field in focus even a press sets the key to up, so that typing an A doesn't steer.
	if (auto key = keys.find(place); key != keys.end()) Keys::set(key->second, down && !InputField::focused());
}

// SDL tells of each touch as the mouse's too, and on phones of the mouse as a touch: those are left out.
void Screen::Impl::readPointer(const SDL_Event& e) {
	// SDL_Event is a union: each of these two means something only in the cases below that ask for
	// it.
	bool isLeft = e.button.button == SDL_BUTTON_LEFT && e.button.which != SDL_TOUCH_MOUSEID;
	bool isTouch = e.tfinger.touchId != SDL_MOUSE_TOUCHID;
	auto touched = [&] { return fromWindow(e.tfinger.x, e.tfinger.y); };
	switch (e.type) {
		case SDL_MOUSEBUTTONDOWN:
			if (isLeft) owner.press(fromMouse(e.button.x, e.button.y));
			break;
		case SDL_MOUSEBUTTONUP:
			if (isLeft) owner.release(fromMouse(e.button.x, e.button.y));
			break;
		case SDL_MOUSEMOTION:
			if (e.motion.which != SDL_TOUCH_MOUSEID) owner.moveTo(fromMouse(e.motion.x, e.motion.y));
			break;
		case SDL_FINGERDOWN:
			if (isTouch) owner.press(touched(), e.tfinger.fingerId);
			break;
		case SDL_FINGERUP:
			if (isTouch) owner.release(touched(), e.tfinger.fingerId);
			break;
		case SDL_FINGERMOTION:
			if (isTouch) owner.moveTo(touched(), e.tfinger.fingerId);
			break;
	}
}

// AltGr, which writes letters, comes with the control key on some keyboards.
static bool isShortcut(const SDL_Keysym& key) {
	return (key.mod & KMOD_CTRL) && !(key.mod & (KMOD_ALT | KMOD_MODE));
}

void Screen::Impl::readEvents() {
	frameBegan = Clock::realSeconds();
	// An input method keeps letters for itself: those that steer a role aren't for it.
	bool isTyping = InputField::focused();
	// Called only on a change, not in every frame.
	if (isTyping != bool(SDL_IsTextInputActive())) isTyping ? SDL_StartTextInput() : SDL_StopTextInput();
	bool wasShortcut = false;  // with other letters than Latin ones it is followed by its text
	for (SDL_Event e; SDL_PollEvent(&e);) {
		if (e.type == SDL_QUIT) App::instance().quit();
		readPointer(e);
		if (e.type == SDL_MOUSEWHEEL) owner.wheel(owner.pointer(), {e.wheel.preciseX, e.wheel.preciseY});
		if (e.type == SDL_TEXTINPUT && !wasShortcut) owner.type(e.text.text);
		// Set anew by each event, so only a text that follows the shortcut directly is held back.
		wasShortcut = e.type == SDL_KEYDOWN && isShortcut(e.key.keysym);
		if (e.type == SDL_KEYDOWN) {
			if (wasShortcut)
				shortcut(e.key.keysym);
			else
				keyDown(e.key.keysym.sym);
			// A short press may be over before anybody asks for it.
			if (!e.key.repeat && !InputField::focused())
				tappedKeys.insert(lowered(SDL_GetScancodeName(e.key.keysym.scancode)));
		}
		if (e.type == SDL_KEYDOWN || e.type == SDL_KEYUP) steer(e.key.keysym.scancode, e.type == SDL_KEYDOWN);
		if (e.type != SDL_WINDOWEVENT) continue;
		// The release of a key or finger may go to another window now, so nothing is left held
		// down.
		if (e.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Keys::releaseAll(), owner.letGo();
		if (e.window.event == SDL_WINDOWEVENT_MINIMIZED || e.window.event == SDL_WINDOWEVENT_RESTORED) {
			isMinimized = e.window.event == SDL_WINDOWEVENT_MINIMIZED;
			App::instance().pause(isMinimized);
		}
	}
}

void Screen::Impl::keyDown(SDL_Keycode code) {
	InputField* field = InputField::focused();
	// While input is on hold the field keeps its focus but takes no keys.
	if (!field || InputHold::active()) return;
	static const std::map<SDL_Keycode, Caret::Way> ways {{SDLK_LEFT, Caret::Left}, {SDLK_RIGHT, Caret::Right},
	                                                     {SDLK_UP, Caret::Home},   {SDLK_DOWN, Caret::End},
	                                                     {SDLK_HOME, Caret::Home}, {SDLK_END, Caret::End}};
	if (auto way = ways.find(code); way != ways.end()) Caret::move(way->second);
	if (code == SDLK_BACKSPACE) field->erased();
	if (code == SDLK_DELETE) Caret::erase();
	if (code == SDLK_RETURN || code == SDLK_KP_ENTER) field->submit();
	if (code == SDLK_TAB) field->goOn();
	if (code == SDLK_ESCAPE) field->blur();
}

// A letter past `lastLatin` is replaced by counting from the place of A: the key at the place of V
// lies 21 further, and SDLK_a + 21 is the v.
void Screen::Impl::shortcut(const SDL_Keysym& key) {
	if (!InputField::focused() || InputHold::active()) return;
	// Where the letter isn't Latin the key's place decides.
	SDL_Keycode code = key.sym > lastLatin ? SDLK_a + (key.scancode - SDL_SCANCODE_A) : key.sym;
	if (code == SDLK_a) Caret::markAll();
	if (code == SDLK_v && SDL_HasClipboardText()) {
		// SDL hands over a copy that the caller must give back with SDL_free, here after the field
		// has taken the text.
		std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
		owner.type(text.get());
	}
}

void Screen::Impl::endFrame() {
	for (auto& [id, finger] : fingers) {
		finger.advance(App::instance().deltaTime());
		// A lifted touch no longer points at anything, while a mouse still hovers.
		if (id != mouse && !finger.isDown()) finger.leave();
	}
	// A lifted finger stays until its squeeze is back at 0, or the button would jump to its full
	// size. The mouse's entry is kept.
	std::erase_if(fingers, [](auto& entry) {
		auto& [id, finger] = entry;
		return id != mouse && !finger.isDown() && finger.squeeze().depth <= 0;
	});
	if (hasWindow && !isMinimized) draw(cover.get()), renderer->show();
	// Cleared last, so that whoever asks earlier in the frame still learns of a press that was
	// already over.
	pressedNow = false;
	tappedKeys.clear();
}

void Screen::Impl::draw(const Object* cover) {
	Vec2 size = renderer->size();
	std::vector<Squeeze> squeezes;
	// Collected once, along with the size, so that a second pass below lays out the same state.
	for (auto& [id, finger] : fingers) squeezes.push_back(finger.squeeze());
	drawTree(App::instance().root(), size, squeezes, painter, cover);
	// Most of what a new page brings is painted at once, and it appears whole.
	if (painter.hasOrdered()) {
		constexpr double longest = .007;  // the rest of the frame draws; with more, one is missed
		// Counted from the start of the input phase: if 4 ms have gone by, up to 3 ms are left to
		// wait, and after 7 ms none.
		others->wait(std::max(0., frameBegan + longest - Clock::realSeconds()));
		drawTree(App::instance().root(), size, squeezes, painter, cover);
	}
	Camera* camera = Camera::main();
	renderer->draw(painter, atlas, camera ? camera->background : Color {0, 0, 0, 1});
	counts.textLayouts += TextLayout::takeCount();
	counts.atlasDraws += atlas.takePaintCount();
	// Counts the batches of the last pass only, as that is the one the renderer draws.
	counts.batches += int(painter.batches().size());
	// For another size all is painted anew. Of the old pictures only those are of use that stand in for them now.
	if (std::exchange(drawnSize, size) != size) forgetUnseen();
}

// The tagged object comes first, then a Canvas found in the tree, then the root itself, so the
// answer is never null.
Object* Screen::Impl::mainCanvas() const {
	if (Object* tagged = App::instance().findByTag("MainCanvas")) return tagged;
	Canvas* canvas = App::instance().root().getInChildren<Canvas>();
	return canvas ? &canvas->object() : &App::instance().root();
}

Screen::Screen(Options options) {
	if (currentScreen) throw std::logic_error("one Screen at a time");
	impl = std::make_unique<Impl>(*this, options);
	// Set only after the Impl was built: if that throws, another Screen can still be made.
	currentScreen = this;
	auto hook = [this](Phase phase, void (Impl::*method)()) {
		App::instance().onPhase(phase, [this, method] {
			// Keeps a callback from reaching for `impl` once the destructor has cleared
			// `currentScreen`.
			if (currentScreen == this) (impl.get()->*method)();
		});
	};
	if (options.window) hook(Phase::Input, &Impl::readEvents);
	hook(Phase::Draw, &Impl::endFrame);
}

Screen::~Screen() {
	currentScreen = nullptr;
}
Screen* Screen::current() {
	return currentScreen;
}

Vec2 Screen::size() const {
	return impl->renderer->size();
}

Vec2 Screen::canvasToWorld(Vec2 canvas) const {
	Vec2 pixels = size();
	float scale = std::min(pixels.x / Canvas::reference.x, pixels.y / Canvas::reference.y);
	// In 800 by 600 pixels at scale 2, the canvas place 10, 20 is the pixel 420, 260, which the
	// inverse then takes to the world.
	return worldToPixels(pixels).inverse().apply({pixels.x / 2 + canvas.x * scale, pixels.y / 2 - canvas.y * scale});
}

Vec2 Screen::worldToCanvas(Vec2 world) const {
	// The way back: the pixel 420, 260 is 20, -40 from the middle, and with y turned and divided
	// by 2 that is 10, 20 again.
	Vec2 pixels = size(), p = worldToPixels(pixels).apply(world) - pixels * .5f;
	return Vec2 {p.x, -p.y} / std::min(pixels.x / Canvas::reference.x, pixels.y / Canvas::reference.y);
}

// --- input ---

void Screen::press(Vec2 at, Finger finger) {
	// Only new presses are refused. Moves and releases still come through, so that a finger that
	// was down before the hold can be lifted.
	if (InputHold::active()) return;
	impl->pressedNow = true;
	impl->finger(finger).press(impl->at(at));
}
void Screen::moveTo(Vec2 at, Finger finger) {
	impl->finger(finger).move(impl->at(at));
}
void Screen::release(Vec2 at, Finger finger) {
	impl->finger(finger).release(impl->at(at));
}
void Screen::letGo() {
	// Cancelled instead of released, and without a place, so the pointer stays where it was.
	for (auto& [id, finger] : impl->fingers) finger.cancel();
}
bool Screen::isDown() const {
	return std::ranges::any_of(impl->fingers, [](auto& entry) { return entry.second.isDown(); });
}
bool Screen::wentDown() const {
	return impl->pressedNow;
}
Vec2 Screen::pointer() const {
	return impl->pointer;
}

void Screen::wheel(Vec2 at, Vec2 turns) {
	Object* found = hit(at);
	// A wheel turned by 0, 1 scrolls by 0, -60 the view that holds the object under the pointer.
	if (auto* view = found ? found->getInParents<ScrollView>() : nullptr) view->scroll(Vec2 {turns.x, -turns.y} * 60);
}

void Screen::type(std::string_view text) {
	if (InputField* field = InputField::focused(); field && !InputHold::active()) field->typed(text);
}

void Screen::key(std::string_view name) {
	// Stands in for a press that SDL didn't report. The name counts as tapped until the end of the
	// frame, even while a field has the focus.
	impl->tappedKeys.insert(lowered(name));
	impl->keyDown(SDL_GetKeyFromName(std::string(name).c_str()));
}

bool Screen::isKeyDown(std::string_view name) const {
	// Taps come first, since they also count without a window and when the key is already up
	// again. The keyboard's own state is asked only while nobody types.
	if (impl->tappedKeys.contains(lowered(name))) return true;
	if (!impl->hasWindow || InputField::focused()) return false;
	return SDL_GetKeyboardState(nullptr)[SDL_GetScancodeFromName(std::string(name).c_str())];
}

std::string Screen::letterOn(std::string_view key) const {
	// From the key's place to what the current layout writes there: on a French keyboard the place
	// named Q gives A. Letters outside the Latin ranges give an empty text.
	SDL_Keycode letter = SDL_GetKeyFromScancode(SDL_GetScancodeFromName(std::string(key).c_str()));
	bool isLatin = (letter >= SDLK_a && letter <= SDLK_z) || (letter >= 0xC0 && letter <= lastLatin);
	return isLatin ? SDL_GetKeyName(letter) : "";
}

Object* Screen::hit(Vec2 canvas) const {
	return hitTree(App::instance().root(), canvasToWorld(canvas));
}

bool Screen::tap(std::string_view path) {
	Object* target = impl->mainCanvas()->find(path);
	if (!target || !target->isActiveInTree()) {
		logWarning("tap: {} is {}", path, target ? "hidden" : "not there");
		return false;
	}
	if (InputHold::active()) {
		logWarning("tap: {} feels nothing, an answer is awaited", path);
		return false;
	}
	Vec2 place = worldToCanvas(target->toWorld(target->localRect().center()));
	Object *found = hit(place), *reached = PointerInput::handlerOf(found, PointerStep::Click);
	bool below = false;
	for (Object* o = found; o && !below; o = o->parent()) below = o == target;
	// Hitting the target or something within it will do, and so will another object with the same
	// click handler, such as the picture of a button whose label is the target.
	if (!found || (!below && reached != PointerInput::handlerOf(target, PointerStep::Click))) {
		logWarning("tap: {} can't be reached, {} lies there", path, found ? found->path() : "nothing");
		return false;
	}
	tap(place);
	return true;
}

// --- pictures ---

void Screen::draw() {
	impl->draw();
}
void Screen::setCover(Object* page) {
	impl->cover = page;
}
void Screen::forgetUnseen() {
	impl->forgetUnseen();
}
bool Screen::isPainted() const {
	return impl->painter.isComplete();
}

Bitmap Screen::picture() {
	// Drawn without the cover, hence with no time set aside for later frames. Each further round
	// waits up to a second for what was ordered and lays the tree out again, so the call returns
	// only with a complete picture.
	draw();
	while (!isPainted()) impl->others->wait(1), draw();
	return impl->renderer->picture();
}

bool Screen::savePng(const std::string& file) {
	if (writePng(picture(), file)) return true;
	logError("{} can't be written", file);
	return false;
}

Screen::Counts Screen::takeCounts() {
	// Handing the counts out sets them back to zero, so each call tells of the drawings since the
	// one before.
	return std::exchange(impl->counts, {});
}
