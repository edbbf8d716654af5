/*
 * Tests requests against a real server in the same process. Each test starts a Server on a free
 * port and uses SendAndWait, which steps frames until a routine has received the answer. So a
 * request takes the whole way through the HTTP thread and back into a routine.
 */
#include <gtest/gtest.h>

#include <httplib.h>

#include "base/routine.h"
#include "engine/http.h"

using namespace Engine;

namespace {

struct Server {
    httplib::Server server;
    int port = 0;
    std::thread thread;
    // The port is bound before the thread starts, so UrlOf can use it, and the constructor returns
    // only when the server is running.
    Server() {
        server.Post("/echo", [](auto& request, auto& response) {
            response.set_header("X-Seen", request.get_header_value("X-Sent"));
            response.set_content(request.body, "text/plain");
        });
        server.Get("/busy", [](auto&, auto& response) { response.status = 503; });
        // Promises 100 bytes but gives up after 5, so the client sees an answer that was cut
        // short.
        server.Get("/cut", [](auto&, auto& response) {
            response.set_content_provider(100, "text/plain", [](size_t, size_t, httplib::DataSink& sink) {
                sink.write("short", 5);
                return false;
            });
        });
        port = server.bind_to_any_port("127.0.0.1");
        thread = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) std::this_thread::yield();
    }
    ~Server() {
        // Has to come before the join, which waits for the listening to end.
        server.stop();
        thread.join();
    }
    std::string UrlOf(const char* path) { return Concat("http://127.0.0.1:", port, path); }
};

// Writes through a reference, so `answer` must outlive the routine. SendAndWait declares it before
// `routines` for that reason.
Routine SendInRoutine(HttpRequest request, HttpResponse& answer) {
    answer = co_await Http::Send(std::move(request));
}

// Waits for the answer.
HttpResponse SendAndWait(HttpRequest request) {
    HttpResponse answer;
    Routines routines;
    auto handle = routines.Start(SendInRoutine(std::move(request), answer));
    while (handle.IsRunning()) {
        Frame::Step(0.001);
        std::this_thread::yield();
    }
    return answer;
}

}

TEST(Http, DistinguishesAnswersAndThreeKindsOfError) {
    Server server;

    // The zero byte in the body shows that lengths count and not terminators. The header is looked
    // up in lower case although the server writes it otherwise.
    auto echo = SendAndWait({.url = server.UrlOf("/echo"),
        .method = "POST",
        .headers = {{"X-Sent", "a"}},
        .body = AsBytes(std::string_view("b\0c", 3))});
    EXPECT_TRUE(echo.Ok()) << echo.message;
    EXPECT_EQ(echo.Header("x-seen"), "a");
    EXPECT_EQ(echo.Text(), std::string_view("b\0c", 3));

    EXPECT_EQ(SendAndWait({.url = server.UrlOf("/busy")}).error, HttpError::Protocol);
    EXPECT_EQ(SendAndWait({.url = server.UrlOf("/busy")}).status, 503);
    EXPECT_EQ(SendAndWait({.url = server.UrlOf("/cut")}).error, HttpError::Data);
    // The echo would be 100 bytes long, but only 10 are allowed.
    EXPECT_EQ(
        SendAndWait({.url = server.UrlOf("/echo"), .method = "POST", .body = Bytes(100), .maxBytes = 10})
            .error,
        HttpError::Data);
    EXPECT_EQ(SendAndWait({.url = "http://127.0.0.1:1/"}).error, HttpError::Connection);
    // A scheme that isn't allowed fails without an answer, like the refused connection above.
    EXPECT_EQ(SendAndWait({.url = "file:///etc/hostname"}).error, HttpError::Connection);
}

TEST(Http, LocalRequestsBypassTheProxy) {
    Server server;
    // Nothing is expected to listen at this proxy, so the local request can only succeed by going
    // around it.
    setenv("http_proxy", "http://127.0.0.1:1", 1);
    // If the connection stayed open, the server would wait for more requests before it ends.
    auto echo =
        SendAndWait({.url = server.UrlOf("/echo"), .method = "POST", .headers = {{"Connection", "close"}}});
    auto outside = SendAndWait({.url = "http://example.invalid/"});
    // Comes before the checks, so the setting is gone for later tests whatever their outcome.
    unsetenv("http_proxy");

    EXPECT_TRUE(echo.Ok()) << echo.message;
    // The failure shows that the proxy was asked.
    EXPECT_NE(outside.message.find("127.0.0.1"), std::string::npos) << outside.message;
}
