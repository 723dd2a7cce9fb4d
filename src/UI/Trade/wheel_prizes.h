// Beside the fortune wheel: what can be won, how likely that is, and who has won lately.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "src/Rules/wheel_prize.h"

Color color_of(WheelPrize::Rarity rarity);

struct WheelWin {
    std::string name;  // of the winner
    WheelPrize prize;
    int tier = 1;
};

class WheelPrizes : public Column {
public:
    WheelPrizes();
    void show_prizes(const std::vector<WheelPrize>& prizes);
    void show_odds(int tier);
    void show_wins(const std::vector<WheelWin>& wins);  // the latest first
    void add_win(const std::string& name, const std::string& prize, const std::string& count, Color color);
    std::string first_win() const { return _wins.front()->plain(); }

private:
    struct Slot {
        Ref<Panel> square;
        Ref<PictureBox> icon;
        Ref<Label> name, count;
    };
    std::unique_ptr<Control> slot(int number);

    std::array<Slot, 8> _slots;
    Ref<Label> _odds;
    std::array<Ref<RichText>, 5> _wins;
};
