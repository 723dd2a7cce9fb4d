// One service for everybody who plays on this machine. It takes any free ports, and `server.json` in its folder tells
// the clients which.
//
//     exec 9>>"$folder/players"; flock --shared 9     as long as one plays
//     practice-service --for-all="$folder"            returns once a service listens, this one or an earlier one
//
// It goes on in the background, and ends when nobody holds that lock or a line any more, however they have left.
#pragma once

#include <optional>

#include "practice/service/service.h"

namespace practice {

class OneForAll {
public:
    explicit OneForAll(std::string folder) : _folder(std::move(folder)) {}

    // Gives how the calling program ends. Nothing: it is the service now, in the background.
    std::optional<int> begin();
    void listens(const PracticeService& service);
    bool is_over(const PracticeService& service) const;

private:
    int open_file(const char* name, int flags = 0) const;

    std::string _folder;
    int _service = -1;  // locked by who starts one, and shared once it listens
    int _players = -1;
    int _caller = -1;  // waits for a word
};

}  // namespace practice
