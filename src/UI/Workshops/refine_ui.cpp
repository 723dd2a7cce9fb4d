/*
 * Pages through a smith's offers and reports whether the player accepts or cancels. show_refine
 * takes the offers and opens the first page, and the arrows go through show_page, which redraws
 * everything from the offer at _page. That index is valid only while _voci has an entry, so an
 * empty list hides the window instead. Accepting emits the offer that shows and leaves the window
 * open.
 */
#include "src/UI/Workshops/refine_ui.h"

#include <algorithm>

#include "src/Chat/testi_gioco.h"
#include "src/Services/items.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr float WIDTH = 252, RESULT_SIZE = 48, SLOT_SIZE = 38;
constexpr Color ENOUGH = {0.867f, 0.867f, 0.867f}, MISSING = {1, 0, 0.2f}, OWNED = {1, 0.808f, 0};
// Works as a jump because show_page clamps: with three offers, 0 + 1000 becomes page 2, and 2 -
// 1000 becomes page 0.
constexpr int TO_THE_END = 1000;  // pages

Place usual_place() { return top_left({300, 250}); }
Picture atlas(Rect part) { return {"Assets/Textures/UI/public_intro_multi.png", part}; }

}  // namespace

RefineUI::RefineUI() : DraggableWindow({.name = "RefineUI", .place = usual_place(), .visible = false}) {
    const auto material = [this](int number) {
        MaterialRow& made = _materials[size_t(number)];
        auto shown = row{.gap = 8}(
            made.cell = item_grid{.columns = 1, .rows = 1, .side = SLOT_SIZE},
            made.text =
                rich_text{
                    .place = {.parent_point = {0, 0.5f}, .own_point = {0, 0.5f}, .parent_end = {1, 0.5f}},
                    .share = 1,
                    .font_size = 13}
        );
        // Noted before the row is handed to its parent, because show_page hides and shows whole
        // rows later.
        made.row = *shown;
        return shown;
    };
    const auto page_box = BoxStyle{.picture = atlas({{420, 450}, {32, 16}}), .kept = 4};
    // The board has no close button. Cancel goes through esc_premuto, so that leaving this way is
    // also reported.
    add(board{.title = interfaccia("REFINE_TTILE"), .title_color = GOLD}(column{.min_size = {WIDTH, 0}, .gap = 5}(
        _result = item_grid{.place = centred},
        _name = label{.color = GOLD, .align = Align::centre, .ellipsis = true},
        column{.min_size = {0, SLOT_SIZE}, .gap = 4}(each(MATERIAL_SLOTS, material)),
        _cost = label{},
        _chance = label{},
        _chance_bar = chance_bar(),
        row{.place = centred, .gap = 12}(
            button{.min_size = {96, 30}, .text = interfaccia("OK"), .pressed = {this, &RefineUI::_on_confirm}},
            button{.min_size = {96, 30}, .text = interfaccia("CANCEL"), .pressed = {this, [this] { esc_premuto(); }}}
        ),
        row{.place = centred}(
            arrow("Nav_first_prev", {{486, 338}, {13, 10}}, -TO_THE_END),
            arrow("Nav_prev", {{502, 338}, {10, 10}}, -1),
            panel{.min_size = {56, 26}, .style = page_box}(_page_box = label{.align = Align::centre}),
            arrow("Nav_next", {{486, 324}, {10, 10}}, 1),
            arrow("Nav_last_next", {{499, 324}, {13, 10}}, TO_THE_END)
        )
    )));
}

// It keeps its place when it doesn't show.
std::unique_ptr<Control> RefineUI::arrow(const std::string& its_name, Rect picture, int way) {
    // The entry is added first so that back() is the one to fill. Each keeps its own way, so the
    // order in which the four arrows are built doesn't matter.
    _arrows.push_back({{}, way});
    return space{.min_size = {34, 28}}(
        _arrows.back().button =
            button{
                .name = its_name,
                .icon = atlas(picture),
                .icon_size = picture.size * 1.5f,
                .style = theme.flat_button,
                .pressed = {this, [this, way] { show_page(_page + way); }},
            }
    );
}

void RefineUI::show_refine(std::vector<RefineRecipe> offers) {
    _voci = std::move(offers);
    // No refine_cancelled goes out here, as it wasn't the player who ended it.
    if (_voci.empty()) return hide_window();
    place = usual_place();  // the last offer may have needed more room
    scale = 1;
    show_page(0);
    show_window();
}

void RefineUI::show_page(int page) {
    const int last = int(_voci.size()) - 1;
    // Needs at least one offer: with none, last would be -1 and the clamp would have no valid
    // range.
    _page = std::clamp(page, 0, last);
    const RefineRecipe& offer = shown_offer();

    const int height = item_height(offer.result_vnum);
    const ItemRecord result = {.vnum = offer.result_vnum};
    // The cell's shape follows the item. Height 1 gives 48 by 48, height 2 gives 48 by 76.8, and
    // height 3 gives 48 by 115.2.
    _result->places = std::vector<Rect>{{{}, {RESULT_SIZE, RESULT_SIZE * (height == 1 ? 1 : 0.8f * float(height))}}};
    _result->show(0, offer.result_vnum ? &result : nullptr);
    _name->text = item_name(offer.result_vnum);

    for (size_t i = 0; i < _materials.size(); ++i) {
        // Spare rows are hidden rather than emptied, so they take no notice of what an earlier
        // page left in them. Materials beyond the fifth don't show.
        _materials[i].row->visible = i < offer.materials.size();
        if (i < offer.materials.size()) show_material(_materials[i], offer.materials[i]);
    }
    _cost->text = formatta("REFINE_COST", offer.cost);
    _chance->text = formatta("REFINE_SUCCESS_PROBALITY", offer.chance);
    _chance->color = color_of_chance(offer.chance);
    show_chance(*_chance_bar, offer.chance);

    _page_box->text = fill_text("%d/%d", _page + 1, last + 1);
    // Backward arrows show while a page lies before this one, forward arrows while one lies after.
    // A single offer shows none of the four.
    for (const Arrow& arrow : _arrows) arrow.button->visible = arrow.way < 0 ? _page > 0 : _page < last;
    // Tall things with many materials need much room.
    enlarge_for_fingers(*this);
    // Comes last, when the page's content and the scale are settled.
    move_on_screen(*this, {});
}

// The server takes all of them from one place, so the two are never added.
void RefineUI::show_material(const MaterialRow& row, const Ingredient& material) {
    const ItemRecord item = {.vnum = material.vnum};
    // With 10 needed, 6 in have and 7 in have_kept, the larger is 7 and the name turns to the
    // MISSING colour, though the sum would be 13.
    const bool enough = std::max(material.have, material.have_kept) >= material.count;
    const int owned = material.have_kept > 0 ? material.have_kept : material.have;
    row.cell->show(0, &item);
    row.text->runs = TextRuns{
        {.text = fill_text("%s x%d  ", item_name(item), material.count), .color = enough ? ENOUGH : MISSING},
        {.text = fill_text("(%d)", owned), .color = OWNED},
    };
}

bool RefineUI::esc_premuto() {
    // Hidden before the signal, so a listener that shows a new offer at once doesn't have it
    // hidden again.
    hide_window();
    refine_cancelled.emit();
    return true;
}
