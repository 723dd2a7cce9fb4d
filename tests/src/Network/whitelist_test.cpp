// The device's registration, with a web service that has its moods.
#include "engine/data/cryptography.h"
#include "engine/data/text_forms.h"
#include "engine/files/json.h"
#include "engine/net/http.h"
#include "src/Network/build_settings.h"
#include "src/Network/whitelist_request.h"
#include "tests/kit/local_server.h"
#include "tests/kit/user_data_test.h"

namespace {

const std::string DEVICE = "0001786200005CCD";

class WhitelistTest : public UserDataTest {
protected:
    WhitelistTest() {
        own_http_authority = test_authority();
        stop_clock();
        build_settings = {};
        build_settings.whitelist = {
            .host = "game.test:" + std::to_string(service.port),
            .origin = "127.0.0.1",
            .key = Bytes(32, 7),
        };
    }
    ~WhitelistTest() override { build_settings = {}; }

    // Runs it to its end; gives the seconds that it took in the game.
    double wait_for(const std::function<bool()>& end) {
        const double began = now();
        for (int i = 0; i < 20000 && !end(); ++i) {
            platform.sleep(0.001);
            frame(0.005);  // the service must be able to keep up, also on a busy machine
        }
        return now() - began;
    }

    std::vector<int> moods;  // the status of each answer; the last one stays
    std::string heard;
    LocalServer service{
        [this](Peer& peer) {
            heard = peer.read_head();
            for (std::string more; !heard.ends_with("}"); heard += more)
                if ((more = peer.read()).empty()) return;  // the client has left
            const int status = moods[std::min<size_t>(service.connections, moods.size()) - 1];
            peer.write("HTTP/1.1 " + std::to_string(status) + " -\r\nConnection: close\r\nContent-Length: 0\r\n\r\n");
        },
        LocalServer::good,
    };
    NetworkLog network_log;
    WhitelistRequest& request = root.add<WhitelistRequest>(network_log);
};

TEST_F(WhitelistTest, SendsTheSealedDeviceUntilItIsTaken) {
    moods = {429, 201, 200};
    request.start(DEVICE);
    EXPECT_GE(wait_for([this] { return request.done; }), 3);  // pauses of 1 and 2 seconds
    EXPECT_TRUE(request.ok);
    EXPECT_EQ(request.last_status, 200);
    EXPECT_EQ(service.connections, 3);

    const std::string body = heard.substr(heard.find("\r\n\r\n") + 4);
    const Bytes blob = from_base64(parse_json(body).value.get("payload", "")).value();
    const BytesView nonce = BytesView(blob).first(12), sealed = BytesView(blob).subspan(12, blob.size() - 28);
    // Sealing what is sealed opens it.
    const Bytes opened = seal_aes_256_gcm(build_settings.whitelist.key, nonce, sealed);
    const Json message = parse_json(as_text(BytesView(opened).first(sealed.size()))).value;
    EXPECT_EQ(message.get("hwid", ""), DEVICE);
    EXPECT_EQ(message.get("nonce", "").size(), 16u);
    EXPECT_NEAR(message.get("ts", 0.0), platform.unix_time(), 60);
}

TEST_F(WhitelistTest, RefusalIsFinalAndAskedAgainAtTheNextLogin) {
    moods = {403, 403, 200};
    request.start(DEVICE);
    wait_for([this] { return request.done; });
    EXPECT_FALSE(request.ok);
    EXPECT_EQ(service.connections, 2);  // by its address, and by its name

    const auto log_in = [this] {
        const Task registered = request.be_registered(DEVICE);
        return wait_for([&registered] { return registered.done(); });
    };
    log_in();
    EXPECT_TRUE(request.ok);
    log_in();
    EXPECT_EQ(service.connections, 3);  // still fresh
    frame(300);
    log_in();
    EXPECT_EQ(service.connections, 4);
}

TEST_F(WhitelistTest, LoginWaitsOnlySixSeconds) {
    moods = {500};  // all tries together take longer
    request.start(DEVICE);
    const Task registered = request.be_registered(DEVICE);
    for (int i = 0; i < 24; ++i) frame();
    EXPECT_TRUE(registered.done());
    EXPECT_FALSE(request.done);
}

TEST_F(WhitelistTest, SendsNothingForWhatIsNoDevice) {
    request.start("short");
    EXPECT_TRUE(request.done);
    EXPECT_FALSE(request.ok);
    EXPECT_EQ(service.connections, 0);
}

}  // namespace
