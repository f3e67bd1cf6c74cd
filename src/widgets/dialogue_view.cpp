/*
 * Writes a speech letter by letter, by building the whole text anew at each step with the part
 * still to come in a transparent colour. Say starts from no letters, Update adds some as time
 * passes, and Finish jumps to the end. A tap either finishes the text or fires wentOn.
 */
#include "widgets/dialogue_view.h"

#include "engine/core/app.h"
#include "engine/core/object.h"
#include "framework/resources/resource_mgr.h"

namespace {

// Takes the next letter off the text, or the colour tag that begins it.
std::string_view take(std::string_view& text, bool& isTag) {
	isTag = text.starts_with("<color=") || text.starts_with("</color>");
	// For a tag without its ">" find gives npos, and npos + 1 wraps to 0, which below means all
	// that is left. Otherwise a letter takes its UTF-8 continuation bytes along, so none is cut in
	// two.
	size_t end = isTag ? text.find('>') + 1 : 1;
	while (!isTag && end < text.size() && (text[end] & 0xc0) == 0x80) ++end;
	auto taken = text.substr(0, end ? end : text.size());
	text.remove_prefix(taken.size());
	return taken;
}

int countLetters(std::string_view text) {
	int count = 0;
	for (bool isTag; !text.empty();) {
		take(text, isTag);
		count += !isTag;
	}
	return count;
}

// The rest stays in its place unseen, so that no word changes its line while it is written.
std::string written(std::string_view text, int letters) {
	std::string out;
	bool isTag = false, isInColor = false;
	// Tags don't count: with 2 letters "<color=red>abc</color>" gives a red "ab", then the colour
	// is closed and "c" follows unseen.
	for (int i = 0; i < letters && !text.empty(); i += !isTag) {
		auto taken = take(text, isTag);
		if (isTag) isInColor = taken[1] != '/';
		out += taken;
	}
	if (text.empty()) return out;
	if (isInColor) out += "</color>";
	out += "<color=#00000000>";
	// Tags in the rest are left out, as their colour would make its letters visible.
	while (!text.empty())
		if (auto taken = take(text, isTag); !isTag) out += taken;
	return out + "</color>";
}

}  // namespace

void DialogueView::Awake() {
	auto& tap = object().getOrAdd<Button>();
	tap.setFeedback(false);
	tap.onClick(this, &DialogueView::Tapped);
}

void DialogueView::Say(std::string_view picture, const std::string& name, const std::string& said) {
	if (portrait) {
		portrait->object().setActive(!picture.empty());
		if (!picture.empty())
			portrait->setSprite(
			    ResourceMgr::Instance().Load<Sprite>(fmt::format("NoHotFix/publicRes/images/{}", picture)));
	}
	if (speaker) speaker->setText(name);
	text = said;
	letters = countLetters(text);
	shown = 0;
	Show();
}

void DialogueView::Update() {
	constexpr float perSecond = 40;
	if (!isTalking()) return;
	shown += App::instance().deltaTime() * perSecond;
	Show();
}

void DialogueView::Finish() {
	shown = float(letters);
	Show();
}

void DialogueView::Show() {
	if (words) words->setText(written(text, int(shown)));
	if (more) more->setActive(!isTalking());
}

void DialogueView::Tapped() {
	if (isTalking())
		Finish();
	else
		wentOn.fire();
}
