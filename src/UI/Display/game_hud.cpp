/*
 * Fills the nodes that the constructor in game_hud_tree.cpp has built, and passes on what the
 * player does with them. entered() connects the chat, the quickslots and the player's points:
 * values come in through the update_ methods, while actions go out as the display's own signals.
 * The position is fetched every frame instead. Raw keys and presses are watched but not used up.
 * The black veil and the red one are made at first need, and each has one Task, which is stopped
 * before the next begins.
 */
#include "src/UI/Display/game_hud.h"

#include <algorithm>
#include <optional>

#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "src/Chat/chat_codes.h"
#include "src/Chat/chat_links.h"
#include "src/Client/Play/quickslots.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/chat_manager.h"
#include "src/Client/made_windows.h"
#include "src/Services/locale.h"
#include "src/Services/tooltip_manager.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Display/quickslot_bar.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Social/whisper_ui.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

void GameHUD::entered() {
    chat->message_sent.connect(this, [this](const std::string& message) { chat_message_sent.emit(message); });
    chat->link_pressed.connect(this, &GameHUD::_on_chat_meta_clicked);
    // System messages have no speaker, so the sender stays empty.
    gc.chat.system_message.connect(this, [this](const std::string& message) {
        constexpr int INFORMATION = 1;
        add_chat_message("", message, INFORMATION);
    });
    // The message's own type decides how the speaker is written and which colour is used; the chat
    // itself gets the same type for all of them.
    gc.chat.message_received.connect(this, [this](const std::string& sender, const std::string& message, int type) {
        constexpr int SAID_BY_PLAYERS = 7;
        const std::string speaker = ChatManager::speaker(sender, type);
        chat->add_chat_message(speaker, message, SAID_BY_PLAYERS, ChatManager::get_chat_color(type));
    });
    quickslots->used.connect(this, [this](int slot) { quickslot_used.emit(slot); });
    quickslots->assigned.connect(this, [this](int slot, const std::string& type, int id) {
        quickslot_assigned.emit(slot, type, id);
    });

    PlayerPoints& points = gc.points;
    points.player_changed.connect(this, &GameHUD::update_player_info);
    points.hp_changed.connect(this, &GameHUD::update_hp);
    points.mp_changed.connect(this, &GameHUD::update_mp);
    points.exp_changed.connect(this, &GameHUD::update_exp);
    points.gold_changed.connect(this, &GameHUD::update_vazo);
    // Comes after the connections, since a signal reaches only handlers that are already
    // connected. Without it the placeholders from the constructor, such as "100 / 100", would stay
    // until a value changes.
    points.show_again();
}

// ---- The player ----

void GameHUD::update_player_info(const std::string& player_name, int level) {
    name_label->text = player_name;
    level_label->text = translated("HUD_LEVEL", level);
}

namespace {

void show_gauge(ProgressBar& bar, Label& numbers, int current, int maximum) {
    bar.most = float(maximum);
    bar.value = float(current);
    numbers.text = fill_text("%d / %d", current, maximum);
}

}  // namespace

void GameHUD::update_hp(int current, int maximum) { show_gauge(*hp_bar, *_hp_label, current, maximum); }
void GameHUD::update_mp(int current, int maximum) { show_gauge(*mp_bar, *_mp_label, current, maximum); }

void GameHUD::update_exp(i64 current, i64 max_exp) {
    exp_bar->most = float(max_exp);
    exp_bar->value = float(current);
    // 250 of 2000 gives "12.5%". A maximum of 0 must not be divided by and shows as "0.0%".
    _exp_label->text = max_exp > 0 ? fill_text("%.1f%%", double(current) / double(max_exp) * 100) : "0.0%";
}

void GameHUD::update_vazo(i64 amount) { _vazo_label->text = translated("HUD_VAZO", grouped(amount)); }

// Wherever steps, the server or a gate have brought him.
void GameHUD::update(double) {
    // Without a world there is no position, and the last coordinates stay on the display.
    if (!gc.world_manager) return;
    const auto [x, y] = place_to_tell(gc.world_manager->get_player_position());
    update_minimap_coords(x, y);
    gc._aggiorna_minimap(x, y);
}

void GameHUD::update_minimap_coords(int server_x, int server_y) {
    _coords_label->text = fill_text("%d, %d", server_x, server_y);
}

// ---- Target and chat ----

void GameHUD::show_target(
    const std::string& target_name, double hp_percent, int level, int hp, int max_hp, Color name_color
) {
    target_panel->visible = true;
    _target_name->color = name_color;
    _target_name->text = level > 0 ? fill_text("Lv.%d %s", level, target_name) : target_name;
    // The bar follows the percentage even where the text shows figures, so callers have to give it
    // in both cases.
    _target_hp_bar->value = float(hp_percent);
    // Figures need both numbers above 0, otherwise the percentage is cut to a whole number: 64.9
    // is written as "64%".
    _target_hp_label->text = hp > 0 && max_hp > 0 ? fill_text("%d / %d", hp, max_hp)
                                                  : fill_text("%d%%", int(hp_percent));
}

void GameHUD::hide_target() {
    target_panel->visible = false;
    // An empty list also removes the buttons and their actions, so nothing of this target is left
    // for the next one.
    mostra_menu_bersaglio({});
}

// Unlike hide_target, this emits target_deselected. A caller that merely wants the panel gone uses
// hide_target, and nobody is told that the player gave up the target.
bool GameHUD::leave_target() {
    if (!is_shown(target_panel)) return false;
    hide_target();
    target_deselected.emit();
    return true;
}

void GameHUD::add_chat_message(const std::string& sender, const std::string& message, int msg_type) {
    chat->add_chat_message(sender, message, msg_type);
}

void GameHUD::_on_chat_meta_clicked(const std::string& meta) {
    const std::vector<std::string_view> parts = split(meta, ':');
    // A vnum of 0 means that the link names no item.
    if (const ItemRecord item = oggetto_da_link(parts); item.vnum != 0) {
        auto* tooltips = service<TooltipManager>();
        if (tooltips) tooltips->show_item_tooltip(item);
        // Remembered only if there was a manager to show it, so that hide_linked_item has
        // something to take back.
        _shows_linked_item = tooltips;
    }
    const std::string player = giocatore_da_link(parts);
    // A "msg" link with the player's own name opens no conversation with himself.
    const bool himself = parts[0] == "msg" && player == gc.game_manager.player_name;
    if (!player.empty() && !himself) window(gc, gc.whisper_ui).open_conversation(player);
}

// Whatever the player does next.
void GameHUD::hide_linked_item() {
    // The flag is cleared in the same step, so this hides a tooltip once, and only one that a chat
    // link brought up; those shown by others are left alone. It is also called when the display
    // leaves the tree.
    if (!std::exchange(_shows_linked_item, false)) return;
    if (auto* tooltips = service<TooltipManager>()) tooltips->hide_tooltip();
}

bool GameHUD::raw_pointer(const PointerEvent& event) {
    if (event.kind == PointerEvent::press) hide_linked_item();
    return false;
}

// ---- Keys ----

// Others hear them too.
bool GameHUD::raw_key(const KeyEvent& event) {
    // Stands before the check below, so that typing into a field hides the tooltip too.
    if (event.pressed) hide_linked_item();
    if (!event.pressed || screen.keeps_keys()) return false;
    const auto use = [&](int slot) {
        // The first press is passed on in any case; the repeats of a held key count only if the
        // quickslots allow it for this slot. The question needs the number across all pages, use()
        // the one on the page.
        if (!event.repeated || gc.quickslots.is_used_again_while_held(quickslots->global(slot))) quickslots->use(slot);
    };
    switch (event.key) {
        case Key::f1: use(0); break;
        case Key::f2: use(1); break;
        case Key::f3: use(2); break;
        case Key::f4: use(3); break;
        case Key::f6: use(5); break;
        // The slot is the number of the key less one, and F5 is left out here, so F6 goes on with
        // 5.
        case Key::f7: use(6); break;
        case Key::f8: use(7); break;
        case Key::f9: use(8); break;
        case Key::equals: quickslots->show_page(quickslots->_qs_page + 1); break;
        case Key::minus: quickslots->show_page(quickslots->_qs_page - 1); break;
        case Key::j:
            // A held J toggles just once, and Ctrl+J is not taken as J.
            if (!event.repeated && !tree().input.held(Key::ctrl)) quest_toggle_requested.emit();
            break;
        default: break;
    }
    return false;
}

// ---- Over everything ----

Panel& GameHUD::veil(Ref<Panel>& known, const std::string& veil_name, Color color) {
    // The colour counts only when the panel is made; later calls return the same one. It starts
    // transparent and lets the pointer through, so it has no effect until a fade changes it.
    if (!known)
        known = add(panel{
            .name = veil_name,
            .pointer = Pointer::ignore,
            .tint = {1, 1, 1, 0},
            .style = BoxStyle{.fill = color},
        });
    return *known;
}

Panel& GameHUD::black() {
    Panel& overlay = veil(_fade_overlay, "FadeOverlay", {0, 0, 0});
    // Moved to the end each time, so that it also covers children added since the last fade.
    overlay.move_to_end();
    return overlay;
}

void GameHUD::fade_to_black(double duration) {
    // The pointer is blocked from the start of the fade, not from its end. It is released in
    // fade() once a fade to 0 has run through; if that one is stopped halfway by a new fade to
    // black, the block remains.
    black().pointer = Pointer::stop;
    _fade.stop();
    _fade = fade(0, 1, duration);
}

void GameHUD::fade_from_black(double duration) {
    black();
    _fade.stop();
    _fade = fade(1, 0, duration);
}

Task GameHUD::fade(double from, double to, double duration) {
    const auto show = [this](double alpha) { _fade_overlay->tint = Color(1, 1, 1, float(alpha)); };
    // Sets the first value at once, before the Task waits for the first time.
    show(from);
    co_await slide(from, to, duration, show);
    if (to == 0) _fade_overlay->pointer = Pointer::ignore;
}

void GameHUD::show_damage_vignette(double intensity) {
    if (is_touch_ui()) return;
    veil(_vignette, "DamageVignette", {0.8f, 0, 0});
    _vignette_fade.stop();
    // The strength is kept between 0.1 and 0.6: a light blow is still visible, and a value of 1
    // leaves the world in view.
    _vignette_fade = fade_vignette(std::clamp(intensity, 0.1, 0.6));
}

Task GameHUD::fade_vignette(double intensity) {
    const auto show = [this](double alpha) { _vignette->tint = Color(1, 1, 1, float(alpha)); };
    show(intensity);
    co_await slide(intensity, 0, 0.4, show);
}
