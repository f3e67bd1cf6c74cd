#pragma once

#include <gmock/gmock.h>

#include "tests/match/fight_stage.h"

class FightTest : public testing::Test, protected FightStage {
protected:
	~FightTest() override { removeLogListener(listener); }

	// What went wrong without taking the fight down.
	std::vector<std::string> errors;
	int listener = addLogListener([this](LogLevel level, std::string_view text) {
		if (level == LogLevel::Error) errors.emplace_back(text);
	});
};
