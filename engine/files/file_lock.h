// Keeps clients that share the player's data out of each other's way.
//
//     const FileLock downloads("pacchetti/download.lock");  // the file is made, and stays
//     if (!downloads.take_alone()) return;                  // another client is at it
//
// The lock ends with the object, and with the program however that ends.
#pragma once

#include <string_view>

class FileLock {
public:
    explicit FileLock(std::string_view path);
    ~FileLock();
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;

    bool take_alone() const;  // false: somebody else has it, alone or shared
    void wait_alone() const;  // for everybody else
    void share() const;       // waits for whoever has it alone

private:
    int _file;
};
