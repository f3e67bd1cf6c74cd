#pragma once

#include <memory>
#include <string>

#include "engine/canvas/painter.h"

// Turns batches of triangles into a picture: in a window, or in memory where there is no display.
class Renderer {
public:
	virtual ~Renderer() = default;
	virtual Vec2 size() const = 0;  // in pixels
	virtual void draw(const Painter& painter, Atlas& atlas, Color background) = 0;
	virtual Bitmap picture() = 0;  // what was drawn last
	virtual void show() {}
	// The texture for a page with nothing but that picture. Any thread may ask; none when only drawing can make it.
	virtual std::shared_ptr<void> texture(const Bitmap&) const { return nullptr; }

	static std::unique_ptr<Renderer> inWindow(const std::string& title, int width, int height);
	static std::unique_ptr<Renderer> inMemory(int width, int height);
	static void resizeInMemory(int width, int height);  // the next frame lays everything out anew
};
