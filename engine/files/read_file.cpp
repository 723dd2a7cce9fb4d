#include "engine/files/read_file.h"

#include <array>
#include <fstream>

// Part by part: a pipe doesn't know how long it is, and another file may come to that name meanwhile.
std::optional<Bytes> read_file(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return {};
    Bytes content;
    std::error_code unknown;
    if (const auto size = std::filesystem::file_size(path, unknown); !unknown) content.reserve(size);
    std::array<char, 65536> part;
    do {
        file.read(part.data(), part.size());
        content.insert(content.end(), part.begin(), part.begin() + file.gcount());
    } while (file);
    if (file.bad()) return {};
    return content;
}
