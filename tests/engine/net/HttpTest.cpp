/*
 * Exercises HTTP calls over real local sockets, against the engine's own listener and against
 * scripted peers that send raw bytes. Network work moves on while frames run, so the usual path is
 * to create an HttpCall, run frames until the listener hands over the exchange, answer it, then
 * run frames until the call has ended. The peers speak on threads of their own and stand in for
 * servers that break off, redirect or stay silent, which the listener cannot imitate. The last
 * test needs no network and decodes bodies directly.
 */
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/net/HttpCall.h"
#include "engine/net/HttpListener.h"
#include "engine/net/NetworkError.h"
#include "tests/TemporaryFolders.h"
#include "tests/engine/net/NetFixture.h"
#include "tests/engine/net/Peer.h"

namespace Brastel {

class HttpTest : public NetFixture {
protected:
    // The listener is opened with port 0, so the actual number is known only from Port() and
    // differs between runs.
    std::string Address(const std::string& target) const {
        return "http://localhost:" + std::to_string(listener.Port()) + target;
    }
    // A call must already be under way, since the frames run here until the listener has an
    // exchange to give. The caller's shared pointer keeps that exchange open until it is answered
    // or dropped.
    std::shared_ptr<HttpExchange> Receive() {
        auto next = listener.Accept();
        RunUntil([&] { return next.HasEnded(); });
        return *next.Result();
    }
    void Finish(const HttpCall& call) {
        RunUntil([&] { return call.HasEnded(); });
    }

    TemporaryFolders folders;
    HttpListener listener{0};
};

TEST_F(HttpTest, CarriesRequestsAndAnswersOfAnySize) {
    // 3 << 20 is 3,145,728 characters, far more than one socket read delivers, so both directions
    // must join many pieces. The comparisons sit inside EXPECT_TRUE so that a failure does not
    // print megabytes.
    const std::string large(3 << 20, 'x');
    HttpCall post(
        {.url = Address("/validate?a=%20b"),
         .headers = {{"Content-Type", "application/json"}, {"Authorization", "Bearer abc"}},
         .body = large});
    auto received = Receive();
    EXPECT_EQ(received->method, "POST");
    EXPECT_EQ(received->target, "/validate?a=%20b");
    EXPECT_EQ(received->contentType, "application/json");
    EXPECT_TRUE(received->hasBody);
    EXPECT_TRUE(received->body == large);
    // The whole request has arrived, but the call may not end before the answer is given.
    EXPECT_EQ(post.State(), HttpState::IN_PROGRESS);
    received->Answer(200, "text/plain", large + "!");
    Finish(post);
    EXPECT_EQ(post.State(), HttpState::SUCCESS);
    EXPECT_EQ(post.Status(), 200);
    EXPECT_TRUE(post.Text() == large + "!");

    // A body that is given but empty still makes the call a POST, while the listener reports that
    // there is none. The 404 then shows that an error status keeps its text readable.
    HttpCall empty({.url = Address("/"), .body = ""});
    received = Receive();
    EXPECT_EQ(received->method, "POST");
    EXPECT_FALSE(received->hasBody);
    received->Answer(404, "application/json", "{\"code\":3}");
    Finish(empty);
    EXPECT_EQ(empty.State(), HttpState::HTTP_ERROR);
    EXPECT_EQ(empty.Text(), "{\"code\":3}");
}

TEST_F(HttpTest, WaitingRequestsAreServedInTurn) {
    HttpCall first({.url = Address("/1")});
    // The first request is taken before the others start, so it is surely "/1". The other two then
    // wait together and must be handed out in the order in which they were started, although they
    // are answered out of order.
    auto one = Receive();
    HttpCall second({.url = Address("/2")}), third({.url = Address("/3")});
    auto two = Receive(), three = Receive();
    three->Answer(200, "text/plain", three->target);
    one->Answer(200, "text/plain", one->target);
    two = nullptr;  // dropped without an answer
    Finish(first);
    Finish(second);
    Finish(third);
    EXPECT_EQ(first.Text(), "/1");
    EXPECT_EQ(second.State(), HttpState::CONNECTION_ERROR);
    EXPECT_EQ(third.Text(), "/3");
}

TEST_F(HttpTest, WritesAFileOnlyFromAWholeSuccess) {
    const std::string file = Folders::Data() + "/picture.png";
    // Each answer carries ten bytes, so a maxSize of 9 is one too few and 10 just fits: the limit
    // is inclusive.
    auto download = [&](int status, size_t maxSize, const std::string& target) {
        HttpCall call({.url = Address("/"), .file = target, .maxSize = maxSize});
        Receive()->Answer(status, "image/png", "0123456789");
        Finish(call);
        return call.State();
    };
    EXPECT_EQ(download(500, 100, file), HttpState::HTTP_ERROR);
    EXPECT_EQ(download(200, 9, file), HttpState::DATA_ERROR);
    // Checked after both failures and before the success, as neither the 500 nor the oversized
    // answer may leave a file behind.
    EXPECT_FALSE(Files::Exists(file));
    EXPECT_EQ(download(200, 10, file), HttpState::SUCCESS);
    EXPECT_EQ(Files::ReadText(file), "0123456789");
    // The successful download has made `file` a regular file, so a path that treats it as a folder
    // cannot be written. The answer itself is fine, yet the call ends in a data error.
    EXPECT_EQ(download(200, 10, file + "/impossible"), HttpState::DATA_ERROR);
}

TEST_F(HttpTest, SaysWhatFailed) {
    // A server that dies, one that lies about its packing, one that never answers.
    Peer cut([](Peer::Talk& talk) {
        talk.ReadUntil("\r\n\r\n");
        talk.Write("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
    });
    // The length is right and four bytes do arrive, but "half" is not gzip. The transfer succeeds
    // and the unpacking fails, hence DATA_ERROR and not CONNECTION_ERROR.
    Peer damaged([](Peer::Talk& talk) {
        talk.ReadUntil("\r\n\r\n");
        talk.Write("HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\nContent-Length: 4\r\n\r\nhalf");
    });
    // The request is shorter than 10000 bytes, so the read lasts until the client hangs up, and
    // the call's own timeout of 0.1 has to end it.
    Peer silent([](Peer::Talk& talk) { talk.Read(10000); });
    Peer untrusted(
        [](Peer::Talk& talk) { talk.Write("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n"); }, true);
    std::string refused;
    {
        // The peer is destroyed at the end of the block, which leaves an address with a valid port
        // where nobody listens any more.
        Peer gone([](Peer::Talk&) {});
        refused = gone.Address("http");
    }
    // Unencrypted calls may go only to this machine. Two of the hosts merely begin like the
    // loopback address: one continues as a longer name, the other has a backslash and an @ before
    // the real host.
    const struct {
        HttpRequest request;
        HttpState state;
    } CASES[] = {
        {{.url = cut.Address("http")}, HttpState::CONNECTION_ERROR},
        {{.url = damaged.Address("http")}, HttpState::DATA_ERROR},
        {{.url = silent.Address("http"), .timeout = 0.1}, HttpState::CONNECTION_ERROR},
        {{.url = untrusted.Address("https")}, HttpState::CONNECTION_ERROR},
        {{.url = refused}, HttpState::CONNECTION_ERROR},
        {{.url = "http://example.com/"}, HttpState::CONNECTION_ERROR},
        {{.url = "http://127.0.0.1.example.com/"}, HttpState::CONNECTION_ERROR},
        {{.url = "http://127.0.0.1\\@example.com/"}, HttpState::CONNECTION_ERROR},
        {{.url = "file:///etc/passwd"}, HttpState::CONNECTION_ERROR},
        {{.url = refused, .headers = {{"A", "b\r\nC: d"}}}, HttpState::CONNECTION_ERROR}};
    for (const auto& [request, state] : CASES) {
        SCOPED_TRACE(request.url);
        HttpCall call(request);
        Finish(call);
        EXPECT_EQ(call.State(), state);
        EXPECT_NE(call.Problem(), "");
        // Even the call that received "half" before the break must not show a partial text.
        EXPECT_EQ(call.Text(), "");
    }
    EXPECT_EQ(HttpCall().State(), HttpState::CONNECTION_ERROR);
    // Still waiting for its answer when the test ends, so it is destroyed in the middle of the
    // exchange, before the peer is.
    HttpCall released({.url = silent.Address("http")});
    runtime.RunFrame(0.01);
}

TEST_F(HttpTest, RedirectsKeepSecretsAtHome) {
    std::string target = Address("/next"), seen;
    Peer redirecting([&](Peer::Talk& talk) {
        talk.ReadUntil("\r\n\r\n");
        talk.Write("HTTP/1.1 302 Found\r\nContent-Length: 0\r\nLocation: " + target + "\r\n\r\n");
    });
    Peer final([&](Peer::Talk& talk) {
        seen = talk.ReadUntil("\r\n\r\n");
        talk.Write("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok");
    });
    // Must be set before the call starts, because the redirecting peer reads `target` by reference
    // on its own thread. The port is known only once `final` exists.
    target = final.Address("http") + "/next";
    HttpCall call(
        {.url = redirecting.Address("http"), .headers = {{"Authorization", "Bearer secret"}, {"X-A", "b"}}});
    Finish(call);
    EXPECT_EQ(call.Text(), "ok");
    // The two peers differ in their port, which is enough to drop Authorization, while the
    // ordinary header X-A travels on.
    EXPECT_THAT(seen, testing::HasSubstr("GET /next "));
    EXPECT_THAT(seen, testing::HasSubstr("X-A: b"));
    EXPECT_THAT(seen, testing::Not(testing::HasSubstr("secret")));

    // Without encryption a redirect may lead only to this machine; this address could be anyone's.
    target = "http://[::ffff:127.0.0.1]" + final.Address("").substr(12) + "/";
    seen.clear();
    HttpCall away({.url = redirecting.Address("http")});
    Finish(away);
    EXPECT_EQ(away.State(), HttpState::CONNECTION_ERROR);
    EXPECT_EQ(seen, "");
}

TEST_F(HttpTest, ListenerHearsOnlyThisMachineAndOnlyWholeRequests) {
    // Nobody accepts these requests, so the status that comes back is the listener's own answer.
    auto answerTo = [&](std::vector<std::pair<std::string, std::string>> headers) {
        HttpCall call({.url = Address("/"), .headers = std::move(headers)});
        Finish(call);
        return call.Status();
    };
    auto next = listener.Accept();
    EXPECT_EQ(answerTo({{"Host", "example.com:8000"}}), 404);
    EXPECT_EQ(answerTo({{"Content-Length", "what"}}), 400);
    // A foreign Host and an unreadable length are both turned away before they reach the waiting
    // Accept.
    EXPECT_FALSE(next.HasEnded());

    EXPECT_THROW(HttpListener{listener.Port()}, NetworkError);
    auto stopped = std::make_unique<HttpListener>(0);
    // The task outlives its listener and must end as cancelled instead of waiting for ever.
    auto waiting = stopped->Accept();
    stopped = nullptr;
    EXPECT_EQ(waiting.State(), TaskState::CANCELLED);
}

TEST_F(HttpTest, BodiesAreReadInTheirCharacterSet) {
    // Lets the body and its type be filled in by hand, so that Text() can be tried without a
    // connection.
    struct Sent : HttpExchange {
        void Answer(int, const std::string&, std::string) override {}
        bool IsAwaited() const override { return true; }
    } sent;
    // A null text means that decoding must throw. Without a charset the two bytes C3 A9 are read
    // as UTF-8, while E9 alone is the same letter in ISO-8859-1. One byte is only half a UTF-16
    // unit, and the last charset does not exist.
    const struct {
        const char *type, *body, *text;
    } CASES[] = {
        {"application/json", "\xC3\xA9", "\u00E9"},
        {"text/plain; Charset=\"ISO-8859-1\"; x=y", "\xE9", "\u00E9"},
        {"text/plain;charset=utf-16le", "\xE9", nullptr},
        {"text/plain;charset=klingon", "a", nullptr}};
    for (const auto& [type, body, text] : CASES) {
        sent.contentType = type;
        sent.body = body;
        if (text) {
            EXPECT_EQ(sent.Text(), text);
        } else {
            EXPECT_THROW(sent.Text(), FormatError);
        }
    }
}

}
