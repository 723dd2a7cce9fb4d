/*
 * Reads content through the engine's resources and turns what can't be read into an empty value.
 * read_json and load_image are built on the plain reads, so a missing file takes the same way out
 * in both. Nothing is kept here between calls, which is what lets load_images run load_image on
 * several threads at once.
 */
#include "src/Services/asset_io.h"

#include <algorithm>
#include <atomic>
#include <boost/algorithm/string/predicate.hpp>
#include <set>
#include <thread>

#include "engine/core/log.h"
#include "engine/data/image_files.h"
#include "engine/files/resources.h"
#include "engine/platform/platform.h"
#include "engine/text/lower_case.h"
#include "engine/ui/picture.h"

namespace {

// Packaged content may hold only such a companion where the file itself would be.
std::string without_companion_suffix(const std::string& name) {
    for (const std::string_view suffix : {".import", ".remap"})
        if (name.ends_with(suffix)) return name.substr(0, name.size() - suffix.size());
    return name;
}

// The extension is compared without its dot, so callers pass "png" and not ".png". Only what
// follows the last dot counts, and a name without a dot fits none.
bool has_extension(const std::string& name, const std::string& extension) {
    const size_t dot = name.rfind('.');
    return dot != name.npos && boost::iequals(name.substr(dot + 1), extension);
}

}  // namespace

std::string AssetIO::normal_path(std::string_view written) {
    std::string path = lower_case(written);
    std::ranges::replace(path, '\\', '/');
    return path;
}

bool AssetIO::exists(const std::string& path) { return resources.exists(path); }

std::vector<std::string> AssetIO::list_dir(const std::string& folder, const std::string& extension) {
    // A set, because "oak.png" and "oak.png.import" both come out as "oak.png" and must be listed
    // once. It also gives the sorted order.
    std::set<std::string> names;
    for (const std::string& file : resources.files_in(folder)) {
        const std::string name = without_companion_suffix(file);
        const bool wanted = extension.empty() || has_extension(name, extension);
        if (wanted && !name.ends_with(".uid")) names.insert(name);
    }
    return {names.begin(), names.end()};
}

std::vector<std::string> AssetIO::list_subdirs(const std::string& folder) {
    std::vector<std::string> names = resources.folders_in(folder);
    std::erase_if(names, [](const std::string& name) { return name.starts_with('.'); });
    return names;
}

std::string AssetIO::read_text(const std::string& path) { return exists(path) ? resources.read_text(path) : ""; }

Bytes AssetIO::read_bytes(const std::string& path) {
    return exists(path) ? resources.read(path).value_or(Bytes()) : Bytes();
}

Json AssetIO::read_json(const std::string& path) {
    if (!exists(path)) return {};
    const ParsedJson parsed = parse_json(read_text(path));
    // A damaged file is only logged; the caller gets whatever value the parser left.
    if (!parsed.error.empty())
        log_warning("[AssetIO] JSON non valido %s: %s (riga %d)", path, parsed.error, parsed.row);
    return parsed.value;
}

Image AssetIO::load_image(const std::string& path) {
    const Bytes file = read_bytes(path);
    return file.empty() ? Image() : decode_image(file);
}

Picture AssetIO::picture(const std::string& path) { return exists(path) ? Picture(path) : Picture(); }

std::vector<Image> AssetIO::load_images(const std::vector<std::string>& paths) {
    std::vector<Image> images(paths.size());
    // The shared counter hands each index to exactly one thread. So no two threads write the same
    // slot, and the images keep the order of the paths.
    std::atomic<size_t> next = 0;
    const auto load = [&] {
        for (size_t i; (i = next++) < paths.size();) images[i] = load_image(paths[i]);
    };
    std::vector<std::jthread> helpers;
    // The calling thread works too: 3 paths on 8 processors start 2 helpers.
    const size_t wanted = std::min(paths.size(), size_t(std::max(1, platform.processors)));
    for (size_t i = 1; i < wanted; ++i) helpers.emplace_back(load);
    load();
    // Clearing joins the threads. It must come before the return, which may move the images away
    // while a helper still writes to them.
    helpers.clear();
    return images;
}
