// The round map in the upper right corner of a screen for fingers: the player in its middle, turned the way he last
// went, and around him whoever is near. A touch shows more or less of the land, one on the small sheet at its edge the
// whole map.
//
//     hud.add<MinimappaKalvo2>(gc);
#pragma once

#include <optional>
#include <vector>

#include "engine/ui/controls.h"

class GameClient;

class MinimappaKalvo2 : public Control, public EveryFrame {
public:
    static constexpr float SCALE = 1.2f;  // of its pictures
    static constexpr Vec2 SIZE = {136 * SCALE, 137 * SCALE + 18};

    explicit MinimappaKalvo2(GameClient& game_client);

private:
    struct Dot {
        Vec2 place;  // from the middle, in pixels of the map's picture
        Color color;
        friend bool operator==(const Dot&, const Dot&) = default;
    };
    struct Seen {
        Vec2 player;  // on the map: {1, 1} is its lower right corner
        size_t zoom = 0;
        std::vector<Dot> dots;
        friend bool operator==(const Seen&, const Seen&) = default;
    };

    void update(double delta) override;
    void turn_arrow(Vec2 place);
    std::vector<Dot> dots_around(Vec2 place, float pixels_per_metre) const;
    void draw_land(const Canvas& canvas, Vec2 size) const;
    bool pointer_input(const PointerEvent& event) override;

    GameClient& gc;
    Ref<Painting> _land;
    Ref<PictureBox> _arrow;
    Ref<Label> _coordinates;
    Seen _seen;
    size_t _zoom = 0;
    std::optional<Vec2> _turned_at;  // where the arrow was turned last, in metres
};
