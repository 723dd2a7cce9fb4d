// The player's marriage: with whom, how much love there is, and what one can do about it.
#pragma once

#include <string>

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"

class GameClient;

class WeddingUI : public DraggableWindow {
public:
    WeddingUI();
    void wire(GameClient& gc);

    void set_marriage_info(const std::string& partner, int love, bool is_married_flag);
    void update_love_points(int points);
    void set_ceremony_status(const std::string& status);

    Signal<void(const std::string& action)> wedding_action;  // "warp_to_partner", "ceremony" or "divorce"

private:
    void add_cross();
    std::unique_ptr<Button> action(const std::string& caption, const char* what, Ref<Button>& made);

    Ref<Label> _partner, _status, _love;
    Ref<ProgressBar> _love_bar;
    Ref<Button> _go, _ceremony, _divorce;
};
