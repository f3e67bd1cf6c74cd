/*
 * Types texts into three fields and holds the story for a tap. Each line starts its own Type
 * routine; Stop5 freezes the animation and the music, and Update lets both go on at the next
 * press.
 */
#include "startup/openning_text.h"

#include "framework/framework.h"

namespace {

constexpr int framesPerLetter = 8;

// The bytes of the UTF-8 letter at that place.
size_t letterLength(const std::string& words, size_t at) {
	// Bytes of the form 10xxxxxx continue a letter: for E4 BD A0 the end moves to at + 3, which
	// gives a length of 3.
	size_t end = at + 1;
	while (end < words.size() && (words[end] & 0xC0) == 0x80) ++end;
	return end - at;
}

}  // namespace

void openning_text::Awake() {
	PATCHABLE(openning_text::Awake, this);
	anim = object().get<Animator>();
}

void openning_text::bnfaf() {
	PATCHABLE(openning_text::bnfaf, this);
	start(Type(textOf("openning_text_83"), text));
}

void openning_text::qwdqwd() {
	PATCHABLE(openning_text::qwdqwd, this);
	start(Type(textOf("openning_text_84"), text2));
}

void openning_text::nynytn() {
	PATCHABLE(openning_text::nynytn, this);
	start(Type(textOf("openning_text_85"), text3));
}

Routine openning_text::Type(std::string words, Ref<Text> into) {
	PATCHABLE_ROUTINE(openning_text::Type, this, words, into);
	for (size_t at = 0; at < words.size() && into; co_await nextFrame()) {
		// The co_await in the loop's head runs after continue too, so each pass takes a frame. As
		// time begins at 1, the first letter comes on the seventh pass, later ones on every
		// eighth.
		if (++time % framesPerLetter) continue;
		time = 0;
		size_t letter = letterLength(words, at);
		into->setText(into->text() + words.substr(at, letter));
		at += letter;
	}
}

void openning_text::Stop5() {
	PATCHABLE(openning_text::Stop5, this);
	anim->setSpeed(0);
	dakai->setActive(true);
	MusicPlay::pause();
	isClick = true;
}

void openning_text::Update() {
	PATCHABLE(openning_text::Update, this);
	// Presses count only after Stop5.
	if (!isClick || !Screen::current() || !Screen::current()->wentDown()) return;
	isClick = false;
	anim->setSpeed(1);
	dakai->setActive(false);
	MusicPlay::resume();
}
