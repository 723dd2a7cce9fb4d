// The shaman who goes along with a player: how one gets him, and what one can do for him.
#include "practice/service/village/companion.h"

#include <algorithm>

#include "practice/service/answers.h"
#include "practice/service/naming.h"
#include "practice/service/village/workbench.h"
#include "src/Rules/companion_prices.h"

namespace practice {

namespace answers {

namespace {

// Lets a player create, rename, train and release his companion, whose whole state is
// player.character.companion. An empty name there means that he has none. create() handles the
// first packet; fulfil() picks one of eight functions by number for the second and afterwards
// tells the client how the companion stands. Many wishes use up an item, which must lie in the
// cell of the companion's window that ItsCell names for it.
enum ItsCell { NAME_ITEM = 7, SEX_ITEM, RESET_ITEM, BOOK };
// The book for a skill has the vnum BEFORE_SKILLS plus the skill's number: skill 10 would need
// item 50410.
constexpr u32 GRAND_MASTER_ITEM = 50513, BEFORE_SKILLS = 50400;
// Each stretch of levels has its own way up: raise() leads to 20 by points, read() from 20 to 30
// by books, learn() from 30 to 40 by lessons that may fail.
constexpr int MASTER = 20, GRAND_MASTER = 30, PERFECT = 40;

// Where it stands in the list of his skills; nothing: he has no such one.
std::optional<size_t> place_of(u32 skill) {
    // The place found here is also the index into the companion's skills.
    const auto found = std::ranges::find(COMPANION_SKILLS, int(skill));
    if (found == COMPANION_SKILLS.end()) return {};
    return size_t(found - COMPANION_SKILLS.begin());
}

// False: nothing lies there.
bool use_up(Player& player, ItsCell cell) {
    // Remembered before the removal, because afterwards the cell may be empty.
    const bool is_there = player.bag(Window::companion)->at(cell) != nullptr;
    if (is_there) player.remove_item(cell, 1, Window::companion);
    else player.line.mistake("has given its companion nothing for that");
    return is_there;
}

// ---- A new one, and a new name ----

void choose(Player& player, const std::string&) {
    if (player.character.companion.name.empty()) player.line.send(packet_of(GC_BUFF_NPC_ACTION, u8(0), zeros<16>));
    else player.tell_client("OpenBuffNPCWindow");
}

struct Create : Packet<28> {
    enum Wish : u8 { NEW = 1, RENAME };
    u8 wish = at(1);
    std::string name = text(2, 25);
    u8 sex = at(27);
};
void create(Player& player, const Create& p) {
    Companion& his = player.character.companion;
    if (what_it_is_called(p.name).empty() || p.name.find(' ') != p.name.npos) return player.hear("^NAME_UNFIT*^");
    // A new one needs that there is none yet, and any other wish needs that there is one.
    if (his.name.empty() != (p.wish == Create::NEW))
        return player.line.mistake("can't call its companion \"%s\" now", p.name);
    // Creating starts over with 5 points and everything else at its default. Renaming costs the
    // item, and since the name was checked above, an unfit one costs nothing.
    if (p.wish == Create::NEW) his = {.sex = p.sex, .points = 5};
    else if (!use_up(player, NAME_ITEM)) return;
    his.name = p.name;
    call_companion(player, his.summoned);
}

// ---- What he learns and forgets ----

void read(Player& player, u32 skill) {
    const Item* book = player.bag(Window::companion)->at(BOOK);
    const auto place = place_of(skill);
    if (!book || !place || book->kind->vnum != BEFORE_SKILLS + skill)
        return player.line.mistake("has no book about skill %d", skill);
    int& level = player.character.companion.skills[*place];
    // Levels 20 to 29 pass. The book is used up only after this, and then the level surely rises.
    if (level < MASTER || level >= GRAND_MASTER) return player.hear("^NOT_FOR_ME*^");
    use_up(player, BOOK);
    ++level;
}

void learn(Player& player, u32 skill) {
    constexpr int CHANCE = 60;
    const auto place = place_of(skill);
    const Item* item = player.bag(Window::companion)->at(BOOK);
    if (!place || !item || item->kind->vnum != GRAND_MASTER_ITEM)
        return player.line.mistake("can't have skill %d taught", skill);
    int& level = player.character.companion.skills[*place];
    const Recipe lesson = {.cost = grand_master_cost(level)};
    if (level < GRAND_MASTER || level >= PERFECT) return player.hear("^NOT_FOR_ME*^");
    // From here on gold and book are spent whether the lesson goes well or not; only the level
    // depends on luck.
    if (!can_pay(player, lesson)) return;
    pay(player, lesson);
    use_up(player, BOOK);
    const bool well = succeeds(CHANCE);
    level += well;
    player.tell_client(fill_text("BuffNPCCreatePopup 0 %d %d", int(well), skill));
}

void reset(Player& player, u32 skill) {
    const auto place = place_of(skill);
    // The place is tested first, so an unknown skill doesn't cost the item.
    if (!place || !use_up(player, RESET_ITEM)) return;
    Companion& his = player.character.companion;
    // Sets the level to 0 and reckons the points to give back from the level it had.
    const int points = points_of_reset(std::exchange(his.skills[*place], 0));
    his.points += points;
    player.tell_client(fill_text("BuffNPCCreatePopup 5 %d %d", skill, points));
}

// ---- Each wish ----

void summon(Player& player, u32) { player.character.companion.summoned = !player.character.companion.summoned; }

// Takes the place in the list, as change_use() does, while read(), learn() and reset() take the
// skill's number.
void raise(Player& player, u32 place) {
    Companion& his = player.character.companion;
    if (place >= his.skills.size() || his.points == 0 || his.skills[place] >= MASTER)
        return player.line.mistake("can't raise skill %d of its companion", place);
    --his.points;
    ++his.skills[place];
}

void change_use(Player& player, u32 place) {
    if (place >= COMPANION_SKILLS.size()) return player.line.mistake("names skill %d of its companion", place);
    int& use = player.character.companion.uses[place];
    use = use == 0;
}

void change_sex(Player& player, u32) {
    if (use_up(player, SEX_ITEM)) player.character.companion.sex ^= 1;
}

void release(Player& player, u32) {
    const Recipe journey = {.cost = export_cost(player.character.companion.level)};
    if (!can_pay(player, journey)) return;
    pay(player, journey);
    // Clears the name as well, so fulfil() refuses further wishes until create() makes a new one.
    player.character.companion = {};
}

struct Wish : Packet<18> {
    u8 number = at(1);
    u32 value = at(2);
};
void fulfil(Player& player, const Wish& p) {
    // Clients count from 1: 1 is summon, 8 is release. A new wish belongs at the end, or the
    // numbers of the others shift.
    constexpr void (*WISHES[])(Player&, u32) = {summon, raise, read, learn, change_use, change_sex, reset, release};
    if (player.character.companion.name.empty()) return player.line.mistake("has no companion");
    if (p.number < 1 || p.number > std::size(WISHES)) return player.line.mistake("wants %d of its companion", p.number);
    // A copy, because the wishes change the companion in place and the comparison below needs its
    // former state.
    const Companion before = player.character.companion;
    WISHES[p.number - 1](player, p.value);
    const Companion& his = player.character.companion;
    // A change of sex or of being summoned calls him anew; otherwise the client just gets his
    // data, even after a refused wish.
    if (his.summoned != before.summoned || his.sex != before.sex) call_companion(player, his.summoned);
    else tell_companion(player);
}

const Answers COMPANION = {{CG_BUFF_NPC_CREATE, create}, {CG_BUFF_NPC_ACTION, fulfil}};
const Commands COMPANION_COMMANDS = {{"/companion", choose}};

}  // namespace

}  // namespace answers

}  // namespace practice
