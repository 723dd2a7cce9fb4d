// The party of the player's character, as the server tells it: who is in it, how they are, and who of them is near. It
// outlives the windows.
//
//     for (const PartyMemberRecord& member : gc.party.membri()) ...
//     if (gc.party.near(vid)) ...  // whoever that is, he is one of them
//     gc.party.changed.connect(this, &PartyUI::show);
#pragma once

#include <string>
#include <vector>

#include "engine/core/changes.h"
#include "engine/core/numbers.h"

class GameManager;

enum PartyState {  // a member's role, as the server counts them
    STATE_NORMAL,
    STATE_LEADER,
    STATE_ATTACKER,
    STATE_TANKER,
    STATE_BUFFER,
    STATE_SKILL_MASTER,
    STATE_BERSERKER,
    STATE_DEFENDER,
};

struct PartyMemberRecord {
    u32 pid = 0;            // his character's number, on every map
    std::string name = {};  // empty: he isn't in the game
    int role = -1;          // a PartyState; -1: not known yet
    int hp_percent = 100;
    std::vector<int> bonuses = {};  // that the party gives him
    u32 vid = 0;                    // 0: he is too far away to be seen
    bool leads() const { return role == STATE_LEADER; }
};

class PlayerParty {
public:
    explicit PlayerParty(const GameManager& game_manager) : _player(game_manager) {}

    const std::vector<PartyMemberRecord>& membri() const { return _members; }  // in the order in which they came
    const PartyMemberRecord* member(u32 pid) const;                            // null: he isn't one; so with the next
    const PartyMemberRecord* near(u32 vid) const;
    const PartyMemberRecord* me() const { return member(_own); }
    bool in_gruppo() const { return !_members.empty(); }
    bool capo() const { return me() && me()->leads(); }  // he leads it
    int modo() const { return _mode; }                   // how experience is shared
    bool can_heal() const { return _can_heal; }
    Changes changed;

    // ---- What the server tells. Of somebody who isn't in it, it changes nothing. ----
    void add_member(u32 pid, const std::string& name);  // far away, until he is linked
    void rename_member(u32 pid, const std::string& name);
    void update_member(u32 pid, int role, int hp_percent, const std::vector<int>& bonuses);
    void remove_member(u32 pid);  // the player himself: the party is over for him
    void link_member(u32 pid, u32 vid);
    void unlink_member(u32 pid) { link_member(pid, 0); }
    void unlink_all();
    void set_loot_mode(int mode);
    void party_heal_ready(bool ready = true);
    void clear_all();
    void forget();  // the next character is in another one

private:
    template <class Change> void change(u32 pid, Change change_him);

    const GameManager& _player;
    std::vector<PartyMemberRecord> _members;
    u32 _own = 0;  // the number of the player's character; 0: not known yet
    int _mode = 0;
    bool _can_heal = false;
};
