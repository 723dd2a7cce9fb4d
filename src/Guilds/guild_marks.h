// What one sees of the guilds: their names and marks, over the heads of their members and wherever else a packet names
// a guild by its number.
//
//     gc.guild_marks.nome(7)          // "Lupi"; empty: the server hasn't told it yet
//     gc.guild_marks.applica(actor);  // after news of its guild
//     gc.guild_marks.picture(7)       // its mark, for the interface
//
// The marks are fetched when somebody appears whose guild has none yet, but not all the time.
#pragma once

#include <optional>
#include <string>

#include "engine/core/signal.h"
#include "engine/scene/material_texture.h"
#include "engine/ui/picture.h"
#include "src/Guilds/mark_download.h"

class Actor;
class GameClient;
class GuildMarkUploader;

class GuildMarks : public Node {
public:
    explicit GuildMarks(GameClient& game_client);

    // ---- Names ----
    static constexpr const char* NO_NAME = "Noname";  // over the heads of its members, until the server tells it
    void registra_nome(u32 guild_id, const std::string& nome);
    std::string nome(u32 guild_id) const;

    // ---- Marks ----
    std::shared_ptr<MaterialTexture> stemma(u32 guild_id);  // null: it has none, or it hasn't come yet
    Picture picture(u32 guild_id);
    void avvia_download(bool forza = false);  // unless one runs, or the last one began less than three minutes ago
    bool scaricato = false;                   // one has come to its end
    Signal<> marks_changed;                   // whenever one does
    const MarkAtlas& atlas() const { return _atlas; }
    bool downloading() const { return _download.is_open(); }
    GuildMarkUploader& uploader;

    // ---- Over their heads ----
    void applica(Actor& actor);
    void aggiorna_tutti();  // everybody whom one sees

private:
    void show_new_marks();

    GameClient& gc;
    std::map<u32, std::string> _nomi_gilda;  // by number, for the whole run
    MarkAtlas _atlas;
    MarkDownload& _download;
    std::optional<i64> _last_download_ms;
    std::map<u16, std::shared_ptr<MaterialTexture>> _textures;  // by mark
    std::map<u16, Picture> _pictures;
};
