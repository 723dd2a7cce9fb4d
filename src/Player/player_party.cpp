/*
 * Maintains the member list and emits changed after an update, even one whose pid matches nobody.
 * Updates to a single record go through change, which looks it up by pid. The player's own pid is
 * learned only when a link carries his vid, so me() is null until then; clear_all keeps that pid
 * for a later party, and forget drops it.
 */
#include "src/Player/player_party.h"

#include "engine/core/find.h"
#include "src/Player/game_manager.h"

namespace {

// 0 stands for unknown: without this test near(0) would return the first member who is out of
// sight.
template <class List, class Field> auto* find(List& list, u32 number, Field field) {
    return number == 0 ? nullptr : find_in(list, number, field);
}

}  // namespace

const PartyMemberRecord* PlayerParty::member(u32 pid) const { return find(_members, pid, &PartyMemberRecord::pid); }
const PartyMemberRecord* PlayerParty::near(u32 vid) const { return find(_members, vid, &PartyMemberRecord::vid); }

template <class Change> void PlayerParty::change(u32 pid, Change change_him) {
    if (auto* member = find(_members, pid, &PartyMemberRecord::pid)) change_him(*member);
    changed.emit();
}

void PlayerParty::add_member(u32 pid, const std::string& name) {
    constexpr size_t MOST = 100;
    // A known pid isn't added twice; with 100 in the list a new one is left out.
    if (!member(pid) && _members.size() < MOST) _members.push_back({.pid = pid});
    change(pid, [&](PartyMemberRecord& member) { member.name = name, member.vid = 0; });
}

void PlayerParty::rename_member(u32 pid, const std::string& name) {
    change(pid, [&](PartyMemberRecord& member) { member.name = name; });
}

void PlayerParty::update_member(u32 pid, int role, int hp_percent, const std::vector<int>& bonuses) {
    change(pid, [&](PartyMemberRecord& member) {
        member.role = role;
        member.hp_percent = hp_percent;
        member.bonuses = bonuses;
    });
}

void PlayerParty::remove_member(u32 pid) {
    if (me() && pid == _own) return clear_all();
    std::erase_if(_members, [pid](const PartyMemberRecord& member) { return member.pid == pid; });
    changed.emit();
}

void PlayerParty::link_member(u32 pid, u32 vid) {
    // Unlinking passes vid 0, which must not count as the player's own even while player_id is 0.
    if (vid != 0 && vid == _player.player_id) _own = pid;
    change(pid, [vid](PartyMemberRecord& member) { member.vid = vid; });
}

void PlayerParty::unlink_all() {
    for (PartyMemberRecord& member : _members) member.vid = 0;
    changed.emit();
}

void PlayerParty::set_loot_mode(int mode) {
    _mode = mode;
    changed.emit();
}

void PlayerParty::party_heal_ready(bool ready) {
    _can_heal = ready;
    changed.emit();
}

void PlayerParty::clear_all() {
    _members.clear();
    changed.emit();
}

void PlayerParty::forget() {
    _own = 0;
    _mode = 0;
    _can_heal = false;
    clear_all();
}
