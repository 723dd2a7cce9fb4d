// The one door to the game's content. What is missing or damaged reads as empty; any thread may read at any time.
//
//     const Json maps = AssetIO::read_json("Assets/Data/map_index.json");
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/data/image.h"
#include "engine/files/json.h"

class Picture;

namespace AssetIO {

// Names of files within the content were written on other systems: "D:\Tree\Oak.SPT" is "d:/tree/oak.spt".
std::string normal_path(std::string_view written);

bool exists(const std::string& path);
// Names of files, sorted; with an extension ("png", in any case) only those.
std::vector<std::string> list_dir(const std::string& folder, const std::string& extension = "");
std::vector<std::string> list_subdirs(const std::string& folder);  // without hidden ones

std::string read_text(const std::string& path);
Bytes read_bytes(const std::string& path);
Json read_json(const std::string& path);
Image load_image(const std::string& path);
Picture picture(const std::string& path);                               // for the interface
std::vector<Image> load_images(const std::vector<std::string>& paths);  // side by side, on all processors

}  // namespace AssetIO
