#pragma once

#include <span>

#include "framework/pages/ui_page.h"

// Four lessons to choose from. It shows which are done and, while the player follows the tutorial, points at the next.
class LessonPage : public UIPage {
public:
	void Awake(Object& go) override;
	void Refresh() override;

protected:
	struct Lesson {
		int chapter;
		std::string_view button, name;  // its caption's key
	};
	LessonPage(std::string_view path, std::string_view title, std::span<const Lesson> lessons);
	virtual void Choose(int chapter);

private:
	void ShowDone();
	std::string_view title;
	std::span<const Lesson> lessons;
};

class RoomUIFirstStart : public LessonPage {
public:
	RoomUIFirstStart();

private:
	static const Lesson all[4];
};

class RoomUISecondStart : public LessonPage {
public:
	RoomUISecondStart();

private:
	static const Lesson all[4];
	void Choose(int chapter) override;
};
