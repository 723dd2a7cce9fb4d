// What Escape shows when there is nothing else to close: ways out of the game, and back into it. The game goes on
// behind it. For fingers it also leads to the windows that have a key, but no round button.
//
//     window(gc, gc.system_menu).show_window();
//
// A way that nobody has opened -- whose signal nobody hears -- isn't offered.
#pragma once

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"

class GameClient;

class SystemMenu : public DraggableWindow {
public:
    SystemMenu();
    void wire(GameClient& gc);

    Signal<> segnala_pressed;  // he wants to report a problem
    Signal<> itemshop_pressed;
    Signal<> change_character_pressed;
    Signal<> logout_pressed;
    Signal<> quit_pressed;
    Signal<> resume_pressed;

    // ---- Offered to fingers ----
    Signal<> quests_pressed;
    Signal<> companion_pressed;
    Signal<> dragon_souls_pressed;
    Signal<> belt_pressed;
    Signal<> wedding_pressed;

    void show_window() override;

private:
    struct Way {
        Ref<Button> button;
        const Signal<>* leads_to;
    };
    std::unique_ptr<Column> windows_for_fingers();
    std::unique_ptr<Button> way(const std::string& name, const std::string& text, Color color, const Signal<>& pressed);
    bool pointer_input(const PointerEvent&) override { return true; }  // it covers the screen, so it can't be dragged

    std::vector<Way> _ways;
};
