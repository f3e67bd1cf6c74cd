#pragma once

#include <deque>
#include <mutex>
#include <string>
#include <string_view>

#include "engine/canvas/graphic.h"
#include "engine/core/log.h"

// A developer's log over the network: every line goes as a datagram to a collector on the local network (settings
// "netlog.ip" and "netlog.port") and into a file, and the newest may be shown on the screen. There is none until
// somebody asks for it.
class NetLog : public Component {
public:
	static NetLog& Instance();

	int screenLogMaxCount = 8;
	bool isInputLogOnScreen = false;
	Color color {1, 0, 0, 1};

	void HandleLog(std::string_view logString, std::string_view stackTrace, LogLevel type);  // from any thread
	void Log(std::string_view line);                                                         // for the screen

private:
	void Awake() override;
	void Update() override;
	void OnDestroy() override;
	void send(const std::string& datagram) const;
	void writeFile();
	void drawLines();

	static inline Ref<NetLog> m_instance;
	std::mutex lock;
	std::deque<std::string> mLines, mWriteText;  // for the screen and for the file, oldest first
	std::string mPath;
	bool cantWrite = false;  // said once, or saying it would be the next line
	int udpClient = -1, listener = 0;
	Ref<Text> label;
};
