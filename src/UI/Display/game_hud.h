// The display over the world: health, magic and experience, chat, target, quickslots and map. There is a new one with
// each game screen, and it follows the player's points by itself.
//
//     gc.game_hud = gc.ui_container.add<GameHUD>(gc);
//     gc.game_hud->show_target("Lupo", 64, 12);
//
// Other parts of the client find its nodes by their names; game_hud_tree.cpp shows them as they lie on the screen.
#pragma once

#include <string>

#include "engine/core/wait.h"
#include "engine/ui/controls.h"
#include "src/UI/Display/target_menu.h"

class BuffStrip;
class GameClient;
class HudChat;
class QuickslotBar;

class GameHUD : public Control, public EveryFrame, public RawInput {
public:
    explicit GameHUD(GameClient& game_client);

    Signal<void(const std::string& message)> chat_message_sent;
    Signal<void(int slot)> quickslot_used;  // 0 to 35
    Signal<void(int global_slot, const std::string& drag_type, int drag_id)> quickslot_assigned;
    Signal<> menu_opened;
    Signal<> target_deselected;
    Signal<> quest_toggle_requested;

    // ---- The player ----
    void update_player_info(const std::string& player_name, int level);
    void update_hp(int current, int maximum);
    void update_mp(int current, int maximum);
    void update_exp(i64 current, i64 max_exp);
    void update_vazo(i64 amount);
    void update_minimap_coords(int server_x, int server_y);

    // ---- The target. A percentage shows unless both health and its maximum are known. ----
    static constexpr Color ENEMY = {1, 0.35f, 0.25f};
    void show_target(
        const std::string& target_name, double hp_percent, int level = 0, int hp = 0, int max_hp = 0,
        Color name_color = ENEMY
    );
    void hide_target();
    bool leave_target();               // as the player wishes; false: there is none
    void let_target_show(bool shows);  // false: it is like air until then, also a new one
    void mostra_menu_bersaglio(const std::vector<TargetMenuEntry>& pulsanti);  // below the target; empty: nothing

    void show_combo(int level);  // how many blows have followed each other

    void add_chat_message(const std::string& sender, const std::string& message, int msg_type = 0);
    void _on_chat_meta_clicked(const std::string& meta);  // a link in the chat

    // ---- Over everything ----
    void fade_to_black(double duration = 0.5);    // the pointer reaches nothing any more,
    void fade_from_black(double duration = 0.5);  // until this has ended
    void show_damage_vignette(double intensity = 0.4);

    Ref<Label> name_label, level_label;
    Ref<ProgressBar> hp_bar, mp_bar, exp_bar;
    Ref<Panel> target_panel;
    Ref<Control> minimap;
    Ref<HudChat> chat;
    Ref<BuffStrip> buffs;
    Ref<QuickslotBar> quickslots;

private:
    // ---- game_hud_tree.cpp: what lies on the screen, later ones above ----
    void add_top_bar();
    void add_experience();
    void add_bottom_bar();
    void add_target();
    void add_minimap();

    // ---- game_hud_fight.cpp ----
    Task show_for_a_while(Ref<Label> combo);

    void entered() override;
    void update(double delta) override;
    void leaving() override { hide_linked_item(); }
    bool raw_key(const KeyEvent& event) override;
    bool raw_pointer(const PointerEvent& event) override;
    void hide_linked_item();
    Panel& black();
    Panel& veil(Ref<Panel>& known, const std::string& veil_name, Color color);
    Task fade(double from, double to, double duration);
    Task fade_vignette(double intensity);

    GameClient& gc;
    Ref<Label> _hp_label, _mp_label, _exp_label, _vazo_label, _coords_label;
    Ref<Label> _target_name, _target_hp_label;
    Ref<ProgressBar> _target_hp_bar;
    Ref<WrappingRow> _target_menu;
    std::vector<TargetMenuEntry> _offered;  // in it
    Ref<Label> _combo_label;
    Task _combo_shows;
    Ref<Panel> _fade_overlay, _vignette;
    Task _fade, _vignette_fade;
    bool _shows_linked_item = false;
};
