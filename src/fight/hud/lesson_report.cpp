/*
 * Reports a finished chapter and holds the player until the server has accepted it. `send` places
 * the panel and starts the request; a refusal shows the reason with the two buttons, and success
 * updates the local progress, removes the panel and runs `done`.
 */
#include "hud/lesson_report.h"

#include "hud/battle.h"
#include "hud/leave_match.h"
#include "match/place.h"
#include "net/http_client.h"
#include "net/records/player.h"
#include "phone/analytics.h"

using G = GlobalVariables;

// With `guide` at 2 only chapter 3 is due. Guide() then raises it to 3, so playing chapter 3 again
// reports nothing.
bool LessonReport::isDue() {
	return G::guidetype == G::skipped || G::currentguide == G::guide + 1;
}

void LessonReport::send(Object& over, std::function<void()> done) {
	auto& report = placeAsset("gameui", "lesson_report", over).getOrAdd<LessonReport>();
	report.done = std::move(done);
	report.Send();
}

void LessonReport::Awake() {
	PATCHABLE(LessonReport::Awake, this);
	onClick(object(), "panel/btn_again", this, &LessonReport::Send);
	onClick(object(), "panel/btn_leave", this, &LessonReport::Leave);
}

void LessonReport::Send() {
	PATCHABLE(LessonReport::Send, this);
	// Hidden while the request runs, so its buttons can't start a second one.
	object().at("panel").setActive(false);
	start(Guide());
}

void LessonReport::Leave() {
	PATCHABLE(LessonReport::Leave, this);
	G::isTriggerEnter = false;
	leaveMatch(object());
}

Routine LessonReport::Guide() {
	PATCHABLE_ROUTINE(LessonReport::Guide, this);
	ReqThirdGuide request {.type = G::guidetype, .guide = G::currentguide};
	auto answer = co_await HttpClient::Call<RespThirdGuide>("/guide", request);
	if (answer.code != 200) {
		setText(object(), "panel/why", codeText(answer.code));
		object().at("panel").setActive(true);
		co_return;
	}
	if (AnalyticsReporter::instance) AnalyticsReporter::instance->SetCourse(answer.guide);
	// After a skip the progress is a list: the server's own if it sent one, otherwise the chapter
	// is appended, "1" and 3 giving "1,3".
	if (G::guidetype != G::skipped)
		++G::guide;
	else if (!answer.guide.empty())
		G::guides = answer.guide;
	else  // it only said yes
		G::guides += fmt::format("{}{}", G::guides.empty() ? "" : ",", G::currentguide);
	G::isTriggerEnter = false;
	object().destroy();
	done();
}
