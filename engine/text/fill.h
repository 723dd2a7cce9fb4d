// Fills "%d of %s" patterns. Patterns come from data files and servers, so nothing here trusts them: when the
// values don't fit the placeholders, the pattern comes back as it is.
//
//     fill_text("%02d:%02d", 2, 57)  // "02:57"
//
// Knows what printf knows, except for names and pointers, and writes in %s as people do: 7.5, 3.0, true.
// Widths count characters, not bytes.
#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

using FillValue = std::variant<long long, double, std::string, bool>;

std::optional<std::string> try_fill(std::string_view pattern, const std::vector<FillValue>& values);
std::string fill_values(std::string_view pattern, const std::vector<FillValue>& values);

inline FillValue fill_value(std::integral auto value) {
    if constexpr (std::same_as<decltype(value), bool>) return value;
    else return static_cast<long long>(value);
}
inline FillValue fill_value(std::floating_point auto value) { return static_cast<double>(value); }
inline FillValue fill_value(std::string_view value) { return std::string(value); }

template <class... Values> std::string fill_text(std::string_view pattern, const Values&... values) {
    return fill_values(pattern, {fill_value(values)...});
}
