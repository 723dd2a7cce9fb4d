/*
 * Serves game content through PhysicsFS, which searches the mounted folders and packs as one tree.
 * The constructor has to initialise the library before anything is mounted; open() then mounts the
 * standard folder and those from the command line. Reading goes through content_of(), while
 * exists() and the listings rest on kind_of(), which also decides what a symbolic link counts as.
 */
#include "engine/files/resources.h"

#include <physfs.h>

#include <algorithm>
#include <filesystem>
#include <memory>

#include "engine/core/log.h"
#include "engine/platform/platform.h"

namespace {

const char* last_error() { return PHYSFS_getErrorByCode(PHYSFS_getLastErrorCode()); }

// The content of a file as `Content`, which is Bytes or std::string.
template <class Content> std::optional<Content> content_of(const std::string& path) {
    const std::unique_ptr<PHYSFS_File, decltype(&PHYSFS_close)> file(PHYSFS_openRead(path.c_str()), PHYSFS_close);
    if (!file) return {};
    // A damaged pack may claim any size, so memory is taken in steps, as long as something really comes.
    constexpr i64 STEP = 64 << 20;
    const i64 size = PHYSFS_fileLength(file.get());
    Content content;
    // A file of 150 MiB is read in steps of 64, 64 and 22. A size of 0, or the -1 that PhysicsFS
    // gives for an unknown length, skips the loop and yields empty content, which is not the same
    // as no content.
    for (i64 known = 0; known < size;) {
        const i64 wanted = std::min(size - known, STEP);
        content.resize(known + wanted);
        // A short read counts as failure: what came so far is dropped, so nobody gets half a file.
        if (PHYSFS_readBytes(file.get(), content.data() + known, wanted) != wanted) {
            log_error("can't read %s: %s", path, last_error());
            return {};
        }
        known += wanted;
    }
    return content;
}

enum class Kind { none, file, folder };

Kind kind_of(const std::string& path) {
    PHYSFS_Stat facts;
    if (!PHYSFS_stat(path.c_str(), &facts)) return Kind::none;
    // PhysicsFS reports the link itself, not what it leads to. The path is therefore rebuilt from
    // the folder where the link was found, and the file system is asked, which follows it. A link
    // that leads nowhere counts as a file here, and fails when it is read.
    if (facts.filetype == PHYSFS_FILETYPE_SYMLINK) {
        std::error_code error;
        const std::string target = std::string(PHYSFS_getRealDir(path.c_str())) + "/" + path;
        return std::filesystem::is_directory(target, error) ? Kind::folder : Kind::file;
    }
    return facts.filetype == PHYSFS_FILETYPE_DIRECTORY ? Kind::folder : Kind::file;
}

std::vector<std::string> names_in(const std::string& folder, Kind wanted) {
    const std::unique_ptr<char*, decltype(&PHYSFS_freeList)> found(
        PHYSFS_enumerateFiles(folder.c_str()),
        PHYSFS_freeList
    );
    std::vector<std::string> names;
    // The list ends with a null pointer, and is itself null if PhysicsFS couldn't make it.
    for (char** name = found.get(); name && *name; ++name)
        if (kind_of(folder + "/" + *name) == wanted) names.emplace_back(*name);
    std::ranges::sort(names);
    return names;
}

}  // namespace

Resources::Resources() {
    PHYSFS_init(nullptr);
    PHYSFS_permitSymbolicLinks(1);  // big content often lies on another disk
}

void Resources::open() {
    // A program that was built in a folder of its sources finds them some floors up.
    std::filesystem::path floor = PHYSFS_getBaseDir();
    // Looks beside the program and on the three floors above. If none has the folder, the fourth
    // floor up is mounted untested, and mount() logs it if that fails.
    for (int up = 0; up < 4 && !std::filesystem::is_directory(floor / "resources"); ++up) floor /= "..";
    mount(floor / "resources");
    constexpr std::string_view OPTION = "--resources=";
    // These come after the standard folder and in the order of the command line, so the last one
    // wins.
    for (const std::string& argument : platform.arguments)
        if (argument.starts_with(OPTION)) mount(argument.substr(OPTION.size()));
}

bool Resources::mount(const std::string& folder_or_pack) {
    // Once more: it comes to the top.
    if (PHYSFS_getMountPoint(folder_or_pack.c_str())) PHYSFS_unmount(folder_or_pack.c_str());
    // The false puts it at the front of the search path, which is why the later mount counts.
    if (PHYSFS_mount(folder_or_pack.c_str(), nullptr, false)) return true;
    log_error("can't mount %s: %s", folder_or_pack, last_error());
    return false;
}

void Resources::unmount(const std::string& folder_or_pack) { PHYSFS_unmount(folder_or_pack.c_str()); }

bool Resources::exists(const std::string& path) const { return kind_of(path) == Kind::file; }
std::optional<Bytes> Resources::read(const std::string& path) const { return content_of<Bytes>(path); }
std::string Resources::read_text(const std::string& path) const {
    return content_of<std::string>(path).value_or(std::string());
}
std::vector<std::string> Resources::files_in(const std::string& path) const { return names_in(path, Kind::file); }
std::vector<std::string> Resources::folders_in(const std::string& path) const { return names_in(path, Kind::folder); }
