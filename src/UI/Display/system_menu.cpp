/*
 * Builds a menu of large buttons over a dimmed screen, where each button hides the menu and then
 * emits a signal. The constructor creates the buttons and notes in _ways which signal each one
 * leads to; show_window uses that list to decide which are offered. On touch devices a second
 * column asks for windows by id. While the menu is visible, update checks whether something was
 * opened after it and then hides it.
 */
#include "src/UI/Display/system_menu.h"

#include "engine/ui/controls.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/catena_esc.h"
#include "src/UI/Kit/classic_style.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

constexpr Color PURPLE = {0.28f, 0.17f, 0.36f}, GOLDEN = {0.45f, 0.33f, 0.1f}, BROWN = {0.24f, 0.16f, 0.09f};
constexpr Color RED = {0.42f, 0.12f, 0.09f}, GREEN = {0.15f, 0.3f, 0.13f};

ButtonStyle coloured(Color color) {
    const auto look = [&](float brightness, Color border) {
        // Lighter above and darker below: at brightness 1 the factors are 1.25 and 0.8, under the
        // pointer about 1.69 and 1.08.
        const Color above = color * Color(brightness * 1.25f, brightness * 1.25f, brightness * 1.25f);
        const Color below = color * Color(brightness * 0.8f, brightness * 0.8f, brightness * 0.8f);
        const BoxStyle box = {.fill = above, .fill_below = below, .border = border, .border_width = 1, .radius = 4};
        return ButtonStyle::Look{box, ClassicStyle::TEXT};
    };
    return {
        .normal = look(1, ClassicStyle::BORDER),
        .hover = look(1.35f, ClassicStyle::GOLD),
        .pressed = look(0.75f, ClassicStyle::GOLD),
        .disabled = look(0.5f, ClassicStyle::BORDER),
    };
}

}  // namespace

SystemMenu::SystemMenu() : DraggableWindow({.name = "SystemMenu", .visible = false}) {
    add(panel{.pointer = Pointer::ignore, .style = BoxStyle{.fill = {0, 0, 0, 0.5f}}});
    BoxStyle frame = ClassicStyle::_crea_pannello_kalvo2();
    frame.padding = {};
    const Sides around = {24, for_fingers(22, 34)};  // with room for the cross
    auto ways = column{.gap = 10}(
        way("segnala_button", translated("SEGNALA_BUTTON"), PURPLE, segnala_pressed),
        way("", interfaccia("SYSTEM_MALL"), GOLDEN, itemshop_pressed),
        way("change_button", interfaccia("SYSTEM_CHANGE"), BROWN, change_character_pressed),
        way("", interfaccia("SYSTEM_LOGOUT"), BROWN, logout_pressed),
        way("", interfaccia("SYSTEM_EXIT"), RED, quit_pressed),
        way("", interfaccia("CANCEL"), GREEN, resume_pressed)
    );
    auto all = row{.place = centred, .gap = 10}(std::move(ways));
    if (is_touch_ui()) all->add(windows_with_a_key());
    add(panel{.place = centred, .min_size = {280, 0}, .style = frame}(margin{.sides = around}(std::move(all))));
}

std::unique_ptr<Control> SystemMenu::windows_with_a_key() {
    const std::pair<std::string, std::string> windows[] = {
        {"quests", interfaccia("CHARACTER_QUEST")},
        {"shamano", interfaccia("TEKRO_BUFF_TITLE_MAIN_BOARD")},
        {"dragon_souls", interfaccia("DRAGONSOUL_TITLE")},
        {"belt", translated("MENU_BELT")},
        {"wedding", translated("MENU_WEDDING")},
    };
    auto made = column{.gap = 10}();
    // These buttons don't enter _ways, so they are offered whether or not anyone hears
    // window_wanted. The id is copied into the handler, which outlives this loop.
    for (const auto& [id, caption] : windows)
        made->add(large_button(id, caption, BROWN, [this, id] { window_wanted.emit(id); }));
    return made;
}

std::unique_ptr<Button> SystemMenu::way(
    const std::string& name, const std::string& text, Color color, const Signal<>& pressed
) {
    // The signal is held by reference here and by address in _ways, so it has to live as long as
    // the button. The menu's own members do; a temporary wouldn't.
    auto made = large_button(name, text, color, [&pressed] { pressed.emit(); });
    _ways.push_back({*made, &pressed});
    return made;
}

std::unique_ptr<Button> SystemMenu::large_button(
    const std::string& name, const std::string& text, Color color, std::function<void()> then
) {
    return button{
        .name = name,
        .min_size = {220, 38},
        .text = text,
        .font_size = 15,
        .style = coloured(color),
        .focusable = false,
        .pressed =
            {this,
             [this, then = std::move(then)] {
                 // Hidden before the signal goes out, so that a listener who shows the menu again
                 // isn't undone by it.
                 hide_window();
                 then();
             }},
    }();
}

void SystemMenu::show_window() {
    // Asked at each showing, so that listeners connected after construction count too. Resume is
    // offered even if nobody hears it, because hiding the menu is all it needs.
    for (const Way& way : _ways) way.button->visible = way.leads_to == &resume_pressed || way.leads_to->is_heard();
    DraggableWindow::show_window();
}

void SystemMenu::update(double) {
    if (visible && !CatenaEsc::opened_after(*this).empty()) hide_window();
}
