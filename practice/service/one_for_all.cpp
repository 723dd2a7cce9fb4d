#include "practice/service/one_for_all.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>

#include "engine/files/json.h"

namespace practice {

int OneForAll::open_file(const char* name, int flags) const {
    const int file = open((_folder + "/" + name).c_str(), O_RDWR | O_CREAT | O_CLOEXEC | flags, 0600);
    if (file < 0) log_error("[practice] can't write %s/%s", _folder, name);
    return file;
}

std::optional<int> OneForAll::begin() {
    _service = open_file("service");
    _players = open_file("players");
    const int log = open_file("service.log", O_APPEND);
    if (_service < 0 || _players < 0 || log < 0) return 1;
    if (flock(_service, LOCK_EX | LOCK_NB) != 0) return flock(_service, LOCK_SH) == 0 ? 0 : 1;

    int word[2];
    if (pipe2(word, O_CLOEXEC) != 0) return 1;
    const pid_t child = fork();
    if (child != 0) {
        close(word[1]);
        char heard = 0;
        return child > 0 && read(word[0], &heard, 1) == 1 ? 0 : 1;  // it says nothing if it fails
    }
    setsid();  // whoever came first may close his terminal, and the others play on
    _caller = word[1];
    if (ftruncate(log, 0) != 0) return 1;
    for (const int stream : {STDOUT_FILENO, STDERR_FILENO}) dup2(log, stream);
    return {};
}

void OneForAll::listens(const PracticeService& service) {
    const Json ports = {{"auth_port", service.auth_port()}, {"game_port", service.maps().front()->door.port()}};
    std::ofstream(_folder + "/server.json") << ports.to_text();
    flock(_service, LOCK_SH);
    if (write(_caller, "!", 1) != 1) log_error("[practice] nobody has waited for it");
    close(_caller);
}

// Whoever comes in this very moment waits for the lock until this service is gone, and starts another one.
bool OneForAll::is_over(const PracticeService& service) const {
    if (flock(_players, LOCK_EX | LOCK_NB) != 0) return false;
    const auto is_guest = [](const Line* line) { return !line->account || !line->account->kind->neighbour; };
    if (std::ranges::none_of(service.children<Line>(), is_guest)) return true;
    flock(_players, LOCK_UN);
    return false;
}

}  // namespace practice
