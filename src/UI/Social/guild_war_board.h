// The score of a guild war: each side with its mark, its name, its points, and how many of it fight. It lies at the
// screen's edge, lets every click through, and goes with the player from map to map.
//
//     auto& score = gc.ui_container.add<GuildWarBoard>();
//     score.show({{{.name = "Lupi", .points = 3}, {.name = "Corvi", .points = 5}}});
#pragma once

#include <array>

#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/stays_on_other_maps.h"

struct GuildWarSide {
    static constexpr int UNKNOWN = -1;
    std::string name = {};
    Picture mark = {};
    int points = 0;
    int members = UNKNOWN;  // shown once both sides' are known
};

class GuildWarBoard : public Control, public StaysOnOtherMaps {
public:
    GuildWarBoard();

    void show(const std::array<GuildWarSide, 2>& sides);
    void stand_above(int others);  // in the same corner
    std::string text() const;      // "Lupi 3 / Corvi 5"
    bool stays_open() const override { return true; }
    bool above_display() const override { return false; }

private:
    std::array<Ref<PictureBox>, 2> _marks;
    std::array<Ref<Label>, 2> _lines;
};
