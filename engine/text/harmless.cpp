/*
 * Overwrites control characters with blanks, except the TAB, and turns the two bytes of U+0080 to
 * U+009F into one blank.
 */
#include "engine/text/harmless.h"

#include "engine/core/numbers.h"

std::string harmless(std::string text) {
    for (size_t i = 0; i < text.size(); ++i) {
        const bool from_second_set = text[i] == '\xC2' && i + 1 < text.size() && (text[i + 1] & '\xE0') == '\x80';
        if (from_second_set) text.erase(i, 1);
        if (from_second_set || (u8(text[i]) < ' ' && text[i] != '\t') || text[i] == '\x7F') text[i] = ' ';
    }
    return text;
}
