/*
 * Keeps the newest 50 reports in one static list and shows them in a window that starts hidden.
 * The report functions touch only that list and the log, never the window. Rows are built from the
 * list each time the key opens the window, so later reports appear at the next opening.
 */
#include "src/Spare/error_log_panel.h"

#include "engine/core/log.h"
#include "engine/platform/platform.h"

namespace {

// A level other than these two, such as "INFO", gets the pale blue.
Color color_of(const std::string& level) {
    if (level == "ERROR") return {1, 0.4f, 0.3f};
    if (level == "WARN") return {1, 0.85f, 0.3f};
    return {0.8f, 0.9f, 1};
}

}  // namespace

ErrorLogPanel::ErrorLogPanel() : Layer(101, "ErrorLogPanel") {
    const BoxStyle dark_red = {.fill = {0.25f, 0.03f, 0.03f, 0.85f}, .padding = {8, 8}};
    add(_panel = panel{.place = top_left({10, 350}), .min_size = {680, 280}, .visible = false, .style = dark_red}(
            column{.place = fill_parent, .gap = 4}(
                label{.text = "[F2] ERROR LOG PANEL", .font_size = 14, .color = color_of("ERROR")},
                scroll{.share = 1, .follows_end = true}(_lines = column{.gap = 2})
            )
        ));
}

void ErrorLogPanel::report_error(const std::string& msg) {
    // Passed as an argument, not as the format, so a percent sign in the message stays plain text.
    log_error("%s", msg);
    record("ERROR", msg);
}

void ErrorLogPanel::report_warning(const std::string& msg) {
    log_warning("%s", msg);
    record("WARN", msg);
}

void ErrorLogPanel::report_info(const std::string& msg) { record("INFO", msg); }

void ErrorLogPanel::record(const std::string& level, const std::string& msg) {
    constexpr size_t MAX_LINES = 50;
    // The time is fixed as text when the report comes in, not when it is listed.
    const LocalTime now = platform.local_time(platform.unix_time());
    _entries.push_back({fill_text("%02d:%02d:%02d", now.hour, now.minute, now.second), level, msg});
    // One entry is added per call, so dropping one is enough: the 51st pushes out the first.
    if (_entries.size() > MAX_LINES) _entries.pop_front();
}

bool ErrorLogPanel::raw_key(const KeyEvent& event) {
    // Without the test for repeats, holding the key down would make the window flicker.
    if (event.key != Key::f2 || !event.pressed || event.repeated) return false;
    _panel->visible = !_panel->visible;
    if (_panel->visible) list();
    return false;  // others may use it too
}

void ErrorLogPanel::list() {
    // Old rows go first, or each opening would add the whole list again below them.
    for (Node* line : _lines->children()) line->free();
    for (const auto& [ts, level, msg] : _entries) {
        const std::string text = fill_text("[%s] %s: %s", ts, level, msg);
        _lines->add(label{.text = text, .font_size = 11, .color = color_of(level), .wrap = true});
    }
}
