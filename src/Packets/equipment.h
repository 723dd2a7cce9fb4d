// What the server says that somebody wears and rides, as numbers of items and monsters; 0: nothing.
#pragma once

#include <array>

#include "engine/core/numbers.h"

class GameClient;

struct EquipmentParts {
    int body = 0, weapon = 0, hair = 0, sash = 0, mount = 0;

    // As they lie in packets, where the mount stands apart.
    EquipmentParts(const std::array<u32, 6>& parts, u32 mount_vnum)
        : body(int(parts[0])),
          weapon(int(parts[1])),
          hair(int(parts[3])),
          sash(int(parts[4])),
          mount(int(mount_vnum)) {}
    bool any() const { return body || weapon || hair || sash || mount; }
};

void _applica_equipaggiamento(GameClient& gc, u32 vid, const EquipmentParts& parts);
