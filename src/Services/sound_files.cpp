/*
 * Finds sounds by their old paths: the path is normalised, looked up in the index, and the file it
 * names is read and kept.
 */
#include "src/Services/sound_files.h"

#include <boost/algorithm/string/replace.hpp>

#include "engine/core/log.h"
#include "engine/text/trim.h"
#include "src/Services/asset_io.h"

void SoundFiles::read_index() { _index = AssetIO::read_json("Assets/Audio/indice_audio.json"); }

SoundRef SoundFiles::find(const std::string& path) {
    const std::string key = normalizza(path);
    if (key.empty()) return nullptr;
    const std::string file = _index.get(key, "");
    // The entry is made before anything is read, so a failure stays behind as null and isn't tried
    // or logged again. Several paths with the same file share one sound.
    const auto [known, is_new] = _known.try_emplace(file.empty() ? key : file);
    SoundRef& sound = known->second;
    if (!is_new) return sound;
    if (file.empty()) {
        log_line("[AudioManager] file sonoro non trovato nel pack: %s", key);
        return nullptr;
    }
    sound = read_sound(file, AssetIO::read_bytes(file));
    if (!sound) log_line("[AudioManager] file sonoro non leggibile: %s", file);
    return sound;
}

// Replacing is repeated because one pass turns "////" only into "//".
std::string SoundFiles::normalizza(const std::string& path) {
    std::string normal = AssetIO::normal_path(trimmed(path));
    if (normal.starts_with("d:/")) normal.erase(0, 3);
    while (normal.find("//") != normal.npos) boost::replace_all(normal, "//", "/");
    return normal;
}
