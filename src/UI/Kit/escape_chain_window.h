// What Escape may close: windows, dialogs, screens.
//
//     bool ShamanoUI::esc_premuto() {
//         if (!_choice->visible) return DraggableWindow::esc_premuto();
//         _choice->visible = false;
//         return true;
//     }
//
// Nobody registers: CatenaEsc finds every node that derives from this one, and asks the one opened last first.
#pragma once

#include "engine/ui/control.h"

class EscapeChainWindow {
public:
    // One press of Escape. True: it is used up; false: the next window gets it.
    virtual bool esc_premuto() = 0;
    // Whether there is something to close. Of a control or layer: whether it shows.
    virtual bool esc_aperta() const { return is_shown(dynamic_cast<const Control*>(this)); }
    // While it is open, it gets every Escape of the game, whatever lies above it.
    virtual bool esc_bloccante() const { return false; }

protected:
    ~EscapeChainWindow() = default;
};

// The veil behind a dialog that needs no window of its own: Escape frees it with all it holds.
//
//     ui_container->add(esc_chiudi{.name = "ItemPick"}(panel{.place = centred}(...)));
struct esc_chiudi {
    CONTROL_OPTIONS(EscChiudi, stop)
};
class EscChiudi : public Live<esc_chiudi>, public EscapeChainWindow {
public:
    using Live::Live;
    bool esc_premuto() override {
        free();
        return true;
    }
};
