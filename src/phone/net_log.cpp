/*
 * Copies log lines to a collector, a file and the screen. HandleLog runs on whichever thread calls
 * it: it sends the datagram at once and queues the line, while Update writes the file and draws
 * the label once a frame. The lock guards the two queues they share. Awake sets up the path and
 * the socket before it starts to listen, and OnDestroy stops listening before it closes the
 * socket.
 */
#include "phone/net_log.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/core/app.h"
#include "engine/platform/paths.h"
#include "engine/platform/settings.h"

namespace {
constexpr size_t mostWaiting = 1000;
// Indexed by LogLevel, so the order has to match the enum.
constexpr const char* typeNames[] = {"Log", "Warning", "Error"};
}  // namespace

NetLog& NetLog::Instance() {
	if (!m_instance) m_instance = App::instance().root().addChild("NetLog").add<NetLog>();
	return *m_instance;
}

void NetLog::Awake() {
	mPath = Paths::persistentData() + "/outLog.txt";
	std::error_code none;
	std::filesystem::remove(mPath, none);

	sockaddr_in collector {.sin_family = AF_INET, .sin_port = htons(uint16_t(Settings::getInt("netlog.port", 60000)))};
	udpClient = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
	// On a datagram socket connect sends nothing; it fixes the target that send relies on.
	if (inet_pton(AF_INET, Settings::get("netlog.ip", "127.0.0.1").c_str(), &collector.sin_addr) == 1)
		connect(udpClient, reinterpret_cast<sockaddr*>(&collector), sizeof(collector));
	listener = addLogListener([this](LogLevel type, std::string_view line) { HandleLog(line, "", type); });
}

void NetLog::OnDestroy() {
	removeLogListener(listener);
	if (udpClient >= 0) close(udpClient);
}

void NetLog::HandleLog(std::string_view logString, std::string_view stackTrace, LogLevel type) {
	{
		std::lock_guard hold(lock);
		mWriteText.emplace_back(logString);
		if (mWriteText.size() > mostWaiting) mWriteText.pop_front();
	}
	// Outside the block above, because Log takes the same lock and one thread can't take a
	// std::mutex twice.
	if (type != LogLevel::Warning) Log(logString);
	send(fmt::format("1,{},{}\n{}", typeNames[int(type)], logString, stackTrace));
}

// What can't be sent is left out: the collector comes and goes.
void NetLog::send(const std::string& datagram) const {
	if (::send(udpClient, datagram.data(), datagram.size(), MSG_NOSIGNAL) < 0) return;
}

void NetLog::Log(std::string_view line) {
	std::lock_guard hold(lock);
	mLines.emplace_back(line);
	while (int(mLines.size()) > std::max(screenLogMaxCount, 0)) mLines.pop_front();
}

void NetLog::Update() {
	writeFile();
	drawLines();
}

// Lines that can't be written wait for the next frame, as many as there is room for.
void NetLog::writeFile() {
	bool failed = false;
	{
		std::lock_guard hold(lock);
		if (mWriteText.empty()) return;
		std::ofstream file(mPath, std::ios::app);
		for (auto& line : mWriteText) file << line << '\n';
		// Closing flushes the buffer, so a full disk may show only now; hence fail is asked
		// afterwards.
		file.close();
		failed = file.fail();
		if (!failed) mWriteText.clear();
	}
	// Logged after the lock is released, for the listener may bring this very line back to
	// HandleLog, which takes it.
	if (failed && !std::exchange(cantWrite, true)) logError("can't write {}", mPath);
}

void NetLog::drawLines() {
	if (label) label->object().setActive(isInputLogOnScreen);
	if (!isInputLogOnScreen) return;
	if (!label) {
		Object* canvas = App::instance().findByTag("MainCanvas");
		// Without a canvas the next frame tries again.
		if (!canvas) return;
		Object& lines = canvas->addChild("NetLog");
		lines.stretch();
		label = lines.add<Text>();
		label->setAlign(Text::Align::Left, Text::Rise::Top);
		label->setFontSize(20);
		label->setCatchesPointer(false);
		label->setPlain(true);
	}
	std::string text;
	{
		std::lock_guard hold(lock);
		// Read backwards, so the newest line stands on top.
		for (auto line = mLines.rbegin(); line != mLines.rend(); ++line) text += *line + "\n";
	}
	label->setColor(color);
	label->setText(text);
}
