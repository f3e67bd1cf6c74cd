/*
 * Scrolls waiting notices through a window one at a time, and shows a code's object for three
 * seconds. The label's text is the state: while it is empty, Dic may take the next notice and the
 * bar stays hidden; CSFalse empties it once the notice has left.
 */
#include "lobby/hores_lemp.h"

#include "framework/framework.h"
#include "pushes/listen_data_content.h"

namespace {
constexpr float edge = 900, window = 418, speed = 200;  // canvas units, and as many a second
}

void HoresLemp::Awake() {
	PATCHABLE(HoresLemp::Awake, this);
	gamePre = object().at("Image");
	game = object().at<Text>("text_Notice");
	game->object().setParent(&gamePre->at("window"));
	game->object().setLocalPosition({edge, 0});
	game->setFit(Text::Fit::Overflow);
	::onClick(game->object(), "Button", [] { UIPage::ShowPage("DailyTask", 3); });
}

void HoresLemp::Update() {
	Dic();
	Move();
	CSFalse();
	gamePre->setActive(!game->text().empty());
}

void HoresLemp::Dic() {
	PATCHABLE(HoresLemp::Dic, this);
	auto& waiting = ListenDataContent::noticeList;
	if (waiting.empty() || !game->text().empty()) return;
	std::string notice = waiting.take();
	std::ranges::replace(notice, '\n', ' ');
	game->setText(notice);
	// A text 1500 wide gives (1500 + 418) / 2 = 959; up to 1382 the edge of 900 holds.
	reach = std::max(edge, (game->preferredSize().x + window) / 2);  // a long one starts and ends farther out
	game->object().setLocalPosition({reach, 0});
}

void HoresLemp::Move() {
	PATCHABLE(HoresLemp::Move, this);
	if (game->text().empty()) return;
	game->object().setLocalPosition(game->object().localPosition() - Vec2 {speed * App::instance().deltaTime(), 0});
}

void HoresLemp::CSFalse() {
	PATCHABLE(HoresLemp::CSFalse, this);
	if (game->object().localPosition().x > -reach) return;
	game->setText("");
	game->object().setLocalPosition({edge, 0});
}

void Code::CodeShow() {
	object().setActive(true);
	// Showing it again starts the three seconds anew; an older Stop would hide it too early.
	stopRoutines();
	start(Stop());
}

Routine Code::Stop() {
	PATCHABLE_ROUTINE(Code::Stop, this);
	co_await seconds(3);
	object().setActive(false);
}
