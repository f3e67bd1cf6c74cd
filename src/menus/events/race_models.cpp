/*
 * Fills three activity views from the same kind of server answer: a progress bar with chests and
 * personal rewards, a ranking of racers, and rewards for levels. Bind has to come before Build,
 * since it connects the lists and, in ThirdModel, parses the table row into the chests and own
 * rewards that Build draws. Entries are matched by position alone: a reward's place in the table
 * row picks its state from the answer, and the id sent with a claim is counted from it.
 */
#include "events/activity_models.h"
#include "events/activity_window.h"
#include "events/public_ui_activity_page.h"
#include "framework/framework.h"
#include "framework/utils/text.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"

namespace {

void showAvatar(Image& image, int head) {
	showItemIcon(image, GlobalConfigureTable::GetGlobalById(ItemKind::Portraits, head));
}

// "2:2 to 10": what follows the first colon.
std::string labelOf(const std::string& tasks, size_t index) {
	// With "1:1,2:2 to 10", index 1 gives "2 to 10". An index past the end or an entry without a
	// colon gives an empty text, so a short task list costs only the label.
	auto all = splitText(tasks, ',');
	if (index >= all.size()) return {};
	auto fields = splitText(all[index], ':');
	return std::string(fields.size() > 1 ? fields[1] : "");
}

}  // namespace

// --- the city's challenge ---

Object& ThirdModel::marker(size_t index) const {
	// The child is dereferenced unchecked, so the index must stay below the number of children of
	// the bar.
	return *object().at("jindutiao/tiao_01").child(index);
}

void ThirdModel::Bind() {
	PATCHABLE(ThirdModel::Bind, this);
	constexpr Vec2 step {150, 0};
	chests = readRewardRows(row->reward, RewardForm::NeedItem);
	// More chests than markers would send Build past the last child, so the surplus rows are cut
	// here.
	chests.resize(std::min(chests.size(), object().at("jindutiao/tiao_01").childCount()));
	// A row without rewards still gets a blank entry; dropping it would shift the later ones
	// against their states in IService and their claim ids.
	for (auto& entry : readRewardRows(row->value1, RewardForm::NeedItem))
		own.push_back(entry.empty() ? Reward() : entry[0]);
	setText(object(), "text_tiaojian", textOf("PublicUIActivityPage_245") + ": " + row->text);
	for (size_t i = 0; i < object().at("jindutiao/tiao_01").childCount(); ++i) {
		marker(i).setActive(i < chests.size());
		onClick(marker(i), "", [this, i] { OpenChest(i); });
	}
	inside.bind(object().at("RewordUIView/rewardlist/slidePanel/reward3"));
	ownList.bind(object().at("rewardlist/slidepanel/reward2"));
	object().at("RewordUIView").setActive(false);
	onClick(object(), "RewordUIView/common_ban_heimu", [this] {
		// Once this is cleared, ShowChest leaves the closed panel alone when a new answer arrives.
		opened.reset();
		object().at("RewordUIView").setActive(false);
	});
	auto& strip = object().at<ScrollView>("rewardlist");
	onClick(object(), "change/btn_left", [&strip, step] { strip.scroll(step); });
	onClick(object(), "change/btn_right", [&strip, step] { strip.scroll(-step); });
	auto& claim = object().at("RewordUIView/btn_goumai").getOrAdd<Button>();
	// One handler serves whichever chest is open, because the index is read at the click. Ids
	// count from 1, so the chest at index 0 is claimed as 1.
	onClick(claim.object(), "", [this, &claim] {
		if (opened) ClaimRewards({.id = int(*opened) + 1}, claim, chests[*opened]);
	});
}

void ThirdModel::Build(const RespThirdActive& answer) {
	PATCHABLE(ThirdModel::Build, this, answer);
	// Kept in members because OpenChest and ShowChest look up states long after this call has
	// returned.
	fullService = answer.fullService;
	IService = answer.IService;
	personal = answer.personal;
	auto window = ActivityWindow::of(*row, page->CreateDate());
	setText(object(), "text_shengyu", window ? textOf("PublicUIActivityPage_246") + ": " + window->timeLeft() : "");

	auto& bar = object().at<Image>("jindutiao/tiao_01");
	auto need = [&](size_t i) { return chests[i].empty() ? 0 : chests[i][0].need; };
	// The last chest's need stands for the full bar: at 250 points of 1000 the fill is 0.25, and
	// it stops at 1 beyond that. With no chests, or a last need of 0, the division is skipped.
	float last = chests.empty() ? 0 : float(need(chests.size() - 1));
	bar.setFillAmount(last > 0 ? std::min(1.f, float(answer.progressbar) / last) : 0);
	setText(object(), "jindutiao/text_num", std::to_string(answer.progressbar));
	for (size_t i = 0; i < chests.size(); ++i) {
		float width = bar.object().size().x;
		// Markers spread from minus half the width to plus half. On a bar 600 wide with a last
		// need of 1000, a chest that needs 500 sits at 600 * 500 / 1000 - 300 = 0, and the last
		// one at 300.
		marker(i).setPosition({last > 0 ? width * float(need(i)) / last - width / 2 : 0, marker(i).position().y});
		marker(i).child(0)->setActive(stateOf(fullService, i) == ClaimButton::Ready);
		marker(i).child(1)->get<Text>()->setText(std::to_string(need(i)));
		marker(i).get<Image>()->setGrey(stateOf(fullService, i) == ClaimButton::Claimed);
	}
	// A chest that is open while the answer comes in gets its button brought up to date.
	ShowChest();
	ownList.show(
	    own,
	    [this](Object& cell, Reward& reward) {
		    // The index comes from the reward's address, which works only while the callback
		    // receives a reference into the list's own storage, not a copy.
		    auto index = size_t(&reward - ownList.list().data());
		    auto state = stateOf(IService, index);
		    cell.at("ban_xuanzekuang").setActive(state == ClaimButton::Ready);
		    cell.at<ItemCell>("cell").Show(reward);
		    std::vector<Image*> images;
		    cell.collect(images);
		    for (auto* image : images) image->setGrey(state == ClaimButton::Claimed);
		    // Progress is capped for display: 12 against a need of 10 reads 10/10.
		    setText(cell, "ban_quest/text_quest",
		            fmt::format("{}{}/{}{}", textOf("PublicUIActivityPage_247"), std::min(personal, reward.need),
		                        reward.need, textOf("PublicUIActivityPage_305ci")));
		    auto& button = cell.getOrAdd<Button>();
		    onClick(cell, "", [this, index, &button] {
			    // Personal rewards share the id range with the chests and follow them: with five
			    // chests, the first personal one is claimed as 6.
			    ClaimRewards({.id = int(chests.size() + index) + 1}, button, {own[index]});
		    });
	    },
	    true);
}

void ThirdModel::OpenChest(size_t index) {
	PATCHABLE(ThirdModel::OpenChest, this, index);
	opened = index;
	object().at("RewordUIView").setActive(true);
	ShowChest();
}

void ThirdModel::ShowChest() {
	if (!opened) return;
	inside.show(chests[*opened], [](ItemCell& cell, Reward& reward) { cell.Show(reward); });
	auto& button = object().at<ClaimButton>("RewordUIView/btn_goumai");
	button.isOpen = true;  // the city may have got there since
	button.Show(stateOf(fullService, *opened));
}

// --- the race ---

void FourthModel::Bind() {
	PATCHABLE(FourthModel::Bind, this);
	list.bind(object().at("rewardlist/slidepanel/rankreward"));
	others.bind(object().at("ranking_01/background_03/ranklist/slidepanel/rank"));
	// The full ranking and the small one take turns. The handlers copy this lambda, since the
	// local one is gone when they run.
	auto show = [this](bool whole) {
		object().at("ranking_01").setActive(whole);
		object().at("ranking_02").setActive(!whole);
	};
	onClick(object(), "ranking_01/button_suoxiao", [show] { show(false); });
	onClick(object(), "ranking_02/button_suoxiao", [show] { show(true); });
	auto& daily = object().at<ItemCell>("ranking_01/background_03/choujiang_01/reword");
	daily.tells = false;
	daily.Show(row->value1);
	auto& button = daily.object().getOrAdd<Button>();
	onClick(button.object(), "", [this, &button] {
		// The rows in Build claim with ids from 1 upwards; this number keeps the daily reward
		// apart from them.
		constexpr int forTakingPart = 100;
		ClaimRewards({.id = forTakingPart}, button, readRewards(row->value1));
	});
}

void FourthModel::Build(const RespThirdActive& answer) {
	PATCHABLE(FourthModel::Build, this, answer);
	Object& ranking = object().at("ranking_01/background_03");
	auto racers = Utils::partOf<std::vector<JsonAllRank>>(answer.allRank);
	auto mine = Utils::partOf<std::vector<JsonIRank>>(answer.IRank);
	// A player without a rank of their own leaves these texts as they were.
	if (!mine.empty()) {
		setText(object(), "ranking_02/text_num", std::to_string(mine[0].rank));
		setText(ranking, "ranking_06/tu_02", std::to_string(mine[0].rank));
		setText(ranking, "ranking_06/text_name", mine[0].nickname);
		showAvatar(ranking.at<Image>("ranking_06/desc/img_desc"), mine[0].head);
	}
	enum { ready = 1, taken = 2 };
	ranking.at("choujiang_01/faguang_01").setActive(answer.listone == ready);
	ranking.at<Image>("choujiang_01/reword/icon").setGrey(answer.listone == taken);

	constexpr size_t podium = 3;
	for (size_t i = 0; i < podium; ++i) {
		Object& place = *ranking.at("podium").child(i);
		place.setActive(i < racers.size());
		if (i < racers.size()) ShowRacer(place, racers[i]);
	}
	// The racers on the podium are taken out so that the list goes on from the fourth. The minimum
	// keeps the range valid for a short ranking: with two racers, both go and the list is empty.
	racers.erase(racers.begin(), racers.begin() + long(std::min(podium, racers.size())));
	others.show(
	    racers,
	    [this](Object& line, JsonAllRank& racer) {
		    setText(line, "place", std::to_string(racer.rank));
		    ShowRacer(line, racer);
	    },
	    true);

	std::vector<RewardRow> rows;
	for (auto& rewards : readRewardRows(row->reward)) {
		// The number of rows so far is the index of the next one: the third row takes the third
		// label and the third state, and is claimed as 3.
		size_t i = rows.size();
		rows.push_back({row->text, textOf("activity_place") + labelOf(row->task, i), rewards, stateOf(answer.lists, i),
		                int(i) + 1});
	}
	ShowRewards(list, rows);
}

// Serves both the podium places and the lines of the list, so both need the children "head/img"
// and "name".
void FourthModel::ShowRacer(Object& line, const JsonAllRank& racer) {
	showAvatar(line.at<Image>("head/img"), racer.head);
	line.at<Text>("name").setPlain(true);
	setText(line, "name", racer.nickname);
}

// --- levels ---

void FifthModel::Bind() {
	PATCHABLE(FifthModel::Bind, this);
	list.bind(object().at("rewardlist/slidepanel/rankreward"));
}

void FifthModel::Build(const RespThirdActive& answer) {
	PATCHABLE(FifthModel::Build, this, answer);
	auto window = ActivityWindow::of(*row, page->CreateDate());
	setText(object(), "background_01/text_time",
	        window ? textOf("PublicUIActivityPage_246") + ": " + window->timeLeft() : "");
	setText(object(), "background_01/text_level", std::to_string(answer.level));
	std::vector<RewardRow> rows;
	for (auto& rewards : readRewardRows(row->reward)) {
		size_t i = rows.size();
		// The label is both the level put into the text and the right side of the count. The
		// player's level isn't capped here: level 25 for a reward at 20 shows (25/20).
		auto needed = labelOf(row->task, i);
		rows.push_back({fillIn(row->text, {needed}), fmt::format("({}/{})", answer.level, needed), rewards,
		                stateOf(answer.upgrades, i), int(i) + 1});
	}
	ShowRewards(list, rows);
}
