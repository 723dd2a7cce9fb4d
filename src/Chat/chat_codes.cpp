/*
 * Turns chat codes into runs of text, writes them, and puts spoken lines together. from_chat_codes
 * goes through a message once and cuts it wherever the colour or link changes; without_codes keeps
 * only the text of those runs, and in_color writes a colour that color_of can read back. The
 * spoken that takes a whole line cuts it after the speaker's colon and hands both halves to the
 * other one, which reworks the name and keeps the order where writing from the left and from the
 * right meet.
 */
#include "src/Chat/chat_codes.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/text/fill.h"
#include "engine/text/numbers.h"
#include "engine/text/one_line.h"
#include "engine/text/utf8.h"

namespace {

constexpr size_t DIGITS = 8;  // alpha, red, green, blue

// Needs all eight digits, so a code cut off by the message's end gives nothing. Alpha is read but
// dropped: "ffffc700" becomes red 255, green 199 and blue 0, each divided by 255.
std::optional<Color> color_of(std::string_view digits) {
    const auto value = digits.size() == DIGITS ? read_number<u32>(digits, 16) : std::nullopt;
    if (!value) return {};
    const auto part = [&](int shift) { return float(*value >> shift & 255) / 255; };
    return Color(part(16), part(8), part(0));
}

constexpr std::u32string_view COLONS = U":ː˸։׃܃܄፡᛬៖᠄᭝⁚⁝∶⠅⦂ꓽ꞉︓︰﹕：";  // and all that looks so

// Servers may let any names pass. Nothing in one ends it before its own colon, or can't be seen.
void show_whole_name(TextRuns& speaker) {
    // Counted in bytes over all runs, like place, so that only the speaker's very last letter may
    // stay a colon.
    const size_t end = plain(speaker).size();
    size_t place = 0;
    char32_t before = ' ';
    for (TextRun& part : speaker) {
        place += part.text.size();
        std::u32string letters = to_code_points(as_seen(part.text));
        for (char32_t& letter : letters) {
            const bool last = place == end && &letter == &letters.back();
            // Since before begins as a blank and lives on from run to run, a blank at the very
            // start is replaced too, as is a second one across a change of colour.
            const bool ends_it = !last && COLONS.find(letter) != COLONS.npos, unseen = letter == ' ' && before == ' ';
            if (ends_it || unseen) letter = REPLACEMENT;
            before = letter;
        }
        part.text = to_utf8(letters);
        part.bold = true;
        // Too dark to read as a name: 127 of 255 loses its colour, 128 keeps it.
        if (part.color && std::max({part.color->r, part.color->g, part.color->b}) < 0.5f) part.color.reset();
    }
}

}  // namespace

TextRuns from_chat_codes(std::string_view message) {
    TextRuns runs;
    std::string text, link;
    std::vector<Color> colors;  // the innermost last
    // Has to run before colours or link change, as the text gathered so far belongs to the old
    // ones.
    const auto end_run = [&] {
        if (text.empty()) return;
        const auto color = colors.empty() ? std::nullopt : std::optional(colors.back());
        runs.push_back({.text = std::exchange(text, ""), .color = color, .link = link});
    };

    // Every branch takes at least one letter, so this ends. A code that isn't complete falls
    // through to the last branch, and its bar is shown like any letter.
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

std::string in_color(Color color, const std::string& message) {
    // Rounded, so that 199 / 255 comes back as 199. Parts must lie between 0 and 1, or there would
    // be more than two digits.
    const auto part = [](float value) { return int(std::lround(value * 255)); };
    return fill_text("|cff%02x%02x%02x%s|r", part(color.r), part(color.g), part(color.b), message);
}

TextRuns spoken(TextRuns speaker, TextRuns words) {
    constexpr const char *FROM_LEFT = "\u200E", *IN_OWN_DIRECTION = "\u2068", *UNTIL_HERE = "\u2069";
    words = in_one_line(std::move(words));
    // Asked before show_whole_name changes letters of the name.
    const Directions read = directions_of(plain(speaker) + plain(words));
    TextRuns line;
    if (read.from_left && read.from_right && to_code_points(plain(words)).find_first_of(COLONS) != COLONS.npos)
        line.push_back({.text = FROM_LEFT});
    show_whole_name(speaker);
    line.insert(line.end(), speaker.begin(), speaker.end());
    line.push_back({.text = std::string(" ") + (read.from_right ? IN_OWN_DIRECTION : "")});
    line.insert(line.end(), words.begin(), words.end());
    if (read.from_right) line.push_back({.text = UNTIL_HERE});
    return line;
}

TextRuns spoken(TextRuns line) {
    const std::string all = plain(line);
    // The form with a blank before the colon goes first, so "A: b : hi" has the speaker "A: b :".
    const size_t usual_end = all.find(" : "), colon = all.find(": ");
    if (colon == std::string::npos) return in_one_line(std::move(line));
    TextRuns speaker;
    // Moves whole runs and splits the one in which the speaker ends; both halves keep its colour
    // and link.
    for (size_t missing = usual_end == std::string::npos ? colon + 1 : usual_end + 2; missing > 0;
         missing -= speaker.back().text.size()) {
        TextRun& next = line.front();
        speaker.push_back(next);
        speaker.back().text.resize(std::min(missing, next.text.size()));
        next.text.erase(0, speaker.back().text.size());
        if (next.text.empty()) line.erase(line.begin());
    }
    return spoken(std::move(speaker), std::move(line));
}
