/*
 * Holds the guild's pages in a window with tabs and keeps them up to date. follow() has to come
 * first: it stores the guild that refresh() hands to the pages, and connects the guild's changes
 * to it. Tabs and outside callers alike end in seleziona_pagina(), which sets the tab and the
 * title together and may ask for the board's news.
 */
#include "src/UI/Social/guild_ui.h"

#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

enum Page { BOARD = 1, BASE_INFO = 3 };  // on the latter there is nothing yet
// Their order is that of the tabs in the constructor, of pages() and of the enum above: a number
// found here is used as index in all of them.
constexpr struct {
    std::string_view name;
    const char* title;
} PAGINE[] = {
    {"GUILD_INFO", "GUILD_TILE_INFO"},
    {"BOARD", "GUILD_TILE_BOARD"},
    {"MEMBER", "GUILD_TILE_MEMBER"},
    {"BASE_INFO", "GUILD_TILE_BASEINFO"},
    {"SKILL", "GUILD_TILE_SKILL"},
    {"GRADE", "GUILD_TILE_GRADE"},
};

// Makes a page and notes it in the window's field before the ownership goes to the tabs; the field
// itself owns nothing.
template <class Page> std::unique_ptr<Page> page(Ref<Page>& field) {
    auto made = std::make_unique<Page>();
    field = *made;
    return made;
}

}  // namespace

GuildUI::GuildUI() : DraggableWindow({.name = "GuildUI", .place = centred, .visible = false}) {
    std::vector<std::string> titles;
    for (const auto& one : PAGINE) titles.push_back(testo(one.title));
    _board = add(Kalvo2Ui::board{.title = titles.front(), .close = {this, &GuildUI::hide_window}}(
        _tabs = tabs{.titles = titles, .changed = {this, &GuildUI::change_page}}(
            page(info),
            page(board),
            page(members),
            control{},
            page(skills),
            page(grades)
        )
    ));
    _tabs->title(BASE_INFO).disabled = true;
}

void GuildUI::follow(PlayerGuild& guild) {
    _guild = &guild;
    guild.changed.connect(this, &GuildUI::refresh);
    guild.left.connect(this, &GuildUI::hide_window);
    refresh();
}

void GuildUI::show_window() {
    constexpr float LARGER_FOR_FINGERS = 1.9f;
    // Only on opening: a window that is already open stays where the player has dragged it.
    if (!visible) centre_on_screen(*this, LARGER_FOR_FINGERS);
    DraggableWindow::show_window();
}

// The entry of BASE_INFO is null, hence the test.
void GuildUI::refresh() {
    for (GuildPage* page : pages())
        if (page) page->show(*_guild);
}

// ---- Its pages ----

void GuildUI::seleziona_pagina(std::string_view nome, bool chiedi) {
    const auto* wanted = std::ranges::find(PAGINE, nome, [](const auto& one) { return one.name; });
    const int number = int(wanted - PAGINE);
    // An unknown name gives the end of the table, which must not be used as an index; BASE_INFO is
    // refused as well, so both leave the present page as it is.
    if (wanted == std::end(PAGINE) || number == BASE_INFO) return;
    _tabs->chosen = number;
    _board->title = testo(PAGINE[number].title);
    if (number == BOARD && chiedi) board->refresh_pressed.emit();
}

void GuildUI::change_page(int page) { seleziona_pagina(PAGINE[page].name); }

std::string GuildUI::pagina() const { return std::string(PAGINE[*_tabs->chosen].name); }

std::string GuildUI::descrivi() const {
    const GuildPage* shown = pages()[size_t(*_tabs->chosen)];
    const std::string what = shown ? shown->descrivi() : "";
    return fill_text("pagina=%s titolo='%s' scala=%.2f | %s", pagina(), *_board->title, *scale, what);
}
