/*
 * Reads the build settings from a JSON file and puts them in force as a whole.
 * load_build_settings() fills a fresh record, whose own values stand in for what the file leaves
 * out, and replaces the global one only at the very end; on any refusal it logs the reason, gives
 * false and leaves the former settings as they were. Keys and the sequence table come as
 * hexadecimal text and must have their exact length.
 */
#include "src/Network/build_settings.h"

#include <cstring>
#include <filesystem>

#include "engine/core/log.h"
#include "engine/data/text_forms.h"
#include "engine/files/json.h"
#include "engine/files/read_file.h"
#include "engine/text/trim.h"

namespace {

// Hexadecimal text of exactly so many bytes; without any, the one that is there stays.
bool read_bytes(std::string_view text, size_t size, Bytes& bytes) {
    if (text.empty()) return true;
    const std::optional<Bytes> read = from_hex(trimmed(text));
    if (!read || read->size() != size) return false;
    bytes = *read;
    return true;
}

bool read_key(const std::string& text, TeaEncryption::Key& key) {
    Bytes bytes(sizeof key);
    // The present key goes in first, so that an empty text, which read_bytes() accepts, gives the
    // same key back.
    std::memcpy(bytes.data(), key.data(), sizeof key);
    if (!read_bytes(text, sizeof key, bytes)) return false;
    std::memcpy(key.data(), bytes.data(), sizeof key);
    return true;
}

}  // namespace

// Any bytes serve, as long as both sides have the same.
Bytes BuildSettings::practice_sequence_table() {
    Bytes table(SEQUENCE_SIZE);
    u32 state = 1;
    for (u8& byte : table) {
        // The multiplication wraps at 32 bits, and the fixed start gives the same table on each
        // run. The first state is 1015568748, and its top byte is 60. The top byte is taken
        // because the low bits of such a sequence repeat after a short while.
        state = state * 1664525 + 1013904223;
        byte = static_cast<u8>(state >> 24);
    }
    return table;
}

bool load_build_settings(const std::string& path) {
    const auto refuse = [&path](const std::string& why) {
        log_error("%s: %s", path, why);
        return false;
    };
    const std::optional<Bytes> file = read_file(path);
    if (!file) return refuse("can't be read");
    const ParsedJson parsed = parse_json(as_text(*file));
    if (!parsed.error.empty()) return refuse(fill_text("line %d: %s", parsed.row, parsed.error));
    const Json& json = parsed.value;

    BuildSettings read;
    read.server_produzione = json.get("server_produzione", read.server_produzione);
    read.server_test = json.get("server_test", read.server_test);
    read.auth_port = json.get("auth_port", read.auth_port);
    read.game_port = json.get("game_port", read.game_port);
    if (!read_key(json.get("default_key", ""), read.default_key)) return refuse("default_key isn't 16 bytes");
    if (!read_key(json.get("derivation_key", ""), read.derivation_key)) return refuse("derivation_key isn't 16 bytes");

    if (const std::string name = json.get("sequence_table", ""); !name.empty()) {
        // The name is taken relative to the folder of the settings file, not to the working
        // directory.
        const std::optional<Bytes> table = read_file(std::filesystem::path(path).parent_path() / name);
        if (!table || !read_bytes(as_text(*table), BuildSettings::SEQUENCE_SIZE, read.sequence_table))
            return refuse(name + " doesn't hold the 32768 bytes of the sequence table");
    }
    const Json version = json["client_version"];
    // Each number falls back by itself, so a partly given version keeps the rest of the built-in
    // one.
    for (size_t i = 0; i < read.client_version.size(); ++i)
        read.client_version[i] = version[i].as(read.client_version[i]);

    read.storage_password = json.get("storage_password", read.storage_password);

    const Json whitelist = json["whitelist"];
    read.whitelist.host = whitelist.get("host", "");
    read.whitelist.origin = whitelist.get("origin", "");
    // read_bytes() is content with an empty text, so the key must be tested for emptiness too.
    const bool has_key = read_bytes(whitelist.get("key", ""), 32, read.whitelist.key) && !read.whitelist.key.empty();
    // The key is demanded only with a host; without one the settings load without it.
    if (!read.whitelist.host.empty() && !has_key) return refuse("the whitelist's key isn't 32 bytes");
    read.packages.url = json["packages"].get("url", "");
    read.packages.app_page = json["packages"].get("app_page", "");
    read.reports.url = json["reports"].get("url", "");
    // Only here, past the last refusal, do the new settings take effect.
    build_settings = read;
    return true;
}
