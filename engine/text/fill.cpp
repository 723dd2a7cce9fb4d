/*
 * Fills a pattern in one walk: `Filling` copies the plain text, reads each placeholder, lets
 * `write` turn the next value into text as the letter asks, and `placed` pads it to its width.
 * Values carry their own type, so a wrong one is noticed rather than misread. Any misfit, be it a
 * missing value, one left over, an unknown letter or an excessive size, is handed up as an empty
 * optional; `try_fill` passes that on, while `fill_values` gives back the pattern itself.
 */
#include "engine/text/fill.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>

#include "engine/text/utf8.h"

namespace {

constexpr int MOST = 999;  // characters or decimals, so that nobody can ask for a gigabyte

// "%-+05.2f": flags, width, precision, letter.
struct Placeholder {
    bool left = false;
    bool zeros = false;
    std::string plus;  // what stands before a number that isn't negative
    int width = 0;
    std::optional<int> precision;
    char letter = '\0';

    bool is(std::string_view letters) const { return letters.find(letter) != letters.npos; }
};

std::string fixed(double value, int decimals) {
    // A sign, 309 digits, a point and 999 decimals make 1310 characters, and there is room for
    // 1311. This counts on `decimals` staying within MOST, as `read_size` sees to.
    char digits[312 + MOST];  // the largest number has 309 before its point
    return {digits, std::to_chars(digits, std::end(digits), value, std::chars_format::fixed, decimals).ptr};
}

std::string scientific(double value) {
    // The shortest form needs at most 24 characters, as in -1.7976931348623157e+308.
    char digits[32];
    return {digits, std::to_chars(digits, std::end(digits), value, std::chars_format::scientific).ptr};
}

std::string plain(double value) {
    if (std::isnan(value)) return "nan";
    if (std::isinf(value)) return value < 0 ? "-inf" : "inf";
    if (value == std::trunc(value) && std::abs(value) < 1e16) return fixed(value, 1);
    std::string digits = fixed(value, 12);
    // 7.5 comes as "7.500000000000" and leaves as "7.5". The point stops the erasing, so zeros
    // before it stay: 1e16 ends as a 1 with all its 16 zeros.
    digits.erase(digits.find_last_not_of('0') + 1);
    if (digits.ends_with('.')) digits.pop_back();
    return digits;
}

std::string text_of(const FillValue& value) {
    if (const auto* whole = std::get_if<long long>(&value)) return std::to_string(*whole);
    if (const auto* real = std::get_if<double>(&value)) return plain(*real);
    if (const auto* truth = std::get_if<bool>(&value)) return *truth ? "true" : "false";
    // The only kind left, so this can't throw.
    return std::get<std::string>(value);
}

std::optional<std::string> character_of(const FillValue& value) {
    const auto* code = std::get_if<long long>(&value);
    // A number is taken as a code point: 233 gives "é".
    if (code && *code > 0 && *code <= 0x10FFFF) return to_utf8(static_cast<char32_t>(*code));
    const auto* text = std::get_if<std::string>(&value);
    if (text && length(*text) == 1) return *text;
    return {};
}

std::optional<double> real_of(const FillValue& value) {
    if (const auto* whole = std::get_if<long long>(&value)) return static_cast<double>(*whole);
    if (const auto* real = std::get_if<double>(&value)) return *real;
    return {};
}

std::optional<long long> whole_of(const FillValue& value) {
    if (const auto* whole = std::get_if<long long>(&value)) return *whole;
    if (const auto* truth = std::get_if<bool>(&value)) return *truth;
    const auto* real = std::get_if<double>(&value);
    // Written so that NaN fails too, as every comparison with it is false. Converting a number
    // beyond the range would be undefined.
    if (!real || !(std::abs(*real) < 0x1p63)) return {};
    // Cuts towards zero: 7.9 gives 7, and -7.9 gives -7.
    return static_cast<long long>(*real);
}

std::string as_text(const FillValue& value, const Placeholder& wanted) {
    const bool quoted = wanted.letter == 'r' && std::holds_alternative<std::string>(value);
    const std::string text = quoted ? "'" + text_of(value) + "'" : text_of(value);
    // Cut after the quotes were added, so they count as well.
    return wanted.precision ? cut_to_length(text, *wanted.precision) : text;
}

std::string as_whole(long long value, const Placeholder& wanted) {
    // Negated as unsigned, because the lowest long long has no positive counterpart. The sign
    // comes back at the end, in every base: -255 as %x is "-ff".
    const auto size = value < 0 ? 0 - static_cast<unsigned long long>(value) : static_cast<unsigned long long>(value);
    // The longest is 2 to the 63rd in octal, with 22 digits.
    char space[24];
    const int base = wanted.is("xX") ? 16 : wanted.is("o") ? 8 : 10;
    std::string digits(space, std::to_chars(space, std::end(space), size, base).ptr);
    if (wanted.letter == 'X') std::ranges::transform(digits, digits.begin(), toupper);
    const size_t least = wanted.precision.value_or(0);
    // The sign doesn't count: -7 as %.3d is "-007".
    if (digits.size() < least) digits.insert(0, least - digits.size(), '0');
    return (value < 0 ? "-" : wanted.plus) + digits;
}

std::string as_real(double value, const Placeholder& wanted) {
    // Written without its sign, which is then added in one place for all forms.
    const double size = std::abs(value);
    const std::string digits = wanted.is("gG") || !std::isfinite(value) ? plain(size)
                               : wanted.is("eE")                        ? scientific(size)
                                                                        : fixed(size, wanted.precision.value_or(6));
    return (value < 0 ? "-" : wanted.plus) + digits;
}

// Nothing when the value doesn't fit the letter.
std::optional<std::string> write(const FillValue& value, const Placeholder& wanted) {
    if (wanted.is("sr")) return as_text(value, wanted);
    if (wanted.is("c")) return character_of(value);
    if (wanted.is("diuoxX"))
        if (const auto whole = whole_of(value)) return as_whole(*whole, wanted);
    if (wanted.is("eEfFgG"))
        if (const auto real = real_of(value)) return as_real(*real, wanted);
    // Unknown letters end up here as well as values of the wrong kind.
    return {};
}

std::string placed(std::string text, const Placeholder& wanted) {
    if (wanted.width <= 0) return text;
    // In characters, so that letters of several bytes line up too.
    const int missing = wanted.width - static_cast<int>(length(text));
    if (missing <= 0) return text;
    if (wanted.left) return text.append(missing, ' ');
    if (!wanted.zeros || wanted.is("src")) return text.insert(0, missing, ' ');
    // Zeros go behind the sign: "-7" in a width of 4 becomes "-007". The text has a first
    // character here, since numbers are never written as nothing.
    const bool has_sign = std::string_view("-+ ").find(text[0]) != std::string_view::npos;
    return text.insert(has_sign, missing, '0');
}

// Walks once through the pattern. Every step gives nothing when something doesn't fit.
class Filling {
public:
    Filling(std::string_view pattern, const std::vector<FillValue>& values)
        : _rest(pattern), _value(values.begin()), _end(values.end()) {}

    std::optional<std::string> result() {
        std::string filled;
        while (!_rest.empty()) {
            // Without another % the whole rest is plain text.
            const size_t plain = std::min(_rest.find('%'), _rest.size());
            filled += _rest.substr(0, plain);
            _rest.remove_prefix(plain);
            if (!next_is('%')) break;
            const std::optional<std::string> piece = next_piece();
            if (!piece) return {};
            filled += *piece;
        }
        return _value == _end ? std::optional(filled) : std::nullopt;
    }

private:
    std::optional<std::string> next_piece() {
        const std::optional<Placeholder> wanted = read_placeholder();
        if (!wanted) return {};
        if (wanted->letter == '%') return "%";
        if (_value == _end) return {};
        // A * in the placeholder has taken its value by now: "%*d" with 5 and 42 uses the 5 as
        // width and writes the 42.
        const std::optional<std::string> written = write(*_value++, *wanted);
        return written ? std::optional(placed(*written, *wanted)) : std::nullopt;
    }

    std::optional<Placeholder> read_placeholder() {
        Placeholder read;
        // Flags come in any order and may repeat. A 0 here is always a flag, a + wins over a
        // space, and # is accepted without effect.
        for (bool flag = true; flag;) {
            if (next_is('-')) read.left = true;
            else if (next_is('0')) read.zeros = true;
            else if (next_is('+')) read.plus = "+";
            else if (next_is(' ')) read.plus = read.plus.empty() ? " " : read.plus;
            else flag = next_is('#');
        }
        const std::optional<int> width = read_size();
        if (!width) return {};
        read.width = *width;
        if (next_is('.')) {
            const std::optional<int> precision = read_size();
            if (!precision) return {};
            // A negative one, from a *, counts as none given. `placed` likewise ignores a negative
            // width.
            if (*precision >= 0) read.precision = precision;
        }
        // Sizes of C types mean nothing here, so "%lld" is read as "%d".
        _rest.remove_prefix(std::min(_rest.find_first_not_of("hlL"), _rest.size()));
        // The pattern ends inside a placeholder, as "50%" does, and so comes back unfilled.
        if (_rest.empty()) return {};
        read.letter = _rest[0];
        _rest.remove_prefix(1);
        return read;
    }

    // Digits, none for 0, or a * that stands for the next value.
    std::optional<int> read_size() {
        if (next_is('*')) {
            const auto* given = _value == _end ? nullptr : std::get_if<long long>(&*_value++);
            if (!given || *given > MOST) return {};
            // Everything below 0 becomes -1, so that the number fits an int.
            return static_cast<int>(std::max(*given, -1LL));
        }
        int size = 0;
        // Stops as soon as the size is beyond MOST, so it never gets past 9999 and can't overflow,
        // however many digits follow.
        for (; size <= MOST && !_rest.empty() && _rest[0] >= '0' && _rest[0] <= '9'; _rest.remove_prefix(1))
            size = size * 10 + (_rest[0] - '0');
        return size <= MOST ? std::optional(size) : std::nullopt;
    }

    bool next_is(char wanted) {
        if (!_rest.starts_with(wanted)) return false;
        _rest.remove_prefix(1);
        return true;
    }

    std::string_view _rest;
    std::vector<FillValue>::const_iterator _value, _end;
};

}  // namespace

std::optional<std::string> try_fill(std::string_view pattern, const std::vector<FillValue>& values) {
    return Filling(pattern, values).result();
}

std::string fill_values(std::string_view pattern, const std::vector<FillValue>& values) {
    return try_fill(pattern, values).value_or(std::string(pattern));
}
