/*
 * Holds the session's state, the account's characters and the played one's name and place, and
 * tells listeners of a new state or list once it is stored.
 */
#include "src/Player/game_manager.h"

void GameManager::set_state(int new_state) {
    // Stored before the signal, so a listener that reads current_state sees the new one. Setting
    // the same state again still signals.
    current_state = new_state;
    state_changed.emit(new_state);
}

std::string GameManager::get_state_name() const {
    switch (current_state) {
        case DISCONNECTED: return "DISCONNECTED";
        case CONNECTING: return "CONNECTING";
        case LOGIN: return "LOGIN";
        case CHARACTER_SELECT: return "CHARACTER_SELECT";
        case LOADING: return "LOADING";
        case IN_GAME: return "IN_GAME";
        default: return "UNKNOWN";
    }
}

void GameManager::set_character_slots(const CharacterList& slots) {
    character_slots = slots;
    character_slots_received.emit(slots);
}

CharacterSlotRecord* GameManager::character_in(int slot) const {
    // Slot -1, or 4 in a list of 4, gives null. The record still belongs to the list.
    return slot >= 0 && slot < std::ssize(character_slots) ? character_slots[size_t(slot)].get() : nullptr;
}

void GameManager::set_player_data(const std::string& name, u32 vid) {
    player_name = name;
    player_id = vid;
}

void GameManager::update_position(double x, double y) {
    player_x = x;
    player_y = y;
}
