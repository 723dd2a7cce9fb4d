// The bonuses of items: they are drawn anew, and the woodcutter carves a sixth and a seventh.
#include "practice/service/say/bonuses.h"

#include <algorithm>

#include "engine/platform/platform.h"
#include "practice/service/answers.h"
#include "practice/service/village/workbench.h"
#include "src/Rules/further_bonuses.h"

namespace practice {

namespace answers {

namespace {

// ---- Drawing them anew ----

struct WantedBonus : Packet<3> {
    // Counted from the start of the piece, which has no packet number of its own: one byte of
    // type, then two of value.
    u8 type = at(0);
    i16 value = at(1);
};
struct Draw : Packet<7> {
    enum Wish : u8 { START, STOP };
    u8 wish = at(5);
    u8 cell = at(6);
    std::vector<WantedBonus> wanted = pieces<WantedBonus>(7);
};
// The cell is checked against SCROLLS before the bag is asked for it. To stop, the list of wanted
// bonuses isn't even looked at.
void draw(Player& player, const Draw& p) {
    BonusDrawing& drawing = drawing_of(player);
    if (p.cell >= BonusDrawing::SCROLLS || !player.bag(Window::switchbot)->at(p.cell))
        return player.line.mistake("wants other bonuses in cell %d, which is empty", p.cell);
    if (p.wish != Draw::START) return drawing.stop(p.cell);
    std::array<BonusDrawing::Wish, 2> wanted = {};
    // Exactly two full wishes must come, or the places below would not fit.
    if (p.wanted.size() != wanted.size() * wanted[0].size())
        return player.line.mistake("wants %d bonuses", p.wanted.size());
    // The flat list is cut into the two wishes: if each held 5, number 7 would be place 2 of wish
    // 1, as 7 / 5 is 1 and 7 % 5 is 2.
    for (size_t i = 0; i < p.wanted.size(); ++i)
        wanted[i / wanted[0].size()][i % wanted[0].size()] = {p.wanted[i].type, p.wanted[i].value};
    drawing.start(p.cell, wanted);
}

// ---- A sixth and a seventh ----

using namespace FurtherBonuses;

struct OneMore : Packet<7> {
    u8 materials = at(1);
    u8 supports = at(2);
    i16 support_cell = at(3);  // -1: nothing helps
    i16 cell = at(5);
};

void add_bonus(Player& player, const OneMore& p) {
    const Item* there = p.cell < Bag::CELLS ? player.character.bag.at(p.cell) : nullptr;
    const Item* help = p.support_cell < Bag::CELLS ? player.character.bag.at(p.support_cell) : nullptr;
    if (!there) return player.line.mistake("wants one more bonus for the empty cell %d", p.cell);
    // A copy, since paying takes things out of the same bag; put_item later writes it back whole.
    Item item = *there;
    // Type 0 marks a free place. The first free one must have index 5 or 6: below that, the first
    // five bonuses aren't complete, and with none free there is no room.
    const auto free = std::ranges::find(item.bonuses, 0, &ItemBonus::type);
    const u32 material = u32(get_material_vnum(item.kind->level));
    if (free == item.bonuses.end() || free - item.bonuses.begin() < 5) return player.hear("^NO_BETTER*^");
    if (material == 0 || p.materials < 1 || p.materials > MATERIAL_MAX_COUNT) return player.hear("^NOT_FOR_ME*^");
    Recipe recipe = {.needs = {{material, p.materials}}};
    // The chance grows evenly with the materials, so twice as many give twice the chance.
    recipe.chance = PERCENT_OF_MATERIAL * p.materials;
    // 0 if nothing lies there; then the supports are neither charged nor counted.
    const int percent = help ? percent_of_support(int(help->kind->vnum)) : 0;
    if (percent > 0 && p.supports > 0) {
        recipe.needs[help->kind->vnum] = p.supports;
        recipe.chance += percent * p.supports;
    }
    if (!owner_of(player, "runes") || !can_pay(player, recipe)) return;
    // Paid before luck decides, so a failure costs just as much.
    pay(player, recipe);
    const bool well = succeeds(recipe.chance);
    // Takes the first possible bonus whose type the item doesn't have yet, so no type comes twice;
    // only its value is drawn, from 1 to the highest.
    if (well)
        for (const auto& [type, highest] : possible_bonuses(player.map.service.world, *item.kind))
            if (std::ranges::count(item.bonuses, int(type), &ItemBonus::type) == 0) {
                *free = {int(type), platform.random_whole(1, int(highest))};
                player.put_item(p.cell, item);
                break;
            }
    tell_result(player, well);
}

// Nothing is kept between two packets of this window, so there is nothing to undo, but the packet
// needs its row.
void stop_adding(Player&, const Packet<1>&) {}

const Answers BONUSES = {{CG_SWITCHBOT, draw}, {CG_67_ATTR, add_bonus}, {CG_CLOSE_67_ATTR, stop_adding}};

}  // namespace

}  // namespace answers

}  // namespace practice
