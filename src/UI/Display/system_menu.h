// What Escape shows when there is nothing else to close: ways out of the game, and back into it. The game goes on
// behind it; it makes way for whatever opens meanwhile.
//
//     window(gc, gc.system_menu).show_window();
//
// A way that nobody has opened -- whose signal nobody hears -- isn't offered.
#pragma once

#include <functional>

#include "src/UI/Kit/draggable_window.h"

class GameClient;

class SystemMenu : public DraggableWindow, public EveryFrame {
public:
    SystemMenu();
    void wire(GameClient& gc);

    Signal<> segnala_pressed;  // he wants to report a problem
    Signal<> itemshop_pressed;
    Signal<> change_character_pressed;
    Signal<> logout_pressed;
    Signal<> quit_pressed;
    Signal<> resume_pressed;
    // With fingers it also leads to windows that otherwise have no more than a key.
    Signal<void(const std::string& id)> window_wanted;

    void show_window() override;

private:
    struct Way {
        Ref<Button> button;
        const Signal<>* leads_to;
    };
    std::unique_ptr<Button> way(const std::string& name, const std::string& text, Color color, const Signal<>& pressed);
    std::unique_ptr<Button> large_button(
        const std::string& name, const std::string& text, Color color, std::function<void()> then
    );
    std::unique_ptr<Control> windows_with_a_key();
    void update(double delta) override;
    bool pointer_input(const PointerEvent&) override { return true; }  // it covers the screen, so it can't be dragged

    std::vector<Way> _ways;
};
