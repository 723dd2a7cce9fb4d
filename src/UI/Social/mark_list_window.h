// The pictures that the player has put into his folders "upload", for him to choose his guild's mark or symbol.
//
//     window(gc, gc.mark_list_ui).open(GuildPicture::stemma, interfaccia("MARKLIST_TITLE"));
#pragma once

#include "src/Guilds/guild_pictures.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/kalvo2_ui.h"

class GameClient;

class MarkListWindow : public DraggableWindow {
public:
    MarkListWindow();
    void wire(GameClient& gc);
    void open(GuildPicture tipo, const std::string& title);

    Signal<void(GuildPicture tipo, const std::string& path)> chosen;

private:
    void fill_list();
    void choose();

    GuildPicture _tipo = GuildPicture::stemma;
    Ref<Kalvo2Ui::Board> _board;
    Ref<ItemList> _files;
};
