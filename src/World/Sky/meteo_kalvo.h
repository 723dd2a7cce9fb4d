// Rain and snow of the air that the player has chosen in the settings, with their sounds.
//
//     world.child<MeteoKalvo>()->imposta(3, false);  // a downpour, with thunder
//     world.child<MeteoKalvo>()->imposta(0, false);  // it ends
#pragma once

#include <string>
#include <vector>

#include "engine/scene/instanced_mesh.h"

class MeteoKalvo : public InstancedMesh, public EveryFrame {
public:
    static constexpr size_t MAX = 3000;  // drops or flakes in the air

    MeteoKalvo();
    void imposta(int livello, bool neve);  // 0: it ends; up to 3

private:
    struct Drop {
        Vec3 place, velocity;
        float size;
    };
    void entered() override;
    void update(double delta) override;
    void play_music();
    void thunder();
    Vec3 seen_from() const;
    static Vec3 ahead();
    void move_drops(Vec3 middle, float seconds);
    void add_drops(Vec3 middle, double seconds);
    Drop new_drop(Vec3 middle) const;
    void show_drops();

    int _level = 0;
    bool _snow = false;
    std::shared_ptr<MaterialTexture> _rain, _flakes;
    std::vector<Drop> _drops;
    double _unborn = 0;   // parts of a drop
    int _thundered = -1;  // in that second of the clock
    std::string _track;
    bool _track_of_snow = false;
};
