// Whom the player has targeted, as the server sees it.
#include <limits>

#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/Packets/subjects.h"
#include "src/Services/logger.h"
#include "src/UI/Display/game_hud.h"

namespace {

// Tries the actor's own name, then the one given, and at last makes one from the number: vid 42
// without either becomes Target_42.
std::string name_of(const Entity* actor, u32 vid, const std::string& otherwise = "") {
    const std::string name = actor ? Targeting::name_of(*actor) : "";
    if (!name.empty()) return name;
    return otherwise.empty() ? fill_text("Target_%d", vid) : otherwise;
}

struct TargetCreate : Packet<43> {
    std::string name = line(5, 33);
    u32 vid = at(38);
};
void _handle_target_create(GameClient& gc, const TargetCreate& p) {
    // Here 0 is simply passed over, while in _handle_target_hp() it clears the target.
    if (p.vid == 0) return;
    const Entity* actor = gc.other(p.vid);
    const std::string name = name_of(actor, p.vid, p.name);
    Logger::quest("Target create: %s VID=%d", name, p.vid);
    const Color color = Targeting::color_of(actor);
    // This packet tells no health, so an actor not known here is shown with full health and level
    // 0.
    const float percent = actor ? actor->get_hp_percent() : 100;
    if (gc.game_hud) gc.game_hud->show_target(name, percent, actor ? actor->level : 0, 0, 0, color);
    gc.targets.select(p.vid);
}

struct TargetDelete : Packet<5> {};
void _handle_target_delete(GameClient& gc, const TargetDelete&) { gc.targets.forget(); }

struct TargetHp : Packet<6> {
    u32 vid = at(1);  // 0: nobody any more
    u8 percent = at(5);
    // Both amounts need a packet of 14 bytes, since the second begins at 10 and takes four.
    // Shorter packets tell only the percentage.
    u32 hp = at(6).from_length(14);
    u32 max_hp = at(10).from_length(14);
};

// Brings a number down to what an int can hold, or to a lower limit if one is given.
int health(u64 points, u64 most = std::numeric_limits<int>::max()) { return int(std::min(points, most)); }

void _handle_target_hp(GameClient& gc, const TargetHp& p) {
    if (p.vid == 0) return gc.targets.forget();
    // A packet still under way when the player leaves a target would otherwise select it again.
    if (gc.targets.was_just_left(p.vid)) return;
    Entity* actor = gc.other(p.vid);
    // The maximum comes first because it limits the health: 1200 of 1000 becomes 1000.
    const int most = health(p.max_hp), hp = health(p.hp, u64(most));
    if (actor && most > 0) {
        actor->max_hp = most;
        // If no health is told it is worked out from the percentage: 50 of a maximum of 3000 gives
        // 1500. The product is made in 64 bits so it cannot overflow, and a percentage above 100
        // ends at the maximum.
        actor->hp = hp > 0 ? hp : health(u64(p.percent) * u64(most) / 100, u64(most));
        actor->hp_told = true;
    }
    const std::string name = name_of(actor, p.vid);
    const Color color = Targeting::color_of(actor);
    const int level = actor ? actor->level : 0;
    // The display gets the numbers as told, not the health worked out for the actor, and it is
    // served even when the actor is unknown.
    if (gc.game_hud) gc.game_hud->show_target(name, p.percent, level, hp, most, color);
    gc.targets.select(p.vid);
}

struct TargetUpdate : Packet<14> {  // where the target of a quest is
    u32 id = at(1);
    u32 x = at(5);
    u32 y = at(9);
};
// The place of a quest's target is only logged. It changes neither the selected target nor the
// display.
void _handle_target_update(GameClient&, const TargetUpdate& p) {
    Logger::quest("Target update: %d at %d, %d", p.id, p.x, p.y);
}

struct TargetInfo : Packet<17> {
    u32 vid = at(1);
    u32 race = at(5);
    u32 level = at(9);
    u32 skill_level = at(13);
};
void _handle_target_info(GameClient&, const TargetInfo& p) {
    log_line("[Target] VID=%d race=%d level=%d skill=%d", p.vid, p.race, p.level, p.skill_level);
}

}  // namespace

// Both GC_TARGET and GC_TARGET_CREATE can select a target. GC_TARGET_DELETE, or GC_TARGET with vid
// 0, drops it.
const PacketSubject TARGET = {
    {GC_TARGET_INFO, _handle_target_info},
    {GC_TARGET, _handle_target_hp},
    {GC_TARGET_UPDATE, _handle_target_update},
    {GC_TARGET_DELETE, _handle_target_delete},
    {GC_TARGET_CREATE, _handle_target_create},
};
