/*
 * Runs the event in which a player teams up with a partner. Build sorts the server's answer into
 * two states, alone with the lists of invitations or paired with the partner's card, and then
 * draws the rewards. The buttons in the lists and the one for parting meet in Request, which
 * claims with a Wish and then asks for the state anew, so that the next answer decides who is
 * paired.
 */
#include "events/activity_models.h"
#include "events/public_ui_activity_page.h"
#include "framework/framework.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/league_rank.h"

namespace {

// A portrait is looked up as an item of the kind Portraits, so the icon of an item serves for it.
void showAvatar(Object& below, std::string_view path, int head) {
	showItemIcon(below.at<Image>(path), GlobalConfigureTable::GetGlobalById(ItemKind::Portraits, head));
}

}  // namespace

void SeventhModel::Bind() {
	PATCHABLE(SeventhModel::Bind, this);
	constexpr Label labels[] = {{"yaoqingzhanyou/text_jianglilingqu", "PublicUIActivityPage_290"},
	                            {"jiebanxinxi/text_jianglilingqu", "PublicUIActivityPage_291"},
	                            {"shouyao/background_03/text_title_01", "PublicUIActivityPage_291"},
	                            {"yaoqing/background_03/text_title_01", "PublicUIActivityPage_292"},
	                            {"bg_head_right/paoqi/text_paoqi", "PublicUIActivityPage_293"}};
	fillLabels(object(), labels);
	list.bind(object().at("rewardlist/slidepanel/rankreward"));
	inviteList.bind(object().at("yaoqing/background_03/friendlist/slidepanel/invite_btn"));
	invitedList.bind(object().at("shouyao/background_03/friendlist/slidepanel/invited_btn"));
	for (auto [button, panel] : {std::pair("yaoqingzhanyou", "yaoqing"), {"jiebanxinxi", "shouyao"}}) {
		Object& people = object().at(panel);
		people.setActive(false);
		onClick(object(), button, [this, &people] {
			people.setActive(true);
			// The lists known so far are drawn first; Ask then brings them up to date.
			ShowPeople();
			Ask();
		});
		onClick(people, "button_suoxiao", [this, &people] {
			people.setActive(false);
			Ask();
		});
	}
	auto& part = object().at<Button>("bg_head_right/paoqi");
	// Reads partner at the moment of the tap, since Build sets it long after Bind.
	onClick(part.object(), "", [this, &part] { Request(Part, partner, part); });
}

void SeventhModel::Build(const RespThirdActive& answer) {
	PATCHABLE(SeventhModel::Build, this, answer);
	auto information = Utils::partOf<std::vector<JsonInformation>>(answer.information);
	if (!information.empty()) {
		auto& own = information[0];
		ShowCard("bg_head_left", own.head, own.section, own.gender, own.nickname);
	}
	auto partners = Utils::partOf<std::vector<JsonPartner>>(answer.Partner);
	partner = partners.empty() ? "" : partners[0].uid;
	// An empty field leaves the earlier list in place, and ShowPeople draws that one again.
	if (!answer.Invitation.empty()) Invitation = Utils::partOf<std::vector<JsonInvitation>>(answer.Invitation);
	if (!answer.beInvited.empty()) beInvited = Utils::partOf<std::vector<JsonBeInvited>>(answer.beInvited);

	bool isAlone = partners.empty();
	object().at("bg_head_right").setActive(!isAlone);
	for (auto part : {"yaoqingzhanyou", "jiebanxinxi"}) object().at(part).setActive(isAlone);
	if (!isAlone) {
		auto& other = partners[0];
		ShowCard("bg_head_right", other.head, other.section, other.gender, other.nickname);
		// A panel that the player left open closes here as soon as an answer brings a partner.
		for (auto panel : {"yaoqing", "shouyao"}) object().at(panel).setActive(false);
	}
	ShowPeople();

	std::vector<RewardRow> rows;
	for (auto& rewards : readRewardRows(row->reward, RewardForm::NeedItem)) {
		size_t i = rows.size();
		// The first reward carries the number needed for the whole row: with count 3 and need 5
		// the line shows (3/5). The state is looked up by an index from 0, while the row's own
		// number starts at 1.
		int need = rewards.empty() ? 0 : rewards[0].need;
		rows.push_back({row->text, fmt::format("({}/{})", answer.count, need), rewards, stateOf(answer.Companions, i),
		                int(i) + 1});
	}
	ShowRewards(list, rows);
}

void SeventhModel::ShowCard(std::string_view path, int head, int section, int gender, const std::string& nickname) {
	Object& card = object().at(path);
	showAvatar(card, "img_head", head);
	setText(card, "img_tx", JudgeSectionName(section));
	// Comes before the nickname is set, which is a player's text and not one of the program's own.
	card.at<Text>("text_name").setPlain(true);
	setText(card, "text_name", nickname);
	auto sign =
	    fmt::format("NoHotFix/privateRes/images/qz_page_login/login_tu_{}", gender == 0 ? "nansheng" : "nvsheng");
	card.at<Image>("tu_xingbie").setSprite(ResourceMgr::Instance().Load<Sprite>(sign));
}

std::string SeventhModel::JudgeSectionName(int section) {
	PATCHABLE(SeventhModel::JudgeSectionName, section);
	// A section without a rank gives an empty text.
	auto rank = LeagueRank::ofAny(section);
	return rank ? rank->title : "";
}

void SeventhModel::ShowPeople() {
	PATCHABLE(SeventhModel::ShowPeople, this);
	// Serves both lists: their records differ in type but share head, nickname and uid. The uid is
	// copied into the handler, because a later answer replaces the list that the person belongs
	// to.
	auto show = [this](Object& line, auto& person, Wish wish) -> Button& {
		showAvatar(line, "img_desc", person.head);
		line.at<Text>("text_name").setPlain(true);
		setText(line, "text_name", person.nickname);
		auto& button = line.at<Button>("btn_refresh");
		onClick(button.object(), "", [this, uid = person.uid, wish, &button] { Request(wish, uid, button); });
		return button;
	};
	inviteList.show(
	    Invitation,
	    [show](Object& line, JsonInvitation& person) {
		    show(line, person, AskHim);
		    setText(line, "btn_refresh/Text",
		            textOf(person.echoFans == asked ? "publicUIActivityPage_1819" : "NormalRoot_yaoQing"));
	    },
	    true);
	invitedList.show(
	    beInvited, [show](Object& line, JsonBeInvited& person) { show(line, person, Accept); }, true);
}

void SeventhModel::Request(Wish wish, const std::string& uid, Selectable& button) {
	PATCHABLE(SeventhModel::Request, this, wish, uid, button);
	constexpr double untilPupilsAnswer = 5;
	// The callback keeps its own copy of uid, as the reference may be gone by the time the answer
	// comes.
	Claim({.listid = wish, .uid = uid}, button, [self = Ref(this), wish, uid](auto&) {
		if (!self) return;
		// Marks the person as asked without waiting for the next answer, so that the button's
		// words change at once.
		for (auto& person : self->Invitation)
			if (wish == AskHim && person.uid == uid) person.echoFans = asked;
		self->ShowPeople();
		self->Ask();
		// The other side may take a moment to react, so the state is asked for once more after 5
		// seconds.
		if (wish == AskHim) self->object().delay(untilPupilsAnswer, [self] { self->Ask(); });
	});
}
