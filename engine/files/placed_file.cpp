/*
 * Reads and writes pieces of one file at given offsets, and digests a whole file on top of that.
 * The object owns its descriptor from constructor to destructor; pread and pwrite take the offset
 * with each call, so no shared file position has to be kept.
 */
#include "engine/files/placed_file.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>

#include "engine/data/cryptography.h"
#include "engine/files/user_data.h"

PlacedFile::PlacedFile(const std::string& path, bool make)
    : _file(::open(user_data.absolute(path).c_str(), O_CLOEXEC | (make ? O_RDWR | O_CREAT : O_RDONLY), 0666)) {}

PlacedFile::~PlacedFile() {
    if (is_open()) ::close(_file);
}

// pwrite may take less than it was given, so the rest goes on behind what was written; a signal in
// between only repeats the call.
bool PlacedFile::write(i64 offset, BytesView piece) const {
    while (!piece.empty()) {
        const ssize_t written = ::pwrite(_file, piece.data(), piece.size(), offset);
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        piece = piece.subspan(size_t(written));
        offset += written;
    }
    return true;
}

i64 PlacedFile::read(i64 offset, Bytes& piece) const {
    ssize_t count;
    do count = ::pread(_file, piece.data(), piece.size(), offset);
    while (count < 0 && errno == EINTR);
    return count;
}

bool PlacedFile::cut(i64 size) const { return ::ftruncate(_file, size) == 0; }
bool PlacedFile::sync() const { return ::fsync(_file) == 0; }

std::string sha256_of_file(const std::string& path, const std::function<bool(i64 done)>& go_on) {
    constexpr size_t STEP = 4 << 20;
    const PlacedFile file(path, false);
    if (!file.is_open()) return "";
    Sha256 digest;
    Bytes piece(STEP);
    for (i64 done = 0;;) {
        const i64 count = file.read(done, piece);
        if (count < 0) return "";
        // Only a count of 0 ends the file, as a read may come up short. With full reads, 10 MiB
        // come as 4, 4 and 2, then 0.
        if (count == 0) return digest.hex();
        digest.add(BytesView(piece).first(size_t(count)));
        done += count;
        if (go_on && !go_on(done)) return "";
    }
}
