/*
 * Offers seven ready phrases and sends the tapped one to the game. Choose sets `isAll` and
 * rewrites the buttons, and SendMsg looks the phrase up with the same flag, so what is sent
 * matches what was shown. SetGame has to come before the first phrase is sent, because SendMsg
 * uses the cooldown it finds.
 */
#include "hud/shortcut_chat_content.h"

#include "hud/battle.h"
#include "hud/chat_cd.h"

static constexpr std::string_view phrases[] {"ban_one",  "ban_two", "ban_three", "ban_four",
                                             "ban_five", "ban_six", "ban_seven"};

// A row that isn't in the table gives an empty phrase.
static std::string phraseOf(int row, bool everybody) {
	auto* phrase = GlobalConfigureTable::ShortCutDic.find(row);
	return !phrase ? "" : everybody ? phrase->text3 : phrase->text2;
}

void ShortcutChatContent::Awake() {
	PATCHABLE(ShortcutChatContent::Awake, this);
	static constexpr Label labels[] = {{"ban_title/text_tichuwanjia", "fight_kuaijieliaotian"},
	                                   {"btn_team/text", "fight_team"},
	                                   {"btn_quanchang/text", "fight_everybody"}};
	fillLabels(object(), labels);
	::onClick(object(), "btn_quanchang/ban", [this] { Choose(true); });
	::onClick(object(), "btn_team/ban", [this] { Choose(false); });
	// Buttons count from 0 but the table's rows from 1, so the first button sends row 1.
	for (int i = 0; i < int(std::size(phrases)); ++i) ::onClick(object(), phrases[i], [this, i] { SendMsg(i + 1); });

	// In this room there is no choice of listeners: everybody is chosen and the tabs are hidden.
	bool isEveryForHimself = roomType() == RoomType::Watch;
	Choose(isEveryForHimself);
	if (isEveryForHimself)
		for (auto tab : {"btn_team", "btn_quanchang", "zs"}) object().at(tab).setActive(false);
}

void ShortcutChatContent::SetGame(Object& chatButton) {
	PATCHABLE(ShortcutChatContent::SetGame, this, chatButton);
	chatCd = chatButton.get<ChatCd>();
}

void ShortcutChatContent::Choose(bool everybody) {
	PATCHABLE(ShortcutChatContent::Choose, this, everybody);
	isAll = everybody;
	for (int i = 0; i < int(std::size(phrases)); ++i)
		setText(object().at(phrases[i]), "text_tichuwanjia", phraseOf(i + 1, everybody));
	// The chosen tab doesn't react: that is its bright look.
	object().at<Button>("btn_quanchang/ban").setInteractable(!everybody);
	object().at<Button>("btn_team/ban").setInteractable(everybody);
}

void ShortcutChatContent::SendMsg(int phrase) {
	PATCHABLE(ShortcutChatContent::SendMsg, this, phrase);
	constexpr int toTeam = 3, toEverybody = 4;
	chatCd->BeginCD();
	// The ending and the channel must agree: ";T" goes with 4 for everybody, ";F" with 3 for the
	// team.
	gameOf(object()).onTamberEvent_Send(phraseOf(phrase, isAll) + (isAll ? ";T" : ";F"), isAll ? toEverybody : toTeam);
	object().setActive(false);
}
