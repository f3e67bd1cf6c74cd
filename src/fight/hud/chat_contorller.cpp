/*
 * Takes waiting chat lines, one a frame, and shows each in a copy of the bubble template. The copy
 * then moves and removes itself through its own ChatGameObjectController.
 */
#include "hud/chat_contorller.h"

#include "hud/battle.h"

static void rise(Object& bubble, float worldUnits) {
	constexpr float canvasUnits = 100;
	bubble.setPosition(bubble.position() + Vec2 {0, worldUnits * canvasUnits});
}

void ChatContorller::Awake() {
	PATCHABLE(ChatContorller::Awake, this);
	bubble = object().child(0);
	bubble->setActive(false);
}

void ChatContorller::Update() {
	if (MapDataContent::gameInitOver && !MapDataContent::chatMsgList.empty())
		ShowChatData(MapDataContent::chatMsgList.take());
	constexpr size_t templateAndTwo = 3;
	// Child 0 is the hidden template, so three children mean two bubbles. The one after the
	// template is then pushed on by 200 canvas units a second, on top of its own climb.
	if (object().childCount() >= templateAndTwo) rise(*object().child(1), 2 * App::instance().deltaTime());
}

void ChatContorller::ShowChatData(const ChatLine& line) {
	PATCHABLE(ChatContorller::ShowChatData, this, line);
	constexpr Color toEverybody {.894f, .616f, 1};
	if (line.content.empty()) return;
	// A line such as "hi;T" is text, semicolon and mark. Searching from the end spares semicolons
	// within the text.
	size_t end = line.content.rfind(';');
	Object& shown = instantiate(*bubble, &object());
	shown.setActive(true);
	auto& text = shown.at<Text>("ban/text");
	text.setPlain(true);
	text.setText(line.nickname + ": " + line.content.substr(0, end));
	if (end != std::string::npos && line.content.substr(end + 1) == "T") text.setColor(toEverybody);
	constexpr float border = 60;
	shown.at("ban").setSize({text.preferredSize().x + border, shown.at("ban").size().y});
	shown.setLocalPosition({0, -20});
	shown.add<ChatGameObjectController>();
}

void ChatGameObjectController::FixedUpdate() {
	constexpr float rest = 33, gone = 72, speed = .8f;
	constexpr int readable = 50;
	float y = object().localPosition().y;
	i = y > rest ? i + 1 : 0;
	// Climbs up to 33, waits there for steps 1 to 49, and climbs on from step 50.
	if (i == 0 || i >= readable) rise(object(), speed * float(App::physicsStep));
	if (y > gone) object().destroy();
}
