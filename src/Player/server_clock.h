// The server's time. Whatever it says of times is meant by its clock: the player's own may go wrong, and he may set it
// while he plays.
//
//     const i64 left = mission.next_delivery - gc.server_clock.ora_server();
#pragma once

#include <cmath>

#include "engine/platform/platform.h"

class ServerClock {
public:
    void tell(u32 seconds) {  // 0: it doesn't know
        _ora_server = seconds;
        _ora_server_ms = platform.milliseconds();
    }
    // In seconds since 1970. Until the server has told, the player's clock has to do.
    i64 ora_server() const {
        if (_ora_server == 0) return i64(std::floor(platform.unix_time()));
        return _ora_server + (platform.milliseconds() - _ora_server_ms) / 1000;
    }

private:
    u32 _ora_server = 0;
    i64 _ora_server_ms = 0;  // when it was told
};
