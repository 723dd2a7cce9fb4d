/*
 * Each change of pages, position or disabling ends in show_page(), which sets the label and both
 * buttons, so these must exist before.
 */
#include "src/UI/Intro/text_pages.h"

#include <algorithm>
#include <utility>

void TextPages::show(std::vector<std::string> pages) {
    _pages = std::move(pages);
    _page = 0;
    show_page();
}

void TextPages::turn(int pages) {
    _page += pages;
    show_page();
}

void TextPages::set_disabled(bool disabled) {
    _disabled = disabled;
    show_page();
}

void TextPages::show_page() {
    // Without pages this is 0, which disables both buttons. Of three pages, turn(5) shows the
    // third.
    const int last = std::max(0, int(_pages.size()) - 1);
    _page = std::clamp(_page, 0, last);
    text->text = _pages.empty() ? "" : _pages[size_t(_page)];
    previous->disabled = _disabled || _page == 0;
    next->disabled = _disabled || _page == last;
    previous->visible = next->visible = always_has_buttons || last > 0;
}
