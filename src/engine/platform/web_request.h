#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

// An HTTP(S) request that runs in the background while the caller looks at it once a frame. Certificates are
// checked in the standard way; only http and https addresses are taken. Dropping the last handle aborts it.
class WebRequest {
public:
	struct Options {
		double connectSeconds = 10, totalSeconds = 0;  // 0: as long as bytes keep coming
		std::string toFile;    // the body goes to this file instead of memory; removed again when it stays incomplete
		std::string postBody;  // with it, a POST
		std::string contentType;
		bool headersOnly = false;  // ends when the headers are in, for contentLength()
		size_t maxBytes = size_t(1) << 30;
	};
	static std::shared_ptr<WebRequest> start(const std::string& url, Options options);
	static std::shared_ptr<WebRequest> get(const std::string& url) { return start(url, Options()); }

	virtual ~WebRequest() = default;
	virtual bool isDone() const = 0;
	virtual float progress() const = 0;            // 0 to 1, of the download
	virtual int status() const = 0;                // 0 when no answer came
	virtual const std::string& error() const = 0;  // empty unless the network failed
	virtual const std::string& body() const = 0;
	virtual bool timedOut() const = 0;
	virtual int64_t contentLength() const = 0;  // -1 when unknown
	virtual void abort() = 0;
	bool ok() const { return isDone() && error().empty() && status() == 200; }
};

// The same, blocking: for worker threads.
struct WebAnswer {
	int status = 0;
	std::string error, body;
};
WebAnswer fetch(const std::string& url, const WebRequest::Options& options);
// The same without waiting or looking: `done` runs on the background thread.
void fetch(const std::string& url, WebRequest::Options options, std::function<void(WebAnswer)> done);

int transfersUnderway();  // whose answer isn't in yet: tests wait until nothing is
