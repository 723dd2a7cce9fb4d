// JSON from files that may hold anything.
//
//     const Json items = parse_json(text).value;
//     for (const auto& [vnum, item] : items.entries())
//         add(vnum, item.get("size", 1), item.get("name", ""), item["stats"].get("APPLY_STR", 0));
//
// What is missing, or of another kind than the default, reads as the default. Numbers may be written as whole
// numbers, as reals or as text.
//
//     Json record = {{"clean_shutdown", false}, {"player_pos", Vec3(1, 2, 3)}};
//     record.set("last_map", name);
//     user_data.write("lastrun.json", record.to_text({.indent = 2, .sorted = true}));
//
// A Json is a value: changing a copy leaves the original as it was. Copying is cheap, whatever it holds.
#pragma once

#include <boost/json/fwd.hpp>
#include <concepts>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/core/numbers.h"

struct JsonEntry;

struct JsonStyle {
    int indent = 0;       // blanks for each level; 0: all in one line
    bool sorted = false;  // by name, rather than in the order in which the entries came
};

template <class T>
concept JsonPlain = std::is_arithmetic_v<T> || std::convertible_to<const T&, std::string_view>;

class Json {
public:
    Json() = default;  // null, which is also what one reads where nothing is
    template <JsonPlain T> Json(const T& value) {
        if constexpr (std::same_as<T, bool>) put(value);
        else if constexpr (std::integral<T>) put(static_cast<i64>(value));
        else if constexpr (std::floating_point<T>) put(static_cast<double>(value));
        else put(std::string_view(value));
    }
    template <int SIZE> Json(const glm::vec<SIZE, float>& vector)
        : Json(std::vector<float>(&vector[0], &vector[0] + SIZE)) {}
    template <class T> Json(const std::vector<T>& list) : Json(std::vector<Json>(list.begin(), list.end())) {}
    Json(const std::vector<Json>& list);
    Json(std::initializer_list<JsonEntry> entries);
    static Json object();  // without entries

    // ---- Reading ----
    template <class T> auto get(std::string_view name, const T& fallback) const { return (*this)[name].as(fallback); }
    template <class T> auto as(const T& fallback) const;

    Json operator[](std::string_view name) const;  // of an object
    Json operator[](size_t position) const;        // of a list
    std::vector<JsonEntry> entries() const;        // of an object, in the order of the file
    std::vector<Json> items() const;               // of a list
    size_t size() const;                           // how many entries or items

    bool is_null() const { return !_value; }
    bool is_object() const;
    bool is_list() const;
    std::optional<bool> truth() const;
    std::optional<i64> whole() const;  // cuts decimals off
    std::optional<double> number() const;
    std::optional<std::string> text() const;  // a number gives its digits

    friend bool operator==(const Json& a, const Json& b);  // 1 and 1.0 are two things, the order of entries is none

    // ---- Writing ----
    void set(std::string_view name, const Json& value);  // makes an object of what isn't one
    void remove(std::string_view name);
    std::string to_text(JsonStyle style = {}) const;

private:
    friend struct ParsedJson parse_json(std::string_view text);
    using Value = boost::json::value;

    explicit Json(std::shared_ptr<Value> value) : _value(std::move(value)) {}
    Json part(Value& value) const;
    Value& own_object();
    void put(bool value);
    void put(i64 value);
    void put(double value);
    void put(std::string_view value);

    std::shared_ptr<Value> _value;  // a part of a document keeps all of it
};

struct JsonEntry {
    std::string name;
    Json value;
};

struct ParsedJson {
    Json value;
    std::string error = {};  // empty: the text was sound
    int row = 0;             // where it wasn't, from 1 on
};
ParsedJson parse_json(std::string_view text);

// ---- What stands behind it ----

template <class T> inline constexpr bool is_vector = false;
template <int SIZE> inline constexpr bool is_vector<glm::vec<SIZE, float>> = true;

template <class T> auto Json::as(const T& fallback) const {
    if constexpr (std::same_as<T, bool>) {
        return truth().value_or(fallback);
    } else if constexpr (std::integral<T>) {
        const std::optional<i64> value = whole();
        return value && std::in_range<T>(*value) ? static_cast<T>(*value) : fallback;
    } else if constexpr (std::floating_point<T>) {
        return static_cast<T>(number().value_or(fallback));
    } else if constexpr (std::convertible_to<const T&, std::string_view>) {
        return text().value_or(std::string(fallback));
    } else if constexpr (is_vector<T>) {
        T vector = fallback;
        if (size() != static_cast<size_t>(T::length())) return fallback;
        for (int i = 0; i < T::length(); ++i) {
            const std::optional<double> part = (*this)[static_cast<size_t>(i)].number();
            if (!part) return fallback;
            vector[i] = static_cast<float>(*part);
        }
        return vector;
    } else {  // a std::vector of any of these
        if (!is_list()) return fallback;
        T list;
        for (const Json& item : items()) list.push_back(item.as(typename T::value_type()));
        return list;
    }
}
