/*
 * Shows a marriage whose state is told from outside, and turns three buttons into one signal that
 * carries a fixed word. The constructor builds all labels and buttons; the setters afterwards only
 * rewrite them, and nothing about the marriage is kept here besides what they show. Pressing a
 * button changes nothing in the window until a setter is called.
 */
#include "src/UI/Social/wedding_ui.h"

#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

constexpr Color ROSE = {0.8f, 0.42f, 0.52f};
const BoxStyle LOOK = {
    .fill = {0.1f, 0.07f, 0.09f, 0.96f}, .border = ROSE, .border_width = 2, .radius = 6, .padding = 14};

}  // namespace

WeddingUI::WeddingUI() : DraggableWindow({.name = "WeddingUI", .place = centred, .visible = false}) {
    add(panel{
        .min_size = {280, 0},
        .pointer = Pointer::pass,
        .style = LOOK,
    }(column{.gap = 8}(
        label{.text = "Matrimonio", .font_size = 16, .color = ROSE, .align = Align::centre},
        _partner = label{.align = Align::centre},
        _status = label{.font_size = 12, .align = Align::centre, .wrap = true},
        _love = label{.align = Align::centre},
        _love_bar = progress_bar{.min_size = {0, 14}, .fill = BoxStyle{.fill = ROSE, .radius = 3}},
        row{.gap = 8}(action("Vai dal Partner", "warp_to_partner", _go), action("Cerimonia", "ceremony", _ceremony)),
        action("Divorzio", "divorce", _divorce)
    )));
    if (is_touch_ui()) add_cross();
    // The window starts as that of an unmarried player. This must follow the building, because it
    // writes to the labels and buttons made above.
    set_marriage_info("", 0, false);
}

// Who has keys closes it with Escape.
void WeddingUI::add_cross() {
    Button& cross = add(button{
        .name = "Chiudi",
        .place = pinned({1, 0}, {-12, 12}),
        .style = Kalvo2Ui::pulsante_sub("close_button_0"),
        .focusable = false,
        .pressed = {this, &WeddingUI::hide_window},
    });
    widen_for_fingers(cross, 10);
}

// `made` is set while the button is being built, so the setters can reach it later. The handler
// keeps the bare pointer `what`, which therefore has to outlive the button, as a string literal
// does.
std::unique_ptr<Button> WeddingUI::action(const std::string& caption, const char* what, Ref<Button>& made) {
    return made = button{.share = 1, .text = caption, .pressed = {this, [this, what] { wedding_action.emit(what); }}};
}

// Married opens the way to the partner and the divorce and shuts the ceremony; unmarried is the
// reverse. The love is shown in both cases.
void WeddingUI::set_marriage_info(const std::string& partner, int love, bool is_married_flag) {
    _partner->text = is_married_flag ? "Partner: " + partner : "Non sposato/a";
    _go->disabled = _divorce->disabled = !is_married_flag;
    _ceremony->disabled = is_married_flag;
    update_love_points(love);
}

void WeddingUI::update_love_points(int points) {
    _love->text = fill_text("Punti Amore: %d", points);
    _love_bar->value = float(points);
}

void WeddingUI::set_ceremony_status(const std::string& status) { _status->text = status; }
