// Where the links in chat lead: "item:13:0:1" shows an item, "msg:Ada" begins to talk with a player.
//
//     const ItemRecord sword = oggetto_da_link(split(link, ':'));  // empty: there is no such thing
//
// The fields of an item are its number, one that isn't read, eight sockets, and up to fifteen pairs of a bonus and its
// value. All but the values are hexadecimal.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/text/runs.h"
#include "src/Services/item_record.h"

ItemRecord oggetto_da_link(const std::vector<std::string_view>& parts);
std::string giocatore_da_link(const std::vector<std::string_view>& parts);  // empty: it doesn't lead to one

// A line whose links are what they seem to be: those that lead nowhere are plain text. What others have written in a
// link isn't trusted: there an item is called by its own name, and a player has to be named.
TextRuns with_honest_links(const TextRuns& line, bool by_others);
