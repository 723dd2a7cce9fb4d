// Numbers as texts write them.
#pragma once

#include <charconv>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>

// read_number<int>("-12"), read_number<u32>("6d3b", 16), read_number<double>("2.5e3"). Nothing where anything else
// stands there too, or a number that the type can't hold; so an unsigned type takes digits only. A real number may be
// "inf" or "nan".
template <class Number> std::optional<Number> read_number(std::string_view text, auto... base) {
    Number number;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base...);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

// 1234567 is "1.234.567".
inline std::string grouped(std::integral auto number) {
    std::string digits = std::to_string(number);
    const size_t sign = digits.starts_with('-');
    for (size_t at = digits.size(); at > sign + 3;) digits.insert(at -= 3, 1, '.');
    return digits;
}
