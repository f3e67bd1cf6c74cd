#pragma once

#include <memory>
#include <string>

// Where the player finds pictures that the game has taken.
class PhotoAlbum {
public:
	static std::unique_ptr<PhotoAlbum> service;

	virtual ~PhotoAlbum() = default;
	virtual std::string folder();
	// Tells the phone's gallery of a new picture. False on a device without one.
	virtual bool add(const std::string& file);
};
