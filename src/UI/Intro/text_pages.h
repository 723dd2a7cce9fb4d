// A text of several pages, and the two buttons that turn them. The screen puts the three where it wants them:
//
//     _pages.text = label{.wrap = true},
//     _pages.previous = button{.pressed = {this, [this] { _pages.turn(-1); }}},
//     _pages.next = button{.pressed = {this, [this] { _pages.turn(1); }}}
//
//     _pages.show(IntroStyle::pagine_evento("jobdesc_sura.txt"));
#pragma once

#include <string>
#include <vector>

#include "engine/ui/controls.h"

class TextPages {
public:
    Ref<Label> text;
    Ref<Button> previous, next;
    bool always_has_buttons = false;  // otherwise only for more than one page

    void show(std::vector<std::string> pages);  // from the first one on
    void turn(int pages);
    void set_disabled(bool disabled);

private:
    void show_page();

    std::vector<std::string> _pages;
    int _page = 0;
    bool _disabled = false;
};
