/*
 * Draws an entry of a hero's diary and lays out the text of an opened one over two pages.
 * RewardFlashing gets a whole Entry in Show but keeps just its number and whether the reward is
 * taken; from these a tap becomes either claim or read. ChangePage breaks a text into lines and
 * shares them between the left page and the right.
 */
#include "heroes/diary_widgets.h"

#include "engine/motion/animator.h"
#include "framework/framework.h"
#include "framework/utils/text.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"

// --- an entry ---

void RewardFlashing::Awake() {
	PATCHABLE(RewardFlashing::Awake, this);
	::onClick(object(), "text_riji", this, &RewardFlashing::ClickGoIn);
	::onClick(object(), "tu_item/Button", this, &RewardFlashing::Lingqu);
}

void RewardFlashing::Show(int n, const Entry& entry) {
	PATCHABLE(RewardFlashing::Show, this, n, entry);
	number = n;
	isLQ = entry.isTaken;
	// A target of 0 means that there is no task; without that test 0 of 0 would count as done.
	bool isReady = !isLQ && entry.target > 0 && entry.hold >= entry.target;
	setText(object(), "text_riji/text", entry.title);
	// Held down to the target: 8 of 5 is shown as 5.
	auto progress = fmt::format("<color=#DD0000>{}</color>", std::min(entry.hold, entry.target));
	setText(object(), "text_jiesuotiaojian", fillIn(entry.task, {progress}));
	object().at("tu_item").setActive(object().at<ItemCell>("tu_item").Show(entry.reward));
	for (auto part : {"tu_item/tu_icon", "tu_item/ban"}) object().at<Image>(part).setGrey(isLQ);
	object().at("tu_item/count").setActive(!isLQ);
	object().at("tu_item/TextOK").setActive(isLQ);
	object().at("tu_zhuangtai").setActive(isLQ);
	object().at("fangda").setActive(isLQ);
	object().at<Animator>("tu_item").setBool("ready", isReady);
	object().at("tu_item/light").setActive(isReady);
}

void RewardFlashing::Lingqu() {
	PATCHABLE(RewardFlashing::Lingqu, this);
	if (!isLQ) claim.fire(number);
}
void RewardFlashing::ClickGoIn() {
	PATCHABLE(RewardFlashing::ClickGoIn, this);
	if (isLQ) read.fire(number);
}

// --- the pages ---

std::vector<std::string> ChangePage::lines(const std::string& text, size_t width) {
	PATCHABLE(ChangePage::lines, text, width);
	std::vector<std::string> lines;
	std::string plain = text;
	std::erase(plain, '\r');
	for (auto paragraph : splitText(plain, '\n')) {
		std::string line;
		for (auto word : splitText(paragraph, ' ')) {
			// The 1 is the space between: at a width of 10, two words of 5 letters need 11, so the
			// second starts a new line.
			if (!line.empty() && letterCount(line) + 1 + letterCount(word) > width)
				lines.push_back(std::exchange(line, {}));
			if (!line.empty()) line += ' ';
			for (char letter : word) {  // one that is longer than a line
				// In UTF-8 every byte of a letter after its first has 10 as its top bits. Breaking
				// only before a first byte keeps a letter from being cut in two.
				bool begins = (letter & 0xC0) != 0x80;
				if (begins && letterCount(line) == width) lines.push_back(std::exchange(line, {}));
				line += letter;
			}
		}
		// Pushed even when empty, which keeps the blank lines between paragraphs.
		lines.push_back(line);
	}
	return lines;
}

void ChangePage::SetDate(const std::string& text) {
	PATCHABLE(ChangePage::SetDate, this, text);
	constexpr size_t leftPage = 20, largeWidth = 26, largeLines = 12;
	constexpr int usual = 34;
	constexpr float small = 22, large = 32;
	auto* letters = GlobalConfigureTable::GetNum("riJiZiFu");
	std::string pages[2];
	auto all = lines(text, largeWidth);  // a short entry is written large
	bool isShort = all.size() <= largeLines;
	// Too long for large letters, so it is broken again at the table's width, or 34 without a row,
	// and never below 1.
	if (!isShort) all = lines(text, size_t(std::max(1, letters ? letters->num : usual)));
	object().at<Text>("yemian_left").setFontSize(isShort ? large : small);
	for (size_t i = 0; i < all.size(); ++i) pages[i >= leftPage] += all[i] + '\n';
	setText(object(), "yemian_left", pages[0]);

	auto& right = object().at<Text>("right/yemian_right");
	right.setText(pages[1]);
	// As high as the text needs, but no lower than the area it scrolls in.
	right.object().setSize({right.object().size().x, std::max(object().at("right").size().y, right.preferredSize().y)});
	object().at<ScrollView>("right").setPosition({0, 1});
	object().at("drawing").setActive(pages[1].empty());
}
