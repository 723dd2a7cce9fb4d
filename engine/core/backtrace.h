// Where the program is, and where it was when something went wrong.
#pragma once

#include <string>
#include <vector>

struct CodePlace {
    std::string function;
    std::string file;
    int row = 0;              // 0: not known
    bool in_library = false;  // in the system's code, not the program's
};

std::vector<CodePlace> calls_of_last_throw();              // of this thread's last exception, from its cause on
std::string as_text(const std::vector<CodePlace>& calls);  // "[0] Shop::buy (shop.cpp:12)", a line each
