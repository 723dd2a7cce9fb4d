// The player's guild: what it is, its board, its members, its skills and its grades, on a page each. It shows
// `gc.guild`, and follows every change of it.
//
//     window(gc, gc.guild_ui).seleziona_pagina("BOARD");
#pragma once

#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/stays_on_other_maps.h"
#include "src/UI/Social/guild_pages.h"

class GameClient;

class GuildUI : public DraggableWindow, public StaysOnOtherMaps {
public:
    GuildUI();
    void wire(GameClient& gc);
    void show_window() override;

    void seleziona_pagina(std::string_view nome, bool chiedi = true);  // `chiedi`: for the board's news
    std::string pagina() const;
    std::string descrivi() const;  // "pagina=BOARD titolo='Bacheca' scala=1.00 | Ada: ciao"

    Ref<GuildInfoPage> info;
    Ref<GuildBoardPage> board;
    Ref<GuildMembersPage> members;
    Ref<GuildSkillsPage> skills;
    Ref<GuildGradesPage> grades;

private:
    std::array<GuildPage*, 6> pages() const { return {info, board, members, nullptr, skills, grades}; }
    void follow(PlayerGuild& guild);
    void refresh();
    void change_page(int page);

    const PlayerGuild* _guild = nullptr;
    Ref<Kalvo2Ui::Board> _board;
    Ref<Tabs> _tabs;
};
