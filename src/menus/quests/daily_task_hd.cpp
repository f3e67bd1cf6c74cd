/*
 * Fills the chat with rows, sends what the player writes and loads older lines. New lines are
 * taken from the queue of ListenDataContent in Update, fetched pages come in through ShowHistory,
 * and newest keeps the two from showing the same line twice. Only one history request runs at a
 * time: Ask sets isAsking, and ShowHistory or NoHistory has to clear it. Update also works off
 * what is left in connect, isShow and isChange.
 */
#include "framework/utils/text.h"
#include "pushes/listen_data_content.h"
#include "quests/daily_task.h"
#include "widgets/own_player.h"
#include "widgets/ui_head_add.h"

// Update removes the oldest rows above this number, and Testd asks for older ones only below it.
// Otherwise a fetched page would be thrown away again at once.
static constexpr size_t mostLines = 50;

void DailyTaskHD::SetThis(DailyTask& page) {
	PATCHABLE(DailyTaskHD::SetThis, this, page);
	dailyTask = page;
	plane = object().at<ScrollView>("plane");
	parTrans = object().at("plane/kuangplane");
	myChat = object().at("plane/My");
	comChat = object().at("plane/Com");
	cat = object().parent()->at("QuestUIMainZhaocaimao");
	fingerEvent = plane->object().getOrAdd<FingerEvent>();
	fingerEvent->SetData(*this);
	inputF = object().at<InputField>("room_ban_dialog/InputField");
	inputF->submitted.add([this](auto&) { Send(); });
	for (auto button : {"room_ban_dialog/btn_message", "room_ban_dialog/btn_send"})
		onClick(object(), button, this, &DailyTaskHD::Send);
	onClick(object(), "room_ban_dialog/btn_hongbao", this, &DailyTaskHD::Share);
}

void DailyTaskHD::OnEnable() {
	PATCHABLE(DailyTaskHD::OnEnable, this);
	if (!dailyTask) return;
	plane->setPosition({0, 0});
	// The first page is fetched once. Later showings only scroll back, and a request on its way
	// isn't repeated.
	if (hasHistory || isAsking) return;
	ListenDataContent::testList.clear();  // the history has them
	Ask(0);
}

void DailyTaskHD::Update() {
	if (!dailyTask) return;
	// A list that fits into its view doesn't count as pulled. The flag stays set until FingerEvent
	// clears it at the end of a drag.
	if (plane->position().y > 1 && parTrans->size().y > plane->object().size().y) fingerEvent->isPulled = true;
	// Out of the queue first: one that can't be shown blocks nobody.
	if (auto& lines = ListenDataContent::testList; !lines.empty())
		if (auto line = lines.take(); !line.id || line.id > newest) ShowItem(line, false);
	if (!connect.empty()) dailyTask->ShowThost(std::exchange(connect, ""));
	// Games don't overlap: with two waiting, the second starts only after the first has hidden
	// itself.
	if (isShow > 0 && !cat->isActive()) {
		--isShow;
		cat->setActive(true);
	}
	// The exchange makes each deduction count once: 3 cats with 1 given away leave 2, and the
	// count stops at 0.
	if (isChange > 0) user().fortuneCat = std::max(0, user().fortuneCat - std::exchange(isChange, 0));
	// After the deduction, so the button shows the new count in the same frame. As cats starts at
	// -1, a count of 0 is reported too.
	if (std::exchange(cats, user().fortuneCat) != user().fortuneCat) dailyTask->ShowCats();
	if (parTrans->childCount() > mostLines) parTrans->child(0)->destroy();
}

// --- older lines ---

void DailyTaskHD::Ask(int before) {
	PATCHABLE(DailyTaskHD::Ask, this, before);
	isAsking = true;
	dailyTask->GetTalkData(before);
}

void DailyTaskHD::Testd() {
	PATCHABLE(DailyTaskHD::Testd, this);
	if (!isAsking && oldest && parTrans->childCount() < mostLines) Ask(oldest);
}

void DailyTaskHD::ShowHistory(std::vector<TalkDatas> lines) {
	PATCHABLE(DailyTaskHD::ShowHistory, this, lines);
	isAsking = false;
	// Only the first page sets newest, since later pages hold older lines. If its first id is 120,
	// rows up to 120 that came as pushes are removed here, and Update skips a push with id 118
	// that is still to come.
	if (!std::exchange(hasHistory, true) && !lines.empty()) {
		newest = lines.front().id;  // what was said while it was on its way may have come as a push, or is yet to
		for (Object* shown : parTrans->children())
			if (auto* line = shown->get<DailyTaskHDItem>(); line && line->id <= newest) shown->destroy();
	}
	// The last id is where the next request goes on from. An empty page sets 0, which stops Testd
	// from asking again.
	oldest = lines.empty() ? 0 : lines.back().id;
	// Each line is put at the very top, so a page of 30, 29, 28 ends up as 28, 29, 30 from the top
	// down.
	for (auto& line : lines)
		ShowItem({.uid = line.uid,
		          .nickname = line.nickname,
		          .content = line.content,
		          .time = line.createTime,
		          .type = std::to_string(line.type),
		          .talkID = line.talkID,
		          .id = line.id,
		          .head = line.head,
		          .headframe = line.headframe},
		         true);
}

bool FingerEvent::wants(PointerStep step) const {
	return step == PointerStep::BeginDrag || step == PointerStep::EndDrag;
}

void FingerEvent::feel(PointerStep step, const PointerEvent& event) {
	constexpr float farEnough = 100;
	if (step == PointerStep::BeginDrag) {
		downV3 = event.screen;
		return;
	}
	// The exchange stands first so that every drag's end clears the flag, even of a short one.
	// From 600 down to 480 is -120 and asks for older lines; down to 520 is only -80 and doesn't.
	if (std::exchange(isPulled, false) && event.screen.y - downV3.y < -farEnough && dailyTaskLV) dailyTaskLV->Testd();
}

// --- a line ---

void DailyTaskHD::ShowItem(const WorldChatLine& line, bool isLs) {
	PATCHABLE(DailyTaskHD::ShowItem, this, line, isLs);
	// Every type but Words is treated as a line with a cat, which needs a talkID to be claimed by.
	bool isCat = line.type != std::to_string(Words);
	if (line.uid.empty() || line.content.empty() || (isCat && line.talkID.empty())) return;
	// Taken before the new row is added, as the row changes the height it compares.
	bool isReading = plane->position().y > .01f && parTrans->size().y > plane->object().size().y;
	Object& shown = instantiate(line.uid == user().m_uid ? *myChat : *comChat, parTrans.get());
	shown.setActive(true);
	shown.getOrAdd<DailyTaskHDItem>().SetData(*this, line);
	if (isLs) return shown.setSiblingIndex(0);
	// The list grows upwards. Who reads older lines goes on where he is.
	constexpr float gap = 8;
	// A row 60 high moves the list by 68, its gap included, so the lines being read stay where
	// they are.
	if (isReading) parTrans->setPosition(parTrans->position() - Vec2 {0, shown.size().y + gap});
}

// Anybody may have written anything, but it has to stay in its place.
static std::string oneLine(const std::string& words) {
	constexpr int longest = 200;  // letters
	std::string line;
	int letters = 0;
	for (char c : words) {
		// In UTF-8 the bytes after a letter's first one look like 10xxxxxx. Counting only first
		// bytes means the cut comes before the 201st letter and never inside one.
		bool isNext = (c & 0xC0) != 0x80;  // or the rest of the last one
		if (isNext && ++letters > longest) return line + "…";
		// Line breaks, tabs and other control characters become spaces. Where char is signed,
		// bytes of longer letters are negative, so the check for c >= 0 keeps them from being
		// replaced.
		line += c >= 0 && c < ' ' ? ' ' : c;
	}
	return line;
}

void DailyTaskHDItem::SetData(DailyTaskHD& tab, const WorldChatLine& line) {
	PATCHABLE(DailyTaskHDItem::SetData, this, tab, line);
	dailyTaskHD = tab;
	id = line.id;
	uid = line.uid;
	talk = line.talkID;
	for (auto [path, words] : {std::pair("chat/text_name", &line.nickname), {"chat/text_wenzi", &line.content}}) {
		auto& text = object().at<Text>(path);
		text.setPlain(true);
		text.setText(oneLine(*words));
	}
	setText(object(), "chat/text_time", line.time);
	bool isCat = line.type != std::to_string(DailyTaskHD::Words);
	object().at("chat/text_hongbaobtn").setActive(isCat);
	setText(object(), "chat/text_hongbaobtn/Text", textOf("DailyTaskHDItem_24"));
	object().at("chat/ChangeFrameIcon").getOrAdd<UIHeadAdd>().SetDate(line.headframe, line.head);
	onClick(object(), "chat/ChangeFrameIcon", [this] {
		if (dailyTaskHD && uid != user().m_uid) dailyTaskHD->OthersInfo(uid);
	});
	onClick(object(), "chat/text_hongbaobtn", [this] {
		if (dailyTaskHD) dailyTaskHD->GetLingq(talk, object().at<Button>("chat/text_hongbaobtn"));
	});
}

void DailyTaskHDItem::LingquEnd() {
	object().at<Text>("chat/text_hongbaobtn/Text").setColor({.5f, .5f, .5f, 1});
}

void DailyTaskHD::LingquEnd(const std::string& talkID) {
	PATCHABLE(DailyTaskHD::LingquEnd, this, talkID);
	for (Object* line : parTrans->children())
		if (auto* item = line->get<DailyTaskHDItem>(); item && item->talkID() == talkID) item->LingquEnd();
}

void DailyTaskHD::GetLingq(const std::string& talkID, Selectable& button) {
	PATCHABLE(DailyTaskHD::GetLingq, this, talkID, button);
	// Greys all rows with this talkID at once, before there is an answer.
	LingquEnd(talkID);
	dailyTask->onTamberEvent_LingQ(talkID, button);
}

void DailyTaskHD::OthersInfo(const std::string& uid) {
	PATCHABLE(DailyTaskHD::OthersInfo, this, uid);
	dailyTask->OtherInfo(uid);
}

// --- what the player says ---

void DailyTaskHD::Send() {
	PATCHABLE(DailyTaskHD::Send, this);
	std::string words = inputF->text();
	// Blanks alone aren't sent, but other text goes out untrimmed.
	if (trimmed(words).empty()) return;
	// Emptied before the outcome is known; GiveBack puts the words back.
	inputF->setText("");
	dailyTask->onTamberEvent_Send(Words, words);
}

void DailyTaskHD::GiveBack(const std::string& words) {
	PATCHABLE(DailyTaskHD::GiveBack, this, words);
	if (words.empty()) return;
	std::string since = inputF->text();
	// If "hello" comes back while "all" has been typed, the field holds "hello all".
	inputF->setText(since.empty() ? words : words + " " + since);
}

void DailyTaskHD::Share() {
	PATCHABLE(DailyTaskHD::Share, this);
	// The count isn't lowered here but in Update, through isChange.
	if (user().fortuneCat > 0) dailyTask->onTamberEvent_Send(Cat, textOf("quest_wofenxianglyzzcm"));
}
