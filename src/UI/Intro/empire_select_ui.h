// Where an account without a kingdom chooses one, on a map of the world.
#pragma once

#include "engine/ui/controls.h"
#include "src/UI/escape_chain_window.h"

class EmpireSelectUI : public Control, public EveryFrame, public EscapeChainWindow {
public:
    EmpireSelectUI();

    Signal<void(int impero)> scelto;  // 1 to 3
    Signal<> uscita;

    bool esc_premuto() override;

private:
    void update(double delta) override;
};
