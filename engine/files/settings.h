// What the player has set: text files with sections, one file for each concern.
//
//     Settings settings("settings.cfg");  // in the user data; reads it
//     const double volume = settings.get("audio", "music_volume", 100.0);
//     settings.set("audio", "music_volume", 40.0);
//     settings.save();
//
// The file then holds:
//
//     [audio]
//     music_volume=40.0
//
// Values are written as in JSON: true, 3, 0.5, "text", ["a", "b"]; a Vec2 is [12.5, -3.0]. Everything else in the
// file stays as it was: other sections and values, those that we can't read, comments.
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/json.h"

class Settings {
public:
    explicit Settings(std::string path);  // one that is missing or damaged reads as empty

    template <class T> auto get(std::string_view section, std::string_view key, const T& fallback) const {
        return value(section, key).as(fallback);
    }
    Json value(std::string_view section, std::string_view key) const;  // of the kind that stands in the file

    void set(std::string_view section, std::string_view key, const Json& value);
    void remove_section(std::string_view section);

    // Both are safe from a crash of the program; `save` also waits for the disk. False: the old file is still there.
    bool save() const;
    bool save_unsynced() const;

    // Files that were damaged when this run read them, until they are saved again: their settings are the usual ones.
    static inline std::set<std::string> damaged;

private:
    std::string content() const;

    struct Line {
        std::string section;
        std::string key;  // empty: the line names the section, is a comment or something that we don't know
        std::string text;
        bool is(std::string_view in, std::string_view named) const { return section == in && key == named; }
    };
    std::string _path;
    std::vector<Line> _lines;
};
