// A whole file from anywhere, such as one that the player names. UserData knows his own data, Resources the content.
//
//     const std::optional<Bytes> picture = read_file(path);
#pragma once

#include <filesystem>
#include <optional>

#include "engine/core/bytes.h"

std::optional<Bytes> read_file(const std::filesystem::path& path);  // nothing: it can't be read, or is a folder
