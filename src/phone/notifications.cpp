/*
 * Brings the device's identifier into the global state and plans notifications, both through one
 * service object whose methods can be overridden. When JARTest wakes it asks the service for the
 * identifier, and the answer returns through a callback to DeBugJava, which stores it. LoadPushMsg
 * adds a JARTest to its own object, fetches a text list again and again, and hands each entry that
 * is still due to that bridge as a delay in seconds.
 */
#include "phone/notifications.h"

#include "engine/core/object.h"
#include "engine/core/patch.h"
#include "engine/platform/device.h"
#include "engine/platform/web_request.h"
#include "framework/state/global_variables.h"
#include "framework/utils/text.h"
#include "framework/utils/time_utils.h"

std::unique_ptr<Notificator> Notificator::service = std::make_unique<Notificator>();

void Notificator::askDeviceId(std::function<void(const std::string&)> answer) {
	answer(Device::id());
}

void Notificator::show(const std::string& title, const std::string& text, int seconds, int) {
	Device::notifyLater(title, text, seconds);
}

void Notificator::clear() {
	logInfo("notifications can't be taken back on this device");
}

// --- the bridge ---

void JARTest::Awake() {
	PATCHABLE(JARTest::Awake, this);
	GetIEMI();
}

void JARTest::GetIEMI() {
	PATCHABLE(JARTest::GetIEMI, this);
	if (!InitNotificator()) return;
	// An override may answer later than this call, so the callback tests its Ref before it touches
	// the component.
	Notificator::service->askDeviceId([self = Ref(this)](const std::string& id) {
		if (self) self->DeBugJava(id);
	});
}

bool JARTest::InitNotificator() {
	PATCHABLE(JARTest::InitNotificator, this);
	if (!Notificator::service) logWarning("AndroidNotificator Not Found.");
	return Notificator::service != nullptr;
}

void JARTest::DeBugJava(const std::string& text) {
	PATCHABLE(JARTest::DeBugJava, this, text);
	constexpr size_t shortest = 5;
	// The first answer of at least five bytes stays: "abcd" is dropped, and a later identifier
	// doesn't replace one already set.
	if (text.size() >= shortest && GlobalVariables::IEMI.empty()) GlobalVariables::IEMI = text;
}

Milliseconds JARTest::GetTimeStamp() {
	PATCHABLE(JARTest::GetTimeStamp, this);
	return TimeUtils::utcNowMs();
}

void JARTest::CallJava(const std::string& tip, const std::string& text, int times, int i) {
	PATCHABLE(JARTest::CallJava, this, tip, text, times, i);
	if (InitNotificator()) Notificator::service->show(tip, text, times, i);
}

void JARTest::Button_2_Clicked() {
	PATCHABLE(JARTest::Button_2_Clicked, this);
	if (InitNotificator()) Notificator::service->clear();
}

// --- notifications from a server ---

void LoadPushMsg::Awake() {
	PATCHABLE(LoadPushMsg::Awake, this);
	jARTest = object().add<JARTest>();
}

Routine LoadPushMsg::Poll() {
	PATCHABLE_ROUTINE(LoadPushMsg::Poll, this);
	for (;;) {
		auto request = WebRequest::get(s_updateUrl + "Push.txt");
		while (!request->isDone()) co_await nextFrame();
		if (!request->ok())
			logWarning("the list of notifications can't be fetched");
		else if (const std::string& list = request->body(); !list.empty() && list != push)
			Schedule(push = list);
		// The pause starts after the answer, so a round takes ten seconds plus the time of the
		// request.
		co_await seconds(10);
	}
}

void LoadPushMsg::Schedule(const std::string& list) {
	PATCHABLE(LoadPushMsg::Schedule, this, list);
	int id = -1;
	for (auto entry : splitText(list, ';')) {
		// Counted before the entry is checked, so the id is the entry's position in the list even
		// when earlier ones are skipped.
		++id;
		auto fields = splitText(entry, ':');
		auto due = fields.size() == 3 ? parseInt<Milliseconds>(fields[2]) : std::nullopt;
		// -1 sends a malformed entry the same way as one whose time has passed. An entry due 65500
		// ms from now is planned in 65 seconds, as the division drops the rest.
		Milliseconds wait = due ? *due - jARTest->GetTimeStamp() : -1;
		if (wait >= 0) jARTest->CallJava(std::string(fields[0]), std::string(fields[1]), int(wait / 1000), id);
	}
}
