// Connections: what is torn, lost or told too early when sockets take and give less than one wants.
#include "engine/net/tcp.h"

#include <future>

#include "tests/kit/game_test.h"
#include "tests/kit/local_server.h"

namespace {

class TcpTest : public GameTest {
protected:
    // Frames until the status is another one, or for two seconds.
    void poll_while(Connection::Status status) {
        for (int i = 0; i < 2000 && connection.status() == status; ++i) {
            connection.poll();
            frame(0.001);
            platform.sleep(0.001);
        }
    }
    void connect_to(const LocalServer& server) {
        // True means only that the attempt has begun; polling brings it to its end.
        ASSERT_TRUE(connection.connect("127.0.0.1", server.port));
        EXPECT_EQ(connection.status(), Connection::connecting);
        poll_while(Connection::connecting);
    }

    TcpConnection connection;
};

TEST_F(TcpTest, EverythingWrittenArrivesEvenAfterClosing) {
    std::promise<std::string> arrived;
    LocalServer server([&](Peer& peer) {
        // Closing a socket with unread data makes the system reset the connection, which can throw
        // away what is still on its way out. This puts such data there.
        peer.write(std::string(100'000, 'x'));  // nobody reads this
        std::string all;
        for (std::string part; !(part = peer.read()).empty();) all += part;
        arrived.set_value(all);
    });
    connect_to(server);
    std::string sent;
    // About 10.5 million bytes, more than sockets usually take at once. Each packet has its own
    // length and letter, so one that is lost, doubled or out of order changes the whole.
    for (int i = 0; i < 1000; ++i) {
        const std::string packet(10'000 + i, static_cast<char>(i));
        sent += packet;
        connection.write(as_bytes(packet));
    }
    connection.close();
    // The connection is free at once, while the rest is still being sent.
    EXPECT_EQ(connection.status(), Connection::idle);

    std::future<std::string> all = arrived.get_future();
    // The frames are what carries the remaining bytes out after the close.
    for (int i = 0; i < 2000 && all.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready; ++i)
        frame(0.001);
    // Not EXPECT_EQ, which would print millions of bytes on failure.
    EXPECT_TRUE(all.get() == sent);
}

TEST_F(TcpTest, LastWordsComeBeforeTheNewsOfTheEnd) {
    std::promise<void> gone;
    LocalServer server([&](Peer& peer) {
        peer.read();
        peer.write("wrong password");
        peer.hang_up();
        gone.set_value();
    });
    connect_to(server);
    connection.write(as_bytes("login"));
    // By now both the words and the hang-up are behind the server, so the next poll can find the
    // two together.
    gone.get_future().wait();
    connection.poll();
    // The end is held back until the words have been read; only the poll after that reports it.
    EXPECT_EQ(connection.status(), Connection::connected);
    EXPECT_EQ(as_text(connection.read()), "wrong password");
    connection.poll();
    EXPECT_EQ(connection.status(), Connection::idle);
}

TEST_F(TcpTest, FailuresSayWhy) {
    EXPECT_FALSE(connection.connect("127.0.0.1", 0));
    // Port 0 is refused on the spot, without a status to wait for.
    EXPECT_EQ(connection.problem(), "no such address: 127.0.0.1:0");

    LocalServer server([](Peer& peer) {
        peer.read();
        // A connection broken off is an error with a reason, while a plain hang-up, as above, ends
        // in idle.
        peer.break_off();
    });
    connect_to(server);
    connection.write(as_bytes("login"));
    poll_while(Connection::connected);
    EXPECT_EQ(connection.status(), Connection::error);
    EXPECT_EQ(connection.problem(), "Connection reset by peer");

    // The same object is used again straight after an error.
    connection.connect("127.0.0.1", 1);  // nobody is there
    poll_while(Connection::connecting);
    EXPECT_EQ(connection.status(), Connection::error);
    EXPECT_NE(connection.problem().find("Failed to connect"), std::string::npos) << connection.problem();
}

TEST_F(TcpTest, NobodyWaitsForASlowName) {
    const i64 start = platform.milliseconds();
    connection.connect("slow.test", 14002);
    // Neither the polls nor the close may wait for the lookup, which is still going on here.
    for (int i = 0; i < 10; ++i) connection.poll();
    EXPECT_EQ(connection.status(), Connection::connecting);
    connection.close();
    EXPECT_LT(platform.milliseconds() - start, 1000);
}

}  // namespace
