/*
 * Lays out a column of test buttons, each of which calls one function of the phone through a
 * service that can be replaced. The default PhoneHost logs the calls, and only the vibration goes
 * on to the device. Start builds the buttons, and Update watches for the key that quits.
 */
#include "phone/android_api.h"

#include "engine/canvas/screen.h"
#include "engine/canvas/widgets.h"
#include "engine/core/patch.h"
#include "engine/platform/device.h"
#include "phone/net_log.h"
#include "phone/notifications.h"

std::unique_ptr<PhoneHost> PhoneHost::service = std::make_unique<PhoneHost>();

void PhoneHost::ShowDialog(const std::string& title, const std::string& text) {
	logInfo("a dialog of the phone: {}: {}", title, text);
}
void PhoneHost::ShowToast(const std::string& text) {
	logInfo("a message of the phone: {}", text);
}
void PhoneHost::SetVibrator() {
	logInfo("the phone vibrates");
	Device::vibrate();
}

void AndroidAPI::Start() {
	PATCHABLE(AndroidAPI::Start, this);
	// Called for its effect: the first call creates the log, so what the buttons report is caught
	// too.
	NetLog::Instance();
	addButton(0, "调用安卓Jar中的函数 ShowDialog ！",
	          [] { PhoneHost::service->ShowDialog("Jar4Android", "Wow,Amazing!It's worked!"); });
	addButton(1, "调用安卓Jar中的函数 ShowToast !", [] { PhoneHost::service->ShowToast("Showing on Toast"); });
	addButton(2, "调用安卓Jar中的函数 SetVibrator !", [] { PhoneHost::service->SetVibrator(); });
	addButton(3, "调用安卓Jar中的函数通知栏", [] {
		if (Notificator::service) Notificator::service->show("quillo", "test", 10, 0);
	});
}

void AndroidAPI::Update() {
	if (Screen::current() && Screen::current()->isKeyDown("Escape")) Device::quit();
}

void AndroidAPI::addButton(int row, const std::string& text, void (*press)()) {
	constexpr float height = 50;
	Object& button = object().addChild(text);
	button.setSize({600, height});
	// Row 3 lies at y = -150: rows of 50 follow one another without a gap.
	button.setPosition({0, -height * float(row)});
	button.add<Image>().setStyle("quiet");
	button.add<Button>().onClick(press);
	Object& label = button.addChild("Text");
	label.stretch();
	label.add<Text>().setText(text);
}
