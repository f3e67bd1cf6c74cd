/*
 * Turns a line of text into layers and paints them onto a sheet. Look::of splits the text at
 * semicolons, each part into a kind, named values and loose words, and keeps the result for later
 * calls with the same text. Look::paint makes a sheet with room for what reaches over the edge,
 * then hands the layers in order to the painter for their kind. Emoji, labels and parts made from
 * other pictures become sheets of their own first, and stampWith adds their effects.
 * LookOrder::paint runs all this and can take the colours out at the end.
 */
#include "engine/canvas/look.h"

#include <algorithm>
#include <charconv>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "engine/canvas/fonts.h"
#include "engine/canvas/look_layer.h"
#include "engine/canvas/sprite_table.h"
#include "engine/canvas/theme.h"
#include "engine/core/log.h"

namespace {

float toNumber(std::string_view text, float missing) {
	float value = missing;
	// When no number is found, from_chars leaves the value as it was, so the fallback stays. Signs
	// after the number are ignored.
	std::from_chars(text.data(), text.data() + text.size(), value);
	return value;
}

// Splits at any of the signs, except inside quotes.
std::vector<std::string> split(std::string_view text, std::string_view signs, bool keepQuotes = false) {
	std::vector<std::string> out(1);
	bool quoted = false;
	for (char c : text) {
		// Quotes are dropped unless asked for. Look::of keeps them when it splits at semicolons,
		// so that the second split at spaces still sees them: label 'a; b' stays one layer with
		// the single word "a; b".
		if (c == '\'') quoted = !quoted;
		if (c == '\'' && !keepQuotes) continue;
		if (!quoted && signs.find(c) != signs.npos)
			out.emplace_back();
		else
			out.back() += c;
	}
	// Several signs in a row leave empty pieces, which would otherwise count as words.
	std::erase(out, "");
	return out;
}

Look::Layer parseLayer(const std::vector<std::string>& tokens) {
	Look::Layer layer;
	for (auto& token : tokens) {
		size_t colon = token.find(':');
		// A name must begin with a letter, so after the kind at:0,4 is a named value while 12:30
		// stays a word. The first token is the kind, whatever it looks like.
		bool named = colon != token.npos && colon > 0 && std::isalpha(static_cast<unsigned char>(token[0]));
		if (named && !layer.kind.empty())
			layer.said[token.substr(0, colon)] = token.substr(colon + 1);
		else if (layer.kind.empty())
			layer.kind = token;
		else
			layer.words.push_back(token);
	}
	return layer;
}

bool isEmoji(std::string_view kind) {
	// In UTF-8 a first byte from 0x80 up means a sign outside ASCII, and the names of the other
	// kinds are ASCII.
	return !kind.empty() && static_cast<unsigned char>(kind[0]) >= 0x80;
}

// A ready sheet (emoji, words) with everything that can be said of one: place, turn, outline, shadow, glow.
void stampWith(const Look::Layer& layer, const Easel& e, const Sheet& picture, float scale) {
	Vec2 at = e.toPixel(layer.pair("at") * e.stretch);
	Vec2 both {layer.has("flip") ? -scale : scale, scale};
	float turn = layer.number("turn"), opacity = layer.number("alpha", 1);
	Effect outline = Effect::of(layer, "outline"), glow = Effect::of(layer, "glow"),
	       shadow = Effect::of(layer, "shadow");
	// Without effects the picture goes straight onto the sheet, which saves the sheet in between.
	if (outline.width <= 0 && glow.width <= 0 && shadow.width <= 0 && !layer.has("tint") && !layer.has("grey"))
		return e.sheet.stamp(picture, at, both, turn, opacity);

	float unit = e.zoom * e.density;
	float around = (outline.width + std::max(glow.width * 1.8f, shadow.width * 1.5f)) * unit + 2;
	Vec2 half = Vec2 {float(picture.width), float(picture.height)} * (scale / 2);
	// Half the diagonal has room for the picture at any angle.
	if (turn != 0) half = Vec2 {1, 1} * half.length();
	Sheet alone(2 * int(half.x + around), 2 * int(half.y + around));
	Vec2 middle {float(alone.width) / 2, float(alone.height) / 2};
	// The opacity is left out here because lay applies it; given twice, .5 would become .25.
	alone.stamp(picture, middle, both, turn);
	if (layer.has("tint")) alone = alone.silhouette(layer.color("tint"), 0, 0);
	if (layer.has("grey")) alone.desaturate();
	if (outline.width > 0) {
		// The outline is a widened silhouette with the picture on top. After the swap glow and
		// shadow are made from the outlined shape, so they begin outside the outline.
		Sheet under = alone.silhouette(outline.color, outline.width * unit, 0);
		under.stamp(alone, middle, {1, 1});
		std::swap(alone, under);
	}
	auto lay = [&](const Sheet& what, float lower = 0) {
		e.sheet.stamp(what, at + Vec2 {0, lower}, {1, 1}, 0, opacity);
	};
	if (glow.width > 0) lay(alone.silhouette(glow.color, std::min(glow.width * unit * .3f, 5.f), glow.width * unit));
	if (shadow.width > 0)
		lay(alone.silhouette(shadow.color, 0, shadow.width * unit),
		    (shadow.shift ? shadow.shift : shadow.width / 2) * unit);
	lay(alone);
}

void paintEmoji(const Look::Layer& layer, const Easel& e) {
	float size = layer.has("size") ? layer.number("size") * e.zoom : std::min(e.size.x, e.size.y) * .92f;
	auto picture = Fonts::emoji(layer.kind, size * e.density);
	// Scaled by its longer side, so the emoji gets the wanted size whatever size the font
	// returned.
	stampWith(layer, e, *picture, size * e.density / float(std::max(picture->width, picture->height)));
}

void paintLabel(const Look::Layer& layer, const Easel& e) {
	if (layer.words.empty()) return;
	float size = layer.number("size", 26) * e.zoom * e.density;
	Sheet words = Fonts::line(layer.words[0], layer.text("font"), size, layer.color("fill"));
	float room = (e.size.x - 8) * e.density;
	// Long words shrink to the room, short ones are never enlarged: 480 pixels of words in a room
	// of 384 are drawn at .8.
	stampWith(layer, e, words, std::min(1.f, room / float(std::max(1, words.width))));
}

// A part's own words stand in for its "$words": "use face skin:#f3c9a0" paints a face that says "fill:$skin".
std::string fillIn(std::string look, const Look::Layer& layer) {
	for (size_t at = 0; (at = look.find('$', at)) != look.npos;) {
		size_t end = at + 1;
		while (end < look.size() && std::isalnum(static_cast<unsigned char>(look[end]))) ++end;
		auto word = layer.text(std::string_view(look).substr(at + 1, end - at - 1), "#ffffff");
		look.replace(at, end - at, word);
		// Goes on behind the inserted word, so a $ within it isn't replaced again and the loop
		// comes to an end.
		at += word.size();
	}
	return look;
}

// Another picture of the table, as a part of this one.
void paintPart(const Look::Layer& layer, const Easel& e) {
	if (layer.words.empty()) return;
	auto part = SpriteTable::sprite(layer.words[0]);
	Vec2 size = layer.has("size") ? layer.pair("size") * e.zoom : e.size;
	float scale = std::min(size.x / part->size.x, size.y / part->size.y);
	// Counts how deep parts lie within parts, as paint comes back here for a nested "use". Each
	// thread has its own count, because several may paint at once.
	static thread_local int depth = 0;
	if (depth > 8) return logWarning("the picture \"{}\" uses itself", layer.words[0]);
	++depth;
	// The filled in text is what Look::of keeps it under, so each set of colours becomes a look of
	// its own.
	stampWith(layer, e, Look::of(fillIn(part->look, layer)).paint(part->size * scale, part->size, e.density), 1);
	--depth;
}

}  // namespace

// --- what a layer says ---

std::string_view Look::Layer::text(std::string_view name, std::string_view missing) const {
	auto found = said.find(name);
	return found == said.end() ? missing : std::string_view(found->second);
}

float Look::Layer::number(std::string_view name, float missing) const {
	return toNumber(text(name), missing);
}

Vec2 Look::Layer::pair(std::string_view name, Vec2 missing) const {
	auto value = text(name);
	if (value.empty()) return missing;
	size_t comma = value.find(',');
	float x = toNumber(value, 0);
	// A single number stands for both: 70 gives 70 by 70, while 0,4 gives 0 and 4.
	return {x, comma == value.npos ? x : toNumber(value.substr(comma + 1), 0)};
}

Color Look::Layer::color(std::string_view name, Color missing) const {
	auto value = text(name);
	return value.empty() ? missing : Theme::color(value);
}

Effect Effect::of(const Look::Layer& layer, std::string_view name) {
	// Colour, width and shift in that order: gold/4 is gold and 4 wide, gold alone is 2 wide.
	auto parts = split(layer.text(name), "/");
	Effect e;
	if (parts.empty()) return e;
	e.color = Theme::color(parts[0]);
	e.width = parts.size() > 1 ? toNumber(parts[1], 2) : 2;
	if (parts.size() > 2) e.shift = toNumber(parts[2], 0);
	return e;
}

Gradient::Gradient(std::string_view text) {
	for (auto& stop : split(text, ">")) stops.push_back(Theme::color(stop));
}

Color Gradient::at(float part) const {
	if (stops.size() == 1) return stops[0];
	// Needs at least one stop. With three stops, part .75 gives place 1.5, halfway between the
	// second and the third; the limit on i leaves part 1 a next stop to blend with.
	float place = std::clamp(part, 0.f, 1.f) * float(stops.size() - 1);
	size_t i = std::min(size_t(place), stops.size() - 2);
	float f = place - float(i);
	const Color &a = stops[i], &b = stops[i + 1];
	return {a.r + (b.r - a.r) * f, a.g + (b.g - a.g) * f, a.b + (b.b - a.b) * f, a.a + (b.a - a.a) * f};
}

// Calls row once for each y. Big areas are shared among up to 8 threads, so row must bear being
// called for different rows at once. The shares meet without gaps: 10 rows among 4 helpers split
// at 2, 5 and 7. All threads are joined before it returns, since they use its local variables.
void inRows(int from, int to, size_t width, const std::function<void(int)>& row) {
	int count = to - from;
	size_t helpers =
	    size_t(std::max(count, 0)) * width > 150'000 ? std::clamp(std::thread::hardware_concurrency(), 1u, 8u) : 1;
	auto part = [&](size_t i) {
		for (int y = from + int(size_t(count) * i / helpers), end = from + int(size_t(count) * (i + 1) / helpers);
		     y < end; ++y)
			row(y);
	};
	std::vector<std::thread> threads;
	for (size_t i = 1; i < helpers; ++i) threads.emplace_back(part, i);
	part(0);
	for (auto& t : threads) t.join();
}

// --- the look ---

namespace {

// How far a layer's light and shadow reach.
float around(const Look::Layer& layer) {
	float shadow = Effect::of(layer, "shadow").width * 1.6f + std::abs(Effect::of(layer, "shadow").shift);
	return Effect::of(layer, "outline").width + std::max(shadow, Effect::of(layer, "glow").width * 1.6f);
}

// How far it reaches beyond a picture of that size.
float overhang(const Look::Layer& layer, Vec2 native) {
	if (isScenery(layer.kind) || isGround(layer.kind)) return 0;
	Vec2 at = layer.pair("at"), half = layer.pair("size") * .5f;
	// How far the layer's box goes past the picture's edge, in native units. In a picture of 100
	// by 100, a size of 70 at 20,0 reaches 20 + 35 - 50 = 5 over the side, and its effects are
	// added to that.
	if (layer.has("via")) return 0;  // drawn within its picture
	if (!layer.has("size")) return around(layer);
	if (layer.number("turn") != 0) half = Vec2 {1, 1} * (half.length() * .85f);
	float side = std::max(std::abs(at.x) + half.x - native.x / 2, std::abs(at.y) + half.y - native.y / 2);
	return std::max(0.f, side + around(layer));
}

// A frame over the whole rectangle looks the same all along its middle.
bool canStretch(const Look::Layer& layer) {
	static constexpr std::string_view bound[] {"size", "at", "across", "radial", "turn"};
	return layer.kind == "rect" &&
	       std::none_of(std::begin(bound), std::end(bound), [&](auto n) { return layer.has(n); });
}

}  // namespace

const Look& Look::of(const std::string& text) {
	static std::mutex guard;
	static std::unordered_map<std::string, std::unique_ptr<Look>> all;
	{
		// Held for the lookup but not while parsing. Two threads may parse the same text;
		// try_emplace then keeps the first look and both get that one, so references handed out
		// stay valid.
		std::scoped_lock hold(guard);
		if (auto known = all.find(text); known != all.end()) return *known->second;
	}
	auto look = std::make_unique<Look>();
	bool stretches = true;
	for (auto& part : split(text, ";", true)) {
		Layer layer = parseLayer(split(part, " \t\r\n"));
		if (layer.kind.empty()) continue;
		stretches &= canStretch(layer);
		// The part at each side that must not be stretched. A rect with round:12 and
		// stroke:gold/3, without inset or effects, gives 12 + 3 + 2 = 17; the widest layer
		// decides.
		float corner = layer.pair("inset").x + std::max(layer.number("round"), 4.f) + Effect::of(layer, "stroke").width;
		look->slice = std::max(look->slice, corner + around(layer) + 2);
		look->layers.push_back(std::make_shared<Layer>(std::move(layer)));
	}
	// One layer that can't be stretched is enough to have the whole look painted at full width.
	if (!stretches) look->slice = 0;
	if (!look->layers.empty() && canStretch(*look->layers[0]))
		if (Gradient fill(look->layers[0]->text("fill")); !fill.empty()) look->back = {fill.at(0), fill.at(1)};
	std::scoped_lock hold(guard);
	return *all.try_emplace(text, std::move(look)).first->second;
}

Sheet Look::paint(Vec2 size, Vec2 native, float density, bool plain) const {
	constexpr std::string_view airy[] {"stars", "moon", "clouds", "aurora", "mist", "motes", "rays"};
	Vec2 stretch {size.x / std::max(native.x, 1.f), size.y / std::max(native.y, 1.f)};
	float zoom = std::min(stretch.x, stretch.y), margin = 0;
	// What begins with a plain full rectangle is a scene and ends at its edges.
	bool scene = layers.size() > 1 && layers[0]->kind == "rect" && layers[0]->said.size() == 1;
	// Overhangs are in native units, so zoom brings them to the size being painted. The largest
	// one makes the margin on all four sides.
	for (auto& layer : layers) margin = std::max(margin, scene ? 0 : overhang(*layer, native) * zoom);
	Sheet sheet(int(std::ceil((size.x + 2 * margin) * density)) + 2,
	            int(std::ceil((size.y + 2 * margin) * density)) + 2);
	Easel easel {sheet, size, stretch, zoom, density};
	for (auto& layer : layers) {
		if (plain && std::ranges::find(airy, layer->kind) != std::end(airy)) continue;
		if (isEmoji(layer->kind))
			paintEmoji(*layer, easel);
		else if (layer->kind == "label")
			paintLabel(*layer, easel);
		else if (layer->kind == "use")
			paintPart(*layer, easel);
		else if (!paintShape(*layer, easel) && !paintScenery(*layer, easel) && !paintGround(*layer, easel))
			logWarning("no such layer in a look: \"{}\"", layer->kind);
	}
	return sheet;
}

Bitmap LookOrder::paint() const {
	Sheet sheet = Look::of(text).paint(size, native, sharp, plain);
	if (kind == 'g') sheet.desaturate();
	if (kind == 'w') sheet = sheet.silhouette({}, 0, 0);
	return sheet.finish();
}
