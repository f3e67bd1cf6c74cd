#pragma once

#include <string>

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"

// Somebody speaks: a portrait, a name, and words that appear letter by letter. The first tap shows the rest of them,
// the next one goes on. Lessons, the garden and the merchant talk like this; put common/dialogue into a template.
class DialogueView : public Component {
public:
	// Who it is: a picture's name ("hero_wren") and how he is called.
	void Say(std::string_view portrait, const std::string& name, const std::string& words);
	void Finish();  // shows the rest at once
	bool isTalking() const { return shown < letters; }
	Signal<> wentOn;  // a tap after the last letter

	Ref<Image> portrait;
	Ref<Text> speaker, words;
	Ref<Object> more;  // shown when a tap goes on

	FIELDS(DialogueView, Component, portrait, speaker, words, more)

private:
	void Awake() override;
	void Update() override;
	void Show();
	void Tapped();
	std::string text;
	float shown = 0;
	int letters = 0;
};
