#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"
#include "engine/core/component.h"
#include "engine/core/math.h"

class Painter;
struct TextLayout;
struct TextSetting;

// How a graphic is drawn beyond its colour. Its name and values stay readable: pages ask for them.
struct Material {
	std::string name;  // "" normal, "grey", "additive", "flow" (a band of light that moves across)
	std::map<std::string, float, std::less<>> values;  // "_Power", "_MoveSpeed" and the like
	std::map<std::string, Color, std::less<>> colors;

	bool operator==(const Material&) const = default;
	FIELDS(Material, NoBase, name)
};

// Anything a canvas draws. Its object's rectangle is where.
class Graphic : public Component {
public:
	const Color& color() const { return tint; }
	void setColor(Color c) {
		if (tint == c) return;
		tint = c;
		changed();
	}
	float alpha() const { return tint.a; }
	void setAlpha(float a) { setColor(tint.withAlpha(a)); }

	const Material& material() const { return surface; }
	void setMaterial(Material m) {
		surface = std::move(m);
		changed();
	}
	void setGrey(bool on) { setMaterial({on ? "grey" : "", {}, {}}); }

	// Whether it catches the pointer. Templates say hit="false" on decoration.
	bool catchesPointer() const { return hit; }
	void setCatchesPointer(bool on) { hit = on; }

	virtual void draw(Painter& painter) = 0;
	uint32_t version() const { return revision; }

	FIELDS(Graphic, Component, tint, surface, hit)

protected:
	void changed() { ++revision; }
	void OnFieldsSet() override { changed(); }

	Color tint;
	Material surface;
	bool hit = true;

private:
	uint32_t revision = 1;
};

// A picture, or a plain rectangle of its colour when it has none.
class Image : public Graphic {
public:
	enum class Fill { None, Horizontal, Vertical, Radial };

	const SpritePtr& sprite() const { return picture; }
	void setSprite(SpritePtr sprite) {
		picture = std::move(sprite);
		changed();
	}
	std::string_view spriteName() const { return picture ? std::string_view(picture->name) : std::string_view(); }
	void setNativeSize();

	float fillAmount() const { return amount; }
	void setFillAmount(float part);  // 0 to 1; makes an image that wasn't filled fill horizontally
	Fill fillWay() const { return fill; }
	const std::string& styleName() const { return style; }
	void setStyle(std::string name) {
		style = std::move(name);
		changed();
	}

	void draw(Painter& painter) override;

	FIELDS(Image, Graphic, picture, fill, amount, style, keepAspect)

private:
	SpritePtr picture;
	Fill fill = Fill::None;
	float amount = 1;
	std::string style;  // a panel, button or frame style of the theme, drawn instead of a sprite
	bool keepAspect = false;
};

// A text. Colour tags <color=#RRGGBB> and <color=#RRGGBBAA> change the colour of what they enclose.
class Text : public Graphic {
public:
	enum class Align { Left, Center, Right };
	enum class Rise { Top, Middle, Bottom };
	enum class Fit { Wrap, Shrink, Overflow };  // lines break; or the font gets smaller until it all fits

	const std::string& text() const { return content; }
	void setText(std::string text) {
		if (content == text) return;
		content = std::move(text);
		relayout();
	}
	void setFontSize(float size) {
		fontSize = size;
		relayout();
	}
	void setAlign(Align a, Rise r = Rise::Middle) {
		align = a;
		rise = r;
		relayout();
	}
	void setFit(Fit f) {
		fit = f;
		relayout();
	}
	void setOutline(bool on) {
		outline = on;
		relayout();
	}
	// Words that a player typed, to go into a text with colour tags: tags of their own show as they are.
	static std::string asTyped(std::string_view words);
	// The same for a whole text.
	void setPlain(bool on) {
		if (plain == on) return;
		plain = on;
		relayout();
	}
	void setCaret(bool on) { caret = on; }  // a line after the last letter
	Vec2 preferredSize() const;             // at the object's width, when lines break

	void draw(Painter& painter) override;

	FIELDS(Text, Graphic, content, key, font, fontSize, align, rise, fit, outline, outlineColor, shadow, lineSpacing)

private:
	void OnFieldsSet() override;
	void relayout() {
		letters.reset();
		changed();
	}
	TextSetting setting(float density) const;
	std::string content;
	std::string key;   // a key of the language table that fills the text when the template is copied
	std::string font;  // a font of the theme: "" body, "text", "title", "golden"
	float fontSize = 26;
	Align align = Align::Center;
	Fit fit = Fit::Shrink;
	Rise rise = Rise::Middle;
	bool outline = false, shadow = false, plain = false, caret = false;
	Color outlineColor {.1f, .05f, .2f, .9f};
	float lineSpacing = 1;
	std::shared_ptr<TextLayout> letters;
};

// Where texts with a key of their own take their words from; set by the tables.
extern std::string (*languageText)(std::string_view key);
