// The session's own log: everything about the connection, in "debug_output.txt" of the user data and on standard
// output. No password, key or login key ever goes in here.
#pragma once

#include <fstream>
#include <string>
#include <string_view>

#include "engine/core/bytes.h"
#include "engine/text/fill.h"

class NetworkLog {
public:
    void open();  // begins it anew
    void close() { _file.close(); }
    void write(const std::string& message);

    template <class... Values> void operator()(std::string_view pattern, const Values&... values) {
        write(fill_text(pattern, values...));
    }

private:
    std::ofstream _file;
    i64 _flushed_ms = 0;
};

std::string _bytes_to_hex(BytesView data);  // "0A FF 01"
