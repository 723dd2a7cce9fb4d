// Leads through pages that the window shows one at a time.
//
//     _pages = pager{.pages = 4, .changed = {this, &SafeboxUI::_show_page}}
//
// What code sets stays silent, as everywhere.
#pragma once

#include <string>

#include "engine/core/signal.h"
#include "engine/ui/buttons.h"
#include "engine/ui/texts.h"

void pager_was_set(Control& pager);
struct pager {
    CONTROL_OPTIONS(Pager, ignore)
    Option<int, pager_was_set> pages = 1;
    Option<int, pager_was_set> page = 0;
    float title_width = 36;  // at least, so that the buttons keep their places
    std::string (*title)(int page) = [](int page) { return std::to_string(page + 1); };
    Signal<void(int page)> changed = {};
};
class Pager : public Live<pager> {
public:
    explicit Pager(pager options = {});

private:
    friend void pager_was_set(Control& pager);
    void turn(int way);

    Ref<Button> _back, _on;
    Ref<Label> _title;
};
