#include "engine/text/fill.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <optional>

namespace {

// "%-+05.2f": flags, width, decimals, letter.
struct Placeholder {
    bool left = false;   // -
    bool sign = false;   // +
    bool zeros = false;  // 0
    size_t width = 0;    // two digits at most, so that no pattern can ask for a gigabyte
    int decimals = -1;   // -1: not given
    char letter = '\0';
};

Placeholder read_placeholder(std::string_view pattern, size_t& at) {
    Placeholder read;
    const auto next_is = [&](char wanted) { return at < pattern.size() && pattern[at] == wanted && ++at; };
    const auto digits = [&](int most) {
        int value = 0;
        for (; most > 0 && at < pattern.size() && pattern[at] >= '0' && pattern[at] <= '9'; --most)
            value = value * 10 + (pattern[at++] - '0');
        return value;
    };
    for (bool flag = true; flag;) {
        if (next_is('-')) read.left = true;
        else if (next_is('+')) read.sign = true;
        else if (next_is('0')) read.zeros = true;
        else flag = false;
    }
    read.width = digits(2);
    if (next_is('.')) read.decimals = digits(1);
    if (at < pattern.size()) read.letter = pattern[at++];
    return read;
}

std::string with_decimals(double value, int decimals) {
    char digits[400];
    std::snprintf(digits, sizeof digits, "%.*f", decimals, value);
    return digits;
}

// As short as it can be without becoming another number, and always recognisable as a real one.
std::string plain(double value) {
    char digits[400];
    const auto end = std::to_chars(digits, std::end(digits), value, std::chars_format::fixed).ptr;
    std::string text(digits, end);
    return std::isfinite(value) && text.find('.') == text.npos ? text + ".0" : text;
}

std::string hexadecimal(long long value, bool capitals) {
    char digits[20];
    std::snprintf(digits, sizeof digits, capitals ? "%llX" : "%llx", static_cast<unsigned long long>(value));
    return digits;
}

// Nothing when the value doesn't fit the placeholder's letter.
std::optional<std::string> write(const FillValue& value, const Placeholder& wanted) {
    const auto* whole = std::get_if<long long>(&value);
    const auto* real = std::get_if<double>(&value);
    if (wanted.letter == 's') {
        std::string text = whole ? std::to_string(*whole) : real ? plain(*real) : std::get<std::string>(value);
        return text;
    }
    if (!whole && !real) return {};
    switch (wanted.letter) {
        case 'd': return whole ? std::to_string(*whole) : with_decimals(std::trunc(*real), 0);
        case 'f': return with_decimals(real ? *real : double(*whole), wanted.decimals < 0 ? 6 : wanted.decimals);
        case 'x':
        case 'X':
            if (whole) return hexadecimal(*whole, wanted.letter == 'X');
    }
    return {};
}

std::string placed(std::string text, const Placeholder& wanted) {
    const bool number = wanted.letter != 's';
    if (number && wanted.sign && !text.starts_with('-')) text.insert(0, "+");
    if (text.size() >= wanted.width) return text;
    const size_t missing = wanted.width - text.size();
    if (wanted.left) return text + std::string(missing, ' ');
    if (!wanted.zeros || !number) return std::string(missing, ' ') + text;
    const size_t after_sign = text.starts_with('-') || text.starts_with('+');
    return text.insert(after_sign, missing, '0');
}

}  // namespace

std::string fill_values(std::string_view pattern, const std::vector<FillValue>& values) {
    std::string filled;
    auto value = values.begin();
    for (size_t at = 0; at < pattern.size();) {
        if (pattern[at] != '%') {
            filled += pattern[at++];
            continue;
        }
        const Placeholder wanted = read_placeholder(pattern, ++at);
        if (wanted.letter == '%') {
            filled += '%';
            continue;
        }
        const auto written = value != values.end() ? write(*value++, wanted) : std::nullopt;
        if (!written) return std::string(pattern);
        filled += placed(*written, wanted);
    }
    return value == values.end() ? filled : std::string(pattern);
}
