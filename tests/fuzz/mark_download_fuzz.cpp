// What a server says to somebody who fetches guild marks, from the moment on from which it is enciphered.
#include <utility>

#include "engine/core/log.h"
#include "engine/net/packet_writer.h"
#include "src/Guilds/mark_download.h"
#include "src/Network/build_settings.h"
#include "src/Network/network_manager.h"

namespace {

// A connection without a network: all that the server will ever say is laid down in the
// constructor.
class Talker : public Connection {
public:
    explicit Talker(BytesView enciphered) {
        // The phase packet goes ahead in plain. The input follows enciphered with the default key,
        // so that deciphering with that key yields the fuzzer's own bytes.
        append(_words, packet_of(GC_PHASE, u8(PHASE_LOGIN)));
        append(_words, TeaEncryption::encrypt(enciphered, build_settings.default_key));
    }
    bool connect(const std::string&, int) override { return _status = connected, true; }
    void poll() override {}
    // Hands over everything at once and leaves _words empty, so a second read gets nothing.
    Bytes read() override { return std::exchange(_words, {}); }
    void write(BytesView) override {}
    size_t unsent() const override { return 0; }
    void close() override { _status = idle; }

private:
    Bytes _words;
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    log_to_console(false);
    // Lives on from one input to the next, while atlas and download are made anew.
    static NetworkManager session;
    session._game_server_address = "localhost";
    session._game_server_port = 1;

    MarkAtlas atlas;
    MarkDownload download(session, atlas);
    // Has to be in place before start(), so that the download talks to it.
    download._socket = std::make_unique<Talker>(BytesView(data, size));
    download.start();
    static_cast<EveryFrame&>(download).update(0);
    for (const auto& [guild, mark] : atlas.marks) atlas.mark_of(guild);
    return 0;
}
