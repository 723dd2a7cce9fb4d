// Who the player is: the account's characters, and the name, place and health of the one that is being played.
#pragma once

#include <optional>
#include <string>

#include "engine/core/signal.h"
#include "src/Network/character_slot.h"

class GameManager : public Node {
public:
    enum GameState { DISCONNECTED, CONNECTING, LOGIN, CHARACTER_SELECT, LOADING, IN_GAME };

    GameManager() : Node("GameManager") {}

    Signal<void(int new_state)> state_changed;
    Signal<> player_data_updated;
    Signal<void(const CharacterList& slots)> character_slots_received;

    int current_state = DISCONNECTED;
    void set_state(int new_state);
    std::string get_state_name() const;  // "CHARACTER_SELECT"

    CharacterList character_slots;
    void set_character_slots(const CharacterList& slots);
    CharacterSlotRecord* character_in(int slot) const;  // null: the slot is empty, or there is none such

    std::string player_name;
    u32 player_id = 0;  // its VID; 0: not known
    int player_level = 0;
    int player_hp = 0, player_max_hp = 0;
    int player_mp = 0, player_max_mp = 0;
    i64 player_next_exp = 0;
    double player_x = 0, player_y = 0, player_z = 0;  // in metres; y is the server's second axis
    int player_job = 0, player_empire = 0;

    // Sets what is given: set_player_data({.name = "Ada", .level = 5})
    struct PlayerData {
        std::optional<std::string> name = {};
        std::optional<u32> id = {};
        std::optional<int> level = {}, hp = {}, max_hp = {}, mp = {}, max_mp = {};
        std::optional<double> x = {}, y = {}, z = {};
        std::optional<int> job = {}, empire = {};
    };
    void set_player_data(const PlayerData& data);
    void update_position(double x, double y, double z = 0);
    void update_hp(int hp, int max_hp = -1);  // -1: the maximum stays
    void update_mp(int mp, int max_mp = -1);
};
