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
// What can't be written, on a full disk or for lack of rights, holds until the program ends: whoever reads the file
// gets it. trouble() says so, for the player.
//
// Values are written as in JSON: true, 3, 0.5, "text", ["a", "b"]; a Vec2 is [12.5, -3.0]. Everything else in the
// file stays as it was: other sections and values, those that we can't read, comments, and whatever somebody else has
// saved since we read it, such as a second client.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/json.h"
#include "engine/files/user_data.h"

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
    bool save() { return save_by(&UserData::write); }
    bool save_unsynced() { return save_by(&UserData::write_unsynced); }

    enum class Trouble { none, was_damaged, cant_be_saved };  // damaged when this run read it, and not saved since
    Trouble trouble() const;

private:
    struct Line {
        std::string section;
        std::string key;  // empty: the line names the section, is a comment or something that we don't know
        std::string text;
        bool is(std::string_view in, std::string_view named) const { return section == in && key == named; }
    };
    using Lines = std::vector<Line>;
    using Changes = std::vector<Line>;  // as they will stand there; without a key, the whole section goes

    std::optional<Lines> read() const;  // nothing: there is no such file, or it is damaged and has been set aside
    static void make(const Line& change, Lines& lines);
    static void add(const Line& change, Changes& changes);
    void change(const Line& change);
    bool save_by(bool (UserData::*write)(std::string_view path, std::string_view content) const);

    std::string _path;
    Lines _lines;
    Changes _changes;  // since it was saved

    std::string place() const { return user_data.folder + "/" + _path; }
    static inline std::set<std::string> _damaged;
    static inline std::map<std::string, Changes> _unsaved;  // that couldn't be
};
