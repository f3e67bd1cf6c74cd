#pragma once

#include <array>
#include <memory>

#include "framework/pages/ui_page.h"

// A letter to those who make the game: what it is about, and the player's own words.
class FeedbackUIPage : public UIPage {
public:
	FeedbackUIPage();
	~FeedbackUIPage() override;
	void Awake(Object& go) override;

private:
	class Controller;
	void Initialize();  // an empty form
	void Toggle(size_t category);
	void Show();
	void Submit();
	void Sent(const std::string& content);
	void NotSent();

	std::array<bool, 6> isClicked {};
	std::unique_ptr<Controller> controller;
};
