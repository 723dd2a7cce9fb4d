/*
 * Maps relative paths into the player's folder and does the file work there. open() sets that
 * folder, and until then absolute() answers with an empty path, which the other calls treat as a
 * file that isn't there. Writing goes through replace(): the content is put into a temporary file
 * beside the target, which then takes the target's name in one step. Damaged files are renamed,
 * not deleted, so their content can still be looked at.
 */
#include "engine/files/user_data.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "engine/core/log.h"
#include "engine/files/read_file.h"
#include "engine/files/time_in_name.h"
#include "engine/platform/platform.h"

namespace fs = std::filesystem;

namespace {

// Tells whether the name still leads to the opened file; it doesn't once somebody has renamed or
// deleted that file.
bool same_file(int file, const std::string& path) {
    struct stat opened, named;
    return fstat(file, &opened) == 0 && stat(path.c_str(), &named) == 0 && opened.st_ino == named.st_ino;
}

// Two threads, or two clients, may write the same file at the same time: the second waits for the first, and the
// name is free again by then. What a killed program left there is used again, so nothing piles up.
int open_temporary(const std::string& path) {
    for (;;) {
        // O_TRUNC would empty the file under a writer who still holds the lock, so replace() cuts
        // it after the lock is taken.
        const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0666);
        if (file < 0) return -1;
        flock(file, LOCK_EX);
        // While this one waited, the writer before may have renamed the file to its final name.
        // Writing to it now would change the finished file in place, so a new temporary is opened
        // instead.
        if (same_file(file, path)) return file;
        close(file);
    }
}

bool write_all(int file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = ::write(file, content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        content.remove_prefix(written);
    }
    return true;
}

// A new name is an entry in the folder, and syncing the file alone doesn't promise that the entry
// is on the disk.
void sync_folder(const fs::path& path) {
    const int folder = ::open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    fsync(folder);
    close(folder);
}

// The lock on the temporary file is held until close(), past the renaming or deleting. Whoever
// waits for it then finds that the name has moved on, and starts afresh.
bool replace(const std::string& path, std::string_view content, bool synced) {
    if (path.empty()) return false;
    std::error_code ignored;
    fs::create_directories(fs::path(path).parent_path(), ignored);
    const std::string temporary = path + ".tmp";
    const int file = open_temporary(temporary);
    // The file may hold the rest of a killed program's longer content, so it is emptied first. The
    // sync has to come before the renaming, or a power cut could leave the new name with
    // incomplete content.
    bool done = file >= 0 && ftruncate(file, 0) == 0 && write_all(file, content) && (!synced || fsync(file) == 0);
    done = done && std::rename(temporary.c_str(), path.c_str()) == 0;
    // Logged before unlink() and close(), which could change errno.
    if (!done) log_error("can't write %s: %s", path, std::strerror(errno));
    if (!done && file >= 0) unlink(temporary.c_str());
    if (file >= 0) close(file);
    if (done && synced) sync_folder(fs::path(path).parent_path());
    return done;
}

std::vector<std::string> names_in(const std::string& folder, bool of_folders) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error); !error && entry != fs::directory_iterator();
         entry.increment(error)) {
        std::error_code vanished;
        // An entry whose kind can't be found out, for example because it was just deleted, belongs
        // to neither list.
        if (entry->is_directory(vanished) == of_folders && !vanished) names.push_back(entry->path().filename());
    }
    std::ranges::sort(names);
    return names;
}

}  // namespace

void UserData::open(const std::string& program) {
    const std::string home = platform.environment("XDG_DATA_HOME");
    const fs::path data = home.empty() ? fs::path(platform.environment("HOME")) / ".local/share" : fs::path(home);
    std::error_code error;
    // Made absolute once, so a relative --user-data counts from where the program was started,
    // even if the working directory changes later.
    folder = fs::absolute(platform.argument("--user-data").value_or(data / program), error);
    fs::create_directories(folder, error);
    if (error) log_error("can't make %s: %s", folder, error.message());
}

std::string UserData::absolute(std::string_view path) const {
    if (folder.empty()) return "";  // nothing is kept by a program that hasn't opened it
    // Normalising resolves the dots first, so that only a path that really climbs is refused:
    // "a/../b" becomes "b" and passes, "a/../../b" becomes "../b" and doesn't. An empty path names
    // the folder itself.
    const fs::path inside = fs::path(path).lexically_normal();
    const bool climbs = !inside.empty() && *inside.begin() == "..";
    // An absolute path would replace the folder when the two are joined below, and a zero byte
    // would end the path early for the system.
    if (climbs || inside.is_absolute() || path.find('\0') != path.npos) {
        log_error("%s leads out of the user data", path);
        return "";
    }
    return fs::path(folder) / inside;
}

bool UserData::exists(std::string_view path) const {
    std::error_code error;
    return fs::exists(absolute(path), error);
}

i64 UserData::size(std::string_view path) const {
    std::error_code error;
    const std::uintmax_t size = fs::file_size(absolute(path), error);
    return error ? -1 : static_cast<i64>(size);
}

double UserData::changed_at(std::string_view path) const {
    struct stat facts;
    if (stat(absolute(path).c_str(), &facts) != 0) return 0;
    // Whole seconds plus nanoseconds, so 5 s and 500000000 ns give 5.5.
    return static_cast<double>(facts.st_mtim.tv_sec) + static_cast<double>(facts.st_mtim.tv_nsec) / 1e9;
}

std::vector<std::string> UserData::files_in(std::string_view path) const { return names_in(absolute(path), false); }
std::vector<std::string> UserData::folders_in(std::string_view path) const { return names_in(absolute(path), true); }

i64 UserData::free_space(std::string_view path) const {
    std::error_code error;
    const fs::space_info space = fs::space(absolute(path), error);
    // What is open to this user, which may be less than all that is free.
    return error ? -1 : static_cast<i64>(space.available);
}

// ---- Reading ----

std::optional<Bytes> UserData::read(std::string_view path) const { return read_file(absolute(path)); }

std::string UserData::read_text(std::string_view path) const {
    return std::string(as_text(read(path).value_or(Bytes())));
}

Json UserData::read_json(std::string_view path) const {
    // A file that isn't there yet is no damage, so it is answered before anything is parsed or set
    // aside.
    if (!exists(path)) return {};
    const std::optional<Bytes> content = read(path);
    const ParsedJson parsed = parse_json(as_text(content.value_or(Bytes())));
    // After this the name is free: the next call finds no file and gives null, without logging the
    // same damage again.
    if (!parsed.error.empty()) set_aside(path, fill_text("line %d: %s", parsed.row, parsed.error));
    return parsed.value;
}

// ---- Changing ----

bool UserData::write(std::string_view path, std::string_view content) const {
    return replace(absolute(path), content, true);
}

bool UserData::write_unsynced(std::string_view path, std::string_view content) const {
    return replace(absolute(path), content, false);
}

std::ofstream UserData::append(std::string_view path) const {
    const std::string file = absolute(path);
    std::error_code ignored;
    fs::create_directories(fs::path(file).parent_path(), ignored);
    return std::ofstream(file, std::ios::binary | std::ios::app);
}

bool UserData::make_folder(std::string_view path) const {
    std::error_code error;
    fs::create_directories(absolute(path), error);
    return !error;
}

bool UserData::rename(std::string_view from, std::string_view to) const {
    // A path that leads out becomes an empty one, which the system refuses, so the answer is
    // false.
    return std::rename(absolute(from).c_str(), absolute(to).c_str()) == 0;
}

bool UserData::remove(std::string_view path) const {
    std::error_code error;
    // Also false if there was nothing to delete.
    return fs::remove(absolute(path), error);
}

// The new name stays in the same folder, as in "settings.cfg.damaged2026-12-31T14.16.23". Both
// read_json() and Settings use this when they can't make sense of a file.
void UserData::set_aside(std::string_view path, std::string_view damage) const {
    const std::string kept = std::string(path) + ".damaged" + time_in_name(platform.unix_time());
    const bool moved = rename(path, kept);
    log_error("%s is damaged (%s) and %s", path, damage, moved ? "was kept as " + kept : "can't be moved");
}
