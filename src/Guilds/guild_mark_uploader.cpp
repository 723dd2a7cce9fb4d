/*
 * Sends one guild picture at a time over a session of its own and reports how that ended. avvia()
 * checks the data, keeps it and opens the session, begin() packs and sends it, and update() waits
 * until the socket has nothing left and then a little longer. Once the session has been tried,
 * every outcome goes through end(), which closes it and emits finito.
 */
#include "src/Guilds/guild_mark_uploader.h"

#include <utility>

#include "engine/net/packet_writer.h"
#include "engine/platform/platform.h"
#include "src/Guilds/mark_atlas.h"

namespace {

constexpr size_t MARK_BYTES = 4 * MarkAtlas::MARK_W * MarkAtlas::MARK_H;

}  // namespace

GuildMarkUploader::GuildMarkUploader(const NetworkManager& game_session)
    : MarkSession("GuildMarkUploader", game_session, {.tag = "GuildMarkUploader", .longest = 15}) {}

// False comes in two ways. A refusal is only logged, and ultimo_esito stays as it was; a session
// that doesn't open goes through end(), so finito is emitted before this returns.
bool GuildMarkUploader::avvia(GuildPicture tipo, u32 guild_id, Bytes dati) {
    const bool mark = tipo == GuildPicture::stemma;
    const auto refuse = [this](std::string_view pattern, const auto&... values) {
        log(pattern, values...);
        return false;
    };
    if (occupato()) return refuse("caricamento gia' in corso");
    if (mark && dati.size() != MARK_BYTES) return refuse("stemma di %d byte invece di %d", dati.size(), MARK_BYTES);
    if (!mark && (dati.empty() || dati.size() > SYMBOL_MAX)) return refuse("bandiera di %d byte", dati.size());
    const std::optional<Server> core = server();
    if (!core) return refuse("nessun indirizzo del core");

    _tipo = tipo;
    _guild = guild_id;
    _data = std::move(dati);
    _puzzled = false;
    if (!open(*core)) return end("ERROR_CONNECT"), false;
    constexpr auto TEXT = "connessione al mark server %s:%d (%s, gilda %d, %d byte)";
    log(TEXT, core->address, core->port, mark ? "stemma" : "bandiera", _guild, _data.size());
    return true;
}

void GuildMarkUploader::begin() {
    const bool mark = _tipo == GuildPicture::stemma;
    // Taking the data out leaves _data empty, by which update() knows that it has been handed
    // over.
    const Bytes data = std::exchange(_data, {});
    // A mark has a fixed size, while a symbol's packet carries its length, 7 more than the
    // picture: 1007 for 1000 bytes.
    const Bytes packet = mark ? packet_of(CG_MARK_UPLOAD, _guild, data)
                              : packet_of(CG_GUILD_SYMBOL_UPLOAD, u16(7 + data.size()), _guild, data);
    send(packet);
    log("%s inviato: %d byte", mark ? "CG_MARK_UPLOAD" : "CG_GUILD_SYMBOL_UPLOAD", packet.size());
}

// Nothing that the server says answers the upload. It may go on and on, so the log only has the first.
void GuildMarkUploader::receive(BytesView packet) {
    if (!std::exchange(_puzzled, true)) log("header %d ignorato", packet[0]);
}

// The session stays a little longer, until the server has surely read it all.
void GuildMarkUploader::update(double delta) {
    constexpr i64 ATTESA_DOPO_INVIO_MS = 1500;
    if (_sent_ms && platform.milliseconds() - *_sent_ms >= ATTESA_DOPO_INVIO_MS) return end("INVIATO");
    MarkSession::update(delta);
    // The base class may have ended the session just now, so is_open() is asked before the socket.
    // If the last byte leaves at 10000 ms, the first update from 11500 on ends it.
    if (is_open() && _data.empty() && !_sent_ms && _socket->unsent() == 0) _sent_ms = platform.milliseconds();
}

void GuildMarkUploader::lost() { end(_sent_ms ? "INVIATO_E_CHIUSA" : "CHIUSA_DAL_SERVER"); }

void GuildMarkUploader::end(const std::string& esito) {
    // Closed and reset before the signal, so that a listener finds occupato() false and may start
    // the next upload.
    close();
    _sent_ms.reset();
    ultimo_esito = esito;
    log("fine: %s", esito);
    finito.emit(esito);
}
