/*
 * Carries out HTTP exchanges with libcurl, on one background thread or on the caller's. A Transfer
 * holds all of one exchange: prepare sets up the curl handle, callbacks take in the data, finish
 * judges the result and settle publishes it through `done`. Worker drives queued transfers through
 * one multi handle, while the blocking fetch performs its own directly. A Handle shares its
 * Transfer with the Worker; it reads only atomics until `done` is set, and asks for an end through
 * `cancelled`.
 */
#include "engine/platform/web_request.h"

#include <curl/curl.h>

#include <atomic>
#include <cstdio>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace {

// Counts each Transfer from its construction until it settles, so those still queued are in it
// too.
std::atomic<int> underway = 0;

// One exchange with a server. The thread that runs it alone touches the plain members until `done` is set;
// from then on they never change.
class Transfer {
public:
	Transfer(std::string url, WebRequest::Options options) : url(std::move(url)), options(std::move(options)) {
		++underway;
	}
	~Transfer() {
		if (!done) --underway;
		if (file) std::fclose(file);
		// The handle goes before the list, because curl keeps only a pointer to the headers.
		curl_easy_cleanup(curl);
		curl_slist_free_all(headers);
	}
	Transfer(const Transfer&) = delete;

	CURL* prepare();
	void finish(CURLcode result);
	void fail(std::string why) {
		error = std::move(why);
		settle();
	}

	std::atomic<bool> done = false, cancelled = false;
	std::atomic<int64_t> received = 0, length = -1;
	int status = 0;
	bool timedOut = false;
	std::string error, body;
	std::function<void(WebAnswer)> report;  // for those that nobody looks at

private:
	// The order matters: report takes the strings first, then `done` releases the plain members to
	// other threads, and `underway` falls last, so whoever sees it fall finds `done` set.
	void settle() {
		if (report) report({status, std::move(error), std::move(body)});
		done = true;
		--underway;
	}
	// Returning 0 makes curl stop with a write error; finish looks at `enough` and `refusal` to
	// tell why.
	static size_t onBody(char* data, size_t, size_t count, void* self) {
		return static_cast<Transfer*>(self)->take(data, count) ? count : 0;
	}
	static int onProgress(void* self, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t);
	bool take(const char* data, size_t count);
	void readHeaders();

	std::string url;
	WebRequest::Options options;
	CURL* curl = nullptr;
	curl_slist* headers = nullptr;
	std::FILE* file = nullptr;
	bool enough = false;  // stopped on purpose: only the headers were wanted
	std::string refusal;
};

bool Transfer::take(const char* data, size_t count) {
	if (options.headersOnly) {
		enough = true;
		return false;
	}
	// Exactly maxBytes still passes: with a limit of 100 and 90 received, 10 more are taken but 11
	// refused.
	if (size_t(received) + count > options.maxBytes) {
		refusal = "the answer is too large";
		return false;
	}
	received += int64_t(count);
	if (!file) return body.append(data, count), true;
	if (std::fwrite(data, 1, count, file) == count) return true;
	refusal = "can't write " + options.toFile;
	return false;
}

int Transfer::onProgress(void* self, curl_off_t total, curl_off_t, curl_off_t, curl_off_t) {
	auto& t = *static_cast<Transfer*>(self);
	// curl gives 0 while the size is unknown, and length then keeps its -1. Returning anything but
	// 0 makes curl give up, which is how `cancelled` stops a running transfer.
	if (total > 0) t.length = total;
	return t.cancelled;
}

// None when it can't even begin; `done` is set then.
CURL* Transfer::prepare() {
	if (!options.toFile.empty() && !(file = std::fopen(options.toFile.c_str(), "wb"))) {
		fail("can't write " + options.toFile);
		return nullptr;
	}
	// curl copies neither the post body nor the header list, and the callbacks get `this`, so the
	// Transfer must stay in place while the handle is in use.
	curl = curl_easy_init();
	auto set = [this](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
	set(CURLOPT_PRIVATE, this);
	set(CURLOPT_URL, url.c_str());
	set(CURLOPT_PROTOCOLS_STR, "http,https");
	set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
	set(CURLOPT_FOLLOWLOCATION, options.postBody.empty() ? 1L : 0L);  // what is posted may be a secret of one server
	set(CURLOPT_MAXREDIRS, 10L);
	set(CURLOPT_NOSIGNAL, 1L);
	set(CURLOPT_CONNECTTIMEOUT_MS, long(options.connectSeconds * 1000));
	if (options.totalSeconds > 0) {
		set(CURLOPT_TIMEOUT_MS, long(options.totalSeconds * 1000));
	} else {
		set(CURLOPT_LOW_SPEED_LIMIT, 1L);
		set(CURLOPT_LOW_SPEED_TIME, 30L);
	}
	set(CURLOPT_NOPROGRESS, 0L);
	set(CURLOPT_XFERINFOFUNCTION, &Transfer::onProgress);
	set(CURLOPT_XFERINFODATA, this);
	set(CURLOPT_WRITEFUNCTION, &Transfer::onBody);
	set(CURLOPT_WRITEDATA, this);

	// No header of the library's own goes along.
	for (auto* line : {"Accept:", "Expect:"}) headers = curl_slist_append(headers, line);
	if (!options.contentType.empty())
		headers = curl_slist_append(headers, ("Content-Type: " + options.contentType).c_str());
	set(CURLOPT_HTTPHEADER, headers);
	if (!options.postBody.empty()) {
		set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(options.postBody.size()));
		set(CURLOPT_POSTFIELDS, options.postBody.c_str());
	}
	return curl;
}

void Transfer::finish(CURLcode result) {
	long code = 0;
	curl_off_t size = -1;
	curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &code);
	curl_easy_getinfo(curl, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
	length = size;

	// Closing writes out what is still buffered, so a full disk may show only here. The exchange
	// keeps the destructor from closing the file again.
	if (file && std::fclose(std::exchange(file, nullptr)) != 0 && result == CURLE_OK) {
		result = CURLE_WRITE_ERROR;
		refusal = "can't write " + options.toFile;
	}
	// Any HTTP status ends up here, 404 included. When the exchange itself fails, status stays 0
	// and error says why.
	if (result == CURLE_OK || enough) {
		status = int(code);
		return settle();
	}
	if (!options.toFile.empty()) std::remove(options.toFile.c_str());
	body.clear();
	timedOut = result == CURLE_OPERATION_TIMEDOUT;
	// An abort comes before any other reason, and a refusal before curl's text, which would only
	// speak of a failed write.
	fail(cancelled ? "aborted" : refusal.empty() ? curl_easy_strerror(result) : refusal);
}

// The background thread that runs all transfers which the main thread only looks at.
class Worker {
public:
	static const std::shared_ptr<Worker>& instance() {
		static const auto worker = std::make_shared<Worker>();
		return worker;
	}
	Worker() {
		curl_global_init(CURL_GLOBAL_DEFAULT);
		multi = curl_multi_init();
		thread = std::thread([this] { work(); });
	}
	~Worker() {
		ending = true;
		wake();
		thread.join();
		curl_multi_cleanup(multi);
	}
	void add(std::shared_ptr<Transfer> transfer) {
		{
			std::lock_guard hold(lock);
			fresh.push_back(std::move(transfer));
		}
		wake();
	}
	// May be called from any thread. A wake between two polls isn't lost: the next poll returns at
	// once.
	void wake() { curl_multi_wakeup(multi); }

private:
	void work();
	std::vector<std::shared_ptr<Transfer>> takeFresh() {
		std::lock_guard hold(lock);
		return std::exchange(fresh, {});
	}
	void begin(std::shared_ptr<Transfer> transfer);
	void end(const std::shared_ptr<Transfer>& transfer, CURL* curl, CURLcode result) {
		// Removed first, because the Transfer's destructor cleans up this handle, which must be
		// out of the multi handle by then.
		curl_multi_remove_handle(multi, curl);
		transfer->finish(result);
	}

	struct Running {
		CURL* curl;
		std::shared_ptr<Transfer> transfer;
	};
	CURLM* multi = nullptr;
	std::mutex lock;
	std::vector<std::shared_ptr<Transfer>> fresh;
	std::vector<Running> running;
	std::atomic<bool> ending = false;
	std::thread thread;
};

void Worker::begin(std::shared_ptr<Transfer> transfer) {
	// Ended before prepare, which would empty an existing file.
	if (transfer->cancelled) return transfer->fail("aborted");
	CURL* curl = transfer->prepare();
	if (!curl) return;
	curl_multi_add_handle(multi, curl);
	running.push_back({curl, std::move(transfer)});
}

void Worker::work() {
	while (!ending) {
		// Taken before looking for cancelled ones. When the main thread aborts A and then starts B
		// with the same file, finding B here means that A's `cancelled` is already visible below,
		// so A's file is removed before B opens it. The other way round, B could slip in while A
		// still runs.
		auto next = takeFresh();
		// First what was given up: its file may be wanted again by one that begins now.
		std::erase_if(running, [this](Running& r) {
			if (!r.transfer->cancelled) return false;
			end(r.transfer, r.curl, CURLE_ABORTED_BY_CALLBACK);
			return true;
		});
		for (auto& transfer : next) begin(std::move(transfer));
		int active = 0, left = 0;
		curl_multi_perform(multi, &active);
		while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
			if (message->msg != CURLMSG_DONE) continue;
			// Copied now, because the message is no longer valid once end removes the handle.
			CURLcode result = message->data.result;
			auto it = std::find_if(running.begin(), running.end(),
			                       [&](Running& r) { return r.curl == message->easy_handle; });
			if (it == running.end()) continue;
			Running ended = std::move(*it);
			running.erase(it);
			end(ended.transfer, ended.curl, result);
		}
		curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
	}
	for (auto& r : running) {
		r.transfer->report = nullptr;  // the program ends: who would have been told may be gone
		end(r.transfer, r.curl, CURLE_ABORTED_BY_CALLBACK);
	}
}

class Handle : public WebRequest {
public:
	Handle(const std::string& url, Options options)
	    : transfer(std::make_shared<Transfer>(url, std::move(options))), worker(Worker::instance()) {
		Worker::instance()->add(transfer);
	}
	~Handle() override { abort(); }

	bool isDone() const override { return transfer->done; }
	float progress() const override {
		if (transfer->done) return transfer->error.empty() ? 1.f : 0.f;
		int64_t length = transfer->length;
		return length > 0 ? std::min(1.f, float(transfer->received) / float(length)) : 0.f;
	}
	int status() const override { return transfer->done ? transfer->status : 0; }
	const std::string& error() const override { return transfer->done ? transfer->error : none; }
	const std::string& body() const override { return transfer->done ? transfer->body : none; }
	bool timedOut() const override { return transfer->done && transfer->timedOut; }
	int64_t contentLength() const override { return transfer->length; }
	void abort() override {
		if (transfer->done) return;
		transfer->cancelled = true;
		if (auto w = worker.lock()) w->wake();
	}

private:
	// Given out until `done` is set, while the background thread may still be changing the real
	// strings.
	const std::string none;
	std::shared_ptr<Transfer> transfer;
	// Weak, so that a Handle which outlives the Worker neither keeps it alive nor touches it.
	std::weak_ptr<Worker> worker;
};

}  // namespace

std::shared_ptr<WebRequest> WebRequest::start(const std::string& url, Options options) {
	return std::make_shared<Handle>(url, std::move(options));
}

WebAnswer fetch(const std::string& url, const WebRequest::Options& options) {
	static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
	(void)ready;
	Transfer transfer(url, options);
	if (CURL* curl = transfer.prepare()) transfer.finish(curl_easy_perform(curl));
	return {transfer.status, std::move(transfer.error), std::move(transfer.body)};
}

void fetch(const std::string& url, WebRequest::Options options, std::function<void(WebAnswer)> done) {
	auto transfer = std::make_shared<Transfer>(url, std::move(options));
	// Set before queueing, since the thread may take the transfer at once. It's called inside
	// settle on that thread, so a slow `done` holds up the other background transfers.
	transfer->report = std::move(done);
	Worker::instance()->add(std::move(transfer));
}

int transfersUnderway() {
	return underway;
}
