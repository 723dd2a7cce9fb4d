// Characters for the screens before the game.
#pragma once

#include <memory>
#include <string>

#include "src/Network/character_slot.h"

// Makes a new slot record for each call from a name, race and level; the race goes into job, and
// ht, iq, st and dx are fixed.
inline std::shared_ptr<CharacterSlotRecord> character(const std::string& name, int race, int level) {
    auto made = std::make_shared<CharacterSlotRecord>();
    made->name = name;
    made->job = race;
    made->level = level;
    made->ht = 62, made->iq = 18, made->st = 78, made->dx = 35;
    return made;
}
