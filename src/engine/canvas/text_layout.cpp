/*
 * Sets a text: cuts it into letters, finds a size and line breaks that suit the room, and places
 * each letter with its picture from the atlas. layOut runs the whole path: parse, fit, drawNew,
 * then a walk over the lines from top to bottom. measure parses and breaks lines too, but keeps
 * the size asked for and draws nothing. Items carry advances for one size at a time, so
 * measureItems has to run again whenever the size changes, before breakLines. Items view into the
 * setting's text, which must stay alive meanwhile.
 */
#include "engine/canvas/text_layout.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/caret.h"
#include "engine/canvas/fonts.h"
#include "engine/canvas/theme.h"
#include "engine/canvas/workers.h"

namespace {

int made = 0;

struct Item {
	std::string_view cluster;
	bool tinted = false;
	Color color;
	float advance = 0;
};
struct Words {
	std::vector<Item> items;
	size_t caret = 0;  // the letter it stands before
	bool isMarked = false;
};
// Holds the items from "from" up to but without "to"; the blanks at which a line was broken and
// the newline that ended it lie between two lines.
struct Line {
	size_t from = 0, to = 0;
	float width = 0;
};

// Letters without the colour tags, each with its colour.
Words parse(std::string_view text, bool plain) {
	Words out;
	std::vector<Color> colors;
	while (!text.empty()) {
		if (!plain && text.starts_with("<color=")) {
			// The value may have up to 16 characters; a longer tag, or one without its end, stays
			// as plain letters.
			if (size_t end = text.find('>'); end != text.npos && end < 24) {
				colors.push_back(Theme::color(text.substr(7, end - 7)));
				text.remove_prefix(end + 1);
				continue;
			}
		}
		if (!plain && text.starts_with("</color>")) {
			if (!colors.empty()) colors.pop_back();
			text.remove_prefix(8);
			continue;
		}
		// The signs become no items, so the caret is kept as the index of the letter behind it.
		if (plain && text[0] == Caret::sign) out.caret = out.items.size();
		if (plain && text[0] == Caret::markedSign) out.isMarked = true;
		if (text[0] == '\r' || text[0] == Caret::sign || text[0] == Caret::markedSign) {
			text.remove_prefix(1);
			continue;
		}
		Item item {Fonts::takeCluster(text)};
		if (!colors.empty()) item.tinted = true, item.color = colors.back();
		out.items.push_back(item);
	}
	return out;
}

bool isWide(std::string_view cluster) {  // Chinese and the like break anywhere
	char32_t c = Fonts::firstCode(cluster);
	return (c >= 0x2E80 && c <= 0xD7FF) || (c >= 0xF900 && c <= 0xFAFF) || (c >= 0xFF00 && c <= 0xFFEF);
}

bool closes(std::string_view cluster) {  // never begins a line
	static constexpr std::string_view signs[] {"，", "。", "！", "？", "、", "：", "；", "）", "」", "》"};
	return std::find(std::begin(signs), std::end(signs), cluster) != std::end(signs);
}

void measureItems(std::vector<Item>& items, std::string_view font, int size) {
	Fonts::Glyph last;
	for (size_t i = 0; i < items.size(); ++i) {
		auto glyph = Fonts::glyph(items[i].cluster, font, size);
		items[i].advance = items[i].cluster == "\n" ? 0 : glyph.advance;
		// Kerning goes to the letter before, and just within one face. Each advance is set anew
		// above, so measuring twice doesn't add it twice.
		if (i && last.face == glyph.face)
			items[i - 1].advance += Fonts::kerning(last, items[i - 1].cluster, items[i].cluster);
		last = glyph;
	}
}

// Breaks at blanks and between wide letters, and inside a word only when it is longer than a line.
std::vector<Line> breakLines(const std::vector<Item>& items, float width) {
	std::vector<Line> lines;
	Line line;
	size_t chance = 0;  // where the line could end
	float widthAtChance = 0;
	auto finish = [&](size_t end, float w, size_t next) {
		line.to = end;
		line.width = w;
		lines.push_back(line);
		line = {next, next, 0};
		chance = next;
		widthAtChance = 0;
	};
	for (size_t i = 0; i < items.size(); ++i) {
		auto& item = items[i];
		if (item.cluster == "\n") {
			finish(i, line.width, i + 1);
			continue;
		}
		// Comes before the test of the width, so that a wide letter which doesn't fit can itself
		// begin the next line. With a closing sign the break falls back to an earlier chance.
		if (i > line.from && isWide(item.cluster) && !closes(item.cluster)) chance = i, widthAtChance = line.width;
		// A blank may hang over the edge without causing a break. With a width of 100 and "ab cd"
		// in items of 30, the c would reach 120: the line ends before the blank with width 60, and
		// the next begins with the c.
		if (width > 0 && item.cluster != " " && line.width + item.advance > width + .5f && i > line.from) {
			if (chance > line.from) {
				size_t end = chance, next = chance;
				float w = widthAtChance;
				while (end > line.from && items[end - 1].cluster == " ") w -= items[--end].advance;
				finish(end, w, next);
				// What already stood behind the break moves down, and its width with it.
				for (size_t k = next; k < i; ++k) line.width += items[k].advance;
			} else
				finish(i, line.width, i);
		}
		line.width += item.advance;
		if (item.cluster == " ") chance = i + 1, widthAtChance = line.width;
	}
	// Runs for an empty text too, so there is at least one line, on which the caret can stand.
	finish(items.size(), line.width, items.size());
	return lines;
}

float widest(const std::vector<Line>& lines) {
	float w = 0;
	for (auto& l : lines) w = std::max(w, l.width);
	return w;
}

float lineStep(const TextSetting& s, int size) {
	return Fonts::lineHeight(s.font, size) * s.lineSpacing;
}

// The size and the lines with which a text fits: on its own lines as long as that costs little, else broken.
std::vector<Line> fit(std::vector<Item>& items, const TextSetting& s, int& size) {
	measureItems(items, s.font, size);
	if (s.fit == Text::Fit::Overflow) return breakLines(items, 0);
	if (s.fit == Text::Fit::Wrap || s.room.x < 8 || s.room.y < 8) return breakLines(items, s.room.x);
	int wanted = size, least = std::max(6, int(float(size) * .3f));
	auto fits = [&](const std::vector<Line>& lines) {
		// The last line counts with its letter size, not the full step. A single line may be
		// somewhat taller than the room: size 25 passes where the room is 20 high.
		float height = lineStep(s, size) * (float(lines.size()) - 1) + float(size);
		return widest(lines) <= s.room.x + 1 &&
		       (height <= s.room.y + 1 || (lines.size() == 1 && float(size) <= s.room.y * 1.3f));
	};
	// A line that starts in the middle of a word fails, unless it starts with a wide letter.
	auto wordsWhole = [&](const std::vector<Line>& lines) {
		for (size_t i = 1; i < lines.size(); ++i) {
			size_t at = lines[i].from;
			if (at < items.size() && at > 0 && items[at - 1].cluster != " " && items[at - 1].cluster != "\n" &&
			    !isWide(items[at].cluster))
				return false;
		}
		return true;
	};
	auto largest = [&](bool broken) {
		for (size = wanted; size >= least; --size) {
			measureItems(items, s.font, size);
			auto lines = breakLines(items, broken ? s.room.x : 0);
			if (fits(lines) && wordsWhole(lines)) return lines;
		}
		size = 0;
		return std::vector<Line>();
	};
	constexpr float little = .85f;
	auto whole = largest(false);
	int wholeSize = size;
	// For a wanted size of 26 the text keeps its own lines from 23 up, since 26 * .85 is 22.1.
	if (float(wholeSize) >= float(wanted) * little) return whole;
	auto parts = largest(true);
	// Broken lines win when they allow clearly larger letters: with 18 unbroken and 24 broken, 18
	// is below 20.4.
	if (size > 0 && float(wholeSize) < float(size) * little) return parts;
	if (wholeSize > 0) {
		// The search for broken lines left its own size and advances behind, so both are put back.
		size = wholeSize;
		measureItems(items, s.font, size);
		return whole;
	}
	for (size = wanted; size > least; --size) {  // a word longer than a line
		measureItems(items, s.font, size);
		auto lines = breakLines(items, s.room.x);
		if (fits(lines)) return lines;
	}
	measureItems(items, s.font, size);
	return breakLines(items, s.room.x);
}

std::string nameOf(std::string_view letter, std::string_view font, int size, int edge) {
	return fmt::format("{}\n{}\n{}\n{}", letter, font, size, edge);
}

// Brings the letters that were never seen at this size into the atlas. Outlines take long, so several threads share
// them.
void drawNew(const std::vector<Item>& items, std::string_view font, int size, int outline, Atlas& atlas) {
	struct Letter {
		std::string name;
		std::string_view cluster;
		int edge;
		Bitmap drawn {};
	};
	std::vector<Letter> lacking;
	for (auto& item : items)
		for (int edge : {0, outline}) {
			// Blanks and line ends need no picture, and coloured letters get no outline; layOut
			// asks for none of these.
			if (item.cluster == " " || item.cluster == "\n" || (edge && Fonts::glyph(item.cluster, font, size).colored))
				continue;
			auto name = nameOf(item.cluster, font, size, edge);
			if (!atlas.find(name) && std::ranges::find(lacking, name, &Letter::name) == lacking.end())
				lacking.push_back({std::move(name), item.cluster, edge});
		}
	constexpr size_t atOnce = 4;
	// Ten letters make three parts. Each part writes to its own letters, and the atlas is filled
	// afterwards on the calling thread.
	inParallel(int((lacking.size() + atOnce - 1) / atOnce), [&](int part) {
		for (size_t i = size_t(part) * atOnce; i < std::min(lacking.size(), size_t(part + 1) * atOnce); ++i)
			lacking[i].drawn = Fonts::draw(lacking[i].cluster, font, size, lacking[i].edge);
	});
	for (auto& letter : lacking) atlas.put(letter.name, std::make_shared<const Bitmap>(std::move(letter.drawn)));
}

}  // namespace

int TextLayout::takeCount() {
	return std::exchange(made, 0);
}

Vec2 measure(const TextSetting& s) {
	auto items = parse(s.text, s.plain).items;
	int size = std::max(4, int(s.size + .5f));
	measureItems(items, s.font, size);
	auto lines = breakLines(items, s.fit == Text::Fit::Overflow ? 0 : s.room.x);
	return {widest(lines), lineStep(s, size) * float(lines.size())};
}

TextLayout layOut(const TextSetting& s, Atlas& atlas) {
	++made;
	auto words = parse(s.text, s.plain);
	auto& items = words.items;
	int size = std::max(4, int(s.size + .5f));
	auto lines = fit(items, s, size);
	// Shrinks with the letters but stays at least one pixel: 4 at size 26 becomes 2 at size 13.
	int outline = s.outline ? std::max(1, int(float(s.outline) * float(size) / s.size + .5f)) : 0;
	float step = lineStep(s, size), height = Fonts::lineHeight(s.font, size) + step * (float(lines.size()) - 1);
	float y = s.rise == Text::Rise::Top      ? 0
	          : s.rise == Text::Rise::Bottom ? s.room.y - height
	                                         : (s.room.y - height) / 2;
	y = std::round(y - Theme::font(s.font).raise * float(size));

	TextLayout out;
	drawNew(items, s.font, size, outline, atlas);
	// Relies on drawNew having put each letter in under the same name.
	auto region = [&](std::string_view cluster, int edge) { return *atlas.find(nameOf(cluster, s.font, size, edge)); };
	for (auto& line : lines) {
		float x = s.align == Text::Align::Left    ? 0
		          : s.align == Text::Align::Right ? s.room.x - line.width
		                                          : (s.room.x - line.width) / 2;
		x = std::round(x);
		float begin = x;
		auto area = [&](float from) {
			return Rect {{std::round(from), y}, {std::round(x), y + Fonts::lineHeight(s.font, size)}};
		};
		for (size_t i = line.from; i < line.to; ++i) {
			if (i == words.caret) out.caret = area(x);
			auto& item = items[i];
			if (item.cluster != " ") {
				TextLayout::Letter letter;
				letter.fill = region(item.cluster, 0);
				letter.colored = Fonts::glyph(item.cluster, s.font, size).colored;
				if (outline && !letter.colored) letter.outline = region(item.cluster, outline);
				Vec2 pen {std::round(x), y};
				letter.place = pen + letter.fill.offset;
				letter.outlinePlace = pen + letter.outline.offset;
				letter.tinted = item.tinted;
				letter.color = item.color;
				out.letters.push_back(letter);
			}
			x += item.advance;
		}
		if (words.caret >= line.to) out.caret = area(x);  // unless it stands further below
		if (words.isMarked) out.marked.push_back(area(begin));
		// y was rounded before the loop, so whole steps keep each line on whole pixels.
		y += std::round(step);
	}
	return out;
}
