#pragma once

#include <cstddef>
#include <memory>
#include <string>

#include "engine/core/math.h"
#include "engine/core/object.h"

// What is asked for where one name may stand for several things: a hero's model and his portrait.
enum class AssetKind { Any, Template, Sprite, Text, Audio };

// Something loaded from content: shared by everyone who uses it, gone with the last of them. It outlives the
// bundle it came from.
struct Asset {
	static constexpr AssetKind kind = AssetKind::Any;
	virtual ~Asset() = default;
	std::string name;  // of the asset, without path or bundle
	size_t bytes = 0;  // what the caches charge for it
};

struct TextAsset : Asset {
	static constexpr AssetKind kind = AssetKind::Text;
	std::string text;
};

struct AudioClip : Asset {
	static constexpr AssetKind kind = AssetKind::Audio;
	std::string samples;  // a whole WAV file
	double seconds = 0;
};

// A picture. What it looks like is a row of the sprite table; the renderer draws it into its atlas on first use.
struct Sprite : Asset {
	static constexpr AssetKind kind = AssetKind::Sprite;
	std::string look;      // the row's text: emoji, shape, colours, frame
	std::string texture;   // the picture file or sheet it belongs to, for those that have one
	Vec2 size {100, 100};  // native size in canvas units
	bool isStyle = false;  // of the theme: keeps its corners and edges at every size
};

// An object tree that pages and scenes are copied from. The tree may be adjusted before it is copied.
struct Template : Asset {
	static constexpr AssetKind kind = AssetKind::Template;
	std::unique_ptr<Object> root;
};

template <class T>
using AssetPtr = std::shared_ptr<T>;
using SpritePtr = AssetPtr<Sprite>;
