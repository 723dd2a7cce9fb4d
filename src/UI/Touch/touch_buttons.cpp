// Which buttons for fingers there are.
#include <cmath>
#include <glm/trigonometric.hpp>

#include "src/Chat/testi_gioco.h"
#include "src/Client/Play/attack_control.h"
#include "src/Client/Play/quickslots.h"
#include "src/Client/Play/shortcuts.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/Services/locale.h"
#include "src/UI/Character/azioni_ui.h"
#include "src/UI/Kit/classic_style.h"
#include "src/UI/Touch/touch_button.h"
#include "src/World/world_manager.h"

namespace {

// A part without width means the whole file. A texture that is missing comes back empty, without
// being cut, and the button then shows its caption instead.
Picture picture(const std::string& file, Rect part = {}) {
    const Picture whole = ClassicStyle::_carica_texture_ui("Assets/Textures/UI/" + file);
    return whole && part.size.x > 0 ? whole.part(part) : whole;
}
// The point is the upper left corner of a cell of 32 by 32 within the one file.
Picture of_taskbar(float x, float y) { return picture("taskbar.png", {{x, y}, {32, 32}}); }
Picture of_bag(const std::string& name) { return picture("game/new_inventory/" + name + ".png"); }

// The way from the attack button; 180 degrees lead to the left, 270 up.
Vec2 way(float length, float degrees) {
    const float angle = glm::radians(degrees);
    // On the screen y grows downwards, so the sine of 270 degrees, which is -1, leads up.
    // way(2.25f, 208) gives about (-1.99, -1.06).
    return length * Vec2(std::cos(angle), std::sin(angle));
}

// Has neither caption nor picture, since a quickslot draws its content. The name counts from 0,
// while the number on the button is one higher. The slot is copied into fire, which is called long
// after this function has returned.
touch_button quickslot(int slot, Vec2 from_attack, float half_width) {
    return {
        .name = "skill_" + std::to_string(slot),
        .from_attack = from_attack,
        .half_width = half_width,
        .quickslot = slot,
        .fire = [slot](GameClient& gc) { gc.quickslots._on_quickslot_used(slot); },
    };
}

// Position and width stay at zero, because the grid decides both. Without a picture the caption is
// what one sees. The id serves as the button's name and also tells mobile_toggle_window what to
// open, so renaming one here changes both.
touch_button window(const std::string& id, const std::string& caption, const Picture& picture = {}) {
    return {
        .name = id,
        .caption = caption,
        .picture = picture,
        .opens_window = true,
        .fire = [id](GameClient& gc) { gc.mobile_toggle_window(id); },
    };
}

}  // namespace

// The attack button has to stay first, and its own offset is zero because the others are measured
// from it. It alone repeats while held and has a second picture for being pressed. The captions
// are looked up at each call, so a list made earlier keeps the words it got then.
std::vector<touch_button> touch_actions() {
    // Slots 0 to 3 lie on an inner arc in steps of 28 degrees, 4 and 5 on an outer one 24 degrees
    // apart. At a length of 2.25 neighbours are about 1.09 apart, just more than the 1.04 that two
    // half widths of 0.52 take. Larger buttons or smaller steps would make them overlap.
    return {
        {
            .name = "attack",
            .half_width = 0.95f,
            .caption = translated("MOB_BTN_ATTACK"),
            .picture = of_taskbar(232, 87),
            .picture_pressed = of_taskbar(296, 87),
            .repeats = true,
            .fire = [](GameClient& gc) { gc.attacks.mobile_attack(); },
        },
        quickslot(0, way(2.25f, 180), 0.52f),
        quickslot(1, way(2.25f, 208), 0.52f),
        quickslot(2, way(2.25f, 236), 0.52f),
        quickslot(3, way(2.25f, 264), 0.52f),
        quickslot(4, way(3.35f, 188), 0.46f),
        quickslot(5, way(3.35f, 212), 0.46f),
        {
            .name = "pickup",
            .from_attack = {-1.25f, -3},
            .half_width = 0.46f,
            .caption = translated("MOB_BTN_PICKUP"),
            .picture = picture("game/farm/premium_pickup.png"),
            .fire = [](GameClient& gc) { gc.targets._pickup_nearest_ground_item(); },
        },
        {
            .name = "next_target",
            .from_attack = {0.8f, -2},
            .half_width = 0.46f,
            .caption = translated("MOB_BTN_TARGET"),
            .picture = of_bag("search_0"),
            .fire = [](GameClient& gc) { gc.world_manager->_tab_target(); },
        },
        {
            .name = "ride",
            .from_attack = {0.75f, -3.1f},
            .half_width = 0.46f,
            .caption = translated("MOB_BTN_RIDE"),
            .picture = picture("pattern/horsestate/00.png"),
            .fire = [](GameClient& gc) { gc.child<Shortcuts>()->comando_cavallo("ride"); },
        },
    };
}

std::vector<touch_button> touch_windows() {
    touch_button menu = window("menu", translated("MOB_BTN_MENU"), of_bag("equip_0"));
    // Set afterwards, since window() has no parameter for it. The picture is then drawn dark, so
    // that the pale bars stand out.
    menu.under_bars = true;
    // Guild, biolog and switchbot come without a picture and show their captions.
    return {
        window("inventory", translated("MOB_BTN_INVENTORY"), of_taskbar(455, 0)),
        window("equipment", translated("MOB_BTN_EQUIPMENT"), of_bag("Costume_0")),
        window("character", translated("MOB_BTN_CHARACTER"), of_taskbar(263, 0)),
        window("skills", translated("MOB_BTN_SKILLS"), of_bag("bonus_0")),
        window("settings", translated("MOB_BTN_SETTINGS"), of_taskbar(320, 127)),
        menu,
        window("autohunt", translated("MOB_BTN_AUTOHUNT"), picture("game/autohunt.png")),
        window("messenger", TestiGioco::interfaccia("MESSENGER_TITLE"), of_taskbar(359, 0)),
        window("guild", translated("MOB_BTN_GUILD")),
        window("shopsearch", translated("MOB_BTN_SHOPSEARCH"), of_bag("search_0")),
        window("biolog", translated("MOB_BTN_BIOLOG")),
        window("switchbot", translated("MOB_BTN_SWITCHBOT")),
        window("actions", translated("CHARACTER_ACTION"), AzioniUI::icona(1)),
        window("track", translated("TRACK_TELEPORT"), picture("game/minimapa/dungeon_0.png")),
    };
}
