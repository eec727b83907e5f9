/*
 * Sends requests through engine::SendHttp to a small server in the same process and checks
 * answers, files, errors and cancelling. The fixture binds a free port, runs the server on its own
 * thread and takes it down after each test. SendHttp returns an operation at once; Wait blocks
 * until it is done and gives the response. The "/never" handler is steered by two flags: m_asked
 * tells the test that a request has arrived, m_goOn lets the handler return.
 */
#include "engine/net/Http.h"

#include "engine/data/Files.h"

#include <gtest/gtest.h>
#include <httplib.h>
#include <unistd.h>

namespace {

// A server on this machine that holds back an answer until it is told to go on.
class HttpTest : public testing::Test {
protected:
    HttpTest() {
        m_server.set_keep_alive_max_count(1); // or it would end only when the idle connection does
        m_server.Get("/hello", [](const httplib::Request& request, httplib::Response& response) {
            response.set_header("X-Seen", request.get_header_value("X-Mine"));
            response.set_content("hello " + request.get_param_value("name"), "text/plain");
        });
        m_server.Put("/echo", [](const httplib::Request& request, httplib::Response& response) {
            response.status = 201;
            response.set_content(request.body, "text/plain");
        });
        m_server.Post("/type", [](const httplib::Request& request, httplib::Response& response) {
            response.set_content(request.get_header_value("Content-Type"), "text/plain");
        });
        m_server.Get("/moved",
                     [](const httplib::Request&, httplib::Response& response) { response.set_redirect("/hello?name=again"); });
        m_server.Get("/never", [this](const httplib::Request&, httplib::Response&) {
            m_asked = true;
            m_asked.notify_all();
            m_goOn.wait(false);
        });
        m_server.Get("/cut", [](const httplib::Request&, httplib::Response& response) {
            // It promises 1000 bytes, sends 9 and then gives up, so the client sees a connection
            // that breaks in the middle of a body.
            response.set_content_provider(1000, "text/plain", [](size_t, size_t, httplib::DataSink& sink) {
                sink.write("only this", 9);
                return false;
            });
        });
        m_port = m_server.bind_to_any_port("127.0.0.1");
        m_thread = std::thread([this] { m_server.listen_after_bind(); });
        // Requests, and the stop in the destructor, must not come before the server is listening.
        while (!m_server.is_running())
            std::this_thread::yield();
        std::filesystem::create_directories(m_folder);
    }
    ~HttpTest() override {
        // The flag has to be set before the server is stopped. A handler still waiting for it
        // would keep the server from ending, and the join would hang.
        m_goOn = true;
        m_goOn.notify_all();
        m_server.stop();
        m_thread.join();
        std::filesystem::remove_all(m_folder);
    }
    std::string Url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(m_port) + path; }

    httplib::Server m_server;
    std::atomic<bool> m_asked = false;
    std::atomic<bool> m_goOn = false;
    int m_port = 0;
    std::thread m_thread;
    // The process number keeps test runs that go on at the same time out of each other's files.
    const std::filesystem::path m_folder = std::filesystem::temp_directory_path() / ("http" + std::to_string(::getpid()));
};

TEST_F(HttpTest, AnswersComeWithStatusHeadersAndBody) {
    // All four requests are under way before the first Wait, so they also show that operations do
    // not disturb each other.
    const auto get = engine::SendHttp({.url = Url("/hello?name=you"), .headers = {{"X-Mine", "1"}}});
    const auto put = engine::SendHttp({.url = Url("/echo"), .method = "PUT", .body = std::string(5000, 'x')});
    const auto missing = engine::SendHttp({.url = Url("/missing")});
    const auto head = engine::SendHttp({.url = Url("/hello?name=you"), .method = "HEAD"});
    EXPECT_EQ(get->Wait().status, 200);
    EXPECT_EQ(get->GetResponse().body, "hello you");
    // The server wrote "X-Seen", so the lookup must ignore case.
    EXPECT_EQ(get->GetResponse().GetHeader("x-seen"), "1");
    EXPECT_EQ(get->GetProgress(), 1);
    EXPECT_EQ(put->Wait().status, 201);
    EXPECT_EQ(put->GetResponse().body, std::string(5000, 'x'));
    EXPECT_EQ(missing->Wait().status, 404);
    EXPECT_FALSE(missing->GetResponse().IsSuccess());
    // HEAD tells the length of "hello you", 9 bytes, but brings no body.
    EXPECT_EQ(head->Wait().GetHeader("Content-Length"), "9");
    EXPECT_EQ(head->GetResponse().body, "");
}

TEST_F(HttpTest, ABodyHasTheTypeThatTheCallerNames) {
    // The server answers with the type it received, so an empty answer means that none was added
    // unasked.
    EXPECT_EQ(engine::SendHttp({.url = Url("/type"), .method = "POST"})->Wait().body, "");
    EXPECT_EQ(
        engine::SendHttp({.url = Url("/type"), .method = "POST", .headers = {{"Content-Type", "a/b"}}, .body = "x"})->Wait().body,
        "a/b");
}

TEST_F(HttpTest, RedirectsAreFollowedUnlessTheCallerWantsThemHimself) {
    EXPECT_EQ(engine::SendHttp({.url = Url("/moved")})->Wait().body, "hello again");
    EXPECT_EQ(engine::SendHttp({.url = Url("/moved"), .followsRedirects = false})->Wait().status, 302);
}

TEST_F(HttpTest, AFileAppearsOnlyWhole) {
    // The folder "sub" does not exist yet and has to be made for the file.
    const std::filesystem::path file = m_folder / "sub" / "text";
    EXPECT_TRUE(engine::SendHttp({.url = Url("/hello?name=file"), .file = file})->Wait().IsSuccess());
    EXPECT_EQ(engine::ReadFile(file), "hello file");
    // The request has no body and the echo is empty, so the earlier text must be replaced by an
    // empty file.
    EXPECT_TRUE(engine::SendHttp({.url = Url("/echo"), .method = "PUT", .file = file})->Wait().IsSuccess());
    EXPECT_EQ(engine::ReadFile(file), "");

    // One answer breaks off and the other is a complete 404. Neither may leave the file or its
    // ".part" behind.
    for (const char* path : {"/cut", "/missing"}) {
        EXPECT_FALSE(engine::SendHttp({.url = Url(path), .file = m_folder / "other"})->Wait().IsSuccess()) << path;
        EXPECT_FALSE(std::filesystem::exists(m_folder / "other")) << path;
        EXPECT_FALSE(std::filesystem::exists(m_folder / "other.part")) << path;
    }
}

TEST_F(HttpTest, WhatGoesWrongIsAnError) {
    const struct {
        engine::HttpRequest request;
        const char* what;
    } cases[] = {
        {{.url = "http://127.0.0.1:1/"}, "nobody listens"},
        {{.url = "file:///etc/hostname"}, "not a web address"},
        {{.url = ""}, "no address"},
        {{.url = Url("/cut")}, "connection breaks"},
        {{.url = Url("/hello"), .largestBody = 3}, "too large"},
        {{.url = Url("/never"), .timeOut = 0.05}, "time-out"},
        {{.url = Url("/never"), .longestSilence = 0.05}, "silence"},
    };
    for (const auto& [request, what] : cases) {
        const engine::HttpResponse response = engine::SendHttp(request)->Wait();
        // Status 0 means that no usable answer came, unlike a 404, which has its own status. What
        // had arrived of the body is dropped too.
        EXPECT_EQ(response.status, 0) << what;
        EXPECT_NE(response.error, "") << what;
        EXPECT_EQ(response.body, "") << what;
    }
}

TEST_F(HttpTest, CancellingEndsTheWaitAtOnce) {
    const auto operation = engine::SendHttp({.url = Url("/never")});
    // Waits until the handler is running, so that Cancel meets a request in flight and not one
    // that is yet to be sent.
    m_asked.wait(false);
    EXPECT_FALSE(operation->IsDone());
    operation->Cancel();
    // Done must be true without a Wait in between, though the server is still holding its answer.
    EXPECT_TRUE(operation->IsDone());
    EXPECT_EQ(operation->Wait().error, "cancelled");
}

} // namespace
