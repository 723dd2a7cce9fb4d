/*
 * Takes a picture from the player's choice to the uploader. choose_guild_picture checks level and
 * permission, then opens the system's file chooser on mobile or else the game's own list of files.
 * Both ways lead to carica_immagine_file, which reads, decodes, checks and encodes the file, and
 * carica adds the guild's number and hands the bytes on. A failure comes back as the key of a
 * text, success as an empty string.
 */
#include "src/Guilds/guild_picture_upload.h"

#include "engine/data/image_files.h"
#include "engine/files/read_file.h"
#include "engine/platform/platform.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/made_windows.h"
#include "src/Guilds/guild_mark_uploader.h"
#include "src/Guilds/guild_marks.h"
#include "src/Network/guild_comandi.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Social/mark_list_window.h"

namespace {

Bytes chosen_file(const std::string& path) {
    const std::optional<Bytes> file = read_file(path);
    if (!file) log_line("[GuildUI] file non letto: %s (%s)", path, std::generic_category().message(errno));
    // An unreadable file goes on as no bytes at all; only the log tells it apart from an empty
    // one.
    return file.value_or(Bytes());
}

// Looks only at the start-of-image marker, FF D8; what follows may still be damaged.
bool is_jpeg(BytesView file) { return file.size() > 1 && file[0] == 255 && file[1] == 216; }

// True: he chooses there now.
bool ask_the_system(GameClient& gc, GuildPicture tipo, const std::string& title) {
    if (!platform.mobile || !platform.choose_file) return false;
    // The answer may come long after this function has returned, so the callback holds a Ref and
    // tests it before use.
    const auto upload = [client = Ref(gc), tipo](const std::string& path) {
        if (client) carica_immagine_file(*client, tipo, path, true);
    };
    constexpr auto PICTURES = "*.png, *.jpg, *.jpeg, *.bmp, *.webp, *.tga ; Immagini";
    const std::string problem = platform.choose_file(title, PICTURES, upload);
    if (!problem.empty()) log_line("[GuildUI] selettore di sistema non aperto: %s", problem);
    // False when the chooser didn't open: choose_guild_picture then falls back to the game's own
    // window.
    return problem.empty();
}

}  // namespace

void choose_guild_picture(GameClient& gc, GuildPicture tipo) {
    constexpr int GUILD_MARK_MIN_LEVEL = 3;
    const bool mark = tipo == GuildPicture::stemma;
    if (mark && gc.guild->info.level < GUILD_MARK_MIN_LEVEL)
        return void(tell(gc, testo("GUILD_MARK_NOT_ENOUGH_LEVEL")));
    if (!gc.guild.ho_permesso(GuildComandi::AUTH_NOTICE)) return void(tell(gc, testo("GUILD_NO_NOTICE_PERMISSION")));
    const std::string title = mark ? interfaccia("MARKLIST_TITLE") : testo("SYMBOLLIST_TITLE");
    if (!ask_the_system(gc, tipo, title)) window(gc, gc.mark_list_ui).open(tipo, title);
}

std::string carica_immagine_file(GameClient& gc, GuildPicture tipo, const std::string& percorso, bool fit) {
    const bool mark = tipo == GuildPicture::stemma;
    const char* kind = mark ? "stemma" : "bandiera";
    const Bytes file = chosen_file(percorso);
    Image image = decode_image(file);
    if (fit) image = adatta(image, tipo);

    Bytes data;
    std::string reason = controlla(image, tipo);
    if (reason.empty()) {
        // A JPEG that already has the right size goes out untouched, as encoding it again would
        // cost quality. After fitting, the file no longer matches the image and has to be encoded.
        const bool as_it_is = !mark && !fit && is_jpeg(file);
        data = mark ? stemma_bgra(image) : as_it_is ? file : bandiera_jpg(image);
        // Concerns symbols: a file sent as it is may have any length, while a mark is always 16 *
        // 12 * 4 = 768 bytes.
        if (data.size() > SYMBOL_MAX) reason = "GUILDMARK_UPLOADER_ERROR_FILE_FORMAT";
    }
    if (!reason.empty()) {
        log_line("[GuildUI] %s %s: %s", kind, percorso, reason);
        tell(gc, testo(reason));
        return reason;
    }
    log_line("[GuildUI] %s %s: %dx%d -> %d byte", kind, percorso, image.width, image.height, data.size());
    return carica(gc, tipo, std::move(data));
}

std::string carica(GameClient& gc, GuildPicture tipo, Bytes dati) {
    const u32 guild = gc.guild->info.guild_id;
    if (guild == 0) {
        tell(gc, testo("UPLOAD_MARK_UPLOAD_NEED_RECONNECT"));
        return "UPLOAD_MARK_UPLOAD_NEED_RECONNECT";
    }
    return gc.guild_marks.uploader.avvia(tipo, guild, std::move(dati)) ? "" : "ERROR_CONNECT";
}

// ---- His files ----

void MarkListWindow::wire(GameClient& gc) {
    chosen.connect(&gc, [&gc](GuildPicture tipo, const std::string& path) {
        carica_immagine_file(gc, tipo, path, false);
    });
}
