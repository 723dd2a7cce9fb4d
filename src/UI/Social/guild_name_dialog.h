// Whoever founds a guild says here what it is called. The world around stays the player's.
//
//     window(gc, gc.guild_name_ui).apri();
#pragma once

#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/stays_on_other_maps.h"

class GameClient;
class LineEdit;

class NomeGildaDialog : public DraggableWindow, public StaysOnOtherMaps {
public:
    NomeGildaDialog();
    void wire(GameClient& gc);

    void apri();
    void conferma();  // what stands in the field; nothing, as long as that is empty
    void hide_window() override;
    bool stays_open() const override { return true; }

    Ref<LineEdit> campo;
    Signal<void(const std::string& name)> chosen;
};
