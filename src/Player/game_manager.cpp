#include "src/Player/game_manager.h"

void GameManager::set_state(int new_state) {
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
    return slot >= 0 && slot < std::ssize(character_slots) ? character_slots[size_t(slot)].get() : nullptr;
}

void GameManager::set_player_data(const PlayerData& data) {
    const auto take = [](auto& field, const auto& given) {
        if (given) field = *given;
    };
    take(player_name, data.name);
    take(player_id, data.id);
    take(player_level, data.level);
    take(player_hp, data.hp);
    take(player_max_hp, data.max_hp);
    take(player_mp, data.mp);
    take(player_max_mp, data.max_mp);
    take(player_x, data.x);
    take(player_y, data.y);
    take(player_z, data.z);
    take(player_job, data.job);
    take(player_empire, data.empire);
    player_data_updated.emit();
}

void GameManager::update_position(double x, double y, double z) {
    player_x = x;
    player_y = y;
    player_z = z;
}

void GameManager::update_hp(int hp, int max_hp) {
    player_hp = hp;
    if (max_hp >= 0) player_max_hp = max_hp;
    player_data_updated.emit();
}

void GameManager::update_mp(int mp, int max_mp) {
    player_mp = mp;
    if (max_mp >= 0) player_max_mp = max_mp;
    player_data_updated.emit();
}
