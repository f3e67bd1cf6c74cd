/*
 * Creates the one bridge on the first call and hands out that same object afterwards, and wires a
 * voice message so that a tap restarts its sound.
 */
#include "rooms/voice_bridge.h"

#include "framework/pages/binding.h"

VoiceBridge& VoiceBridge::current() {
	static VoiceBridge desktop;
	return desktop;
}

void PlayVoice::Awake() {
	PATCHABLE(PlayVoice::Awake, this);
	source = object().at("room_tu_yuyin/room_tu_yinliang").getOrAdd<AudioPlayer>();
	object().at("room_tu_yuyin").getOrAdd<Button>().onClick([this] {
		source->stop();
		source->play();
	});
}

void PlayVoice::Start() {
	PATCHABLE(PlayVoice::Start, this);
	object().at("room_tu_yuyin/Text").setActive(true);
}
