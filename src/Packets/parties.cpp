// The player's party: who invites him, who is in it, how they are, and who of them is near.
#include <glm/geometric.hpp>

#include "src/Chat/chat_codes.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/made_windows.h"
#include "src/Client/server_commands.h"
#include "src/Network/network_manager.h"
#include "src/Packets/subjects.h"
#include "src/Packets/together_fields.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Quests/quest_letters.h"
#include "src/UI/Social/kingdom_war_ui.h"
#include "src/UI/Social/party_ui.h"
#include "src/UI/Touch/mobile_hud.h"
#include "src/World/Player/player.h"

namespace {

// How well he leads: one line of levels through all grades of the skill.
int _livello_comando(const PlayerSkillEntry& leadership) {
    // Each grade starts its own 20 lines: level 17 of grade 0 stays 17, level 20 of grade 1 gives
    // 20 - 19 + 20 = 21, and level 40 of grade 3 gives 40 - 39 + 60 = 61.
    constexpr int GRADE = 20, BEFORE[] = {0, 19, 29, 39};  // levels of the grades below
    const int grade = leadership.master_type;
    // The check keeps an unexpected grade from reading outside the table. Nothing is then taken
    // off the level.
    const int before = grade >= 0 && grade < std::ssize(BEFORE) ? BEFORE[grade] : 0;
    return leadership.level - before + GRADE * grade;
}

// Below the player's own health, and beside what else lies at that edge: his letters, and the war of the kingdoms.
Vec2 free_corner(const GameClient& gc) {
    // The corner starts at the safe left edge, 100 down, and is only ever pushed further: down by
    // the bars, to the right by letters and war window.
    constexpr float GAP = 4, BESIDE = 10;
    Vec2 corner = {margini_sicuri(10).left, 100};
    // Gives the lower right end of a control on the screen. One that is hidden or has no width yet
    // gives (0, 0) and so claims no room.
    const auto end = [](const Control* control) {
        return is_shown(control) && control->size().x > 0 ? control->on_screen(control->size()) : Vec2();
    };
    // A bar that ends at 130 moves the corner down to 134, while one that ends at 90 leaves it at
    // 100.
    if (gc.game_hud) corner.y = std::max(corner.y, end(gc.game_hud->child<Control>("TopBar")).y + GAP);
    if (gc.mobile_hud) corner.y = std::max(corner.y, gc.mobile_hud->below_affects() + GAP);
    if (gc._lettere_quest)
        for (const Control* letter : gc._lettere_quest->children<Control>())
            corner.x = std::max(corner.x, end(letter).x + BESIDE);
    corner.x = std::max(corner.x, end(gc.kingdom_war_ui).x + BESIDE);
    return corner;
}

}  // namespace

void PartyUI::wire(GameClient& gc) {
    constexpr int SKILL_INDEX_TONGSOL = 121;
    NetworkManager& session = gc.network_manager;
    follow(gc.party);
    // This and the next are functions, because skill and free room change while the window lives.
    livello_comando = [&gc] { return _livello_comando(gc.skills[SKILL_INDEX_TONGSOL]); };
    angolo = [&gc] { return free_corner(gc); };
    party_kick_requested.connect(&session, &ClientPackets::send_party_remove);
    party_leave_requested.connect(&gc.targets, &Targeting::leave_party);
    party_loot_mode_changed.connect(&session, &ClientPackets::send_party_parameter);
    party_set_state_requested.connect(&session, &ClientPackets::send_party_set_state);
    party_use_skill_requested.connect(&session, &ClientPackets::send_party_use_skill);
    // A member may be too far away to be among the known actors, and then there is nobody to
    // choose.
    party_member_touched.connect(this, [&gc](u32 vid) {
        if (gc.other(vid)) gc.targets.choose(vid);
    });
}

namespace {

// ---- Invitations ----

bool is_near(const GameClient& gc, u32 vid) {
    // Exactly 50 still counts as near. Height counts too, as the full positions are compared. If
    // either of the two is not there, the answer is no.
    constexpr float EARSHOT = 50;
    const Entity* other = gc.other(vid);
    const Player* own = gc.player();
    return other && own && glm::distance(own->position, other->position) <= EARSHOT;
}

// A yes to somebody who has gone on is a no.
void _rispondi_invito_gruppo(GameClient& gc, u32 leader_vid, bool si) {
    // Nearness is tested when he answers, not when he was invited: a yes to a leader who is 60
    // away by then goes out as a no. The server gets an answer either way.
    gc.network_manager.send_party_invite_answer(si && is_near(gc, leader_vid), leader_vid);
}

void _handle_party_invite(GameClient& gc, const PartyInvite& p) {
    Logger::party("Party invite from VID=%d", p.leader);
    // An unknown leader leaves the name out, but the question is still asked.
    const Entity* leader = gc.other(p.leader);
    const std::string question = (leader ? without_codes(leader->entity_name) : "") + testo("PARTY_DO_YOU_JOIN");
    // The answer comes after p is gone, so the leader's number is copied into the function.
    ask_meanwhile(gc, fill_text("Party %d", p.leader), question, [&gc, leader = p.leader](bool yes) {
        _rispondi_invito_gruppo(gc, leader, yes);
    });
}

// ---- Members ----

void _handle_party_add(GameClient& gc, const PartyAdd& p) {
    Logger::party("Party add: %s (PID=%d)", p.name, p.pid);
    gc.party.add_member(p.pid, p.name);
    // Called only so that the party's window is there. Its result is not needed.
    window(gc, gc.party_ui);
}

// Above his head, too, if he is near.
void show_health(const GameClient& gc, u32 pid) {
    // Goes from pid to member, from there to vid and to the actor, and does nothing if one of them
    // is missing. It is called after an update and after a link, since health and vid come in
    // separate packets and either may be first.
    const PartyMemberRecord* member = gc.party.member(pid);
    if (Entity* actor = member ? gc.other(member->vid) : nullptr) actor->set_hp_percent(float(member->hp_percent));
}

// The bonuses lie behind the 7 bytes that the packet must have, and take 14 more.
struct PartyUpdate : Packet<7> {
    u32 pid = at(1);
    u8 role = at(5);
    u8 hp_percent = at(6);
    std::array<i16, 7> bonuses = at(7);
};
void _handle_party_update(GameClient& gc, const PartyUpdate& p) {
    gc.party.update_member(p.pid, p.role, p.hp_percent, {p.bonuses.begin(), p.bonuses.end()});
    show_health(gc, p.pid);
}

void _handle_party_remove(GameClient& gc, const PartyRemove& p) {
    // The name must be read before remove_member, which ends the record that this points to.
    const PartyMemberRecord* member = gc.party.member(p.pid);
    Logger::party("Party remove: %s", member ? member->name : fill_text("PID_%d", p.pid));
    gc.party.remove_member(p.pid);
}

struct PartyParameter : Packet<2> {
    u8 mode = at(1);
};
void _handle_party_parameter(GameClient& gc, const PartyParameter& p) {
    Logger::net("Party parameter: mode=%d", p.mode);
    gc.party.set_loot_mode(p.mode);
}

// ---- Who of them is near ----

struct PartyLink : Packet<9> {
    // Link and unlink share this layout. The pid finds the member in the party, and the vid finds
    // his character in the world.
    u32 pid = at(1);
    u32 vid = at(5);
};

void _handle_party_link(GameClient& gc, const PartyLink& p) {
    // The link comes first, for show_health finds the actor by the vid that is stored here.
    gc.party.link_member(p.pid, p.vid);
    show_health(gc, p.pid);
}
void _handle_party_unlink(GameClient& gc, const PartyLink& p) {
    // An unlink of the player himself undoes the links of all at once. Otherwise it concerns one
    // member, who stays in the party.
    if (gc.is_own(p.vid)) gc.party.unlink_all();
    else gc.party.unlink_member(p.pid);
}

const ServerCommand HEALING = {
    "PartyHealReady", 0, [](GameClient& gc, const ServerCommand::Words&) { gc.party.party_heal_ready(); }};

}  // namespace

const PacketSubject PARTIES = {
    {GC_PARTY_INVITE, _handle_party_invite},
    {GC_PARTY_ADD, _handle_party_add},
    {GC_PARTY_UPDATE, _handle_party_update},
    {GC_PARTY_REMOVE, _handle_party_remove},
    {GC_PARTY_PARAMETER, _handle_party_parameter},
    {GC_PARTY_LINK, _handle_party_link},
    {GC_PARTY_UNLINK, _handle_party_unlink},
};
