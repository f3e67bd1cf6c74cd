#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/canvas/atlas.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/look.h"
#include "engine/core/math.h"

class LookPainters;

// How the nearest button above a graphic stands; styles have a look for each.
enum class Pose { Normal, Pressed, Disabled, On };

// What graphics draw with: it turns rectangles in an object's own units into triangles, gathered in few batches.
// Valid during Graphic::draw only.
class Painter {
public:
	struct Vertex {
		float x, y;
		uint8_t r, g, b, a;
		float u, v;  // in pixels of the page
	};
	struct Clip {
		int x0, y0, x1, y1;
		bool operator==(const Clip&) const = default;
	};
	struct Batch {
		AtlasPage* page;
		bool additive;
		Clip clip;
		size_t first, count;  // vertices; every three are a triangle
	};

	// Looks are painted when they are first drawn; with others to do it, they appear when they are ready. Until then
	// something like them stands in.
	explicit Painter(Atlas& atlas, LookPainters* others = nullptr) : atlas(atlas), others(others) {}

	// --- for graphics ---
	void fill(Rect area, Color color, const Material& material = {});
	void picture(const Sprite& sprite, Rect area, Color color, const Material& material = {},
	             const Image* how = nullptr);
	// A panel, button or frame of the theme, as the nearest button stands.
	void style(std::string_view name, Rect area, Color color, const Material& material = {},
	           const Image* how = nullptr);
	// A piece of the atlas in a rectangle; the colour runs from its upper to its lower edge.
	void quad(const AtlasRegion& region, Rect area, Color top, Color bottom, bool additive = false);

	bool sees(Rect area) const;                  // false when it lies off the screen or behind a mask
	float density() const { return sharpness; }  // pixels in a unit, rounded so that small changes of size don't count
	Pose pose() const { return stance; }
	Atlas& pictures() { return atlas; }
	bool hasTime();  // to set another text
	// Moves what follows by less than a pixel, so that letters and edges that begin at this place are crisp.
	void snap(Vec2 place);

	// --- for the screen ---
	// Setting new texts takes about as many seconds as given; what is left is for the next drawing. 0: no limit.
	void begin(Vec2 size, double forTexts = 0);
	void beginCover() { limit = 0, covered = true; }  // its texts can't wait, and nobody waits for its looks
	bool isComplete() const { return complete; }      // what lies below a cover
	bool hasOrdered() const { return ordered; }       // looks that are seen now and weren't before
	void end();
	void enter(const Affine& toPixels, Pose pose);
	void pushClip(Rect area);
	void popClip() { clips.pop_back(); }
	const std::vector<Batch>& batches() const { return list; }
	const std::vector<Vertex>& vertices() const { return corners; }

private:
	struct Patch {
		Rect area, source;  // source in pixels of the region
	};
	// A painted look and its size in units, with the room for shadows around it.
	struct Painted {
		AtlasRegion region;
		Vec2 size;
	};
	void look(const std::string& text, Vec2 native, Rect area, Color color, const Material& material, const Image* how);
	Painted paintedLook(LookOrder& order);
	Painted standIn(const LookOrder& order);
	void receive();
	const std::vector<Patch>& cutUp(const Patch& all, float cut, float sharp);
	static bool keepPart(Patch& patch, Rect area, Image::Fill way, float part);
	void patch(const AtlasRegion& region, const Patch& patch, const Color (&colors)[4], bool additive);
	void sweep(const AtlasRegion& region, const Patch& whole, Color color, float part, bool additive);
	void flow(const AtlasRegion& region, const Patch& patch, float from, float to, const Material& material);
	void corner(Vec2 place, Vec2 source, Color color);
	void openBatch(AtlasPage* page, bool additive);

	Atlas& atlas;
	LookPainters* others;
	std::vector<LookOrder> lacking;
	struct Known {
		std::string key;
		Vec2 size;
		float sharp;
	};
	std::unordered_map<std::string, Known> known;  // the last one of each look and kind
	const std::string* normal = nullptr;           // look of the style that is drawn
	Affine matrix;
	float sharpness = 1;
	Pose stance = Pose::Normal;
	std::vector<Clip> clips;
	std::vector<Batch> list;
	std::vector<Vertex> corners;
	std::string key;
	double limit = 0, deadline = 0;  // for new texts; from the first one on
	bool complete = true, covered = false, ordered = false;
	std::vector<Patch> pieces;
};
