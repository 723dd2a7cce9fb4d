// The read-only content of the game: folders, and packs mounted over them.
//
//     resources.open();                                    // once, at the start
//     resources.mount(user_data.absolute("packs/a.pck"));  // a ZIP file, whatever its name says
//     const std::optional<Bytes> model = resources.read("Assets/Models/Characters/warrior_m.glb");
//
// Of two files at the same path, the one that was mounted later counts. Paths can't lead out of what is mounted. Any
// thread may read at any time.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/bytes.h"

class Resources {  // there is one
public:
    Resources();
    void open();  // `resources` beside the program, and every --resources=DIR

    bool mount(const std::string& folder_or_pack);
    void unmount(const std::string& folder_or_pack);

    bool exists(const std::string& path) const;  // a file
    std::optional<Bytes> read(const std::string& path) const;
    std::string read_text(const std::string& path) const;              // empty where there is no file
    std::vector<std::string> files_in(const std::string& path) const;  // their names, sorted
    std::vector<std::string> folders_in(const std::string& path) const;
};

inline Resources resources;
