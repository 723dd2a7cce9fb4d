// HTTP calls to servers that stall, cut, lie, or are somebody else.
#include "engine/net/http.h"

#include "engine/core/wait.h"
#include "engine/core/worker.h"
#include "tests/kit/game_test.h"
#include "tests/kit/local_server.h"

namespace {

// The authority is set once, before the first test of the suite. It is what lets LocalServer::good
// pass the certificate check, while a server of another authority fails it.
class HttpTest : public GameTest {
protected:
    static void SetUpTestSuite() { own_http_authority = test_authority(); }
};

std::string url(const LocalServer& server) { return "http://127.0.0.1:" + std::to_string(server.port) + "/"; }

// Asks for a server by its name, at this machine.
HttpRequest secure(const LocalServer& server, const std::string& name = "game.test") {
    // The name stays in the address, for the certificate and the Host header, while the connection
    // goes to this machine without a lookup.
    return {.url = "https://" + name + ":" + std::to_string(server.port) + "/", .connect_to = "127.0.0.1"};
}

// Keeps the connection open without a word, so only a limit on the client's side can end the call.
void hold(Peer& peer) { peer.wait_for_hang_up(); }
// Returning at once ends the connection: before any answer that is no_answer, within a body it is
// cut.
void leave(Peer&) {}

// Makes the script of a server: take the request, send the answer, then hold or leave. It captures
// by value since the script runs after this function has returned.
auto after_head(std::string answer, void (*then)(Peer&) = leave) {
    return [=](Peer& peer) {
        peer.read_head();
        peer.write(answer);
        then(peer);
    };
}

TEST_F(HttpTest, EveryFailureIsToldApart) {
    // The promised body is far longer than what is ever sent, so the answer can't count as
    // complete. The number still fits into a signed 64-bit integer.
    const std::string HEAD = "HTTP/1.1 200 OK\r\nContent-Length: 9000000000000000000\r\n\r\n";
    // The first doesn't even take part in the handshake, the second reads the request and keeps
    // silent, and the third stops after the head.
    LocalServer silent(hold), mute(after_head("", hold)), stalling(after_head(HEAD, hold));
    LocalServer cutting(after_head(HEAD + "hello")), leaving(after_head("")), babbling(after_head("hello\r\n\r\n"));
    // Without a Content-Length the body lasts until the connection ends. A dot every 20
    // milliseconds keeps the call from being idle, so only the limit on the whole of it applies.
    // write() fails once the client has gone, which ends the loop.
    LocalServer dripping(after_head("HTTP/1.1 200 OK\r\n\r\n", [](Peer& peer) {
        while (peer.write(".")) platform.sleep(0.02);
    }));
    LocalServer good(after_head("HTTP/1.1 204 OK\r\n\r\n"), LocalServer::good);
    LocalServer impostor(after_head("HTTP/1.1 204 OK\r\n\r\n"), LocalServer::of_another_authority);

    // The status stays 0 where the call fails before a status line has come; after one, a failure
    // still reports the 200.
    struct Case {
        const char* what;
        HttpRequest request;
        HttpLimits limits;
        HttpResult result;
        int status = 0;
    };
    const HttpLimits LONG;
    // The cutting server serves two cases: with the default limits its end is a cut, but with
    // longest_body at 4 the call ends as too long, since "hello" has 5 bytes.
    const Case cases[] = {
        {"no scheme", {.url = "example.org"}, LONG, HttpResult::bad_address},
        {"a file", {.url = "file:///etc/passwd"}, LONG, HttpResult::bad_address},
        {"nobody there", {.url = "http://127.0.0.1:1/"}, LONG, HttpResult::no_connection},
        {"slow name", {.url = "http://slow.test/"}, {.connect = 0.1}, HttpResult::timeout},
        {"no handshake", secure(silent), {.connect = 0.1}, HttpResult::timeout},
        {"no answer in time", {.url = url(mute)}, {.answer = 0.1}, HttpResult::timeout},
        {"stalls before the body", {.url = url(stalling)}, {.idle = 0.1}, HttpResult::timeout, 200},
        {"drips for ever", {.url = url(dripping)}, {.whole = 1}, HttpResult::timeout, 200},
        {"cut", {.url = url(cutting)}, LONG, HttpResult::cut, 200},
        {"too long", {.url = url(cutting), .longest_body = 4}, LONG, HttpResult::too_long, 200},
        {"no answer", {.url = url(leaving)}, LONG, HttpResult::no_answer},
        {"no HTTP", {.url = url(babbling)}, LONG, HttpResult::no_answer},
        {"another's name", secure(good, "other.test"), LONG, HttpResult::certificate},
        {"unknown authority", secure(impostor), LONG, HttpResult::certificate},
        {"good", secure(good), LONG, HttpResult::complete, 204},
    };
    HttpClient http;  // all of them at once
    const i64 start = platform.milliseconds();
    for (const Case& each : cases) {
        HttpRequest request = each.request;
        request.limits = each.limits;
        // The callback keeps a reference to its case, which holds because the array outlives the
        // loop that runs the calls.
        http.start(request, [&each](const HttpAnswer& answer) {
            EXPECT_EQ(answer.result, each.result) << each.what << ": " << answer.problem;
            EXPECT_EQ(answer.status, each.status) << each.what;
            // A problem is told exactly when the call isn't complete.
            EXPECT_EQ(answer.problem.empty(), answer.complete()) << each.what;
        });
    }
    while (http.running()) http.run();
    // The longest limit set above is 1 second, so a call that overstays its own limit shows here.
    EXPECT_LT(platform.milliseconds() - start, 5000);
}

TEST_F(HttpTest, PostsToANameAtAnotherAddressAndKeepsTheConnection) {
    std::vector<std::string> calls;
    LocalServer server(
        [&](Peer& peer) {
            // An empty head means the client has hung up. Until then one connection serves call
            // after call.
            for (std::string call; !(call = peer.read_head()).empty();) {
                calls.push_back(call);
                peer.write("HTTP/1.1 302 Found\r\nLocation: /\r\nX-Sort: a\r\nContent-Length: 5\r\n\r\nhello");
            }
        },
        LocalServer::good
    );
    HttpClient http;
    for (int i = 0; i < 2; ++i) {
        HttpRequest request = secure(server);
        request.headers = {"Content-Type: application/json"};
        request.post = "{\"a\": 1}";
        const HttpAnswer answer = http.fetch(request);
        EXPECT_TRUE(answer.complete()) << answer.problem;
        // The redirect is handed to the caller and not followed.
        EXPECT_EQ(answer.status, 302);
        // Sent as X-Sort, so the case of a header's name doesn't matter.
        EXPECT_EQ(answer.header("x-sort"), "a");
        EXPECT_EQ(answer.body, "hello");
    }
    // Both calls went over one connection, since the client lives on between them.
    EXPECT_EQ(server.connections, 1);
    ASSERT_EQ(calls.size(), 2u);
    // The second call is examined, the one on the reused connection. Its last part spans the blank
    // line, so the body has to follow the head directly.
    for (const char* part :
         {"POST / HTTP/1.1\r\n", "Host: game.test:", "Type: application/json\r\n", "\r\n\r\n{\"a\": 1}"})
        EXPECT_NE(calls[1].find(part), std::string::npos) << calls[1];
}

TEST_F(HttpTest, ReceiverTakesAsMuchAsItWants) {
    LocalServer server([](Peer& peer) {
        EXPECT_NE(peer.read_head().find("Range: bytes=5-"), std::string::npos);
        peer.write("HTTP/1.1 206 Partial\r\nContent-Range: bytes 5-99999999/100000000\r\n\r\n");
        for (int i = 0; i < 100; ++i) peer.write(std::string(100'000, 'x'));
    });
    size_t taken = 0;
    // longest_body is 10, yet a million bytes get through: the limit doesn't count for a body that
    // goes to a receiver.
    HttpRequest request = {.url = url(server), .headers = {"Range: bytes=5-"}, .longest_body = 10};
    request.receive = [&](const HttpAnswer& answer, BytesView part) {
        EXPECT_EQ(answer.status, 206);
        EXPECT_EQ(answer.header("Content-Range"), "bytes 5-99999999/100000000");
        taken += part.size();
        // Returning false ends the call as stopped. The server offers 10 million bytes, so staying
        // under 2 million shows that the rest isn't fetched first.
        return taken < 1'000'000;
    };
    EXPECT_EQ(HttpClient().fetch(request).result, HttpResult::stopped);
    EXPECT_GE(taken, 1'000'000u);
    EXPECT_LT(taken, 2'000'000u);
}

TEST_F(HttpTest, AddressesAreEncodedOnlyWhereTheyMust) {
    // The space becomes %20 and è its two UTF-8 bytes, C3 A8. The %20 that is there already
    // doesn't turn into %2520, and the signs of the query stay.
    EXPECT_EQ(encoded_url("https://a.test/my packs/è.pck?v=1&b=%20"), "https://a.test/my%20packs/%C3%A8.pck?v=1&b=%20");
}

class Asker : public Node {
public:
    // The address is taken by value: it is then kept with the coroutine, where a reference could
    // dangle by the time the call is resumed.
    Task ask(std::string address) {
        const HttpRequest request = {.url = address};
        const HttpAnswer answer = co_await http_call(request);
        heard += answer.body;
    }
    // Static, so that it can still be read after the node that asked has been freed.
    static inline std::string heard;
};

TEST_F(HttpTest, AnswersComeToTheMainThreadWhileTheNodeLives) {
    LocalServer server(after_head("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello"));
    Asker::heard = "";
    root.add<Asker>().ask(url(server));
    Asker& gone = root.add<Asker>();
    gone.ask(url(server));
    // Freed while its call is under way. If its coroutine were resumed all the same, heard would
    // end as "hellohello".
    gone.free();
    for (int i = 0; i < 1000 && (Asker::heard.empty() || server.connections < 2); ++i) frame(), platform.sleep(0.001);
    // The loop may stop as soon as the second connection is made, so its answer gets time to
    // arrive and one more frame to be delivered.
    platform.sleep(0.02);
    frame();
    EXPECT_EQ(Asker::heard, "hello");
}

TEST_F(HttpTest, WorkerThatGoesEndsItsCallsAndPauses) {
    LocalServer silent(hold);
    const i64 start = platform.milliseconds();
    std::atomic<int> ended = 0;
    {
        // Leaving the block destroys the workers, which has to stop each of them in a different
        // wait: for an answer, for a name, and in a pause of 30 seconds.
        Worker calling, looking_up, pausing;
        // The address is chosen when the lambda is made, because the loop variable has moved on by
        // the time the thread runs.
        for (Worker* worker : {&calling, &looking_up})
            worker->start([&, address = worker == &calling ? url(silent) : "http://slow.test/"](std::stop_token stop) {
                if (HttpClient(stop).fetch({.url = address}).result == HttpResult::stopped) ++ended;
            });
        pausing.start([&](std::stop_token stop) {
            if (platform.stopped_within(stop, 30)) ++ended;
        });
        // Lets all three get into their waits, so that it is a wait that is interrupted and not a
        // start.
        platform.sleep(0.05);
        EXPECT_TRUE(calling.running());
    }
    EXPECT_EQ(ended, 3);
    EXPECT_LT(platform.milliseconds() - start, 5000);
}

}  // namespace
