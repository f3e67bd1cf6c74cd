/*
 * Runs WebRequest against an HTTP server on a thread of the test's own process. Each test starts
 * requests at the server's address and polls them until they are done, then looks at status,
 * error, body or the file written. An answer with a bad status and a request that got no usable
 * answer are told apart: the first keeps its status, the second has status 0 and an error text.
 */
#include "engine/platform/web_request.h"

#include <gtest/gtest.h>
#include <httplib.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <thread>

#include "engine/platform/paths.h"

namespace {

class WebRequestTest : public testing::Test {
protected:
	void SetUp() override {
		server.Get("/text", [](auto&, auto& r) { r.set_content("hello", "text/plain"); });
		server.Get("/big", [](auto&, auto& r) { r.set_content(std::string(3'000'000, 'x'), "text/plain"); });
		server.Get("/file", [](auto&, auto& r) { r.set_redirect("file:///etc/hostname"); });
		server.Get("/away", [](auto&, auto& r) { r.set_redirect("/text"); });
		// Promises 1,000,000,000 bytes but sends ten a millisecond, more than a day's worth. It
		// stops when the test ends or the client has gone, and the releaser then notes that the
		// server let go of the answer.
		server.Get("/endless", [this](auto&, auto& r) {
			r.set_content_provider(1'000'000'000, "text/plain", [this](size_t, size_t, httplib::DataSink& sink) {
				if (ending) return false;
				usleep(1000);
				return sink.write("0123456789", 10);
			});
			r.content_provider_resource_releaser_ = [this](bool) { released = true; };
		});
		server.Post("/echo", [](auto& q, auto& r) {
			r.set_content(q.get_header_value("Content-Type") + "|" + q.body + "|" + q.get_header_value("Accept"),
			              "x/y");
		});
		server.set_keep_alive_max_count(1);  // else stopping waits for idle connections
		// The port is chosen before the thread starts, so at() can name it as soon as SetUp
		// returns.
		port = server.bind_to_any_port("127.0.0.1");
		thread = std::thread([this] { server.listen_after_bind(); });
	}
	void TearDown() override {
		// Set first, so that a handler still feeding /endless gives up and the join can return.
		ending = true;
		server.stop();
		thread.join();
	}
	std::string at(const char* path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }

	template <class F>
	static bool soon(F condition) {
		// Polls for about 10 seconds at most, then asks once more, so the result is the state at
		// the end.
		for (int i = 0; i < 2000 && !condition(); ++i) usleep(5000);
		return condition();
	}
	static void finish(const std::shared_ptr<WebRequest>& request) {
		ASSERT_TRUE(soon([&] { return request->isDone(); }));
	}

	httplib::Server server;
	std::thread thread;
	// Shared between the test's thread and those of the server, hence atomic.
	std::atomic<bool> ending = false, released = false;
	int port = 0;
};

TEST_F(WebRequestTest, AnswersWithStatusBodyAndLength) {
	auto text = WebRequest::get(at("/text")), missing = WebRequest::get(at("/none")),
	     away = WebRequest::get(at("/away"));
	// All three were started before the first is waited for, so they may run side by side.
	for (auto& r : {text, missing, away}) finish(r);
	EXPECT_TRUE(text->ok());
	EXPECT_EQ(text->body(), "hello");
	EXPECT_EQ(text->contentLength(), 5);
	EXPECT_EQ(text->progress(), 1.f);
	EXPECT_FALSE(missing->ok());
	EXPECT_EQ(missing->status(), 404);
	// A 404 is an answer like others: ok() is false, but there is no error text.
	EXPECT_EQ(missing->error(), "");
	EXPECT_EQ(away->body(), "hello");

	WebRequest::Options post;
	post.postBody = "a=1";
	post.contentType = "application/json";
	// Nothing follows the last bar, where the server repeats the Accept header: the client adds
	// none of its own.
	EXPECT_EQ(fetch(at("/echo"), post).body, "application/json|a=1|");
}

TEST_F(WebRequestTest, HeadersAloneTellTheLength) {
	WebRequest::Options options;
	options.headersOnly = true;
	// Waiting for this body would outlast finish() by far, so being done shows that the request
	// ended after the headers.
	auto request = WebRequest::start(at("/endless"), options);
	finish(request);
	EXPECT_TRUE(request->ok()) << request->error();
	EXPECT_EQ(request->contentLength(), 1'000'000'000);
	EXPECT_EQ(request->body(), "");
}

TEST_F(WebRequestTest, ADownloadEndsWholeOrNotAtAll) {
	std::string file = Paths::persistentData() + "/download";
	WebRequest::Options options;
	options.toFile = file;
	auto whole = WebRequest::start(at("/big"), options);
	finish(whole);
	EXPECT_TRUE(whole->ok());
	EXPECT_EQ(std::filesystem::file_size(file), 3'000'000u);

	// The same path still holds the 3,000,000 bytes from above. The refused download has to leave
	// no file there, not even the earlier one.
	options.maxBytes = 1000;
	auto large = WebRequest::start(at("/big"), options);
	finish(large);
	EXPECT_FALSE(large->ok());
	EXPECT_FALSE(std::filesystem::exists(file));

	options.toFile = "/nowhere/file";
	auto unwritable = WebRequest::start(at("/text"), options);
	finish(unwritable);
	EXPECT_NE(unwritable->error(), "");
}

TEST_F(WebRequestTest, DroppingTheLastHandleAborts) {
	auto request = WebRequest::get(at("/endless"));
	// The transfer has to be under way, or the server would have nothing to release.
	ASSERT_TRUE(soon([&] { return request->progress() > 0; }));
	request.reset();
	EXPECT_TRUE(soon([&] { return released.load(); }));
}

TEST_F(WebRequestTest, FailuresAreTold) {
	WebRequest::Options hasty;
	hasty.totalSeconds = 0.1;
	struct Case {
		std::string url;
		WebRequest::Options options;
	};
	// The last two do reach the server, which answers with a redirect or the first bytes. Even so
	// no status and no part of the body may be left.
	for (auto& c : {Case {"file:///etc/hostname", {}}, Case {"nonsense", {}}, Case {"http://127.0.0.1:1/", {}},
	                Case {at("/file"), {}}, Case {at("/endless"), hasty}}) {
		auto request = WebRequest::start(c.url, c.options);
		finish(request);
		EXPECT_EQ(request->status(), 0) << c.url;
		EXPECT_NE(request->error(), "") << c.url;
		EXPECT_EQ(request->body(), "") << c.url;
	}
}

}  // namespace
