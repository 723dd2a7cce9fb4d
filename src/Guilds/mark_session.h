// A short conversation of its own with the game's server: guild marks never travel on the main connection. The server
// greets, the session says that it comes for marks, and from the login phase on all is enciphered. Then its owner asks
// for what he came for:
//
//     class MarkDownload : public MarkSession {
//         void begin() override { send(packet_of(CG_MARK_IDXLIST)); }
//         void receive(BytesView packet) override;
//
// A server that is silent, slow or wrong costs the game nothing but the time until the session gives up.
#pragma once

#include <memory>
#include <optional>

#include "engine/core/node.h"
#include "engine/net/connection.h"
#include "src/Network/channel.h"
#include "src/Network/opcodes.h"

class NetworkManager;

// How long the packets are that every session knows. Any other one comes as a packet of a single byte.
PacketSize usual_mark_packet_size(BytesView rest);

class MarkSession : public Node, public EveryFrame {
public:
    bool is_open() const { return _begun_ms.has_value(); }  // from the first try to connect on

    std::unique_ptr<Connection> _socket;  // tests put another one in its place

protected:
    struct Server {
        std::string address;
        int port;
    };
    struct Manner {
        std::string_view tag;  // of its lines in the log
        double longest;        // seconds that it may last in all
        Channel::Sizes sizes = usual_mark_packet_size;
    };
    MarkSession(std::string its_name, const NetworkManager& game_session, const Manner& manner);

    std::optional<Server> server() const;  // the one on which the player plays; nothing: he doesn't
    bool open(const Server& server);       // false: it can't even begin; _socket->problem() says why
    void send(const Bytes& packet);
    void close();

    // ---- What its owner does ----
    virtual void begin() = 0;                    // the server listens to requests now
    virtual void receive(BytesView packet) = 0;  // whatever isn't part of every session
    virtual void too_late() = 0;                 // these two have to close it
    virtual void lost() = 0;
    void update(double delta) override;

    template <class... Values> void log(std::string_view pattern, const Values&... values) const {
        log_line("[%s] %s", _manner.tag, fill_text(pattern, values...));
    }

private:
    void handle(BytesView packet);

    const NetworkManager& _game_session;
    const Manner _manner;
    Channel _channel;
    std::optional<i64> _begun_ms;
};
