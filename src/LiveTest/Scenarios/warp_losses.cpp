// Ways that break, and lines that get lost: whether the player sees the login screen then, and his character comes back
// into the game by itself.
//
//     --live-test-warp=guasto --live-test-warp-guasto=...   the warp leads astray:
//         rifiutata     to where nobody takes the connection
//         muta          to where nobody answers
//         login         to the right server, which knows nothing of him
//     --live-test-warp=caduta --live-test-warp-caduta=...   the line gets lost:
//         socket        the client closes it
//         muta          the network is gone, and the server doesn't know yet
//         background    the game was in the background for too long
//         shutdown      the server says that it restarts
//         comando       after --live-test-warp-comando="/..."
//         anything else: whenever it may happen
//     --live-test-warp-caduta-atteso=login                  he has left on purpose, and must not come back
#include <utility>

#include "engine/net/tcp.h"
#include "src/Client/Entry/automatic_reentry.h"
#include "src/Client/game_client.h"
#include "src/Client/server_commands.h"
#include "src/LiveTest/Scenarios/warp.h"
#include "src/Network/network_manager.h"
#include "src/UI/Intro/login_ui.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Player/player.h"

namespace {

// Somewhere nobody answers. Real places can't be relied on for that: most refuse, or can't be reached, which is noticed
// at once.
class SilentConnection : public Connection {
public:
    bool connect(const std::string&, int) override { return _status = connecting, true; }
    void poll() override {}
    Bytes read() override { return {}; }
    void write(BytesView) override {}
    size_t unsent() const override { return 0; }
    void close() override { _status = idle; }
};

}  // namespace

// ---- What one sees meanwhile ----

std::string LiveTestWarp::popup() const { return gc.login_ui ? gc.login_ui->testo_rientro() : ""; }

void LiveTestWarp::look(Watch& watch, const std::string& seen) const {
    const double after = clock() - watch.since;
    if (std::exchange(watch.last_seen, seen) != seen) log("%s t=%.1f s %s", watch.subject, after, seen);
    if (watch.popup.empty()) watch.popup = popup();
}

// On a fast line the login screen is gone again after a few frames.
Wait LiveTestWarp::next_look(const Watch& watch) const {
    return within(0.5, [this, &watch] { return gc.login_ui && !watch.login_after; });
}

bool LiveTestWarp::is_back(const Watch& watch) const {
    return watch.login_after && in_world() && world_mark() != _earlier_world;
}

// ---- A warp that leads astray ----

Task LiveTestWarp::break_warp() {
    constexpr double LONGEST = 90;
    const std::string fault = live_test_option("--live-test-warp-guasto=").value_or("rifiutata");
    NetworkManager& session = gc.network_manager;
    session.packet_received.connect(this, [this, fault](int opcode, BytesView) {
        if (opcode == GC_WARP) at_frame_end([this, fault] { misdirect(fault); });  // the session knows the way by then
    });
    log("GUASTO %s: /warp %s, memoria %s", fault, _place, memory());
    warp(_place, LONGEST);
    Watch watch = {.subject = "GUASTO", .since = clock()};
    while (true) {
        co_await next_look(watch);
        const double after = clock() - watch.since;
        const std::string seen = fill_text(
            "fase=%d warping=%s in_gioco=%s login=%s rientro=%s popup=\"%s\" mondo_vecchio=%s",
            session.get_current_phase(),
            session._is_warping,
            gc.is_in_game,
            bool(gc.login_ui),
            gc.reentry.rientro_attivo(),
            popup(),
            earlier_world_lives()
        );
        look(watch, seen);
        if (gc.login_ui && !watch.login_after) {
            watch.login_after = after;
            constexpr auto TOLD = "GUASTO schermata di login dopo %.1f s, mondo vecchio liberato=%s, memoria %s";
            log(TOLD, after, !earlier_world_lives(), memory());
            co_await photograph(fill_text("guasto_%s_login", fault));
        }
        if (is_back(watch)) {
            log("GUASTO rientrato in gioco dopo %.1f s (%s) a %s mappa %s, memoria %s",
                after,
                watch.popup.empty() ? "-" : watch.popup,
                text_of(from_above(own().position)),
                gc.map_manager.current_map,
                memory());
            co_await photograph(fill_text("guasto_%s_rientro", fault));
            constexpr auto PASS = "GUASTO FINE PASS modo=%s login dopo %.1f s, rientro dopo %.1f s";
            co_return log(PASS, fault, *watch.login_after, after);
        }
        if (after > LONGEST) co_return log("GUASTO FINE FAIL modo=%s: t=%.1f s %s", fault, after, seen);
    }
}

void LiveTestWarp::misdirect(const std::string& fault) {
    constexpr int NOBODYS_PORT = 1;
    NetworkManager& session = gc.network_manager;
    if (fault == "rifiutata") session._game_server_address = "127.0.0.1";
    if (fault == "rifiutata" || fault == "muta") session._game_server_port = NOBODYS_PORT;
    if (fault == "muta") {
        session._socket = std::make_unique<SilentConnection>();
        session.warp_failed.connect_once({this, [&session](const std::string&) {
                                              session._socket = std::make_unique<TcpConnection>();
                                          }});
    }
    if (fault == "login") session.spoil_login_key();
    log("GUASTO dirottato (%s): %s:%d", fault, session._game_server_address, session._game_server_port);
}

// ---- A line that gets lost ----

Task LiveTestWarp::lose_line() {
    constexpr double LONGEST = 120, STAYS_AWAY = 40;
    const std::string kind = live_test_option("--live-test-warp-caduta=").value_or("socket");
    const std::string expected = live_test_option("--live-test-warp-caduta-atteso=").value_or("rientro");
    const bool may_return = expected != "login";
    _earlier_world = world_mark();
    log("CADUTA %s (atteso %s): armato=%s, %s", kind, expected, gc.reentry.rientro_armato(), state());
    co_await pause(1);
    Watch watch = {.subject = "CADUTA", .since = clock()};
    if (!provoke_loss(kind)) {
        co_await wait_for_loss();
        watch.since = clock();
    }
    while (true) {
        co_await next_look(watch);
        const double after = clock() - watch.since;
        const bool armed = gc.reentry.rientro_armato(), returning = gc.reentry.rientro_attivo();
        const std::string seen = fill_text(
            "fase=%d in_gioco=%s login=%s armato=%s rientro=%s popup=\"%s\"",
            gc.network_manager.get_current_phase(),
            gc.is_in_game,
            bool(gc.login_ui),
            armed,
            returning,
            popup()
        );
        look(watch, seen);
        if (gc.login_ui && !watch.login_after) {
            watch.login_after = after;
            log("CADUTA schermata di login dopo %.1f s, mondo vecchio liberato=%s", after, !earlier_world_lives());
        }
        if (!may_return && (is_back(watch) || returning))
            co_return log("CADUTA FINE FAIL tipo=%s: rientro partito ma non doveva (%s)", kind, seen);
        if (!may_return && watch.login_after && after - *watch.login_after > STAYS_AWAY) {
            constexpr auto PASS = "CADUTA FINE PASS tipo=%s: login dopo %.1f s, nessun rientro in %.0f s";
            co_return log(PASS, kind, *watch.login_after, STAYS_AWAY);
        }
        if (is_back(watch)) {
            constexpr auto BACK = "CADUTA rientrato in gioco dopo %.1f s a %s mappa %s, armato=%s";
            co_await next_frame();  // in which the way back ends, and is prepared for the next loss
            log(BACK,
                after,
                text_of(from_above(own().position)),
                gc.map_manager.current_map,
                gc.reentry.rientro_armato());
            constexpr auto PASS = "CADUTA FINE PASS tipo=%s login dopo %.1f s, rientro dopo %.1f s";
            co_return log(PASS, kind, *watch.login_after, after);
        }
        if (after > LONGEST) co_return log("CADUTA FINE FAIL tipo=%s: %s", kind, seen);
    }
}

bool LiveTestWarp::provoke_loss(const std::string& kind) {
    constexpr double IN_BACKGROUND = 400;
    NetworkManager& session = gc.network_manager;
    if (kind == "socket") {
        log("CADUTA socket chiuso dal client");
        session._socket->close();
    } else if (kind == "muta") {
        _abandoned = std::exchange(session._socket, std::make_unique<TcpConnection>());
        log("CADUTA rete tolta (socket abbandonato aperto)");
        session._on_disconnected("rete tolta (prova)");
    } else if (kind == "background") {
        log("CADUTA app in background per %.0f s (simulata)", IN_BACKGROUND);
        gc.reentry.app_in_pausa();
        gc.reentry.app_ripresa(IN_BACKGROUND);
    } else if (kind == "shutdown") {
        const std::string command = "quit Shutdown(prova)";
        log("CADUTA comando del server \"%s\" (iniettato)", command);
        _esegui_comando_server(gc, command);
    } else {
        const std::string line = live_test_option("--live-test-warp-comando=").value_or("");
        if (kind != "comando") return false;
        log("CADUTA comando in chat: %s", line);
        session.send_chat(line);
        return false;
    }
    return true;
}

Task LiveTestWarp::wait_for_loss() {
    constexpr double TELLS_EVERY = 10;
    const auto lost = [this] { return !gc.is_in_game || world_mark() != _earlier_world; };
    while (!lost()) {
        co_await within(TELLS_EVERY, lost);
        if (!lost()) log("CADUTA in attesa (t=%.0f s, armato=%s)", clock(), gc.reentry.rientro_armato());
    }
    constexpr auto TOLD = "CADUTA avvenuta (fase=%d, armato=%s, rientro=%s)";
    log(TOLD, gc.network_manager.get_current_phase(), gc.reentry.rientro_armato(), gc.reentry.rientro_attivo());
}
