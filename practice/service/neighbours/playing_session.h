// A session that finds its way into the game by itself, from map to map, as one character of an account.
#pragma once

#include "src/Network/network_manager.h"

namespace practice {

class PlayingSession : public NetworkManager {
public:
    static constexpr int NO_SLOT = -1;  // it stays where characters are selected
    PlayingSession(const std::string& account, const std::string& password, int character_slot);

    int slot;
    CharacterList characters;
    std::string refused;  // why the login was

    bool in_game() const { return get_current_phase() == PHASE_GAME; }
};

}  // namespace practice
