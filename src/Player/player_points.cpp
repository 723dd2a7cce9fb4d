#include "src/Player/player_points.h"

#include <algorithm>
#include <utility>

#include "src/Player/game_manager.h"

void PlayerPoints::set_all(const std::vector<i64>& values) {
    std::copy_n(values.begin(), std::min<size_t>(values.size(), POINT_MAX_NUM), _points.begin());
    const PlayerPoints& now = *this;
    _player.player_level = int(now[POINT_LEVEL]);
    _player.player_next_exp = now[POINT_NEXT_EXP];
    _player.update_hp(int(now[POINT_HP]), int(now[POINT_MAX_HP]));
    _player.update_mp(int(now[POINT_SP]), int(now[POINT_MAX_SP]));
    show_again();
}

void PlayerPoints::show_again() const {
    const PlayerPoints& now = *this;
    player_changed.emit(_player.player_name, _player.player_level);
    hp_changed.emit(_player.player_hp, _player.player_max_hp);
    mp_changed.emit(_player.player_mp, _player.player_max_mp);
    if (now[POINT_NEXT_EXP] > 0) exp_changed.emit(now[POINT_EXP], now[POINT_NEXT_EXP]);
    gold_changed.emit(now[POINT_GOLD]);
    status_changed.emit();
}

void PlayerPoints::set(int point, i64 value) {
    _points[size_t(point)] = value;
    switch (point) {
        case POINT_LEVEL: {
            const int old = std::exchange(_player.player_level, int(value));
            player_changed.emit(_player.player_name, _player.player_level);
            if (old > 0 && value > old) log_line("[LEVEL UP] %d -> %d", old, value);
            break;
        }
        case POINT_HP: _player.update_hp(int(value)); break;
        case POINT_MAX_HP: _player.player_max_hp = int(value); break;
        case POINT_SP: _player.update_mp(int(value)); break;
        case POINT_MAX_SP: _player.player_max_mp = int(value); break;
        case POINT_NEXT_EXP: _player.player_next_exp = value; break;
        case POINT_GOLD: gold_changed.emit(value); break;
    }
    if (point == POINT_EXP || point == POINT_NEXT_EXP) exp_changed.emit((*this)[POINT_EXP], _player.player_next_exp);
    if (point == POINT_HP || point == POINT_MAX_HP) hp_changed.emit(_player.player_hp, _player.player_max_hp);
    if (point == POINT_SP || point == POINT_MAX_SP) mp_changed.emit(_player.player_mp, _player.player_max_mp);
    status_changed.emit();
}

CharacterStatusRecord PlayerPoints::status() const {
    const PlayerPoints& now = *this;
    const i64 attack = now[POINT_ATT_GRADE] + now[POINT_ATT_GRADE_BONUS];
    const i64 weakest = attack + now[POINT_WEAPON_MIN], strongest = attack + now[POINT_WEAPON_MAX];
    const bool armed = now[POINT_WEAPON_MAX] != 0;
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
