/*
 * Runs two tabs of the same build, each with two places for items and one for the result. A placed
 * item takes two steps: receive notes its bag cell in from and emits item_placed, and set_slot
 * draws it when the answer comes. Calls without a page number act on the tab that shows, so
 * choose_page reports both places again after a change of tab.
 */
#include "src/UI/Workshops/sash_ui.h"

#include "src/Chat/testi_gioco.h"
#include "src/Services/items.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr float SLOT_SIZE = 48, STEP = 100;
// Indexed by Page and by the number of the tab, so the order must be the same in all three.
constexpr const char* TITLES[] = {"SASH_COMBINE", "SASH_ABSORB"};

}  // namespace

SashUI::SashUI() : DraggableWindow({.name = "SashUI", .place = top_left({280, 180}), .visible = false}) {
    _board = &add(board{.title = interfaccia(TITLES[COMBINE]), .close = {this, &SashUI::hide_window}});
    _board->add(column{}(
        _tabs =
            tabs{
                .titles = {interfaccia(TITLES[COMBINE]), interfaccia(TITLES[ABSORB])},
                .changed = {this, &SashUI::choose_page}}(
                page(COMBINE, {interfaccia("SASH_MAIN"), interfaccia("SASH_SERVE"), interfaccia("SASH_RESULT")}),
                page(ABSORB, {})
            )
    ));
    // Needs both pages built. It sets the "?" marks and disables both OK buttons.
    clear();
}

// Builds a page and leaves its widgets in _pages[number]. ABSORB passes no captions, which gives
// three empty strings, so its cells stay at the same height as those of COMBINE.
std::unique_ptr<Column> SashUI::page(Page number, const std::array<std::string, 3>& captions) {
    Shown& made = _pages[number];
    const auto caption = [&captions](int slot) {
        return label{
            .min_size = {STEP, 16},
            .text = captions[size_t(slot)],
            .font_size = FONT_SIZE,
            .color = GRIGIO_TESTO,
            .align = Align::centre,
            .ellipsis = true,
        };
    };
    const auto sign = [](const std::string& text, float after) {
        const Place place = {.own_point = {0.5f, 0.5f}, .offset = {STEP * after, SLOT_SIZE / 2}};
        return label{.place = place, .text = text, .font_size = 18, .color = GOLD};
    };
    std::vector<Rect> places;
    // Pushed in slot order, so a cell's index is its slot number. Each cell is centred in a step
    // of 100: the left edges are 26, 126 and 226, with the signs centred between them at 100 and
    // 200.
    for (int slot = FIRST; slot <= RESULT; ++slot)
        places.push_back({{STEP * (float(slot) + 0.5f) - SLOT_SIZE / 2, 0}, Vec2(SLOT_SIZE)});
    return column{.min_size = {3 * STEP, 0}, .gap = 8}(
        row{.gap = 0}(each(3, caption)),
        space{.min_size = {3 * STEP, SLOT_SIZE}}(
            made.cells =
                item_grid{
                    .places = places,
                    .pressed = {this, &SashUI::press},
                    .received = {this, &SashUI::receive},
                },
            sign("+", 1),
            sign(">>>", 2)
        ),
        made.info = label{.min_size = {0, 34}, .color = GOLD, .align = Align::centre, .wrap = true},
        made.ok =
            button{
                .place = centred,
                .min_size = {120, 30},
                .text = interfaccia("OK"),
                .pressed = {this, [this, number] { confirmed.emit(number); }},
            }
    );
}

SashUI::Shown& SashUI::shown() { return _pages[size_t(*_tabs->chosen)]; }

// ---- What the server tells ----

void SashUI::set_slot(int slot, const ItemRecord& item) {
    // The slot also indexes from, so a number outside the three must not get further.
    if (slot < FIRST || slot > RESULT) return;
    if (item.vnum == 0) return clear_slot(slot);
    const Shown& page = shown();
    page.cells->mark(slot);
    page.cells->show(slot, &item);
    // The result only sets the text. Either of the other two checks both places, so OK is enabled
    // by whichever comes second.
    if (slot == RESULT) page.info->text = item_name(item);
    else page.ok->disabled = !page.cells->at(FIRST) || !page.cells->at(SECOND);
}

void SashUI::clear_slot(int slot) {
    if (slot < FIRST || slot > RESULT) return;
    Shown& page = shown();
    page.cells->show(slot, nullptr);
    if (slot == RESULT) {
        page.cells->mark(slot, {.text = "?"});
        page.info->text = "";
    } else {
        // Forgotten together with the picture, or choose_page would report the item as placed
        // again.
        page.from[size_t(slot)].reset();
        page.ok->disabled = true;
    }
}

void SashUI::clear() {
    // clear_slot works on the chosen tab, so each has to be chosen in turn. COMBINE comes last
    // because it is the one that stays open.
    for (const Page page : {ABSORB, COMBINE}) {
        _tabs->chosen = page;
        for (const int slot : {FIRST, SECOND, RESULT}) clear_slot(slot);
    }
    _board->title = interfaccia(TITLES[COMBINE]);
}

// ---- What the player does ----

// What the player has placed may have left its cell in the bag while the other page showed.
bool SashUI::still_lies_there(int slot) {
    // Call it only when from is set for this slot, as it is dereferenced. It is also false when
    // the item was placed but set_slot hasn't drawn it yet.
    const ItemRecord* item = shown().cells->at(slot);
    return item && _items->vnum_at(*shown().from[size_t(slot)]) == item->vnum;
}

// The server only knows of the page that shows, so it hears again what lies there.
void SashUI::choose_page(int number) {
    _board->title = interfaccia(TITLES[number]);
    for (const int slot : {FIRST, SECOND}) {
        // A reference on purpose: clear_slot resets the same optional, so an item that has left
        // its cell is reported as taken below, not as placed.
        const std::optional<ItemCell>& from = shown().from[size_t(slot)];
        if (from && !still_lies_there(slot)) clear_slot(slot);
        if (from) item_placed.emit(slot, *from);
        else item_taken.emit(slot);
    }
}

void SashUI::receive(int slot, const CarriedItem& item) {
    // Nothing can be put on the result, and only things from the bag are accepted.
    if (slot == RESULT || item.from.place != ItemPlace::bag) return;
    shown().from[size_t(slot)] = item.from;
    item_placed.emit(slot, item.from);
}

// Fills the first place that is empty on this tab, and gives false when both are taken.
bool SashUI::use_from_bag(int cell) {
    for (const int slot : {FIRST, SECOND})
        if (!shown().cells->at(slot)) {
            receive(slot, {{ItemPlace::bag, cell}});
            return true;
        }
    return false;
}

void SashUI::press(int slot) {
    // Only asks. The cell keeps its item until clear_slot or set_slot changes it.
    if (slot != RESULT && shown().cells->at(slot)) item_taken.emit(slot);
}
