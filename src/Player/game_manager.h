// Who the player is: the account's characters, and the name and place of the one that is being played. How he is, is in
// player_points.h.
#pragma once

#include <string>

#include "engine/core/signal.h"
#include "src/Network/character_slot.h"

class GameManager : public Node {
public:
    enum GameState { DISCONNECTED, CONNECTING, LOGIN, CHARACTER_SELECT, LOADING, IN_GAME };

    GameManager() : Node("GameManager") {}

    Signal<void(int new_state)> state_changed;
    Signal<void(const CharacterList& slots)> character_slots_received;

    int current_state = DISCONNECTED;
    void set_state(int new_state);
    std::string get_state_name() const;  // "CHARACTER_SELECT"

    CharacterList character_slots;
    void set_character_slots(const CharacterList& slots);
    CharacterSlotRecord* character_in(int slot) const;  // null: the slot is empty, or there is none such

    std::string player_name;
    u32 player_id = 0;                  // its VID; 0: not known
    double player_x = 0, player_y = 0;  // in metres; y is the server's second axis
    void set_player_data(const std::string& name, u32 vid);
    void update_position(double x, double y);
};
