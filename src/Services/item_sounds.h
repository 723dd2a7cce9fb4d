// How items sound.
#pragma once

#include <string>

#include "src/Services/asset_registry.h"

struct ItemSounds {
    std::string used;   // empty: silent
    std::string moved;  // and dropped
};
ItemSounds sounds_of_item(const ItemProtoEntry& item);
