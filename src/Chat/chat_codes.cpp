#include "src/Chat/chat_codes.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/text/fill.h"
#include "engine/text/numbers.h"
#include "engine/text/utf8.h"

namespace {

constexpr size_t DIGITS = 8;  // alpha, red, green, blue

std::optional<Color> color_of(std::string_view digits) {
    const auto value = digits.size() == DIGITS ? read_number<u32>(digits, 16) : std::nullopt;
    if (!value) return {};
    const auto part = [&](int shift) { return float(*value >> shift & 255) / 255; };
    return Color(part(16), part(8), part(0));
}

}  // namespace

TextRuns from_chat_codes(std::string_view message) {
    TextRuns runs;
    std::string text, link;
    std::vector<Color> colors;  // the innermost last
    const auto end_run = [&] {
        if (text.empty()) return;
        const auto color = colors.empty() ? std::nullopt : std::optional(colors.back());
        runs.push_back({.text = std::exchange(text, ""), .color = color, .link = link});
    };

    while (!message.empty()) {
        const std::string_view code = message.substr(0, 2);
        const auto skip = [&](size_t letters) { message.remove_prefix(letters); };
        const auto color = code == "|c" ? color_of(message.substr(2, DIGITS)) : std::nullopt;
        const size_t link_end = code == "|H" ? message.find("|h", 2) : message.npos;
        const size_t picture_end = code == "|E" ? message.find("|e", 2) : message.npos;
        if (color) {
            end_run();
            colors.push_back(*color);
            skip(2 + DIGITS);
        } else if (code == "|r") {
            end_run();
            if (!colors.empty()) colors.pop_back();
            skip(2);
        } else if (link_end != message.npos) {
            end_run();
            link = message.substr(2, link_end - 2);
            std::erase(link, ']');
            skip(link_end + 2);
        } else if (picture_end != message.npos) {
            skip(picture_end + 2);  // of an older interface
        } else if (code == "|h") {
            end_run();
            link.clear();
            skip(2);
        } else {
            text += message[0];
            skip(code == "||" ? 2 : 1);
        }
    }
    end_run();
    return runs;
}

std::string without_codes(std::string_view message) { return plain(from_chat_codes(message)); }

std::string in_one_line(std::string text) {
    std::ranges::replace(text, '\n', ' ');
    return text;
}

std::string in_color(Color color, const std::string& message) {
    const auto part = [](float value) { return int(std::lround(value * 255)); };
    return fill_text("|cff%02x%02x%02x%s|r", part(color.r), part(color.g), part(color.b), message);
}

std::string in_own_direction(const std::string& line) {
    constexpr std::string_view BEHIND_NAME = ": ", ISOLATED = "\u2068", UNTIL_HERE = "\u2069";
    const auto from_right = [](char32_t letter) {
        return (letter >= 0x590 && letter < 0x900) || (letter >= 0xFB1D && letter < 0xFEFD);
    };
    const size_t name_end = line.find(BEHIND_NAME);
    if (name_end == line.npos || std::ranges::none_of(to_code_points(line), from_right)) return line;
    const size_t begin = name_end + BEHIND_NAME.size();
    return line.substr(0, begin).append(ISOLATED).append(line, begin).append(UNTIL_HERE);
}
