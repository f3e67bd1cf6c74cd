#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/canvas/atlas.h"
#include "engine/canvas/graphic.h"
#include "engine/core/math.h"

class LookFolder;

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

	// With a folder of looks, what takes long to paint is kept there for the next time.
	explicit Painter(Atlas& atlas, LookFolder* kept = nullptr) : atlas(atlas), kept(kept) {}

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
	// Moves what follows by less than a pixel, so that letters and edges that begin at this place are crisp.
	void snap(Vec2 place);

	// --- for the screen ---
	// Painting new pictures takes about as many seconds as given; what is left is for the next drawing. 0: no limit.
	void begin(Vec2 size, double forNewOnes = 0);
	void hurry() { limit = 0; }  // what follows can't wait
	bool isComplete() const { return complete; }
	void enter(const Affine& toPixels, Pose pose);
	void pushClip(Rect area);
	void popClip() { clips.pop_back(); }
	const std::vector<Batch>& batches() const { return list; }
	const std::vector<Vertex>& vertices() const { return corners; }

private:
	struct Patch {
		Rect area, source;  // source in pixels of the region
	};
	void look(const std::string& text, Vec2 native, Rect area, Color color, const Material& material, const Image* how);
	AtlasRegion paintedLook(const std::string& text, Vec2 size, Vec2 native, float sharp, char kind);
	const std::vector<Patch>& cutUp(const Patch& all, float cut, float sharp);
	static bool keepPart(Patch& patch, Rect area, Image::Fill way, float part);
	void patch(const AtlasRegion& region, const Patch& patch, const Color (&colors)[4], bool additive);
	void sweep(const AtlasRegion& region, const Patch& whole, Color color, float part, bool additive);
	void flow(const AtlasRegion& region, const Patch& patch, float from, float to, const Material& material);
	void corner(Vec2 place, Vec2 source, Color color);
	void openBatch(AtlasPage* page, bool additive);

	Atlas& atlas;
	LookFolder* kept;
	Affine matrix;
	float sharpness = 1;
	Pose stance = Pose::Normal;
	std::vector<Clip> clips;
	std::vector<Batch> list;
	std::vector<Vertex> corners;
	std::string key;
	bool hasTime();
	double limit = 0, deadline = 0;  // for new pictures; from the first one on
	bool complete = true;
	std::vector<Patch> pieces;
};
