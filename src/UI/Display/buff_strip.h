// What works on the player's character for a while: a small square with a picture for each, whose hover text counts
// down. It follows the table by itself.
//
//     hud.add<BuffStrip>(gc.affects);
//
// Only what the game's table of pictures knows is shown.
#pragma once

#include <map>

#include "engine/ui/controls.h"

class PlayerAffects;
struct LastingAffect;

class BuffStrip : public WrappingRow, public EveryFrame {
public:
    explicit BuffStrip(const PlayerAffects& affects);

private:
    struct Square {
        std::string name;
        Ref<Panel> panel;
    };
    void update(double delta) override;
    Square square_of(int type);

    const PlayerAffects& _affects;
    std::map<int, Square> _squares;  // by type
};
