#include "engine/canvas/sprite_table.h"

void SpriteTable::load(const std::string&) {}

SpritePtr SpriteTable::sprite(std::string_view name, std::string_view texture) {
	auto made = std::make_shared<Sprite>();
	made->name = name;
	made->texture = texture;
	return made;
}

bool SpriteTable::has(std::string_view) { return false; }
