// The player's character in the upper left corner of a screen for fingers: his face, health, magic and experience,
// level and name. It follows his points by itself.
//
//     hud.add<StatoPG>(gc);
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/ui/controls.h"

class GameClient;

class StatoPG : public Control, public EveryFrame {
public:
    static constexpr float SCALE = 1.6f;  // of its pictures
    static constexpr float WIDTH = 263 * SCALE, HEIGHT = 47 * SCALE;

    explicit StatoPG(GameClient& game_client);

private:
    struct Gauge {
        Ref<ProgressBar> bar;
        Ref<Label> numbers;
        std::vector<Picture> liquid;  // moves
        void show(int value, int most);
    };
    Gauge add_gauge(const std::string& kind, float top);
    void show_experience(i64 exp, i64 next_exp);
    void update(double delta) override;

    GameClient& gc;
    Gauge _health, _magic;
    std::array<Ref<ProgressBar>, 4> _orbs;  // each a quarter of the level
    Ref<Label> _experience, _level_and_name;
    Ref<PictureBox> _face;
    std::optional<int> _race;  // whose face it is
    double _time = 0;
};
