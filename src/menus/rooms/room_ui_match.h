#pragma once

#include <memory>

#include "framework/pages/ui_page.h"

class RoomUIMatchPanel;

// Where the players of a match gather. Its data is the room type, which decides who stands where. Without data, after a
// reconnection or when a page above it has closed, it goes on with the match there is.
class RoomUIMatch : public UIPage {
public:
	RoomUIMatch();
	~RoomUIMatch() override;

	void Awake(Object& go) override;
	void Refresh() override;
	void GetMatchUserInfo(const std::string& uid);  // his record, for the match behaviour

	class Controller;

private:
	std::unique_ptr<Controller> controller;
	Ref<RoomUIMatchPanel> script;
};
