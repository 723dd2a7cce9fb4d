// What belongs to a place: the birds and waterfalls of the present map, and the sounds that go with visual effects.
#pragma once

#include <string>
#include <vector>

#include "src/Services/sound_voices.h"

class Node3D;

class MapSounds : public SoundVoices {
public:
    using SoundVoices::SoundVoices;

    void carica_ambienti(const std::string& mappa);  // instead of those of the map before

    // All sounds of an effect, known by its source path, each after its delay; none once the effect's node is gone.
    void suona_effetto(const std::string& mse, Node3D& nodo);

protected:
    void read_map_sounds();
    void update_ambience();
    void leave_map();

private:
    struct AmbientSound {
        Vec3 place = {};
        int radius_cm = 0;
        double full_part = 0;   // of the radius; up to there a loop isn't any quieter
        std::string kind = {};  // "ONCE" for each visit, "STEP" now and then, "LOOP"
        double pause = 0;       // "STEP": at least so many seconds between two
        double variation = 0;   // and up to so many more
        std::string file = {};
        int start = 0;  // what plays; 0 for nothing
        double next_time = 0;
    };
    void follow(AmbientSound& sound);

    Json _maps;
    Json _effects;
    std::vector<AmbientSound> _ambience;
};
