// The look of a map by its biome: a forest is green and wet, a desert bright. At night all of them look alike. On maps
// that have a record of their own air, biomes change nothing.
//
//     biomes.apply_bioma_of("map_n_snowm_01");
//     biomes.set_combat_mode(true);  // the corners of the screen turn red, on every map
#pragma once

#include "engine/core/wait.h"
#include "engine/scene/environment.h"

class PictureBox;
struct Bioma;

class PostProcessCompositor : public Node {
public:
    PostProcessCompositor() : Node("PostProcessCompositor") {}

    void apply_bioma(const std::string& nome);  // one that nobody knows is "default"
    void apply_bioma_of(const std::string& map) { apply_bioma(bioma_da_map_name(map)); }
    static std::string bioma_da_map_name(const std::string& map_name);
    const std::string& get_current_bioma() const { return _bioma; }

    void set_environment(Environment& environment) { _environment = environment; }  // in place of the world's own
    void set_combat_mode(bool attivo);

private:
    void entered() override;
    void begin_night();
    Task pass_into(Bioma bioma);
    Task fade_vignette(float intensity);

    Ref<Environment> _environment;
    std::string _bioma = "default", _by_day = "default";
    Task _passing, _fading;
    Ref<PictureBox> _vignette;
};
