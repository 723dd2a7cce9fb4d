// People who make something of what one hands them: the smith, the herbalist with her cauldron, and the weaver.
#include <utility>

#include "practice/service/answers.h"
#include "practice/service/say/bonuses.h"
#include "practice/service/story.h"
#include "practice/service/village/workbench.h"

namespace practice {

namespace answers {

namespace {

// ---- The smith ----

constexpr int CAREFUL = 1;       // the second offer: dearer and surer, and nothing breaks
constexpr int BRITTLE_FROM = 7;  // at this grade careless work breaks things

// What the next grade takes; nothing is better than the last one.
std::optional<Recipe> refinement(const Player& player, const ItemKind& kind, bool carefully) {
    const WorldFile& world = player.map.service.world;
    // grades[n] tells what it takes to get from grade n to n + 1, so an item of grade 3 uses
    // grades[3] and one past the end of the list can't be improved.
    const size_t grade = size_t(kind.refined);
    const auto better = world.items.find(kind.vnum + 1);
    if (!kind.wear || grade >= world.grades.size() || better == world.items.end()) return {};
    // The next vnum may belong to quite another item; only a grade exactly one higher shows that
    // it is the same thing made better.
    if (better->second.refined != kind.refined + 1) return {};
    Recipe recipe = world.grades[grade];
    recipe.makes = better->first;
    // A chance of 90 at a cost of 1000 becomes 100 at 3000. The recipe is a copy, so the world's
    // own grades stay as they are.
    if (carefully) recipe.cost *= 3, recipe.chance = std::min(recipe.chance + 20, 100);
    return recipe;
}

// Only makes the offers; accept_refinement() does the work and takes the payment. The cell must
// hold an item, which give() has tested.
void refine(Player& player, int cell) {
    const ItemKind& kind = *player.character.bag.at(cell)->kind;
    const std::optional<Recipe> usual = refinement(player, kind, false);
    if (!usual) return player.hear("^NO_BETTER*^");
    // Remembers cell and kind, not the item itself, because the player can move things about
    // before he answers.
    workbench_of(player).anvil = {cell, &kind};
    player.line.send(say::no_refinements());
    player.line.send(say::refinement(cell, kind.vnum, *usual, 0));
    // What can't fail needs no careful offer. The second recipe surely exists when the usual one
    // does, since care changes only cost and chance.
    if (usual->chance < 100)
        player.line.send(say::refinement(cell, kind.vnum, *refinement(player, kind, true), CAREFUL));
    player.line.send(say::refinements_end());
    const char* risk = kind.refined >= BRITTLE_FROM ? "^REFINE_MAY_BREAK*^" : "^REFINE_MAY_LOSE*^";
    // Nothing is said at grade 0, where careless work that fails costs the payment but leaves the
    // item as it was.
    if (usual->chance < 100 && kind.refined > 0) player.hear(fill_text("%s ^REFINE_CAREFULLY*^", risk));
}

struct Refine : Packet<6> {
    u16 cell = at(1);
    u8 type = at(3);
    u8 offer = at(5);
};
// Answers an offer of refine(), which has left cell and kind on the anvil. When the owner test or
// the payment fails, the anvil stays as it is, so the same offer can be accepted later.
void accept_refinement(Player& player, const Refine& p) {
    constexpr u8 NONE = 255;
    Handed& anvil = workbench_of(player).anvil;
    if (p.type == NONE) {
        anvil = {};
        return;
    }
    if (!anvil.kind) return;  // it is done: he has clicked twice
    // Looks again, as the item may have gone since the offer. The cell that the client names must
    // also be the one that was offered.
    const Item* found = anvil.item(player);
    if (!found || p.cell != anvil.cell) return player.hear("^NO_LONGER_THERE*^");
    const bool carefully = p.offer == CAREFUL;
    const Recipe recipe = *refinement(player, *anvil.kind, carefully);
    if (!owner_of(player, "refine") || !can_pay(player, recipe)) return;
    // A copy, because the one found lies in the bag, which changes below. Sockets and bonuses come
    // along, and only the kind is replaced.
    Item item = *found;
    // Emptied before the work, so that a second click finds nothing to do and pays nothing.
    anvil = {};
    pay(player, recipe);
    const auto& kinds = player.map.service.world.items;
    const bool well = succeeds(recipe.chance);
    // A careless failure destroys grade 7 and above and turns grade 3 into grade 2. A careful
    // failure, or one at grade 0, matches neither branch and costs only what was paid.
    if (!well && !carefully && item.kind->refined >= BRITTLE_FROM) {
        player.hear(fill_text("^ITEM_BROKE I%d*^", item.kind->vnum));
        player.remove_item(p.cell, item.count);
    } else if (well || (!carefully && item.kind->refined > 0)) {
        item.kind = &kinds.at(well ? recipe.makes : item.kind->vnum - 1);
        player.put_item(p.cell, item);
        if (!well) player.hear(fill_text("^ITEM_WORSE I%d*^", item.kind->vnum));
    }
    tell_result(player, well);
    if (well) player.line.child<Stories>()->done("refined");
}

// ---- The herbalist ----

void brew(Player& player, int) {
    // Opens the cauldron and numbers the recipes by their place in world.brews; craft() gets the
    // same number back. What was handed over plays no part.
    player.line.send(say::cube(true));
    const auto& brews = player.map.service.world.brews;
    for (int number = 0; number < std::ssize(brews); ++number)
        player.line.send(say::cube_recipe(number, brews[size_t(number)]));
}

struct Cube : Packet<10> {
    u8 wish = at(1);
    u32 recipe = at(2);
};
void craft(Player& player, const Cube& p) {
    constexpr u8 CRAFT = 3;
    const WorldFile& world = player.map.service.world;
    // The number comes from the client and must be within the list before it is used as an index.
    if (p.wish != CRAFT || p.recipe >= world.brews.size())
        return player.line.mistake("wants %d of the cube, with recipe %d", p.wish, p.recipe);
    const Recipe& recipe = world.brews[p.recipe];
    const Item made = {&world.items.at(recipe.makes), recipe.count};
    if (!owner_of(player, "brew") || !can_pay(player, recipe)) return;
    // Room is looked for before anything is paid, so a full bag loses no ingredients. They still
    // take up their cells at this point, even if paying would free one.
    if (!player.character.bag.place_for(made)) return player.hear("^BAG_FULL*^");
    // Paid before the outcome is known: a spoilt brew uses up the ingredients as well.
    pay(player, recipe);
    const bool well = succeeds(recipe.chance);
    if (well) player.take(made);
    player.line.send(say::cube_result(well));
    player.hear(well ? fill_text("^BREW_DONE I%d*^", recipe.makes) : "^BREW_SPOILT*^");
}

// ---- The weaver ----

enum SashPage { COMBINE, ABSORB };

// Kinds that can't be worn have no slot at all and so are neither sash nor strong.
bool is_sash(const ItemKind& kind) { return kind.wear == UNIQUE1; }
bool is_strong(const ItemKind& kind) { return kind.wear == WEAPON || kind.wear == BODY; }

// What becomes of the two that he has laid there; 0: nothing.
u32 joined(Player& player) {
    // The first one's vnum is what is looked up; the second only decides in which table. Both must
    // still be in the bag, or there is no result.
    const auto& [first, second] = workbench_of(player).sashes;
    if (!first.item(player) || !second.item(player)) return 0;
    const WorldFile& world = player.map.service.world;
    const auto& results = is_sash(*second.kind) ? world.doubled_sashes : world.armoured_sashes;
    const auto found = results.find(first.kind->vnum);
    return found == results.end() ? 0 : found->second;
}

void show_joined(Player& player) {
    constexpr int RESULT = 2;
    player.line.send(say::sash_slot(RESULT, joined(player)));
}

// The first place takes sashes only, the second also weapons and body armour. The item stays in
// the bag; only its cell and kind are noted.
void lay_sash(Player& player, int slot, int cell) {
    auto& sashes = workbench_of(player).sashes;
    const Item* item = cell < Bag::CELLS ? player.character.bag.at(cell) : nullptr;
    const bool fits = item && (is_sash(*item->kind) || (slot == 1 && is_strong(*item->kind)));
    // Keeps one item from being laid in both places, where it would be joined with itself.
    const bool lies_there = sashes[size_t(1 - slot)].cell == cell;
    if (!fits || lies_there) return player.hear("^NOT_FOR_ME*^");
    sashes[size_t(slot)] = {cell, item->kind};
    player.line.send(say::sash_slot(slot, item->kind->vnum));
    show_joined(player);
}

void take_sash(Player& player, int slot) {
    workbench_of(player).sashes[size_t(slot)] = {};
    player.line.send(say::sash_slot(slot, 0));
    show_joined(player);
}

// Turns the first into the result and uses up the second. A pair that doesn't suit the page stays
// where it is; in all other cases both places are emptied at the end.
void join_sashes(Player& player, int page) {
    const auto sashes = workbench_of(player).sashes;
    const u32 result = joined(player);
    if (!sashes[0].item(player) || !sashes[1].item(player)) player.hear("^NO_LONGER_THERE*^");
    else if (result == 0) player.hear("^NO_BETTER*^");
    else if (is_sash(*sashes[1].kind) != (page == COMBINE)) return player.hear("^NOT_FOR_ME*^");
    if (result && owner_of(player, "sashes")) {
        // Copied before the bag changes, so the result keeps the sockets and bonuses of the first.
        Item item = *sashes[0].item(player);
        item.kind = &player.map.service.world.items.at(result);
        player.remove_item(sashes[1].cell, 1);
        player.put_item(sashes[0].cell, item);
        tell_result(player, true);
    }
    for (const int slot : {0, 1}) take_sash(player, slot);
}

struct Sash : Packet<23> {
    enum Wish : u8 { ADD = 2, REMOVE = 3, JOIN = 4 };
    u8 wish = at(1);
    // work_on_sash() lets only 0 and 1 through, which suits both meanings: there are two places
    // and two pages.
    u8 slot = at(7);  // or the page
    u16 cell = at(9);
};
void work_on_sash(Player& player, const Sash& p) {
    if (p.slot > 1) return player.line.mistake("names place %d of the sashes", p.slot);
    switch (p.wish) {
        case Sash::ADD: return lay_sash(player, p.slot, p.cell);
        case Sash::REMOVE: return take_sash(player, p.slot);
        case Sash::JOIN: return join_sashes(player, p.slot);
        default: player.line.mistake("wants %d of the sashes", p.wish);
    }
}

void weave(Player& player, int cell) {
    player.line.send(say::sashes(true));
    // Clears what an earlier visit may have left. If the thing handed over is no sash, the window
    // opens with both places empty.
    for (const int slot : {0, 1}) take_sash(player, slot);
    if (is_sash(*player.character.bag.at(cell)->kind)) lay_sash(player, 0, cell);
}

// ---- The woodcutter ----

void carve(Player& player, int) { player.line.send(packet_of(GC_OPEN_67_ATTR)); }

// ---- Whom he hands it ----

constexpr std::pair<std::string_view, void (*)(Player& player, int cell)> WORKSHOPS[] = {
    {"refine", refine},
    {"brew", brew},
    {"sashes", weave},
    {"runes", carve},
};

struct Give : Packet<12> {
    u32 to = at(1);
    u8 window = at(5);
    u16 cell = at(6);
};
// The way into every workshop. The tests here ensure that the cell holds an unworn item, which
// refine() and weave() rely on without looking again.
void give(Player& player, const Give& p) {
    const Merchant* merchant = player.map.merchant(p.to);
    if (!merchant) return;
    if (Window(p.window) != Window::bag || p.cell >= Bag::CELLS || !player.character.bag.at(p.cell))
        return player.line.mistake("hands over nothing: cell %d of window %d", p.cell, p.window);
    // Noted before the first owner test, and kept for the packets that follow: refining, brewing
    // and joining ask for the owner again.
    workbench_of(player).owner = merchant;
    if (!owner_of(player, merchant->type->workshop)) return;
    for (const auto& [workshop, work] : WORKSHOPS)
        if (workshop == merchant->type->workshop) return work(player, p.cell);
    player.hear("^NOT_FOR_ME*^");
}

const Answers HANDS = {
    {CG_ITEM_GIVE, give},
    {CG_REFINE, accept_refinement},
    {CG_SASH, work_on_sash},
    {CG_CUBE_RENEWAL, craft},
};

}  // namespace

}  // namespace answers

}  // namespace practice
