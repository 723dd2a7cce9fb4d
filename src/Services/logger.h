// The log by category:
//
//     Logger::shop("Shop START (size=%d)", size);  // [Shop] Shop START (size=40)
#pragma once

#include <set>

#include "engine/core/log.h"
#include "engine/core/node.h"

struct LogCategory {
    const char* tag;

    void operator()(std::string_view message) const { log_line("[%s] %s", tag, message); }  // exactly as it is
    template <class... Values> void operator()(std::string_view pattern, const Values&... values) const {
        (*this)(fill_text(pattern, values...));
    }
};

class Logger : public Node {
public:
    Logger() : Node("Logger") {}

    static constexpr LogCategory net{"Net"};
    static constexpr LogCategory ui{"UI"};
    static constexpr LogCategory item{"Item"};
    static constexpr LogCategory shop{"Shop"};
    static constexpr LogCategory quest{"Quest"};
    static constexpr LogCategory guild{"Guild"};
    static constexpr LogCategory party{"Party"};
    static constexpr LogCategory combat{"Combat"};
    static constexpr LogCategory world{"World"};
    static constexpr LogCategory chat{"Chat"};
    static constexpr LogCategory auth{"Auth"};
    static constexpr LogCategory info{"Info"};
    static constexpr LogCategory warn{"WARN"};
    static constexpr LogCategory error{"ERROR"};
};

// Only the first time: for what the server or the player asks again and again.
inline void log_once(const LogCategory& category, const std::string& line) {
    constexpr size_t MOST = 500;
    static std::set<std::string> told;
    if (told.size() < MOST && told.insert(line).second) category(line);
}
