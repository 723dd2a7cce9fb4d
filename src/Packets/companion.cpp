// The companion who goes along with a player and blesses him.
#include "engine/core/tree.h"
#include "src/Chat/locale_client.h"
#include "src/Client/chat_manager.h"
#include "src/Client/server_commands.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/Packets/subjects.h"
#include "src/Services/audio_manager.h"
#include "src/UI/Character/companion_name_ui.h"
#include "src/UI/Character/companion_texts.h"
#include "src/UI/Character/shamano_ui.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/questions.h"
#include "src/World/Actors/entity.h"
#include "src/World/Actors/skill_motions.h"
#include "src/World/Player/player.h"

// ---- What the player wants of him ----

void ShamanoUI::wire(GameClient& gc) {
    follow(gc.items, gc.companion);
    for (const auto& cells : {_worn, _given}) cells->follow(gc.items, ItemPlace::companion);
    // Items of all places report through this one signal, so changes outside the companion's cells
    // are passed over.
    gc.items.changed.connect(this, [this](ItemCell cell) {
        if (cell.place == ItemPlace::companion) show_book();
    });
    wished.connect(this, [&gc](Wish wish, u32 first, u32 second) {
        gc.network_manager.send_buff_npc_action(wish, first, second);
    });
    // The same window serves for naming a new companion and for renaming him; the mode passed here
    // tells it which, as _handle_buff_npc_action does with CREATE.
    new_name_wanted.connect(this, [&gc] { window(gc, gc.companion_name_ui).apri_creazione(CompanionNameUI::RENAME); });
    chat_info.connect(this, [&gc](const std::string& text) { gc.chat.system_message.emit(text); });
    item_used.connect(this, [&gc](int cell) { gc.items.use_wanted.emit({ItemPlace::companion, cell}); });
}

void CompanionNameUI::wire(GameClient& gc) {
    confirmed.connect(&gc.network_manager, &ClientPackets::send_buff_npc_create);
    name_is_empty.connect(this, [&gc] {
        gc.chat.system_message.emit(LocaleClient::interfaccia("TEKRO_BUFF_CHAT_INFO_NAME_IS_EMPTY"));
    });
}

namespace {

const WindowId COMPANION_WINDOW = {"shamano", Key::y, &Windows::buff_npc_ui};

// ---- How he is ----

using Words = ServerCommand::Words;

// Makes a plain function on the state into a server command. Every edit passes through
// gc.companion.change, so a new command should do the same rather than write to the state
// directly. The function is copied into the lambda because NEWS keeps it long after this call has
// returned.
template <class Change> ServerCommand::Follow changing(Change change) {
    return [change](GameClient& gc, const Words& words) {
        gc.companion.change([&](CompanionState& his) { change(his, words); });
    };
}

// Leaves name, level and skills as they were. They are stale while exists is false, until
// BuffNPCBasicInfo sets it again and further news fills in the rest.
void go(CompanionState& his, const Words&) {
    his.exists = his.summoned = false;
    his.skill_points = 0;
    his.exp = his.next_exp = 0;
}
// Word 0 is the command itself, so what it tells begins at word 1. The 3 beside this command in
// NEWS covers words 1 to 3.
void tell_who_he_is(CompanionState& his, const Words& words) {
    his.exists = true;
    his.name = words[1];
    his.sex = words.number(2);
    his.intelligence = words.number(3);
}
void tell_exp(CompanionState& his, const Words& words) {
    his.level = words.number(1);
    his.exp = words.amount(2);
    his.next_exp = words.amount(3);
}
// Levels come first and the free points right after them: with six skills, words 1 to 6 are levels
// and word 7 the points. That is the 7 in NEWS, which has to grow along with the array, as does
// the 6 of tell_uses.
void tell_skills(CompanionState& his, const Words& words) {
    for (size_t i = 0; i < his.skills.size(); ++i) his.skills[i].level = words.number(1 + i);
    his.skill_points = words.number(1 + his.skills.size());
}
void tell_uses(CompanionState& his, const Words& words) {
    for (size_t i = 0; i < his.skills.size(); ++i) his.skills[i].use = words.number(1 + i);
}
void tell_wait(CompanionState& his, const Words& words) {
    constexpr double LONGEST = 86'400;  // a day: the server may say "inf"
    // Both words are read as optionals, so a line with an unreadable place or time changes
    // nothing. The place is also held against the array's size before it is used as an index. "2
    // 30" makes skills[2] ready 30 seconds from now, and "2 inf" a day from now.
    const auto place = read_number<size_t>(words[1]);
    const auto seconds = read_number<double>(words[2]);
    if (place && seconds && *place < his.skills.size())
        his.skills[*place].ready_at = now() + std::min(*seconds, LONGEST);
}

// Being summoned and existing are separate: BuffNPCSummon and BuffNPCUnsummon leave exists alone,
// and only BuffNPCClear takes back both.
const ServerCommand NEWS[] = {
    {"BuffNPCSummon", 0, changing([](CompanionState& his, const Words&) { his.summoned = true; })},
    {"BuffNPCUnsummon", 0, changing([](CompanionState& his, const Words&) { his.summoned = false; })},
    {"BuffNPCClear", 0, changing(go)},
    {"BuffNPCBasicInfo", 3, changing(tell_who_he_is)},
    {"BuffNPCEXPInfo", 3, changing(tell_exp)},
    {"BuffNPCSkillInfo", 7, changing(tell_skills)},
    {"BuffNPCSkillUseStatus", 6, changing(tell_uses)},
    {"BuffNPCSkillCooltime", 2, changing(tell_wait)},
    {"OpenBuffNPCWindow", 0, [](GameClient& gc, const Words&) { window(gc, gc.buff_npc_ui).toggle_window(); }},
};

// ---- What became of a wish ----

void tell_about_grand_master(GameClient& gc, bool well, const std::string& skill) {
    const char* const sound = well ? "sound/effect/etc/skillup/skillup1.wav" : "sound/ui/loginfail.wav";
    // Each outcome has two texts, whose keys end in _1 and _2. Both are filled with the skill's
    // name and shown as two lines of one message.
    const std::string prefix = well ? "TEKRO_BUFF_POPUP_GRANDMASTER_SUCCESS"
                                    : "TEKRO_BUFF_POPUP_GRANDMASTER_NOT_SUCCESS";
    // Without an audio service the sound is left out, but the message still comes.
    if (auto* audio = service<AudioManager>()) audio->suona_2d(sound, "shamano");
    tell(gc, filled(prefix + "_1", skill) + "\n" + filled(prefix + "_2", skill));
}

void tell_result(GameClient& gc, const Words& words) {
    enum { GRAND_MASTER = 0, RESET = 5 };
    // A lambda, since the skill's place depends on the kind of result: word 3 for a grand master,
    // word 2 for a reset.
    const auto name = [&](size_t place) { return LocaleClient::nome_abilita(words.number(place)); };
    // Word 1 decides what the others mean. "0 1 7" tells that skill 7 became grand master, "0 0 7"
    // that it did not, and "5 7 12" that skill 7 was reset, with 12 put into the second line. A
    // word that is no number becomes -1 and ends in the default, which says nothing.
    switch (read_number<int>(words[1]).value_or(-1)) {
        case GRAND_MASTER: return tell_about_grand_master(gc, words.number(2) == 1, name(3));
        case RESET: {
            const std::string points = filled("TEKRO_BUFF_POPUP_RESET_SKILL_2", words.number(3));
            tell(gc, filled("TEKRO_BUFF_POPUP_RESET_SKILL_1", name(2)) + "\n" + points);
            return;
        }
        default: return;
    }
}

const ServerCommand RESULT = {"BuffNPCCreatePopup", 3, tell_result};

// ---- Packets ----

struct CompanionAction : Packet<2> {
    u8 action = at(1);  // 0: he may be made now
};
void _handle_buff_npc_action(GameClient& gc, const CompanionAction& p) {
    log_line("[Shamano] GC_BUFF_NPC_ACTION azione %d", p.action);
    if (p.action == 0) window(gc, gc.companion_name_ui).apri_creazione(CompanionNameUI::CREATE);
}

struct CompanionUsesSkill : Packet<13> {
    u32 skill = at(1);
    u32 vid = at(5);
    u32 level = at(9);
};
void _handle_buff_npc_use_skill(GameClient& gc, const CompanionUsesSkill& p) {
    Player* own = gc.player();
    // The player's own character is given just the skill's number. Another actor also gets a
    // grade, worked out from the level.
    if (own && gc.is_own(p.vid)) own->play_skill_animation(int(p.skill));
    if (Entity* companion = gc.other(p.vid)) companion->play_skill(int(p.skill), grade_of(int(p.level)));
}

}  // namespace

const PacketSubject COMPANION = {
    {GC_BUFF_NPC_ACTION, _handle_buff_npc_action},
    {GC_BUFF_NPC_USE_SKILL, _handle_buff_npc_use_skill},
};
