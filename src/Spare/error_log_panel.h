// The last errors, warnings and notes that code has reported here, for developers: F2 shows and hides them. Nobody
// makes one in the game.
//
//     ErrorLogPanel::report_error("no such item");  // also with no panel there
#pragma once

#include <deque>

#include "engine/core/input.h"
#include "engine/ui/controls.h"

class ErrorLogPanel : public Layer, public RawInput {
public:
    ErrorLogPanel();

    static void report_error(const std::string& msg);  // into the game's log as well
    static void report_warning(const std::string& msg);
    static void report_info(const std::string& msg);
    static void clear_log() { _entries.clear(); }

private:
    struct Entry {
        std::string ts, level, msg;
    };
    static void record(const std::string& level, const std::string& msg);
    static inline std::deque<Entry> _entries;  // the oldest first

    bool raw_key(const KeyEvent& event) override;
    void list();

    Ref<Control> _panel;
    Ref<Column> _lines;
};
