/*
 * Puts a row of the guide table on the screen as a dialogue. Show finds the line, places speaker
 * and listener on opposite sides, sets the pictures and hands the words from guideLine to
 * DialogueView, which writes them out. Its wentOn is passed on, and the skip button fires skipped.
 */
#include "widgets/guide_talk.h"

#include "engine/canvas/widgets.h"
#include "framework/framework.h"
#include "tables/global_configure_table.h"
#include "widgets/dialogue_view.h"

std::string guideLine(int dialogue) {
	struct Greeting {
		int dialogue;
		std::string_view before, after;
		bool byName;
	};
	// These lines are put together from two texts with a form of address between them; other
	// numbers take their words straight from the table.
	constexpr Greeting greetings[] = {
	    {2, "GuideUIPage_205", "GuideUIPage_206", true},
	    {5, "GuideUIPage_207", "GuideUIPage_208", false},
	    {9, "GuideUIPage_209", "GuideUIPage_210", true},
	    {24, "GuideUIController_902", "GuideUIController_903", true},
	    {64, "GuideUIController_904", "GuideUIController_905", true},
	    {107, "GuideUIController_906", "GuideUIController_907", true},
	};
	for (auto& greeting : greetings) {
		if (greeting.dialogue != dialogue) continue;
		auto& user = SavedData::s_instance->m_user;
		std::string address = textOf(user.m_gender ? "GuideUIController_908" : "GuideUIController_909");
		// The name comes before the word chosen by gender. Its colour tags have the form that
		// DialogueView knows, so they aren't counted as letters.
		if (greeting.byName) address = "<color=#ff0000ff>" + Text::asTyped(user.m_nickname) + "</color>" + address;
		return textOf(greeting.before) + address + textOf(greeting.after);
	}
	auto* row = GlobalConfigureTable::GetGuide_dialogue(dialogue);
	return row ? row->drama_dialog : "";
}

void GuideTalk::Awake() {
	object().at("talk").getOrAdd<DialogueView>().wentOn.add([this] { wentOn.fire(); });
	onClick(object(), "btn_skip", this, &GuideTalk::Skip);
}

void GuideTalk::Skip() {
	skipped.fire();
}

bool GuideTalk::Show(const ValGuide& row) {
	int id = std::atoi(row.value.c_str());
	auto* line = GlobalConfigureTable::GetGuide_dialogue(id);
	// Nothing has been touched yet, so without a line the screen stays as it was.
	if (!line) return false;
	object().setActive(true);
	bool isRight = line->speaker != 0;
	Object& talk = object().at("talk");
	talk.at("collider").get<Image>()->setColor(row.mask ? Color {.05f, .02f, .16f, .4f} : Color {0, 0, 0, 0});
	// Who speaks stands on his own side, the other one opposite.
	constexpr float side = 430, words = 100;
	for (auto [path, x] :
	     {std::pair("panel/portrait", -side), {"panel/name", -90.f}, {"panel/words", words}, {"panel/more", 512.f}}) {
		// The positions are those for a speaker on the left. For one on the right the portrait
		// goes from -430 to 430, and the rest moves 200 to the left: the words from 100 to -100,
		// the name from -90 to -290.
		Object& part = talk.at(path);
		bool moves = isRight && path != std::string_view("panel/portrait");
		part.setPosition({moves ? x - 2 * words : isRight ? side : x, part.position().y});
	}
	auto& other = isRight ? line->left_npc : line->right_npc;
	Object& listener = object().at("listener");
	// A listener needs both pictures; with only one of them the speaker stands alone.
	listener.setActive(!line->left_npc.empty() && !line->right_npc.empty());
	listener.setPosition({isRight ? -side : side, listener.position().y});
	if (listener.isActive())
		listener.get<Image>()->setSprite(
		    ResourceMgr::Instance().Load<Sprite>("NoHotFix/privateRes/images/dialog/" + other));
	Object& emotion = object().at("emotion");
	emotion.setActive(line->emotion >= 1 && line->emotion <= 6);
	// 90 nearer to the middle than the speaker: at 340 or -340.
	emotion.setPosition({isRight ? side - 90 : 90 - side, emotion.position().y});
	if (emotion.isActive())
		emotion.get<Image>()->setSprite(ResourceMgr::Instance().Load<Sprite>(
		    fmt::format("NoHotFix/privateRes/images/dialog/emotion_{}", line->emotion)));
	object().at("btn_skip").setActive(row.skip != 0);
	talk.get<DialogueView>()->Say(isRight ? line->right_npc : line->left_npc, line->name, guideLine(id));
	return true;
}
