// What one looks for in a list or a map, where it may be missing.
//
//     if (const GuildMemberRecord* member = find_in(members, name, &GuildMemberRecord::name)) ...
//     if (find_in(folders, "..")) ...
//     const double fade = value_in(FADES, clip, 0.2);  // 0.2 for all others
#pragma once

#include <algorithm>
#include <functional>
#include <iterator>
#include <type_traits>

// The first element, or a map's value for that key. Null: there is none.
template <class List, class Value, class Field = std::identity>
auto* find_in(List& list, const Value& value, Field field = {}) {
    if constexpr (requires { typename List::mapped_type; }) {
        const auto found = list.find(value);
        return found == list.end() ? nullptr : &found->second;
    } else {
        const auto found = std::ranges::find(list, value, field);
        return found == std::ranges::end(list) ? nullptr : &*found;
    }
}

template <class Map, class Key>
auto value_in(const Map& map, const Key& key, std::type_identity_t<typename Map::mapped_type> otherwise = {}) {
    const auto* value = find_in(map, key);
    return value ? *value : otherwise;
}
