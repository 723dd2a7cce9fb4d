#include "src/UI/Display/system_menu.h"

#include "src/Chat/testi_gioco.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/classic_style.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

constexpr Color PURPLE = {0.28f, 0.17f, 0.36f}, GOLDEN = {0.45f, 0.33f, 0.1f}, BROWN = {0.24f, 0.16f, 0.09f};
constexpr Color RED = {0.42f, 0.12f, 0.09f}, GREEN = {0.15f, 0.3f, 0.13f};

ButtonStyle coloured(Color color) {
    const auto look = [&](float brightness, Color border) {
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
    const Sides around = {24, is_touch_ui() ? 34.0f : 22.0f};  // with room for the cross
    auto ways = row{.gap = 14}();
    if (is_touch_ui()) ways->add(windows_for_fingers());
    ways->add(column{.share = 1, .gap = 10}(
        way("segnala_button", translated("SEGNALA_BUTTON"), PURPLE, segnala_pressed),
        way("", interfaccia("SYSTEM_MALL"), GOLDEN, itemshop_pressed),
        way("change_button", interfaccia("SYSTEM_CHANGE"), BROWN, change_character_pressed),
        way("", interfaccia("SYSTEM_LOGOUT"), BROWN, logout_pressed),
        way("", interfaccia("SYSTEM_EXIT"), RED, quit_pressed),
        way("", interfaccia("CANCEL"), GREEN, resume_pressed)
    ));
    add(panel{.place = centred, .min_size = {280, 0}, .style = frame}(margin{.sides = around}(std::move(ways))));
}

std::unique_ptr<Column> SystemMenu::windows_for_fingers() {
    return column{.share = 1, .gap = 10}(
        way("quests", interfaccia("CHARACTER_QUEST"), BROWN, quests_pressed),
        way("companion", interfaccia("TEKRO_BUFF_TITLE_MAIN_BOARD"), BROWN, companion_pressed),
        way("dragon_souls", interfaccia("DRAGONSOUL_TITLE"), BROWN, dragon_souls_pressed),
        way("belt", translated("MOB_MENU_BELT"), BROWN, belt_pressed),
        way("wedding", translated("MOB_MENU_WEDDING"), BROWN, wedding_pressed)
    );
}

std::unique_ptr<Button> SystemMenu::way(
    const std::string& name, const std::string& text, Color color, const Signal<>& pressed
) {
    auto made = button{
        .name = name,
        .min_size = {210, 38},
        .text = text,
        .font_size = 15,
        .style = coloured(color),
        .focusable = false,
        .pressed =
            {this,
             [this, &pressed] {
                 hide_window();
                 pressed.emit();
             }},
    }();
    _ways.push_back({*made, &pressed});
    return made;
}

void SystemMenu::show_window() {
    for (const Way& way : _ways) way.button->visible = way.leads_to == &resume_pressed || way.leads_to->is_heard();
    DraggableWindow::show_window();
}
