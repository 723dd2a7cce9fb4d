// The bag on a screen for fingers: beside the pages it shows what the character wears.
#include "src/Chat/testi_gioco.h"
#include "src/Services/locale.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Character/worn_items.h"
#include "src/UI/Kit/classic_style.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

constexpr const char* WINDOWS = "Assets/Textures/UI/windows.png";
constexpr Color GOLD = {0.85f, 0.7f, 0.35f};

// ---- Its measures, from the panel's upper left corner ----
constexpr float MARGIN = 10, CELL = 40, GRID_WIDTH = ItemCell::COLUMNS * CELL;
// The picture of 155 by 187 is drawn at 0.8, which makes it 124 by 149.6. Places on the body are
// written in unscaled pixels and must be multiplied by the same factor.
constexpr float EQ_SCALA = 0.8f, EQ_TOP = 30, EQ_WIDTH = 155 * EQ_SCALA, EQ_HEIGHT = 187 * EQ_SCALA;
// The parts are stacked, each measured from the one above: the grid starts at 30 + 149.6 + 6 =
// 185.6, and a taller body would push down the grid, the gold and the panel's foot.
constexpr float GRID_TOP = EQ_TOP + EQ_HEIGHT + 6;
constexpr float GOLD_TOP = GRID_TOP + ItemCell::ROWS * CELL + 4;
constexpr float WIDTH = GRID_WIDTH + 2 * MARGIN, HEIGHT = GOLD_TOP + 28;
constexpr float TAB_GAP = 4, TABS_LEFT = MARGIN + EQ_WIDTH + 6;
constexpr float TABS_TOP = 42;  // below the cross for fingers
// Two tabs and the gap between them fill what the body leaves of the grid's width, so their right
// edge meets that of the grid.
constexpr float TAB_WIDTH = (GRID_WIDTH - EQ_WIDTH - 6 - TAB_GAP) / 2;
// Four rows with three gaps end level with the foot of the body: (179.6 - 42 - 12) / 4 = 31.4.
constexpr float TAB_HEIGHT = (EQ_TOP + EQ_HEIGHT - TABS_TOP - 3 * TAB_GAP) / 4;

// Where each thing lies on the picture of a body, by wear slot.
constexpr Rect EQ_SLOT_RECT[] = {
    {{42, 40}, {32, 64}},
    {{42, 5}, {32, 32}},
    {{42, 148}, {32, 32}},
    {{78, 70}, {32, 32}},
    {{6, 6}, {32, 96}},
    {{117, 70}, {32, 32}},
    {{117, 38}, {32, 32}},
    {{5, 148}, {32, 32}},
    {{78, 148}, {32, 32}},
    {{117, 5}, {32, 32}},
    {{78, 38}, {32, 32}},
};

// The table's order is kept, since the rectangles carry no slot of their own and their index has
// to be the slot number. The first one, {42, 40} by {32, 64}, becomes {33.6, 32} by {25.6, 51.2}.
std::vector<Rect> worn_places() {
    std::vector<Rect> places;
    for (const Rect& slot : EQ_SLOT_RECT) places.push_back({slot.position * EQ_SCALA, slot.size * EQ_SCALA});
    return places;
}

ButtonStyle cell_style() {
    const BoxStyle cell = {.picture = Kalvo2Ui::sub_public("Slot_Base"), .kept = 3};
    BoxStyle lit = cell;
    lit.tint = {1.25f, 1.15f, 0.95f};
    return {.normal = {cell}, .hover = {lit}};
}

ButtonStyle tab_style() {
    const auto look = [](float x) {
        return ButtonStyle::Look{{.picture = Picture(WINDOWS, {{x, 227}, {32, 19}}), .kept = 5}, GOLD};
    };
    // The three looks lie side by side in the picture, one tab width of 32 apart.
    return {.normal = look(324), .hover = look(356), .pressed = look(388)};
}

}  // namespace

// Besides returning the panel it fills in cells, _gold_label and, through page_button, the page
// buttons. The constructor uses them right afterwards, so a change to one layout must leave these
// set, as in the layout for the mouse.
std::unique_ptr<Panel> InventoryUI::panel_for_fingers() {
    // Read by page number, so there must be at least as many numerals as pages.
    constexpr const char* ROMANI[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII"};
    const auto tab = [&](int page) {
        // Even pages go left and odd ones right. Page 5 lands in the second column and third row,
        // 42 + 2 * 35.4 = 112.8 from the top.
        const Vec2 at = {
            TABS_LEFT + float(page % 2) * (TAB_WIDTH + TAB_GAP),
            TABS_TOP + float(page / 2) * (TAB_HEIGHT + TAB_GAP),
        };
        return page_button(
            page,
            {
                .place = top_left(at),
                .min_size = {TAB_WIDTH, TAB_HEIGHT},
                .text = ROMANI[page],
                .font_size = 13,
                .style = tab_style(),
            }
        );
    };
    // Both corners are scaled, so the square of 32 pixels at {115, 147} reaches from {92, 117.6}
    // to {117.6, 143.2}.
    const auto on_body = [](Vec2 at) { return Place{.offset = at * EQ_SCALA, .end_offset = (at + 32.0f) * EQ_SCALA}; };
    button storage = storage_button(), shop = shop_button();
    storage.place = on_body({115, 147});
    shop.place = on_body({115, 109});

    // If there is no classic board, the theme's panel takes its place. Its padding is cleared
    // because the measures above count from the panel's corner itself.
    BoxStyle board = ClassicStyle::_crea_stylebox_board().value_or(theme.panel);
    board.padding = {};
    auto made =
        panel{
            .name = "Panel",
            .place = {.parent_point = {1, 0.5f}, .own_point = {1, 0.5f}},
            .min_size = {WIDTH, HEIGHT},
            .style = board,
        }(
            label{
                .place = stretched({0, 0}, {1, 0}, {0, 6, 0, -26}),
                .text = translated("INVENTORY_TITLE"),
                .color = GOLD,
                .align = Align::centre,
            },
            picture_box{
                .name = "MobileEquip",
                .place = top_left({MARGIN, EQ_TOP}),
                .min_size = {EQ_WIDTH, EQ_HEIGHT},
                .picture = "Assets/Textures/UI/patch_zembrin/equipment_bg_without_ring.png",
            }(worn_items({.places = worn_places(), .style = {}}, _items), std::move(storage), std::move(shop)),
            cells =
                item_grid{
                    .name = "InventoryGrid",
                    .place = top_left({MARGIN, GRID_TOP}),
                    .columns = ItemCell::COLUMNS,
                    .rows = ItemCell::ROWS,
                    .side = CELL,
                    .gap = 0,
                    .style = cell_style(),
                },
            picture_box{
                .place = top_left({MARGIN, GOLD_TOP + 2}),
                .picture = Picture(WINDOWS, {{313, 135}, {16, 16}}),
            },
            panel{
                .place = top_left({MARGIN + 20, GOLD_TOP}),
                .min_size = {GRID_WIDTH - 20, 20},
                .style =
                    BoxStyle{.padding = {4, 0, 6, 0}, .picture = "Assets/Textures/UI/public/parameter_slot_05.png"},
            }(_gold_label = label{.name = "GoldLabel", .font_size = 13, .align = Align::right}),
            button{
                .name = "CloseButton",
                .place = pinned({1, 0}, {-4, 4}),
                .min_size = {22, 22},
                .style = Kalvo2Ui::pulsante_sub("close_button_0"),
                .focusable = false,
                .pressed = {this, &InventoryUI::hide_window},
            }
        );
    for (int page = 0; page < ItemCell::BAG_PAGES; ++page) made->add(tab(page));
    // At 0.8 these buttons are just 25.6 wide, which is little for a finger. Their descriptions
    // were moved into the panel, so they are found again through the picture's name, which must
    // stay the same in both places.
    for (Button* small : made->child<PictureBox>("MobileEquip")->children<Button>()) widen_for_fingers(*small, 2.5f);
    return made;
}
