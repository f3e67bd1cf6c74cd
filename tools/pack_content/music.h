#pragma once

#include <functional>

#include "synth.h"

// Plays a <music> of content/sounds: a row of chords, a bar each, and the parts that play along with them.
Sound playMusic(pugi::xml_node music, int rate, const std::function<Voice(pugi::xml_node)>& voiceOf);
