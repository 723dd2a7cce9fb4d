// A file of the player's data that is read and written at any place, such as a download that comes in pieces.
//
//     PlacedFile file("pacchetti/map_a1_0123456789abcdef.part");  // made if it isn't there
//     if (!file.write(offset, piece)) return "the disk is full";
#pragma once

#include <functional>
#include <string>

#include "engine/core/bytes.h"

class PlacedFile {
public:
    explicit PlacedFile(const std::string& path, bool make = true);
    ~PlacedFile();
    PlacedFile(const PlacedFile&) = delete;
    PlacedFile& operator=(const PlacedFile&) = delete;

    bool is_open() const { return _file >= 0; }
    bool write(i64 offset, BytesView piece) const;
    i64 read(i64 offset, Bytes& piece) const;  // as much as it has room for; -1: it can't be read
    bool cut(i64 size) const;
    bool sync() const;  // waits until the disk has it

private:
    int _file;
};

// The SHA-256 digest of a file, as hexadecimal text in lower case. Empty if it can't be read, or if `go_on`, which
// hears how many bytes are done, answers false.
std::string sha256_of_file(const std::string& path, const std::function<bool(i64 done)>& go_on = {});
