/*
 * Keeps a player's companion in step in three places: the saved Companion, the client's window and
 * a node that walks on the map. call_companion() notes whether he is out, replaces the node and
 * tells the client. Once a second the node either runs after its owner or, when near enough, gives
 * a blessing, which changes the saved Companion and so is told to the client again.
 */
#include "practice/service/village/companion.h"

#include "engine/core/tree.h"
#include "engine/core/wait.h"

namespace practice {

namespace {

constexpr float BESIDE = 3 * METRE;
constexpr u32 MAN = 10, WOMAN = 11;  // merchants of these races look like shamans to the client

// What he wears lies in cells of its own.
Outfit clothes_of(Character& owner) {
    // Without anything for the head he shows his own hair. Hair goes by the looks of the item,
    // body and weapon by its vnum.
    Outfit outfit = {.hair = Outfit::OWN_HAIR};
    for (const auto& [cell, item] : owner.storage(Window::companion).items()) {
        if (item.kind->wear == BODY) outfit.body = item.kind->vnum;
        if (item.kind->wear == WEAPON) outfit.weapon = item.kind->vnum;
        if (item.kind->wear == HEAD) outfit.hair = item.kind->looks;
    }
    return outfit;
}

}  // namespace

void tell_companion(Player& player) {
    const Companion& his = player.character.companion;
    // An empty name means that there is no companion, and the client clears its window.
    if (his.name.empty()) return player.tell_client("BuffNPCClear");
    std::string levels, uses;
    // Each number brings its own space in front, which is why the texts below have none before the
    // lists.
    for (const int level : his.skills) levels += fill_text(" %d", level);
    for (const int use : his.uses) uses += fill_text(" %d", use);
    player.tell_client(fill_text("BuffNPCBasicInfo %s %d %d", his.name, his.sex, his.intelligence()));
    player.tell_client(fill_text("BuffNPCEXPInfo %d %d %d", his.level, his.exp, his.next_exp()));
    player.tell_client(fill_text("BuffNPCSkillInfo%s %d", levels, his.points));
    player.tell_client("BuffNPCSkillUseStatus" + uses);
    player.tell_client(his.summoned ? "BuffNPCSummon" : "BuffNPCUnsummon");
}

void recall_companion(Player& player) {
    // He needs a new node on this map. call_companion() tells the client by itself, so the other
    // branch is only for one who isn't out.
    if (player.character.companion.summoned) call_companion(player, true);
    else tell_companion(player);
}

WalkingCompanion* walking_companion(Player& player) {
    for (WalkingCompanion* one : player.map.children<WalkingCompanion>())
        if (one->owner == player.vid) return one;
    return nullptr;
}

void call_companion(Player& player, bool comes) {
    player.character.companion.summoned = comes;
    // The earlier one is freed first, so that calling him twice doesn't leave two.
    if (WalkingCompanion* earlier = walking_companion(player)) earlier->free();
    if (comes) player.map.add<WalkingCompanion>(player.map, player);
    tell_companion(player);
}

// ---- On the map ----

WalkingCompanion::WalkingCompanion(GameMap& map, Player& its_owner) : owner(its_owner.vid), _map(map) {
    // Name, sex and level are taken over once, here. Later dress() renews only the outfit.
    const Companion& his = its_owner.character.companion;
    _self.vid = map.service.new_vid();
    _self.kind = ActorKind::MERCHANT;
    _self.race = his.sex == 0 ? MAN : WOMAN;
    _self.name = his.name;
    _self.level = his.level;
    _self.at = map.free_place(its_owner.at, BESIDE);
    _self.kingdom = map.kingdoms_fight() ? its_owner.line.account->kingdom : 0;  // as his owner's
    _self.outfit = clothes_of(its_owner.character);
}

void WalkingCompanion::dress(Character& his_owner) {
    _self.outfit = clothes_of(his_owner);
    _map.tell_all(say::details(_self, _self.outfit, _self.kingdom));
}

void WalkingCompanion::entered() {
    for (const Player* player : _map.players()) show_to(player->line);
    every(1, [this] { act(); });
}

void WalkingCompanion::leaving() { _map.tell_all(say::disappears(_self.vid)); }

void WalkingCompanion::show_to(Line& line) const {
    line.send(say::appears(_self));
    line.send(say::details(_self, _self.outfit, _self.kingdom));
}

void WalkingCompanion::act() {
    constexpr float RUN = 8 * METRE;  // a second
    // The owner is looked up by VID each time, since he may have left the map; then the companion
    // goes too.
    Player* player = _map.player(owner);
    if (!player) return free();
    const Vec2 way = player->at - _self.at;
    const float length = glm::length(way);
    // Beyond this line the length is more than 6 metres, so the division below never meets a zero.
    if (length <= 2 * BESIDE) return bless();
    // He stops 3 metres short: at 12 metres the factor is 1 - 3 / 12 = 0.75, so he aims 9 metres
    // ahead, which takes 1125 milliseconds.
    const Vec2 to = _map.straight_on(_self.at, way * (1 - BESIDE / length));
    _self.turn_to(to);
    const int milliseconds = int(1000 * glm::distance(to, _self.at) / RUN);
    // Only now, because the distance above is measured from the old place.
    _self.at = to;
    _map.tell_all(say::moves(_self, say::GO, 0, milliseconds));
}

// One blessing at a time. He learns by it.
void WalkingCompanion::bless() {
    constexpr int LASTS = 60, WAIT = 20, LEARNED = 25, MOST_LEVEL = 99;
    Player* player = _map.player(owner);
    if (!player || player->dead()) return;
    Companion& his = player->character.companion;
    for (size_t place = 0; place < his.skills.size(); ++place) {
        const int skill = COMPANION_SKILLS[place], level = his.skills[place];
        // Skips what he hasn't learned, what has a use other than 0 and what still waits. The
        // first skill left in the order of COMPANION_SKILLS is the one he gives.
        if (level == 0 || his.uses[place] != 0 || _ready_at[place] > now()) continue;
        _ready_at[place] = now() + WAIT;
        player->strengthen(skill, level, {.lasts = LASTS});
        _map.tell_all(packet_of(GC_BUFF_NPC_USE_SKILL, u32(skill), _self.vid, u32(level)));
        player->tell_client(fill_text("BuffNPCSkillCooltime %d %d", place, WAIT));
        his.exp += LEARNED;
        if (his.exp >= his.next_exp() && his.level < MOST_LEVEL) {
            // The price of the old level is taken off before the level rises, and the rest is
            // kept: if 100 were needed, 90 + 25 would leave 15. One blessing raises him by one
            // level at most.
            his.exp -= his.next_exp();
            ++his.level;
            ++his.points;
        }
        return tell_companion(*player);
    }
}

}  // namespace practice
