// The dungeons of the world: for whom each is, when it opens again for the player, and the way there.
#pragma once

#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "src/Client/Play/dungeon_tracker.h"
#include "src/UI/Kit/draggable_window.h"

class GameClient;

class TrackUI : public DraggableWindow {
public:
    TrackUI();
    void wire(GameClient& gc);

    void apri();
    void show_window() override { apri(); }
    void chiudi() { hide_window(); }

    void teletrasporto(int boss_vnum) { teleport_wanted.emit(boss_vnum); }
    void _su_notifica(bool attiva);  // whether he is told when one opens; kept for the next start
    static bool notifies();
    std::string descrivi() const;  // its state in a line, for the live test

    Signal<> first_opened;  // what the server knows is still to be asked for
    Signal<void(int boss_vnum)> teleport_wanted;
    Signal<> shop_wanted;

private:
    struct Card {
        Ref<PictureBox> background, portrait;
        Ref<RichText> status;
        Ref<Button> way_there;
    };
    std::unique_ptr<Control> card(const TrackedDungeon& dungeon);
    void follow(DungeonTracker& dungeons);
    void refresh();

    DungeonTracker* _dungeons = nullptr;
    bool _was_open = false;
    Ref<Grid> _cards_place;
    Ref<Button> _notice;
    std::vector<Card> _cards;
};
