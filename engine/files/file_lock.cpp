/*
 * Holds one open descriptor for each object and takes exclusive or shared flock locks on it, which
 * closing it in the destructor gives up.
 */
#include "engine/files/file_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

#include "engine/files/user_data.h"

FileLock::FileLock(std::string_view path)
    : _file(::open(user_data.absolute(path).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666)) {}

FileLock::~FileLock() {
    if (_file >= 0) ::close(_file);
}

// Where the system can't lock, nobody else can have it.
bool FileLock::take_alone() const { return flock(_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; }

void FileLock::wait_alone() const {
    while (flock(_file, LOCK_EX) != 0 && errno == EINTR) continue;
}

void FileLock::share() const {
    while (flock(_file, LOCK_SH) != 0 && errno == EINTR) continue;
}
