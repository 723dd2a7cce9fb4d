/*
 * Keeps a player in step with his saved character, with the others on the map and with his own
 * client. Changed numbers end in refresh_points, which compares them with what the client was told
 * last and sends the differences; a changed appearance goes through refresh_look, which tells the
 * map and then the numbers. Items go in and out by put_item and remove_item, which report the cell
 * and let an open exchange follow. While he plays, hp and place are kept here, and remember writes
 * them back to the character.
 */
#include <algorithm>
#include <utility>

#include "engine/core/tree.h"
#include "practice/service/ailments.h"
#include "practice/service/service.h"
#include "practice/service/together/exchange.h"
#include "practice/service/together/party.h"

namespace practice {

namespace {

constexpr int STRENGTH = 2;  // by each level of a skill that makes stronger

enum Point {  // the character's numbers, as the client counts them
    LEVEL = 1,
    EXP = 3,
    NEXT_EXP = 4,
    HP = 5,
    MOST_HP = 6,
    SP = 7,
    MOST_SP = 8,
    GOLD = 11,
    ST = 12,
    HT = 13,
    DX = 14,
    IQ = 15,
    DEFENCE = 16,
    ATTACK_SPEED = 17,
    ATTACK = 18,
    MOVING_SPEED = 19,
    CASTING_SPEED = 21,
    STAT_POINTS = 26,
    SKILL_POINTS = 28,
    WEAPON_LEAST = 29,
    WEAPON_MOST = 30,
};

constexpr int STAT_POINTS_A_LEVEL = 3;
constexpr int RIDING_SKILLS[] = {137, 138, 139};  // known as long as one sits on a horse

}  // namespace

Player::Player(Line& its_line, Character& its_character, GameMap& its_map, u32 its_vid)
    : line(its_line), character(its_character), map(its_map), _since(now()) {
    vid = its_vid;
    kind = ActorKind::PLAYER;
    race = u32(character.race);
    name = character.name;
    level = character.level;
    at = character.at;
    direction = 36;  // one sees him from behind
    most_hp = character.most_hp();
    hp = std::clamp(character.hp, 1, most_hp);  // who left dead comes back alive
    // The flag is set by travel and used up here, so hunting goes on after a change of map but not
    // after a later login.
    if (std::exchange(character.hunts_on, false)) affects = HUNTS_BY_ITSELF;
    // ride lends these skills, and they may still be in the saved character of somebody who left
    // on his mount.
    for (const int skill : RIDING_SKILLS) character.skills.erase(skill);
    character.skills.erase(LEADERSHIP);
}

Outfit Player::outfit() const {
    Outfit outfit = character.outfit();
    outfit.mount = mount;
    return outfit;
}

// 0 stands for no guild, and goes out like that in the packets that show him.
u32 Player::guild() const {
    const Guild* guild = map.service.guilds.of(character);
    return guild ? guild->id : 0;
}

// Each call counts the time since the one before and starts afresh, so no stretch is counted twice
// however often it is called.
void Player::remember() {
    character.at = at;
    character.hp = hp;
    character.minutes += (now() - std::exchange(_since, now())) / 60;
}

// ---- What happens to it ----

void Player::hear(const std::string& text) { line.send(say::chat(say::INFORMATION, 0, text)); }
void Player::tell_client(const std::string& command) { line.send(say::chat(say::COMMAND, 0, command)); }

// 0 gets him off. The skills change before the list goes out, and the quickslots come after it, so
// the client has the skills by the time a slot points at them.
void Player::ride(u32 what) {
    mount = what;
    for (const int skill : RIDING_SKILLS)
        if (mount) character.skills[skill] = 1;
        else character.skills.erase(skill);
    line.send(say::skills(character));
    if (mount) offer_riding_skills();
    refresh_look();
}

// The client's window of skills doesn't show them, so they go on free quickslots by themselves.
void Player::offer_riding_skills() {
    constexpr u16 PLACES[] = {10, 12, 14};  // in the character's list of skills, which it has once it has a branch
    // Finding the first of the three on a quickslot counts as having them all, so the others
    // aren't laid out again.
    const auto is_one = [&](const Quickslot& slot) { return slot.type == Quickslot::SKILL && slot.value == PLACES[0]; };
    if (character.skill_group == 0 || std::ranges::any_of(character.quickslots, is_one)) return;
    size_t position = 5;  // F6
    for (const u16 place : PLACES) {
        Quickslot& slot = character.quickslots[position];
        // A slot that is already filled stays as it is and its skill gets none. The position moves
        // on all the same, so the three keep to positions 5, 6 and 7.
        if (slot.type == Quickslot::EMPTY) slot = {Quickslot::SKILL, place};
        line.send(say::quickslot(int(position++), slot));
    }
}

// The dead are left alone, so a death is told once. hp stops at 0, but the whole blow is shown: 50
// against 30 hp is told as 50.
void Player::hurt(int damage) {
    if (dead()) return;
    hp = std::max(hp - damage, 0);
    map.tell_all(say::damage(vid, damage));
    refresh_points();
    if (!dead()) return;
    if (exchange) exchange->leave(*this);
    recover_from_all(*this);
    affects &= HUNTS_BY_ITSELF;  // its client goes on as soon as it rises
    map.tell_all(say::dies(vid));
    line.enter_phase(PHASE_DEAD);
}

void Player::heal(int points) {
    if (!dead()) hp = std::min(hp + points, most_hp);
    refresh_points();
}

// hp is raised before he joins again, because appears marks whoever is dead. The warp has to stay
// the last step, as nothing here may be touched after it.
void Player::rise(bool in_village) {
    hp = most_hp / 2;
    longer_chains = false;  // its client begins anew
    map.leave(*this);       // who rises beside his enemy still has him as his target
    line.enter_phase(PHASE_GAME);
    map.join(*this);
    refresh_points();
    if (in_village) warp(map.service.village().kind.name);  // may end this player
}

void Player::warp(const std::string& map_name) { warp(map_name, map.service.map(map_name).kind.start); }

void Player::warp(const std::string& map_name, Vec2 to) {
    // Another map means a new login. On the same map he leaves and joins again, so the others lose
    // him at the old place and find him at the new one.
    if (map_name != map.kind.name) return travel(map_name, to);
    map.leave(*this);
    map.part(*this);
    at = map.place_beside_others(to);
    map.join(*this);
}

// To the core the client comes by itself; it logs in there and selects the same character.
void Player::travel(const std::string& map_name, Vec2 to) {
    map.leave(*this);
    at = to;
    // core_of is asked with the character below, so his new map has to be written into it first.
    character.map = map_name;
    character.hunts_on = affects & HUNTS_BY_ITSELF;
    line.send(say::warp(to, map.service.core_of(character)));
    line.leave_game();
}

// ---- What it gains and loses ----

Bag* Player::bag(Window place) {
    // Storage and mall belong to the account, so its characters share them; the other windows lie
    // with the character.
    switch (place) {
        case Window::bag: return &character.bag;
        case Window::storage: return &line.account->storage;
        case Window::mall: return &line.account->mall;
        case Window::dragon_souls:
        case Window::materials:
        case Window::books:
        case Window::stones:
        case Window::change_items:
        case Window::costumes:
        case Window::switchbot:
        case Window::companion: return &character.storage(place);
    }
    // A window outside the list gives null. tell_cell, put_item and remove_item use the result at
    // once, so they need one from the list.
    return nullptr;
}

void Player::tell_cell(int cell, Window in) {
    line.send(say::cell(cell, bag(in)->at(cell), in));
    if (exchange) exchange->follow_bags();
}

void Player::put_item(int cell, const Item& item, Window in) {
    bag(in)->put(cell, item);
    tell_cell(cell, in);
}

// The cell must hold an item. Its kind is looked up before the removal, since the cell may be
// empty afterwards.
void Player::remove_item(int cell, u32 count, Window from) {
    const ItemKind& kind = *bag(from)->at(cell)->kind;
    bag(from)->remove(cell, count);
    tell_cell(cell, from);
    // When the last of a stack is gone, quickslots on this cell turn to another cell with the same
    // kind, or become empty if there is none.
    if (from == Window::bag && !character.bag.at(cell)) follow_on_quickslots({{cell, character.bag.cell_with(kind)}});
}

// Maps old cells to new ones, where no value empties the slot. Each slot is looked at once, so a
// swap of 3 and 5 works without one move undoing the other.
void Player::follow_on_quickslots(const std::map<int, std::optional<int>>& moved) {
    for (size_t position = 0; position < character.quickslots.size(); ++position) {
        Quickslot& slot = character.quickslots[position];
        const auto move = moved.find(slot.value);
        if (slot.type != Quickslot::ITEM || move == moved.end()) continue;
        slot = move->second ? Quickslot{Quickslot::ITEM, u16(*move->second)} : Quickslot();
        line.send(say::quickslot(int(position), slot));
    }
}

bool Player::take_soul(const Item& item) {
    const Bag& souls = *bag(Window::dragon_souls);
    // Each grade has its own row of cells: for refined 2 the search starts at twice
    // SOULS_OF_A_GRADE and ends before three times that. A full row gives false, even if other
    // grades have room.
    const int first = item.kind->refined * SOULS_OF_A_GRADE;
    for (int cell = first; cell < first + SOULS_OF_A_GRADE; ++cell)
        if (!souls.at(cell)) {
            put_item(cell, item, Window::dragon_souls);
            return true;
        }
    return false;
}

bool Player::take(const Item& item) {
    if (item.kind->kept_in == Window::dragon_souls) return take_soul(item);
    const std::optional<int> cell = character.bag.place_for(item);
    if (!cell) return false;
    const Item* there = character.bag.at(*cell);
    // The place may already hold a stack, and then both counts are put there together: 3 onto 5
    // makes 8.
    put_item(*cell, item.part(item.count + (there ? there->count : 0)));
    return true;
}

void Player::gain_exp(i64 exp) {
    const int before = character.level;
    character.exp += exp;
    // exp counts from the current level, and one gain may bring several. If two levels ask 300 and
    // 500, 900 gained from nothing passes both and leaves 100, with 6 stat points and 2 skill
    // points.
    while (character.exp >= character.next_exp()) {
        character.exp -= character.next_exp();
        level = ++character.level;
        character.stat_points += STAT_POINTS_A_LEVEL;
        ++character.skill_points;
        // Asks the character, because most_hp here isn't renewed until refresh_points.
        if (!dead()) hp = character.most_hp();
        character.sp = character.most_sp();
        // He himself is left out, as refresh_points tells him his level below.
        map.tell_all(say::point(vid, LEVEL, level), this);  // the others see it too
    }
    refresh_points();
    if (character.level == before) return;
    map.service.guilds.has_risen(*this);
    hear(fill_text("^LEVEL_UP %d %d %d*^", level, character.stat_points, character.skill_points));
    if (character.skill_group == 0) hear("^CHOOSE_BRANCH*^");
}

void Player::strengthen(int skill, int level, const SkillKind& how) {
    // Using the skill again replaces its entry: the time starts anew and the strength doesn't add
    // up. Level 10 gives 20.
    _lasting[skill] = {STRENGTH * level, how.affect, now() + how.lasts};
    line.send(say::affected(skill, ATTACK, STRENGTH * level, how.lasts));
    // A kind with a negative affect has no bit to show, so only its strength counts.
    if (how.affect >= 0) affects |= u64(1) << how.affect;
    refresh_look();
}

void Player::weaken(int skill) {
    // extract hands over the removed entry, so its affect is still known when the bit is cleared.
    const auto lasting = _lasting.extract(skill);
    if (lasting.empty()) return;
    line.send(say::no_longer_affected(skill, ATTACK));
    if (lasting.mapped().affect >= 0) affects &= ~(u64(1) << lasting.mapped().affect);
    refresh_look();
}

int Player::strength() const {
    int sum = strength_in_party(*this);
    // What has run out stays in the list until recover clears it, so the time is checked here too.
    for (const auto& [skill, lasting] : _lasting) sum += lasting.until > now() ? lasting.strength : 0;
    for (const auto& [skill, how] : map.service.world.skills)
        if (how.kind == "passive" && character.skills.contains(skill)) sum += STRENGTH * character.skills.at(skill);
    return sum;
}

void Player::wait_for(int skill, double seconds) { _ready_at[skill] = now() + seconds; }

double Player::waits_for(int skill) const {
    const auto ready = _ready_at.find(skill);
    return ready == _ready_at.end() ? 0 : std::max(0.0, ready->second - now());
}

void Player::recover() {
    // Goes through a copy, since weaken takes entries out of _lasting and would spoil the loop. It
    // stands before the check for the dead, so their effects run out too.
    for (const auto& [skill, lasting] : std::map(_lasting))
        if (lasting.until <= now()) weaken(skill);
    // A twentieth with each call, rounded down: 1000 most_hp give 50, and fewer than 20 would give
    // nothing.
    constexpr int PART = 20;
    if (dead()) return;
    hp = std::min(hp + most_hp / PART, most_hp);
    character.sp = std::min(character.sp + character.most_sp() / PART, character.most_sp());
    refresh_points();
}

std::array<i64, 255> Player::points() const {
    constexpr i64 USUAL_SPEED = 100;
    const Item* weapon = character.weapon();
    const Span damage = weapon ? weapon->kind->damage : Span();
    // Numbers that aren't set below go out as 0.
    std::array<i64, 255> values = {};
    values[LEVEL] = level;
    values[EXP] = character.exp;
    values[NEXT_EXP] = character.next_exp();
    values[HP] = hp;
    values[MOST_HP] = most_hp;
    values[SP] = character.sp;
    values[MOST_SP] = character.most_sp();
    values[GOLD] = character.gold;
    values[ST] = character.st;
    values[HT] = character.ht;
    values[DX] = character.dx;
    values[IQ] = character.iq;
    values[DEFENCE] = character.defence();
    // 100 st and a strength of 20 give 220.
    values[ATTACK] = 2 * character.st + strength();
    values[ATTACK_SPEED] = values[MOVING_SPEED] = values[CASTING_SPEED] = USUAL_SPEED;
    values[STAT_POINTS] = character.stat_points;
    values[SKILL_POINTS] = character.skill_points;
    values[WEAPON_LEAST] = damage.least;
    values[WEAPON_MOST] = damage.most;
    return values;
}

void Player::refresh_points() {
    // Comes before points, which reads most_hp.
    most_hp = character.most_hp();
    const std::array<i64, 255> values = points();
    // The first call sends the whole table, later ones a packet for each number that differs from
    // _told.
    if (!std::exchange(_told_all, true)) line.send(packet_of(GC_CHARACTER_POINTS, values));
    else
        for (int number = 0; number < std::ssize(values); ++number)
            if (values[number] != _told[number]) line.send(say::point(vid, number, values[number]));
    // Needs the old numbers, so _told is overwritten only after this.
    if (values[HP] != _told[HP] || values[MOST_HP] != _told[MOST_HP]) map.tell_health(*this);
    _told = values;
    if (exchange) exchange->follow_bags();
}

void Player::refresh_look() {
    map.tell_all(say::look(*this));
    refresh_points();
}

}  // namespace practice
