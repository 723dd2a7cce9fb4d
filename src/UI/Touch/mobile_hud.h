// The display on a screen for fingers. It lies over the usual one and takes its place: health, magic and experience at
// the upper left, below them what works on the character, and a round map at the upper right. Chat and target stay, in
// larger letters.
//
//     if (gc.mobile_hud && gc.mobile_hud->finestra_aperta()) ...  // null on a desktop
//     const Rect map = MobileHUD::rect_minimappa();
//
// The character's own windows -- bag, equipment, status, skills, settings, menu and friends -- come one at a time, as
// large as there is room beside the map (window_fitting.cpp). Each gets a cross for fingers, "MobileClose".
#pragma once

#include "engine/ui/controls.h"

class DraggableWindow;
class GameClient;
class GameHUD;
class HudChat;
class MinimappaKalvo2;
class StatoPG;

class MobileHUD : public Control, public EveryFrame {
public:
    MobileHUD(GameClient& game_client, GameHUD& hud);

    static constexpr Sides MARGINS = {12, 8, 12, 8};                   // of the screen, or more: see safe_area()
    static constexpr Vec2 TARGET = {380, 70};                          // its panel, in the middle of the upper edge
    static constexpr float BELOW_TARGET = MARGINS.top + TARGET.y + 8;  // where the middle is free again
    static Rect rect_minimappa();  // with the line below it that tells where the player is

    void _layout();  // after a change of the stored layout, too
    HudChat& pannello_chat() const;
    Vec2 scost_chat;  // how far the player has moved it, as far as the screen reaches

    void apri_affect(bool aperti);  // shows all that works on him, or the first few; and keeps it
    Ref<Control> _freccia_affect;   // which does the same
    float below_affects() const;    // where the left edge is free again

    // ---- One window at a time ----
    bool finestra_aperta() const;
    Ref<DraggableWindow> _finestra_attiva;
    void watch_windows();       // as in every frame; whoever gives an open window another place calls it before
    float windows_end() const;  // as far to the right they reach: beside the map, and the buttons below it
    // There it comes as long as that window is open. Tells where it begins, from the left.
    float put_bag_beside(Control& window);

private:
    void update(double delta) override;
    void arrange_affects();
    void draw_arrow(const Canvas& canvas) const;

    // ---- window_fitting.cpp ----
    bool is_made_anew(const Control& board) const;
    void fit(DraggableWindow& window);
    float move_bag_aside();
    void keep_clear_of_buttons();

    GameClient& gc;
    GameHUD& _hud;
    Ref<StatoPG> _status;
    Ref<MinimappaKalvo2> _mm_root;
    Ref<Label> _more_affects;
    bool _affects_open = false;
    Rect _area;         // in which all lies; free of notches
    Vec2 _fitted_size;  // that the active window wanted
    Ref<Control> _beside_bag;
};
