/*
 * Keeps the names of guilds and the marks of the downloaded atlas, and puts both on the players.
 * stemma() and picture() build an image when it is first asked for and keep it by the number of
 * the mark. A player whose guild has no mark makes applica() ask for a download, which
 * avvia_download() allows only now and then. When one is complete, show_new_marks() empties both
 * stores, refreshes the players and tells the others by marks_changed.
 */
#include "src/Guilds/guild_marks.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/platform/platform.h"
#include "src/Client/game_client.h"
#include "src/Guilds/guild_mark_uploader.h"
#include "src/Network/network_manager.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

GuildMarks::GuildMarks(GameClient& game_client)
    : Node("GuildMarks"),
      uploader(add<GuildMarkUploader>(game_client.network_manager)),
      gc(game_client),
      _download(add<MarkDownload>(game_client.network_manager, _atlas)) {
    _download.completed.connect(this, &GuildMarks::show_new_marks);
    uploader.finito.connect(this, [this](const std::string& esito) {
        // Both outcomes that begin with this word mean that the mark has gone out. The download is
        // forced, or the usual wait could hold back the new mark.
        if (uploader.tipo() == GuildPicture::stemma && esito.starts_with("INVIATO")) avvia_download(true);
    });
}

// ---- Names ----

void GuildMarks::registra_nome(u32 guild_id, const std::string& nome) {
    if (guild_id != 0 && !nome.empty()) _nomi_gilda[guild_id] = nome;
}

std::string GuildMarks::nome(u32 guild_id) const { return value_in(_nomi_gilda, guild_id); }

// ---- Marks ----

std::shared_ptr<MaterialTexture> GuildMarks::stemma(u32 guild_id) {
    const u16* mark = find_in(_atlas.marks, guild_id);
    if (!mark) return nullptr;
    // Guilds with the same mark number share one texture. An empty image isn't stored, so it is
    // looked for again next time.
    if (const auto* known = find_in(_textures, *mark)) return *known;
    const Image image = _atlas.mark_of(guild_id);
    if (image.empty()) return nullptr;
    constexpr TextureLook LOOK = {.srgb = true, .mipmaps = true};
    return _textures[*mark] = std::make_shared<MaterialTexture>(image, LOOK);
}

// Works like stemma(), with a store of its own, but gives an empty Picture where that gives null.
Picture GuildMarks::picture(u32 guild_id) {
    const u16* mark = find_in(_atlas.marks, guild_id);
    if (!mark) return {};
    if (const Picture* known = find_in(_pictures, *mark)) return *known;
    const Image image = _atlas.mark_of(guild_id);
    return image.empty() ? Picture() : _pictures[*mark] = Picture(image);
}

void GuildMarks::avvia_download(bool forza) {
    constexpr i64 INTERVALLO_DOWNLOAD_MS = 180'000;
    const i64 now_ms = platform.milliseconds();
    if (downloading()) return;
    // After a start at minute 0, a call at minute 2 does nothing and one at minute 3 starts again.
    // `forza` skips this wait, but not a download that is still running.
    if (!forza && _last_download_ms && now_ms - *_last_download_ms < INTERVALLO_DOWNLOAD_MS) return;
    _last_download_ms = now_ms;  // also if it fails: nobody is asked without end
    _download.start();
}

void GuildMarks::show_new_marks() {
    // Must come before stemma() is called below: the same number may now stand for another image,
    // and the old one would be found.
    _textures.clear();
    _pictures.clear();
    // Counting this way also builds the texture of each mark in the index.
    const auto has_mark = [this](const auto& entry) { return stemma(entry.first) != nullptr; };
    const auto shown = std::ranges::count_if(_atlas.marks, has_mark);
    scaricato = true;
    log_line(
        "[GuildMarks] download finito: %d stemmi nell'indice, %d con immagine, %d blocchi",
        _atlas.marks.size(),
        shown,
        _download.blocks()
    );
    aggiorna_tutti();
    marks_changed.emit();
}

// ---- Over their heads ----

// Monsters and merchants have the same packets, but no guild.
void GuildMarks::applica(Actor& actor) {
    if (!actor.is_player()) return;
    const u32 guild = u32(actor.stato_pc.guild.value_or(0));
    const std::string known = nome(guild);
    actor.set_guild(int(guild), known.empty() ? NO_NAME : known);
    const auto mark = guild ? stemma(guild) : nullptr;
    // Set even when it is null, so that an actor doesn't keep the mark of an earlier guild.
    actor.set_guild_mark(mark);
    // This also runs right after a download, through aggiorna_tutti(). Only the wait in
    // avvia_download() keeps a guild without a mark from starting the next one at once.
    if (guild && !mark) avvia_download();
}

void GuildMarks::aggiorna_tutti() {
    if (!gc.world_manager) return;
    for (Entity* actor : gc.world_manager->entities())
        if (actor->stato_pc.guild.value_or(0)) applica(*actor);
    if (Player* own = gc.player(); own && own->stato_pc.guild.value_or(0)) applica(*own);
}
