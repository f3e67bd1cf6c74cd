#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/clock.h"
#include "engine/core/component.h"

// What a phone does for the game while it isn't running, and who the phone is. This one uses the desktop.
class Notificator {
public:
	static std::unique_ptr<Notificator> service;  // none where a phone's part can't be reached

	virtual ~Notificator() = default;
	virtual void askDeviceId(std::function<void(const std::string&)> answer);
	virtual void show(const std::string& title, const std::string& text, int seconds, int id);
	virtual void clear();
};

// Takes the phone's identifier, which signs guests in, and plans notifications.
class JARTest : public Component {
public:
	void GetIEMI();
	bool InitNotificator();
	void DeBugJava(const std::string& text);  // the phone's answer
	Milliseconds GetTimeStamp();
	void CallJava(const std::string& tip, const std::string& text, int times, int i);  // in so many seconds
	void Button_2_Clicked();                                                           // takes all back

private:
	void Awake() override;
};

// Fetches a list of notifications from a server and plans them. Nothing starts that in this game yet.
class LoadPushMsg : public Component {
public:
	static inline std::string s_updateUrl;  // "Push.txt" follows

	Routine Poll();
	void Schedule(const std::string& list);  // "title:text:due;...", due in milliseconds since 1970 UTC

private:
	void Awake() override;
	std::string push;  // what was planned last
	Ref<JARTest> jARTest;
};
