// The folder that belongs to the player: settings, records, logs, downloads.
//
//     user_data.open("quenmar-world");  // once, at the start
//     user_data.write("lastrun.json", record.to_text());
//     const Json record = user_data.read_json("lastrun.json");
//
// Paths count from that folder. One that leads out of it names nothing: there is no such file, and none is made.
// Any thread may ask for anything here.
#pragma once

#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/files/json.h"

class UserData {
public:
    std::string folder;
    void open(const std::string& program);  // where the desktop keeps a program's data, or --user-data=DIR

    std::string absolute(std::string_view path) const;  // empty for a path that leads out
    bool exists(std::string_view path) const;
    i64 size(std::string_view path) const;                           // of a file; -1: there is none
    double changed_at(std::string_view path) const;                  // in seconds since 1970; 0: there is no such file
    std::vector<std::string> files_in(std::string_view path) const;  // their names, sorted
    std::vector<std::string> folders_in(std::string_view path) const;
    i64 free_space(std::string_view path) const;  // where that folder lies; -1: not known

    std::optional<Bytes> read(std::string_view path) const;
    std::string read_text(std::string_view path) const;  // empty where there is no file
    Json read_json(std::string_view path) const;         // null where there is none; a damaged one is set aside

    // These make the folders on the way, and tell whether it worked.
    //
    // Whoever reads the file finds the old content or the new one, never a part, whenever the program ends. `write`
    // also waits for the disk, so that a power cut undoes nothing; `write_unsynced` is for what is written all the
    // time and soon outdated.
    bool write(std::string_view path, std::string_view content) const;
    bool write_unsynced(std::string_view path, std::string_view content) const;
    std::ofstream append(std::string_view path) const;  // lines are safe from a crash once they are flushed
    bool make_folder(std::string_view path) const;

    bool rename(std::string_view from, std::string_view to) const;
    bool remove(std::string_view path) const;
    void set_aside(std::string_view path, std::string_view damage) const;  // makes room, but keeps and logs it
};

inline UserData user_data;
