#pragma once

#include <string>

#include "engine/platform/sound.h"

// What phones do with speech: recordings of the room go to the system's own screen, and the words that it has heard
// come back. A desktop has no such screen and records nothing.
struct VoiceBridge {
	virtual ~VoiceBridge() = default;
	virtual void StarActivity1(const std::string& recording) { (void)recording; }
	static VoiceBridge& current();
};

// The room page's end of it.
class ToText : public Component {
public:
	void Yydata(const std::string& recording) { VoiceBridge::current().StarActivity1(recording); }
	void liuxiang(const std::string& words) { (void)words; }  // nothing shows them
};

// A spoken message that somebody has sent: a tap plays it from its start.
class PlayVoice : public Component {
public:
	Ref<AudioPlayer> source;

private:
	void Awake() override;
	void Start() override;
};
