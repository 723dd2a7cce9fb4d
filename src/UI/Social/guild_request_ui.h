// For those who look for a guild, and for guilds that look for members: lists of guilds to be asked, and of who has
// asked the player's own.
//
//     window(gc, gc.guild_request_ui).toggle_window();
//
// Which guilds each tab lists, in which order and on how many pages, the server decides.
#pragma once

#include "engine/ui/controls.h"
#include "src/Player/player_guild.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/kalvo2_ui.h"

class GameClient;

struct GuildRequestList {
    int scheda = 0;
    int pagina = 1, pagine = 0;  // 0: they aren't counted, as after a search
    bool people = false;
    std::vector<GuildRequestRow> righe = {};
};

class GuildRequestUI : public DraggableWindow, public EveryFrame {
public:
    enum { RICHIESTE = 4 };  // the tab of those who have asked the player's guild

    GuildRequestUI();
    void wire(GameClient& gc);
    void show_window() override;

    void ricevi(const GuildRequestList& list);
    void imposta_scheda(int scheda);  // from its first page on
    void chiedi(int scheda, int pagina);
    void cerca_nome();             // that stands in the field
    std::string descrivi() const;  // "aperta=true scheda=0 pagina=1/3 attesa=false | 1 Wolves lv2 ..."

    Ref<LineEdit> campo;
    Signal<void(int tab, int page)> page_wanted;
    Signal<void(int tab, const std::string& name)> name_wanted;
    enum Wish { ASK, WITHDRAW, ACCEPT, REJECT };
    Signal<void(u32 id, Wish wish)> wished;

private:
    std::unique_ptr<Control> row_of(const GuildRequestRow& guild);
    std::unique_ptr<Control> row_of_person(const GuildRequestRow& person);
    void ask_for(const GuildRequestRow& guild);
    void decide(const GuildRequestRow& person);
    void show_tab(int scheda);
    void wait_for(int scheda);
    void show_rows();
    void show_pages();
    void follow_guild();
    void update(double delta) override;

    const PlayerGuild* _guild = nullptr;
    GuildRequestList _list;
    bool _opened = false;
    Ref<PictureBox> _strip;
    Ref<Tabs> _tabs;
    Ref<Control> _search, _waiting;
    Ref<Row> _captions, _pages;
    Ref<Column> _rows;
};
