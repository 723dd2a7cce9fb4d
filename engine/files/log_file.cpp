/*
 * Starts a fresh log for each run and returns the watch that fills it. The log that lies at the
 * path is first renamed by the time of its last change, then the surplus of dated logs is deleted,
 * and only then is the path opened, so the order of these steps matters. The watch's function
 * shares ownership of the descriptor, which is closed when the last copy of that function is gone.
 */
#include "engine/files/log_file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <vector>

#include "engine/files/time_in_name.h"

namespace fs = std::filesystem;

namespace {

constexpr size_t OLD_LOGS = 5;

void keep_previous(const fs::path& log) {
    struct stat facts;
    if (stat(log.c_str(), &facts) != 0) return;
    const std::string time = time_in_name(static_cast<double>(facts.st_mtime));
    std::error_code error;
    fs::rename(log, log.parent_path() / (log.stem().string() + time + log.extension().string()), error);
}

void remove_oldest(const fs::path& log) {
    const std::string stem = log.stem();
    std::vector<fs::path> old;
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(log.parent_path(), error)) {
        const std::string name = entry.path().filename();
        // For a name that equals the stem, the index meets the closing zero of the string, which
        // is no digit.
        const bool dated = name.starts_with(stem) && std::isdigit(static_cast<unsigned char>(name[stem.size()]));
        if (dated && entry.path().extension() == log.extension()) old.push_back(entry.path());
    }
    // Newest first, since the dates sort as text: of seven dated logs, those at 5 and 6 are
    // deleted.
    std::ranges::sort(old, std::greater());
    for (size_t i = OLD_LOGS; i < old.size(); ++i) fs::remove(old[i], error);
}

}  // namespace

LogWatch log_to_file(const std::string& path) {
    std::error_code ignored;
    fs::create_directories(fs::path(path).parent_path(), ignored);
    keep_previous(path);
    remove_oldest(path);

    // Where the renaming failed, O_APPEND lets the new run continue the old log instead of
    // overwriting it.
    const int opened = open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0666);
    if (opened < 0) {
        log_error("can't write the log %s: %s", path, std::strerror(errno));
        return nullptr;
    }
    const std::shared_ptr<const int> file(new int(opened), [](const int* file) {
        close(*file);
        delete file;
    });
    // One write for each entry: whole lines from every thread without a lock, and a crash loses none.
    return watch_log([file](const LogEntry& entry) {
        const std::string lines = line_of(entry) + "\n" + entry.backtrace;
        [[maybe_unused]] const ssize_t written = write(*file, lines.data(), lines.size());
    });
}
