/*
 * Turns the start and end columns of an event's row into a window, and words the time that is
 * left. No result from of() means closed or unreadable, so it has to be tested before label() is
 * called.
 */
#include "events/activity_window.h"

#include "framework/framework.h"
#include "framework/utils/text.h"

namespace {
constexpr Milliseconds hour = 60 * 60 * 1000, day = 24 * hour;

std::string daysText(Milliseconds days) {
	return std::to_string(days) + textOf(days == 1 ? "activity_one_day" : "EmailUIPage_youXiaoTian");
}
}  // namespace

std::optional<ActivityWindow> ActivityWindow::of(const ValActivity& row, const std::string& createDate) {
	if (row.startTime == "0") return ActivityWindow {.isEndless = true};
	bool isForNewcomers = row.startTime == "1";
	auto from = TimeUtils::parseDateTime(isForNewcomers ? createDate : row.startTime);
	auto days = parseInt(row.endTime);  // after the first one
	auto to = !isForNewcomers ? TimeUtils::parseDateTime(row.endTime)
	          : from && days  ? std::optional(*from + *days * day)
	                          : std::nullopt;
	auto now = TimeUtils::GetUtcTime();
	// Both ends are excluded: at the very moment of from or to the event counts as closed.
	if (!from || !to || now <= *from || *to <= now) return std::nullopt;
	return ActivityWindow {.until = *to};
}

std::string ActivityWindow::nameOf(int activity) {
	return textOf(fmt::format("activity_name_{}", activity));
}

std::string ActivityWindow::label() const {
	if (isEndless) return textOf("PublicUIActivityPage_242");
	// The day that has begun counts whole: with 60 hours left, 60 / 24 gives 2 and the label says
	// 3.
	auto days = std::max<Milliseconds>(0, until - TimeUtils::GetUtcTime()) / day + 1;
	return textOf("PublicUIActivityPage_243") + daysText(days);
}

std::string ActivityWindow::timeLeft() const {
	auto left = std::max<Milliseconds>(0, until - TimeUtils::GetUtcTime());
	// 53 hours left give 2 days and 5 hours; minutes are dropped.
	auto hours = left % day / hour;
	return fmt::format("{}{}{}", daysText(left / day), hours,
	                   textOf(hours == 1 ? "activity_one_hour" : "EmailUIPage_youXiaoShi"));
}
