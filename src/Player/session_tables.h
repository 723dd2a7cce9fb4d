// What many parts of the client share about the session and its character. They are the main controller's own fields:
//
//     gc._quickslot_data[3].type == QuickslotEntry::skill
#pragma once

#include <array>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/files/json.h"

struct QuickslotEntry {
    enum { empty, item, skill, emotion };
    int type = empty;
    int value = 0;  // the server's for an item, a position in the skill bar, or the number of an action
};

struct ChestDropEntry {  // what may be in a chest
    u32 vnum = 0;
    u32 count = 1;
};

struct MapMarkRecord {  // of whom the area map shows
    enum { TIPO_NEMICO = 0, TIPO_NPC = 1, TIPO_WARP = 3 };
    int tipo = TIPO_NPC;
    u32 vnum = 0;
    std::string nome = {};
    int x = 0, y = 0;           // in server units, from the map's corner
    int regen = 0;              // 0: nobody comes back there
    int vivo = -1;              // 1: lives, 0: is dead, negative: that isn't told
    double fine_rinascita = 0;  // when a dead one comes back, on the game's clock; 0: that isn't told
};

// Of the character that is being played. They stay through warps, and begin anew with the next character: what the
// server doesn't send again must not be the last one's.
struct CharacterTables {
    std::array<QuickslotEntry, 36> _quickslot_data;

    // ---- Who may be attacked; RegolePvp asks these ----
    int _duel_mode = 0;                 // 0: no duel; 1: only the opponents in it; 2: nobody
    std::vector<u32> _duel_vids;        // the opponents
    std::set<std::string> _pvp_chiavi;  // pairs of players in a fight, "3:7"
    std::set<std::string> _gvg_chiavi;  // pairs of guilds at war
    std::set<u32> _pvp_sfide;           // who has challenged the player,
    std::set<u32> _pvp_vendette;        // who wants revenge,
    std::set<u32> _pvp_non_sfidabili;   // and whom he has asked himself

    struct {
        std::string partner = {};  // empty: nobody
        int love = 0;
    } marriage;

    std::vector<MapMarkRecord> segni_mappa;  // of the present map

    std::vector<i32> _kill_log;  // nine counters of whom he has slain, as the server last sent them

    int dungeon_qf_index = 0;
    std::map<std::string, i64> dungeon_flag;  // "5_cooldown", "5_back": when dungeon 5 opens again; seconds since 1970

    i64 _target_entity_id = -1;  // -1: none
    bool combo_attiva = false;   // the skill that makes his chains of blows longer is switched on
    int _player_race = -1;       // -1: not known yet
    int _skill_group = 0;        // 1 or 2 once he has chosen
    bool input_ignore = false;   // the server sends no pages of quests for him to read

    // On another map everybody gets a new VID, and the old ones may soon be somebody else's.
    void forget_vids() {
        _duel_mode = 0;
        _duel_vids.clear();
        _pvp_chiavi.clear();
        for (std::set<u32>* asked : {&_pvp_sfide, &_pvp_vendette, &_pvp_non_sfidabili}) asked->clear();
    }
};

struct SessionTables : CharacterTables {
    bool is_in_game = false;
    bool _attesa_primo_character = false;  // the next actor of a player's kind is the player's own
    int _move_debug_count = 0;             // move packets that the log has shown

    std::string cmd_username, cmd_password;      // from the command line
    std::string _last_username, _last_password;  // of the last login; only ever in memory
    int _last_char_slot = 0;
    int _fase_prec = -1;  // the last network phase

    bool ck_evento_attivo = false;  // the server plays cards these days

    std::map<u32, std::vector<ChestDropEntry>> drop_scrigni;  // by chest, as far as the server has told

    void forget_character() { static_cast<CharacterTables&>(*this) = {}; }
};
