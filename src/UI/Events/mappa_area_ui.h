// The present map: its picture, and on it a dot for each boss, merchant and gate, and one for the player. Pointing at
// one tells who is there, and when a slain boss returns.
//
//     window(gc, gc.mappa_ui).toggle_window();
//     gc.mappa_ui->aggiorna();  // the marks have changed
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/ui/controls.h"
#include "src/Player/session_tables.h"
#include "src/UI/Kit/draggable_window.h"

class GameClient;

class MappaAreaUI : public DraggableWindow, public EveryFrame {
public:
    struct Map {
        std::string name = {}, title = {};
        Picture picture = {};
        Vec2 corner = {}, extent = Vec2(1);  // in server units
    };

    MappaAreaUI();
    void wire(GameClient& gc);

    void open();
    void show_window() override { open(); }
    void aggiorna() { show_marks(); }

private:
    void update(double delta) override;
    void show_marks();
    void show_info(const MapMarkRecord* mark);
    const MapMarkRecord* chosen() const;
    Vec2 on_picture(Vec2 from_corner) const { return from_corner / _map.extent * _immagine->size(); }
    void paint(const Canvas& canvas) const;

    const std::vector<MapMarkRecord>* _marks = nullptr;
    std::function<Map()> _present_map;
    std::function<std::optional<Vec2>()> _player_place;  // in server units; nothing: he isn't there yet

    Map _map;
    float _scale = 1;              // of the picture
    std::optional<Vec2> _pointed;  // where on it the player has pointed last
    Ref<PictureBox> _immagine;
    Ref<Painting> _dots;
    Ref<Label> _state, _name;
};
