/*
 * Stores the server's numbers in one array indexed by point and turns writes into signals. set
 * writes one value and calls tell, which picks the signal that fits the point; update_hp and
 * update_mp go through set. set_all copies in bulk, then announces through show_again. status
 * builds its record from the array on demand.
 */
#include "src/Player/player_points.h"

#include <algorithm>
#include <utility>

#include "src/Player/game_manager.h"

void PlayerPoints::set_all(const std::vector<i64>& values) {
    // Surplus values are cut off, so a longer list can't write past the array.
    std::copy_n(values.begin(), std::min<size_t>(values.size(), POINT_MAX_NUM), _points.begin());
    show_again();
}

void PlayerPoints::show_again() const {
    // One point of each pair is enough, as tell sends the current value together with its maximum.
    for (const int point : {POINT_LEVEL, POINT_HP, POINT_SP, POINT_GOLD}) tell(point);
    if ((*this)[POINT_NEXT_EXP] > 0) tell(POINT_EXP);
}

void PlayerPoints::set(int point, i64 value) {
    const i64 old = std::exchange(_points[size_t(point)], value);
    // Going from 0 to 30 is the first news of the level, not a rise, so it isn't logged.
    if (point == POINT_LEVEL && old > 0 && value > old) log_line("[LEVEL UP] %d -> %d", old, value);
    tell(point);
}

void PlayerPoints::update_hp(int hp, int max_hp) {
    // The maximum goes first: on the way from 100/100 to 150/150 listeners get 100/150, not
    // 150/100.
    if (max_hp >= 0) set(POINT_MAX_HP, max_hp);
    set(POINT_HP, hp);
}

void PlayerPoints::update_mp(int mp, int max_mp) {
    if (max_mp >= 0) set(POINT_MAX_SP, max_mp);
    set(POINT_SP, mp);
}

void PlayerPoints::tell(int point) const {
    const PlayerPoints& now = *this;
    switch (point) {
        case POINT_LEVEL: player_changed.emit(_player.player_name, level()); break;
        case POINT_EXP:
        case POINT_NEXT_EXP: exp_changed.emit(now[POINT_EXP], now[POINT_NEXT_EXP]); break;
        case POINT_HP:
        case POINT_MAX_HP: hp_changed.emit(int(now[POINT_HP]), int(now[POINT_MAX_HP])); break;
        case POINT_SP:
        case POINT_MAX_SP: mp_changed.emit(int(now[POINT_SP]), int(now[POINT_MAX_SP])); break;
        case POINT_GOLD: gold_changed.emit(now[POINT_GOLD]); break;
    }
    status_changed.emit();
}

CharacterStatusRecord PlayerPoints::status() const {
    const PlayerPoints& now = *this;
    const i64 attack = now[POINT_ATT_GRADE] + now[POINT_ATT_GRADE_BONUS];
    // An attack of 45 with a weapon of 2 to 6 reads "47-51"; equal ends give a single number.
    const i64 weakest = attack + now[POINT_WEAPON_MIN], strongest = attack + now[POINT_WEAPON_MAX];
    const bool armed = now[POINT_WEAPON_MAX] != 0;
    // A client grade of 0 or less falls back on the other grade; the bonus is added to either.
    const i64 defence = now[POINT_CLIENT_DEF_GRADE] > 0 ? now[POINT_CLIENT_DEF_GRADE] : now[POINT_DEF_GRADE];
    return {
        .name = _player.player_name,
        .level = now[POINT_LEVEL],
        .exp = now[POINT_EXP],
        .next_exp = now[POINT_NEXT_EXP],
        .hp = now[POINT_HP],
        .max_hp = now[POINT_MAX_HP],
        .mp = now[POINT_SP],
        .max_mp = now[POINT_MAX_SP],
        .strength = now[POINT_ST],
        .dexterity = now[POINT_DX],
        .vitality = now[POINT_HT],
        .intelligence = now[POINT_IQ],
        .attack = !armed                 ? std::to_string(attack)
                  : weakest == strongest ? std::to_string(weakest)
                                         : fill_text("%d-%d", weakest, strongest),
        .defence = defence + now[POINT_DEF_GRADE_BONUS],
        .magic_attack = now[POINT_MAGIC_ATT_GRADE],
        .magic_defence = now[POINT_MAGIC_DEF_GRADE],
        .attack_speed = now[POINT_ATT_SPEED],
        .move_speed = now[POINT_MOV_SPEED],
        .cast_speed = now[POINT_CASTING_SPEED],
        .stat_points = now[POINT_STAT],
        .gold = now[POINT_GOLD],
    };
}
