// The controls of the game for fingers: a stick that walks the player's character, a fan of buttons around the one that
// attacks, and a grid of those that open windows. Beside them a finger on the world turns the camera, two bring it
// closer, and a tap is a click. Several fingers do so at once, each what it began with.
//
//     if (gc.mobile_controls) gc.mobile_controls->rilascia_tutto();  // null with mouse and keys
//
// Whatever lies above this layer, a question say, keeps its fingers to itself. What lies below has what no button
// wants.
#pragma once

#include <array>
#include <map>
#include <optional>

#include "src/UI/Touch/touch_button.h"

class LayoutEditor;

class MobileControls : public Layer, public EveryFrame, public RawInput {
public:
    explicit MobileControls(GameClient& game_client);

    std::vector<TouchButton*> _buttons;  // each with `name`, `center` and `radius`; where two meet, the first one hears
    TouchButton* button(std::string_view id) const;  // "attack", "skill_0" to "skill_5", "inventory"; null: none
    void _trigger(std::string_view id);              // as if it was pressed
    Signal<void(const std::string& id)> action_pressed;

    Vec2 _joy_rest, _joy_center;  // it goes to where the finger comes down, and back
    float _joy_radius = 0;

    void rilascia_tutto();  // whatever the fingers do, they have to begin anew
    void show_quickslot(int slot, const ::Picture& icon);

    // ---- The player moves them: see layout_editor.h ----
    bool modifica_interfaccia_attiva() const { return _editor; }
    void avvia_modifica_interfaccia();
    void chiudi_modifica_interfaccia();                   // and keeps what he has done
    void ripristina_interfaccia();                        // to the usual places
    std::array<Rect, 2> _rect_pulsanti_modifica() const;  // the buttons for these two: reset, done

    // ---- Groups are those of mobile_layout.h ----
    void places_changed();                                   // there, so all are laid out again
    std::optional<Rect> group(std::string_view name) const;  // as it lies on the screen; none: it doesn't show
    Vec2 moved(std::string_view name) const;                 // from its usual place, as far as the screen reaches

private:
    struct Touch {
        enum { nothing, presses, walks, turns_camera } does = nothing;
        TouchButton* button = nullptr;  // that it presses
        Vec2 began_at, point;
        i64 began_ms = 0;
        double until_repeat = 0;
    };

    // ---- fingers.cpp ----
    bool raw_touch(const TouchEvent& event) override;
    bool comes_down(const TouchEvent& event);
    bool points(const TouchEvent& event);
    void moves(Touch& touch, Vec2 point);
    void lifts(const Touch& touch, Vec2 point);
    void forget(const std::function<bool(const Touch&)>& which);  // they do nothing more until they are lifted
    const Touch* other_on_world(const Touch& touch) const;
    void turn_camera(const Touch& touch, Vec2 point);
    void show_pressed();
    void repeat_held(double delta);
    bool takes(Vec2 own_point) const override;  // the stick does
    void push_stick(Vec2 finger);
    void release_stick();

    void update(double delta) override;
    void arrange() override { _layout(); }
    void _layout();
    void draw(const Canvas& canvas) const override;
    void show_what_is_needed();
    bool window_at(Vec2 point) const;
    bool window_below(Vec2 middle, float radius) const;
    std::vector<TouchButton*> buttons(std::string_view group) const;

    GameClient& gc;
    std::map<int, Touch> _touches;  // by finger
    std::optional<int> _pointing;   // a finger that does as a pointer, because the first one is busy here
    Vec2 _knob;
    bool _joy_active = false;                   // a finger walks
    Visual<bool> _window_open = {false, this};  // then only the buttons for windows show
    Visual<bool> _stick_covered = {false, this};
    Ref<LayoutEditor> _editor;
    std::map<std::string_view, Vec2> _moved;
    Rect _area;  // in which they were laid out
};
