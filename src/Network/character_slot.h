// The characters of an account, as the server lists them at the login.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/bytes.h"

struct CharacterSlotRecord {
    std::string addr;  // of the core on which the character plays
    int port = 0;
    u32 id = 0;
    std::string name;
    int job = 0;  // race, 0 to 8
    int level = 1;
    u32 play_minutes = 0;
    int st = 0, ht = 0, dx = 0, iq = 0;
    int slot = 0;
    u32 main_part = 0;  // the item whose look the body shows
    int change_name = 0;
    int hair_part = 0;
    int sash_part = 0;
};

// One entry a slot, null for an empty one. All who show the list see the same records.
using CharacterList = std::vector<std::shared_ptr<CharacterSlotRecord>>;

std::optional<CharacterSlotRecord> analizza_simple_player(BytesView player_data, int slot);
std::string dotted_address(BytesView bytes);  // "10.0.0.1"
