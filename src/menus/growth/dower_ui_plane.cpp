/*
 * Draws the talent tree from its prefab nodes and counts the talent points. The plane stores no
 * levels: Show reads each node's number from its text, looks it up in the map it is given and
 * switches the node's parts to match, while taps leave as the signals open and locked. Vines and
 * the point counter then move by themselves, a step at a time in Update.
 */
#include "growth/dower_ui_plane.h"

#include "framework/utils/text.h"
#include "widgets/own_player.h"

namespace {

constexpr std::string_view chosen = "dianwei_dh_xuanzhong";

int talentOf(const Object& node) {
	return parseInt(node.at<Text>("Text").text()).value_or(0);
}
Object& marker(const Object& node, int level) {
	return node.at(fmt::format("dianwei_level_0{}", level));
}

}  // namespace

const std::vector<Object*> DowerUIPlane::nodes() const {
	return object().at("HeroGenius_tu_tianfu/btn_dianwei").children();
}

void DowerUIPlane::Awake() {
	for (auto* node : nodes()) {
		for (int level = 0; level <= top; ++level)
			marker(*node, level).get<Button>()->onClick([this, node] { open.fire(talentOf(*node)); });
		node->at<Button>("Image").onClick([this, node] { locked.fire(talentOf(*node)); });
	}
}

void DowerUIPlane::Show(const std::map<int, int>& levels) {
	for (auto* node : nodes()) {
		auto found = levels.find(talentOf(*node));
		// A locked talent counts as -1, so no marker is lit; level 0 lights marker 0, and level 2
		// lights markers 0, 1 and 2.
		int level = found == levels.end() ? -1 : found->second;
		for (int k = 0; k <= top; ++k) marker(*node, k).setActive(k <= level);
		node->at<Image>("icon").setGrey(level < 0);
		node->at<Image>("icon").setAlpha(level < 0 ? .4f : 1);
		if (level > 0) continue;
		std::vector<TFJinDuMove*> vines;
		node->collect(vines);
		for (auto* vine : vines) vine->Wither();
	}
}

void DowerUIPlane::Mark(int talent) {
	for (auto* node : nodes()) node->at(chosen).setActive(talentOf(*node) == talent);
}

// --- vines ---

void TFJinDuMove::Update() {
	if (grown >= length) return;
	++grown;
	Draw();
}

void TFJinDuMove::Draw() {
	constexpr float thick = 20;
	object().setSize({grown, thick});
}

// --- points ---

void NumMove::Show() {
	wOK = false;
	Write(OwnPlayer::user().m_talent);
}

void NumMove::WashOK() {
	wOK = true;
	gap = OwnPlayer::user().m_talent - shown;
}

void NumMove::Update() {
	constexpr int few = 40, many = 120;
	if (!wOK) return;
	++i;
	int all = OwnPlayer::user().m_talent;
	if (shown >= all) return Show();
	if (gap < few && i < 2) return;
	// A gap of 30 is counted by 1 in every second frame, one of 100 by 2 and one of 200 by 6 in
	// each frame. The steps needn't hit the total, as Show writes it at the end.
	Write(shown + (gap < few ? 1 : gap <= many ? 2 : 6));
	i = 0;
}

void NumMove::Write(int number) {
	shown = number;
	object().get<Text>()->setText(std::to_string(number));
}
