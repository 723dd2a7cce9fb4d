/*
 * Writes a table of default settings to an ini file and reads them back under the flat names that
 * callers use. Saving and loading walk the same table, so a row added there takes part in both
 * without further change.
 */
#include "src/Network/config.h"

#include <vector>

#include "engine/files/settings.h"
#include "engine/files/user_data.h"

namespace {

constexpr const char* FILE_NAME = "config.ini";

struct Entry {
    const char* section;
    const char* key;
    const char* loaded_as;
    Json value;
};

// Built anew at each call, so the server address is read from build_settings at that moment, not
// at program start.
std::vector<Entry> entries() {
    return {
        {"display", "width", "window_width", Config::DEFAULT_WINDOW_WIDTH},
        {"display", "height", "window_height", Config::DEFAULT_WINDOW_HEIGHT},
        {"display", "fullscreen", "fullscreen", false},
        {"network", "server", "server", Config::SERVER_ADDRESS()},
        {"network", "port", "port", Config::SERVER_PORT},
        {"debug", "network", "debug_network", Config::DEBUG_NETWORK},
        {"debug", "packets", "debug_packets", Config::DEBUG_PACKETS},
    };
}

}  // namespace

void Config::save_config() {
    user_data.remove(FILE_NAME);
    Settings file(FILE_NAME);
    for (const Entry& entry : entries()) file.set(entry.section, entry.key, entry.value);
    file.save();
}

Json Config::load_config() {
    Json config = Json::object();
    // Without a file the object stays empty; the defaults below fill in only for entries that an
    // existing file lacks.
    if (!user_data.exists(FILE_NAME)) return config;
    const Settings file(FILE_NAME);
    for (const Entry& entry : entries()) {
        const Json found = file.value(entry.section, entry.key);
        // With a file that holds no display height, for example, window_height becomes 720.
        config.set(entry.loaded_as, found.is_null() ? entry.value : found);
    }
    return config;
}
