// The folder that the maker fills. Whatever goes wrong with a file ends the program, with a line that names it.
//
//     ContentFolder content(path);
//     content.put_json("Assets/Data/map_index.json", index);
#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/core/bytes.h"
#include "engine/files/json.h"

namespace practice {

// What the one who wrote the maker's input has to mend.
struct Mistake : std::runtime_error {
    using runtime_error::runtime_error;
};

class ContentFolder {
public:
    explicit ContentFolder(std::filesystem::path path) : _path(std::move(path)) {}

    void put(const std::string& path, BytesView content) const;
    void put(const std::string& path, std::string_view content) const { put(path, as_bytes(content)); }
    void put_json(const std::string& path, const Json& content) const { put(path, content.to_text()); }
    void add_all_of(const std::filesystem::path& folder) const;  // in place of what has the same name

private:
    std::filesystem::path _path;
};

Bytes read_needed_file(const std::filesystem::path& path);  // a Mistake if it isn't there
Json read_json_file(const std::filesystem::path& path);

}  // namespace practice
