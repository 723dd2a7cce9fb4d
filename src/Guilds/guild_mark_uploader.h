// Gives the server a guild's new mark or symbol, over a session of its own.
//
//     uploader.finito.connect(this, [](const std::string& esito) { ... });  // "INVIATO": it has all gone out
//     if (!uploader.avvia(GuildPicture::stemma, guild, pixels)) ...         // the log says why
//
// The server never says what becomes of it.
#pragma once

#include "engine/core/signal.h"
#include "src/Guilds/guild_pictures.h"
#include "src/Guilds/mark_session.h"

class GuildMarkUploader : public MarkSession {
public:
    explicit GuildMarkUploader(const NetworkManager& game_session);

    bool avvia(GuildPicture tipo, u32 guild_id, Bytes dati);
    bool occupato() const { return is_open(); }
    GuildPicture tipo() const { return _tipo; }  // of the last one

    // "INVIATO", or "INVIATO_E_CHIUSA" when the server hung up right after it. All others are failures:
    // "ERROR_CONNECT", "CHIUSA_DAL_SERVER" and "TIMEOUT".
    Signal<void(const std::string& esito)> finito;
    std::string ultimo_esito;

private:
    void begin() override;
    void receive(BytesView packet) override;
    void too_late() override { end("TIMEOUT"); }
    void lost() override;
    void update(double delta) override;
    void end(const std::string& esito);

    GuildPicture _tipo = GuildPicture::stemma;
    u32 _guild = 0;
    Bytes _data;                  // empty once it is on its way
    std::optional<i64> _sent_ms;  // since when nothing of it waits here
    bool _puzzled = false;        // the server has said something that nobody knows
};
