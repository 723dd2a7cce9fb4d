/*
 * Draws the common frame of windows from tiled and stretched pieces, and makes the button styles,
 * bars and texts that go with it. A Board settles in its constructor whether it has a title bar
 * and a cross; its other methods go by whether `_title` and `close_button` are set. Padding and
 * arranging keep the content clear of the bar, and drawing goes from the wood up to the title bar.
 * Once in the tree, a board ties itself to the DraggableWindow around it and hands pointer events
 * on to it.
 */
#include "src/UI/Kit/kalvo2_ui.h"

#include <algorithm>

#include "engine/ui/canvas.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/touch_ui.h"

namespace Kalvo2Ui {

namespace {

constexpr const char* PUBLIC = "Assets/Textures/UI/public.png";
const std::string PATTERN = "Assets/Textures/UI/pattern/";

struct Part {
    std::string_view name;
    Rect rect;
};
constexpr Part SUB_PUBLIC[] = {
    {"Parameter_Slot_00", {{121, 232}, {39, 18}}},     {"Parameter_Slot_01", {{196, 163}, {52, 18}}},
    {"Parameter_Slot_02", {{60, 232}, {61, 18}}},      {"Parameter_Slot_03", {{106, 163}, {90, 18}}},
    {"Parameter_Slot_04", {{130, 124}, {115, 18}}},    {"Parameter_Slot_06", {{0, 106}, {220, 18}}},
    {"Parameter_Slot_100x18", {{30, 124}, {100, 18}}}, {"Slot_Base", {{0, 348}, {32, 32}}},
    {"check_image", {{220, 106}, {24, 16}}},           {"close_button_01", {{25, 425}, {15, 15}}},
    {"close_button_02", {{40, 425}, {15, 15}}},        {"close_button_03", {{55, 425}, {15, 15}}},
    {"small_button_01", {{210, 181}, {43, 21}}},       {"small_button_02", {{192, 348}, {43, 21}}},
    {"small_button_03", {{0, 380}, {43, 21}}},         {"middle_button_01", {{194, 142}, {61, 21}}},
    {"middle_button_02", {{88, 181}, {61, 21}}},       {"middle_button_03", {{149, 181}, {61, 21}}},
    {"large_button_01", {{155, 0}, {88, 21}}},         {"large_button_02", {{106, 142}, {88, 21}}},
    {"large_button_03", {{0, 181}, {88, 21}}},
};

constexpr float PIECE = 32;  // how long the ends of bars are, and the sides of a board's corners
// By row, then by column; the middle is empty and skipped, so the wood stays visible there.
constexpr const char* BOARD[3][3] = {
    {"board_corner_lefttop", "board_line_top", "board_corner_righttop"},
    {"board_line_left", "", "board_line_right"},
    {"board_corner_leftbottom", "board_line_bottom", "board_corner_rightbottom"},
};

void draw_piece(const Canvas& canvas, Rect place, const std::string& file, bool repeated) {
    canvas.picture(place, PATTERN + file + ".png", {.fit = repeated ? Fit::tile : Fit::stretch});
}

void draw_bar(const Canvas& canvas, Rect place, const std::string& kind) {
    const auto piece = [&](const char* end, float from, float width, bool repeated) {
        const Vec2 corner = place.position + Vec2(from, 0);
        draw_piece(canvas, {corner, {width, place.size.y}}, kind + end, repeated);
    };
    // The centre shrinks to nothing in a bar less than 64 wide: at 96 it gets 32, at 50 none, and
    // the ends, starting at 0 and 18, overlap.
    piece("_center", PIECE, std::max(0.0f, place.size.x - 2 * PIECE), true);
    piece("_left", 0, PIECE, false);
    piece("_right", place.size.x - PIECE, PIECE, false);
}

}  // namespace

// ---- Looks ----

Picture sub_public(std::string_view name) {
    const auto* part = std::ranges::find(SUB_PUBLIC, name, &Part::name);
    return part == std::end(SUB_PUBLIC) ? Picture() : Picture(PUBLIC, part->rect);
}

ButtonStyle pulsante_sub(const std::string& name) {
    constexpr Sides PADDING = {6, 1};
    // The state is the last digit of the picture's name: "small_button_0" and "2" give
    // "small_button_02". The table has no fourth state, so disabled is the first one darkened.
    const auto look = [&](const char* state) {
        return ButtonStyle::Look{.box = {.padding = PADDING, .picture = sub_public(name + state)}};
    };
    ButtonStyle style = {.normal = look("1"), .hover = look("2"), .pressed = look("3"), .disabled = look("1")};
    style.disabled.box.tint = {0.6f, 0.6f, 0.6f};
    style.disabled.text = {0.5f, 0.5f, 0.5f};
    style.focus = theme.button.focus;
    return style;
}

BoxStyle slot_bar() {
    return {.fill = {0, 0, 0}, .border = {0.45f, 0.45f, 0.45f}, .border_width = 1, .padding = {4, 1}};
}

label heading(std::string text) { return {.text = std::move(text), .color = GOLD}; }
label small_text(std::string text, Color color) {
    return {.text = std::move(text), .font_size = FONT_SIZE, .color = color};
}
label value(std::string text) {
    return {.share = 1, .text = std::move(text), .font_size = FONT_SIZE, .align = Align::right};
}

progress_bar bar(Color above, Color below) {
    return {.min_size = {0, 14}, .fill = BoxStyle{.fill = above, .fill_below = below}};
}

// ---- Board ----

namespace {

constexpr float BAR_HEIGHT = 23;
constexpr Sides BAR_PLACE = {8, 7, 7, 0};  // from the edges of the board

}  // namespace

void title_was_set(Control& control) {
    const auto& changed = static_cast<Board&>(control);
    // The constructor settled whether there is a label; without one there is nothing to bring up
    // to date.
    if (!changed._title) return;
    changed._title->text = *changed.title;
    changed._title->color = *changed.title_color;
}

Board::Board(board options) : Live(std::move(options)) {
    // A board that can be closed gets the bar even without a title.
    if (title->empty() && !close.is_heard()) return;
    // It is stretched along the top edge alone, so a negative bottom reaches down from there: -7 -
    // 23 = -30 ends the strip 30 below the edge, which leaves it 23 high.
    const Sides strip = {BAR_PLACE.left, BAR_PLACE.top, BAR_PLACE.right, -BAR_PLACE.top - BAR_HEIGHT};
    // Kept free on both sides, though the cross is only on the right, so that the title stays in
    // the middle.
    const float cross_room = 24;
    add(margin{.name = "TitleBar", .place = stretched({0, 0}, {1, 0}, strip), .sides = {cross_room, 0}}(
        _title =
            label{
                .text = *title,
                .font_size = FONT_SIZE,
                .font = TITLE_FONT,
                .bold = true,
                .color = *title_color,
                .align = Align::centre,
            }
    ));
    if (!close.is_heard()) return;
    add(close_button = button{
            .name = "Chiudi",
            .place = pinned({1, 0}, {-10, 10}),
            .min_size = {15, 15},
            .style = pulsante_sub("close_button_0"),
            .focusable = false,
            .pressed = {this, [this] { close.emit(); }},
        });
    widen_for_fingers(*close_button, 10);
}

void Board::entered() {
    auto* window = ancestor<DraggableWindow>();
    if (!window) return;
    if (close_button) window->set_close_button(*close_button);
    // The height, 7 + 23 = 30, is measured from the board's own top, so only a board directly in
    // the window sets it.
    if (_title && parent() == window) window->set_title_bar(BAR_PLACE.top + BAR_HEIGHT);
}

Sides Board::padding() const {
    Sides around = sides;
    if (_title) around.top += BAR_PLACE.top + BAR_HEIGHT;
    return around;
}

void Board::arrange() {
    const Rect all = {{}, size()}, inside = {padding().corner(), size() - padding().both()};
    const Control* bar = _title ? _title->around() : nullptr;
    // The bar and the cross are placed from the board's edges and get all of it; laid out inside,
    // they would be shifted by the padding that makes room for them.
    for (Control* child : shown_children()) child->lay_out_in(child == bar || child == close_button ? all : inside);
}

namespace {

// It repeats from the frame's inner corner on, and goes on below the frame, which may let it through.
void draw_wood(const Canvas& canvas, Vec2 board) {
    constexpr float EDGE = 4;
    const Picture wood(PATTERN + "board_base.png");
    // Starts one picture before the inner corner, so that a tile begins exactly there: a picture
    // 128 wide starts at 32 - 128 = -96.
    const Vec2 start = Vec2(PIECE) - wood.size();
    canvas.clipped({Vec2(EDGE), board - 2 * EDGE}).picture({start, board - start}, wood, {.fit = Fit::tile});
}

// Leather that is let into the wood below the pages of tabs, a little larger than they are.
void draw_inlay(const Canvas& canvas, const Board& board) {
    constexpr float MARGIN = 7;
    const BoxStyle leather = {
        .fill = {0.07f, 0.035f, 0.02f, 0.55f},
        .fill_below = Color(0.07f, 0.035f, 0.02f, 0.25f),
        .border = theme.line,
        .border_width = 1,
        .radius = 3,
    };
    const auto* tabs = board.descendant<Tabs>();
    // Hidden tabs are found as well, hence the check.
    if (!tabs || !tabs->visible_in_tree() || tabs->children<Control>().size() < 2) return;  // only titles
    // Goes by way of the screen, as other controls may lie between the board and the tabs.
    const Vec2 corner = board.to_screen().undone(tabs->to_screen()({}));
    const float top = tabs->children<Control>().front()->size().y;
    // Reaches from the lower edge of the titles to 7 below the tabs: for tabs of 300 by 200 with
    // titles 24 high, the box is 314 by 183.
    canvas.box({corner + Vec2(-MARGIN, top), tabs->size() + Vec2(2 * MARGIN, MARGIN - top)}, leather);
}

}  // namespace

void Board::draw(const Canvas& canvas) const {
    draw_wood(canvas, size());
    draw_inlay(canvas, *this);
    // Where the three columns and rows begin and end: 0, 32, 168 and 200 for a board 200 wide.
    const Vec2 lines[] = {{}, Vec2(PIECE), size() - PIECE, size()};
    // Edges in the first pass, corners in the second, so that the corners lie on top where a small
    // board makes them overlap.
    for (const bool corners : {false, true}) {
        for (int y = 0; y < 3; ++y) {
            for (int x = 0; x < 3; ++x) {
                const bool corner = x != 1 && y != 1;
                const Vec2 from = {lines[x].x, lines[y].y}, to = {lines[x + 1].x, lines[y + 1].y};
                if (corner == corners && *BOARD[y][x]) draw_piece(canvas, {from, to - from}, BOARD[y][x], !corner);
            }
        }
    }
    const Vec2 bar = {size().x - BAR_PLACE.both().x, BAR_HEIGHT};
    if (_title) draw_bar(canvas, {BAR_PLACE.corner(), bar}, "titlebar");
}

// The window behind it is dragged by what the board covers.
bool Board::pointer_input(const PointerEvent& event) {
    auto* window = ancestor<DraggableWindow>();
    if (!window) return false;
    PointerEvent its = event;
    // The event comes in the board's coordinates, and the window expects its own.
    its.position = window->to_screen().undone(on_screen(event.position));
    return window->pointer_input(its);
}

void BarraTitolo::draw(const Canvas& canvas) const { draw_bar(canvas, {{}, size()}, "titlebar"); }
void BarraOrizzontale::draw(const Canvas& canvas) const { draw_bar(canvas, {{}, size()}, "horizontalbar"); }

}  // namespace Kalvo2Ui
