/*
 * Sends real requests with Web::Send to a WebServer owned by the fixture and checks what comes
 * back. The server picks its answer by the path, and by default it echoes the request as the
 * reply's body, so a test can read there what was sent. Replies are asynchronous, and the tests
 * step base::Frame by hand until a reply is done.
 */
#include "base/Clock.h"
#include "base/Frame.h"
#include "engine/WebServer.h"
#include "engine/web/Web.h"

#include <gmock/gmock.h>

namespace engine {

namespace {

using testing::HasSubstr, testing::StartsWith;
using Result = WebReply::Result;

class WebTest : public testing::Test {
protected:
    // This body runs before the member server is destroyed, so the frame state is reset while the
    // server still exists.
    ~WebTest() override { base::Frame::Reset(); }

    // Each turn advances the frame by a millisecond and sleeps as long, so frame time roughly
    // follows real time. There is no limit here: a request that never ends hangs the test, so its
    // own timeout must end it.
    static WebReply Wait(const base::Async<WebReply>& reply) {
        while (!reply.IsDone()) {
            base::Frame::Step(0.001);
            usleep(1000);
        }
        return reply.Get();
    }
    WebReply Ask(const std::string& path, double timeout = 5) {
        return Wait(Web::Send({.address = server.Address(path), .timeout = timeout}));
    }

    WebServer server{[](const std::string& request) -> std::string {
        if (request.starts_with("GET /missing")) return WebServer::Answer("no such thing", "404 Not Found");
        // Announces 100 bytes but sends 4, so the status is known although the body is cut short.
        if (request.starts_with("GET /cut")) return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf";
        if (request.starts_with("GET /nonsense")) return "what?";
        if (request.starts_with("GET /away")) {
            return "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n";
        }
        if (request.starts_with("GET /silent")) return "";
        if (request.starts_with("GET /large")) return WebServer::Answer(std::string(3'000'000, 'x'));
        return WebServer::Answer(request);
    }};
};

TEST_F(WebTest, SendsAndReceives) {
    // The length 3 is needed: without it the string would end at the zero byte.
    WebReply reply = Wait(Web::Send({.address = server.Address("/save"),
                                     .method = "PUT",
                                     .body = std::string("a\0b", 3),
                                     .headers = {"Content-Type: application/x-test"}}));
    EXPECT_TRUE(reply.Succeeded());
    EXPECT_EQ(reply.status, 200);
    EXPECT_THAT(reply.body, StartsWith("PUT /save HTTP/1.1\r\n"));
    EXPECT_THAT(reply.body, HasSubstr("Content-Type: application/x-test"));
    // Seven bytes are four for the blank line and three for the body.
    EXPECT_TRUE(reply.body.ends_with(std::string("\r\n\r\na\0b", 7)));
}

TEST_F(WebTest, TellsEachFailure) {
    struct Case {
        std::string path;
        Result result;
        int status;
    };
    // The status shows how far an answer got: /cut and /away keep theirs although the result is a
    // connection error, and 0 means that none was read.
    for (const auto& [path, result, status] : std::vector<Case>{{"/missing", Result::ProtocolError, 404},
                                                                {"/cut", Result::ConnectionError, 200},
                                                                {"/nonsense", Result::ConnectionError, 0},
                                                                {"/away", Result::ConnectionError, 302},
                                                                {"/silent", Result::ConnectionError, 0}}) {
        WebReply reply = Ask(path, path == "/silent" ? 0.3 : 30);
        EXPECT_EQ(reply.result, result) << path;
        EXPECT_EQ(reply.status, status) << path;
        EXPECT_NE(reply.error, "") << path;
    }
    EXPECT_EQ(Wait(Web::Send({.address = "file:///etc/hostname"})).result, Result::ConnectionError);
    EXPECT_EQ(Wait(Web::Send({.address = "http://127.0.0.1:1/"})).result, Result::ConnectionError);
}

TEST_F(WebTest, FillsASinkAndRefusesWhatIsTooLong) {
    size_t received = 0;
    auto reply = Web::Send(
        {.address = server.Address("/large"), .sink = [&](std::string_view bytes) { received += bytes.size(); }});
    EXPECT_TRUE(Wait(reply).Succeeded());
    EXPECT_EQ(received, 3'000'000u);
    // A reply over the limit fails as a whole instead of being shortened.
    EXPECT_EQ(Wait(Web::Send({.address = server.Address("/large"), .longest = 1'000'000})).result,
              Result::ConnectionError);
}

TEST_F(WebTest, CanBeStopped) {
    auto silent = Web::Send({.address = server.Address("/silent")});
    base::Frame::Step(0.01);
    silent.Stop();
    // This second request also steps the frames, after which the stopped one must count as done.
    EXPECT_TRUE(Ask("/next").Succeeded());
    EXPECT_TRUE(silent.IsDone());
}

TEST_F(WebTest, AsksForTheHeadPostsFormsAndTellsTheLengthFirst) {
    const WebReply head = Wait(Web::Send({.address = server.Address("/"), .method = "HEAD", .timeout = 5}));
    EXPECT_TRUE(head.Succeeded());
    EXPECT_EQ(head.body, "");

    const WebReply form = Wait(Web::Send(WebRequest::Form(server.Address("/in"), {{"name", "a&b=c d"}, {"n", "1"}})));
    EXPECT_THAT(form.body, StartsWith("POST /in "));
    EXPECT_TRUE(form.body.ends_with("\r\n\r\nname=a%26b%3Dc%20d&n=1")) << form.body;

    std::vector<size_t> heard;
    // Both callbacks write to one list to record their order. The sink adds zeros, so no chunk's
    // size can be taken for the length.
    Wait(Web::Send({.address = server.Address("/large"),
                    .sink = [&](std::string_view) { heard.push_back(0); },
                    .onLength = [&](size_t bytes) { heard.push_back(bytes); }}));
    EXPECT_EQ(heard.at(0), 3'000'000u);
    EXPECT_EQ(std::ranges::count(heard, 3'000'000u), 1);
}

}  // namespace

}  // namespace engine
