#pragma once

#include <string>

struct Bitmap;

// Quick rather than small: tests save hundreds of pictures. What is transparent becomes opaque.
bool writePng(const Bitmap& picture, const std::string& file);
