// The air of the map on which the player is: the map's own, or one that he prefers. What he chose is remembered for
// each character, and comes back on every map that allows it.
//
//     presets.world = world;                       // its root, with "WorldEnvironment", "Sole" and "FillLight" below
//     presets._applica_ambiente_kalvo(ground);     // before the ground is built
//     presets.scegli_ambiente(7);                  // in the settings
#pragma once

#include "src/World/Ground/map_manager.h"

class AmbientPresets : public Node {
public:
    explicit AmbientPresets(const MapManager& maps) : Node("AmbientPresets"), _maps(maps) {}

    Ref<Node> world;
    std::string character;  // that is being played; empty while nobody knows

    int ambiente_scelto = 1;  // the last option: 1 the map's own, 2 to 12 other skies, 13 clear, 14 to 16 rain
    int livello_pioggia = 0;  // of that option, up to 3

    void _applica_ambiente_kalvo(std::shared_ptr<const TerrainData> ground);  // of a map that may have its own air
    void _lascia_ambiente();                                                  // of one that never has
    void scegli_ambiente(int option, bool save = true);
    int ambiente_salvato() const;

    // Fog by the name of a map without its own air.
    void _configure_map_environment(const std::string& map);

private:
    void _imposta_ambiente(const Json& record, const std::string& folder);
    void fit_far_distance() const;
    std::string _file_ambiente() const;

    const MapManager& _maps;
    std::shared_ptr<const TerrainData> _td_ambiente;  // whose own air it is; null before the first that may have one
    float _far = 0;                                   // metres that the camera sees; 0: nobody has said
};
