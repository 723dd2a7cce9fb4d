// How Android says that the game has ended earlier.
//
//     const AndroidExits known = android_exits(pid, 1);
//     if (known.uscite.empty()) log_line("%s", known.problem);
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/files/json.h"

struct AndroidExits {
    std::vector<Json> uscite = {};  // the latest first
    std::string problem = {};       // why there are none
};

AndroidExits android_exits(int pid, int most);  // pid 0: of any process. There are none on another system

// "[ApplicationExitInfo(timestamp=… pid=4711 … reason=5 …), …]", where the entries themselves can't be read.
std::vector<Json> exits_in_text(std::string_view text);
// What people can read in the trace of a crash: names of functions and libraries.
std::vector<std::string> texts_in_trace(std::string_view trace);
