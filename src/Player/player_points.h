// The numbers by which the server describes the player's own character: level, health, gold, strength ...
//
//     gc.points[POINT_GOLD]
//     gc.points.hp_changed.connect(this, &GameHUD::update_hp);
//
// A window that is made later asks show_again() for what it has missed.
#pragma once

#include <array>
#include <string>

#include "engine/core/changes.h"

class GameManager;

enum PointType {
    POINT_LEVEL = 1,
    POINT_LEVEL_STEP = 2,  // quarters of a level
    POINT_EXP = 3,
    POINT_NEXT_EXP = 4,
    POINT_HP = 5,
    POINT_MAX_HP = 6,
    POINT_SP = 7,
    POINT_MAX_SP = 8,
    POINT_GOLD = 11,
    POINT_ST = 12,
    POINT_HT = 13,
    POINT_DX = 14,
    POINT_IQ = 15,
    POINT_DEF_GRADE = 16,
    POINT_ATT_SPEED = 17,
    POINT_ATT_GRADE = 18,
    POINT_MOV_SPEED = 19,
    POINT_CLIENT_DEF_GRADE = 20,
    POINT_CASTING_SPEED = 21,
    POINT_MAGIC_ATT_GRADE = 22,
    POINT_MAGIC_DEF_GRADE = 23,
    POINT_STAT = 26,   // to be spent on strength and the like
    POINT_SKILL = 28,  // to be spent on skills
    POINT_WEAPON_MIN = 29,
    POINT_WEAPON_MAX = 30,
    POINT_BOW_DISTANCE = 34,
    POINT_ATT_GRADE_BONUS = 95,
    POINT_DEF_GRADE_BONUS = 96,
    POINT_MAX_NUM = 255,
};

// What the status window shows.
struct CharacterStatusRecord {
    std::string name;
    i64 level = 0, exp = 0, next_exp = 0;
    i64 hp = 0, max_hp = 0, mp = 0, max_mp = 0;
    i64 strength = 0, dexterity = 0, vitality = 0, intelligence = 0;
    std::string attack;  // "47-51"
    i64 defence = 0, magic_attack = 0, magic_defence = 0;
    i64 attack_speed = 0, move_speed = 0, cast_speed = 0;
    i64 stat_points = 0, gold = 0;
};

class PlayerPoints {
public:
    explicit PlayerPoints(const GameManager& game_manager) : _player(game_manager) {}

    i64 operator[](int point) const { return _points[size_t(point)]; }
    int level() const { return int((*this)[POINT_LEVEL]); }
    CharacterStatusRecord status() const;

    Signal<void(const std::string& name, int level)> player_changed;
    Signal<void(int hp, int max_hp)> hp_changed;
    Signal<void(int mp, int max_mp)> mp_changed;
    Signal<void(i64 exp, i64 next_exp)> exp_changed;  // next_exp 0: there is no higher level
    Signal<void(i64 gold)> gold_changed;
    Changes status_changed;  // any of them
    void show_again() const;

    // ---- What the server tells ----
    void set_all(const std::vector<i64>& values);  // from point 0 on; the rest stays
    void set(int point, i64 value);
    void update_hp(int hp, int max_hp = -1);  // -1: the maximum stays
    void update_mp(int mp, int max_mp = -1);

private:
    void tell(int point) const;

    const GameManager& _player;
    std::array<i64, POINT_MAX_NUM + 1> _points = {};
};
