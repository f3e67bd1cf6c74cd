#pragma once

#include <any>
#include <memory>
#include <string>

#include "engine/core/clock.h"
#include "engine/core/delegate.h"

struct HandlerMessage;

// Compares equal when it names the same method of the same object; MainLooper::removeMessages relies on that.
// It holds a Ref, so a worker thread must not copy one: make it on the main thread and move it into the message.
using MessageHandler = Delegate<HandlerMessage&>;

// Work on its way to the main thread. Exactly one of m_handler and m_toExecute is set when it is sent, and both
// may use the message only during their call: the looper reuses it.
struct HandlerMessage {
	Milliseconds m_when = 0;  // due time, UTC; 0 is at once
	Milliseconds m_createMs = 0;
	MessageHandler m_handler;
	MessageHandler m_toExecute;
	int m_what = 0;  // the sender's code for what it is; the handler switches on it
	int m_dataInt = 0;
	std::string m_dataStr;
	std::any m_dataObj;
};
using HandlerMessagePtr = std::unique_ptr<HandlerMessage>;
