/*
 * Lets the player try on avatars and frames and save one of them. Refresh empties both choices and
 * asks the server what is owned; Owned sorts the answer into owned and other ids, and ShowCells
 * draws the ones of the open tab. A tap changes only the local selection and the preview, until
 * Confirm sends it and Saved writes it to the player's own data. The opening counter is raised on
 * each Refresh and Hide, so that answers to an earlier opening can be told apart.
 */
#include "profile/public_ui_head_edit.h"

#include <charconv>

#include "engine/motion/tween.h"
#include "framework/framework.h"
#include "framework/state/pref_val_set.h"
#include "net/page_controller.h"
#include "net/records/player.h"
#include "profile/info_ui_page.h"
#include "tables/global_configure_table.h"
#include "widgets/own_player.h"
#include "widgets/show_item_msg.h"

namespace {

// Five stars and more share the first colour, four has its own, and everything below gets the
// last.
std::string_view colorOf(int stars) {
	return stars >= 5 ? "#ffc189" : stars == 4 ? "#ec96fe" : "#a9cdff";
}

}  // namespace

// --- a cell ---

void UIHeadImgItem::ShowAvatar(int id, bool isOwned) {
	PATCHABLE(UIHeadImgItem::ShowAvatar, this, id, isOwned);
	constexpr int plainFrame = 1;
	data = id;
	auto& picture = portrait->getOrAdd<UIHeadAdd>();
	picture.SetDate(plainFrame, id);
	if (!isOwned) picture.Grey();
	// The same cells serve both tabs, and ShowFrame may have left the lock on.
	suo->setActive(false);
}

void UIHeadImgItem::ShowFrame(int id, bool isOwned) {
	PATCHABLE(UIHeadImgItem::ShowFrame, this, id, isOwned);
	data = id;
	auto& picture = portrait->getOrAdd<UIHeadAdd>();
	// The frame is drawn around the avatar the player wears, not around one that is being tried
	// on.
	picture.SetDate(id, user().m_head);
	if (picture.headframe) picture.headframe->at("icon").setActive(isOwned);
	suo->setActive(!isOwned);
}

// --- the server ---

class PublicUIHeadEdit::Controller : public PageController<PublicUIHeadEdit> {
public:
	using PageController::PageController;

	// The number comes back with the answer. If the page opens as 1, is hidden (2) and opens again
	// as 3, the answer to the first request still carries 1 and OnHead drops it.
	void reqThirdHead(int opening) {
		PATCHABLE(PublicUIHeadEdit::Controller::reqThirdHead, this, opening);
		request("/head", ReqThirdHead {}, &Controller::OnHead, opening);
	}
	void reqThirdUpdateUser(int what, int id) {
		PATCHABLE(PublicUIHeadEdit::Controller::reqThirdUpdateUser, this, what, id);
		// Only the field that fits the type is set; the other one keeps its default.
		ReqThirdNewUser change {.type = what};
		(what == Avatars ? change.head : change.headframe) = id;
		request("/newuser", change, &Controller::OnSaved, what, id, m_iview->opening)
		    .lock(m_iview->at<Button>("content/btn_confim"));
	}

private:
	void OnHead(const RespThirdHead& answer, int opening) {
		if (opening == m_iview->opening) m_iview->Owned(answer.data, answer.headframe);
	}
	// The change is recorded even when the page has been hidden since, because the server has
	// accepted it. Closing is tied to the same opening, or a late answer would shut a page that
	// was opened anew.
	void OnSaved(const RespThirdNewUser&, int what, int id, int opening) {
		m_iview->Saved(what, id);
		if (opening == m_iview->opening) m_iview->Close();
	}
};

// --- the page ---

PublicUIHeadEdit::PublicUIHeadEdit() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg) {
	uiPath = "NoHotFix/publicRes/Prefabs/PublicUI/PublicUIHeadEdit";
	PATCHABLE_CONSTRUCTOR(PublicUIHeadEdit);
	tabs.chosen.add(this, &PublicUIHeadEdit::ShowTab);
}
PublicUIHeadEdit::~PublicUIHeadEdit() = default;

void PublicUIHeadEdit::Awake(Object& go) {
	PATCHABLE(PublicUIHeadEdit::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	cells.bind(at("content/bg_panel/panel/Content/item"));
	// Emptied first, so that buttons from an earlier Awake don't stay in the row. The order below
	// gives ShowTab its index: 0 for avatars, 1 for frames.
	tabs.clear();
	for (auto button : {"content/btn_main/btn_icon", "content/btn_main/btn_frame"}) tabs.add(at<Button>(button));
	at<Button>("content/btn_confim").onClick(this, &PublicUIHeadEdit::Confirm);
	for (auto way : {"content/btn_cancel", "content/btn_close"})
		at<Button>(way).onClick(this, &PublicUIHeadEdit::Close);
}

void PublicUIHeadEdit::Refresh() {
	PATCHABLE(PublicUIHeadEdit::Refresh, this);
	// This also sets both selections back to 0, which ShowTab reads as nothing tried on yet.
	avatars = frames = {};
	tabs.choose(0);
	m_controller->reqThirdHead(++opening);
}

void PublicUIHeadEdit::Hide() {
	PATCHABLE(PublicUIHeadEdit::Hide, this);
	// Makes the answers still under way stale, so they can't fill or close the page later.
	++opening;
	cells.clear();
	UIPage::Hide();
}

void PublicUIHeadEdit::Close() {
	PATCHABLE(PublicUIHeadEdit::Close, this);
	UIPage::ClosePage(this);
}

// Splits the server's comma-separated ids. Ids without a table row and repeated ones are dropped,
// so "5,9,5" gives 5 and 9 if the table knows both. Whatever else the table holds goes to others,
// in table order.
void PublicUIHeadEdit::Choice::Fill(int category, std::string_view ownedIds) {
	owned.clear(), others.clear();
	for (size_t from = 0; from < ownedIds.size();) {
		// Without a further comma find returns npos, and min turns that into the end of the text;
		// from then lands past it and ends the loop.
		size_t end = std::min(ownedIds.find(',', from), ownedIds.size());
		// Stays 0 when the piece isn't a number, and then it's kept only if the table has a row 0.
		int id = 0;
		std::from_chars(ownedIds.data() + from, ownedIds.data() + end, id);
		if (GlobalConfigureTable::GetGlobalById(category, id) && !std::ranges::count(owned, id)) owned.push_back(id);
		from = end + 1;
	}
	auto add = [&](auto& rows) {
		for (auto& row : rows)
			if (!std::ranges::count(owned, row.id)) others.push_back(row.id);
	};
	if (category == ItemKind::Portraits)
		add(GlobalConfigureTable::portraits);
	else
		add(GlobalConfigureTable::PhotoFrames);
}

void PublicUIHeadEdit::Owned(std::string_view avatarIds, std::string_view frameIds) {
	PATCHABLE(PublicUIHeadEdit::Owned, this, avatarIds, frameIds);
	avatars.Fill(ItemKind::Portraits, avatarIds);
	frames.Fill(ItemKind::Frames, frameIds);
	ShowCells();
}

// Back to what the player wears.
void PublicUIHeadEdit::ShowTab(size_t tab) {
	PATCHABLE(PublicUIHeadEdit::ShowTab, this, tab);
	type = tab == 0 ? Avatars : Frames;
	// The avatar tab starts again from the worn one. The frame tab leaves a tried avatar as it is
	// and takes the worn one only when the selection is still 0.
	avatars.selected = type == Avatars || !avatars.selected ? user().m_head : avatars.selected;
	frames.selected = user().m_headframe;
	ShowCells();
	ShowDesc();
}

void PublicUIHeadEdit::ShowCells() {
	PATCHABLE(PublicUIHeadEdit::ShowCells, this);
	// A copy, as the others are appended to it: what the player owns comes first.
	auto all = choice().owned;
	all.insert(all.end(), choice().others.begin(), choice().others.end());
	cells.show(all, [this](UIHeadImgItem& cell, int id) { ShowCell(cell, id); });
}

void PublicUIHeadEdit::ShowCell(UIHeadImgItem& cell, int id) {
	PATCHABLE(PublicUIHeadEdit::ShowCell, this, cell, id);
	bool isOwned = std::ranges::count(choice().owned, id);
	type == Avatars ? cell.ShowAvatar(id, isOwned) : cell.ShowFrame(id, isOwned);
	cell.Highlight(id == choice().selected);
	// A cell without ShowHeadMsg is shown for the first time. The test keeps a reused cell from
	// getting its handler again, and this handler has to be in place before ShowHeadMsg is added
	// below.
	if (!cell.object().get<ShowHeadMsg>())
		// It has to be chosen before it tells about itself, or it wouldn't know whether it was already.
		cell.object().getOrAdd<Button>().onClick([this, cell = Ref(cell)] { OnClickItem(*cell); });
	// The category is the type plus 2, so avatar 12 becomes "5:12:0" and a frame with that id
	// "6:12:0".
	cell.object().getOrAdd<ShowHeadMsg>().SetData(fmt::format("{}:{}:0", category(), id));
}

void PublicUIHeadEdit::OnClickItem(UIHeadImgItem& cell) {
	PATCHABLE(PublicUIHeadEdit::OnClickItem, this, cell);
	// The exchange stores the new id and returns the old one, so isSelect is true just when the
	// cell was chosen before this tap. Then nothing changes here and the tap is left to
	// ShowHeadMsg.
	ShowHeadMsg::isSelect = std::exchange(choice().selected, cell.data) == cell.data;
	if (ShowHeadMsg::isSelect) return;
	// Moves the mark without drawing the cells again; rowOf may return null for an entry, which is
	// skipped.
	for (size_t i = 0; i < cells.list().size(); ++i)
		if (auto* shown = cells.rowOf(i)) shown->Highlight(shown == &cell);
	ShowDesc();
	Object& desc = at("content/desc");
	Vec2 place {-240, 38};
	// A slide from the previous tap must end first, or it would go on moving the panel after it is
	// put back to the start.
	Tween::stop(desc);
	desc.setPosition({-350, place.y});
	Tween::moveTo(desc, place, 0.25f);
}

// The player as he would look.
void PublicUIHeadEdit::ShowDesc() {
	PATCHABLE(PublicUIHeadEdit::ShowDesc, this);
	// Only the half that belongs to the open tab is tried on; the other is what the player wears.
	int head = type == Avatars ? avatars.selected : user().m_head;
	int frame = type == Frames ? frames.selected : user().m_headframe;
	at("content/desc/ChangeFrameIcon").getOrAdd<UIHeadAdd>().SetDate(frame, head);
	// An id without a row leaves the former name standing.
	if (auto* row = GlobalConfigureTable::GetGlobalById(category(), choice().selected))
		setText("content/desc/name", fmt::format("<color={}>{}</color>", colorOf(row->star), row->name));
}

void PublicUIHeadEdit::Confirm() {
	PATCHABLE(PublicUIHeadEdit::Confirm, this);
	m_controller->reqThirdUpdateUser(type, choice().selected);
}

void PublicUIHeadEdit::Saved(int what, int id) {
	PATCHABLE(PublicUIHeadEdit::Saved, this, what, id);
	(what == Avatars ? user().m_head : user().m_headframe) = id;
	PrefValSet::saveHeadID(what == Avatars ? id : avatars.selected);
	// Comes after the player's data has changed, so the profile redraws with the new look. The
	// page may be registered without having its object, hence the second test.
	if (auto* profile = UIPage::registered<InfoUIPage>(); profile && profile->gameObject) profile->publicUIHeadEdit();
}
