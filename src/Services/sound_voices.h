// The voices of the game: four for sounds without a place, such as those of windows, and 32 for what is heard from
// somewhere in the world.
//
//     audio->suona_2d("sound/ui/click.wav");
//     audio->suona_3d("sound/common/etc/salute.mp3", position);
//
// A sound that can't be played now, because its file is missing, all voices are busy or the player has turned sounds
// off, is left out. How loud a place is heard is settled when the sound starts.
#pragma once

#include <array>
#include <map>
#include <string>

#include "engine/core/node.h"
#include "engine/core/signal.h"
#include "engine/sound/sound_player.h"
#include "src/Services/sound_files.h"

class SoundVoices : public Node {
public:
    using Node::Node;

    // `motivo` is the reason, for the log of started sounds.
    void suona_2d(const std::string& file, const std::string& motivo = "");
    void suona_3d(const std::string& file, Vec3 pos, const std::string& motivo = "");
    void suona_musica_3d(const std::string& file, Vec3 pos, const std::string& motivo = "");  // heard from far away
    // Of characters and effects. With `controlla_frequenza`, a crowd's steps don't use up all voices.
    void suona_personaggio_3d(
        const std::string& file, Vec3 pos, bool controlla_frequenza, const std::string& categoria = "motion"
    );

    void set_sound_volume(double volume);  // from 0 to 1, for the sounds to come
    void set_sound_volume_ratio(double ratio) { set_sound_volume(curva_volume(ratio)); }
    void set_sound_volume_grade(int grade) { set_sound_volume_ratio(grade / 5.0); }
    double get_sound_volume() const { return _muted ? 0 : _sound_volume; }
    void imposta_opzione_suoni(double value);  // of the slider, from 0 to 1
    static double curva_volume(double ratio);  // how loud a slider at that part of its way means
    int suoni_3d_attivi() const;               // that play in the world now

    Signal<void(const std::string& categoria, const std::string& file, const std::string& dettagli)> suono_avviato;

protected:
    void tell_started(const std::string& category, const std::string& file, const std::string& details);
    void update_listener();  // it stands where the avatar is, and turns with the camera
    Vec3 listener_position() const { return _listener; }

    // Sounds that somebody goes on looking after. Each start has a number of its own, so that nobody touches what plays
    // there later; 0 is none.
    int suona_ambiente_3d(const std::string& file, Vec3 pos, bool ciclo);
    void volume_3d(int start, double volume);
    void ferma_3d(int start);
    void ferma_tutti_3d();

    SoundFiles _files;
    int _sound_grade = 5;  // what the player has set, from 0 to 5
    bool _muted = false;   // while the player looks at another program

private:
    struct PlacedVoice {
        SoundPlayer player;
        double gain = 1;  // what the distance leaves of its volume
        int start = 0;
    };
    struct Started {
        int number = 0;
        double distance_cm = 0;
        double volume = 0;
        explicit operator bool() const { return number > 0; }
    };
    struct PlacedSound {
        Vec3 place = {};
        double full_distance_cm = 200;  // up to there it is as loud as can be
        double volume = 1;
        bool looping = false;
    };
    Started start(const std::string& file, PlacedSound sound);
    PlacedVoice* voice_of(int start);

    std::array<SoundPlayer, 4> _plain_voices;
    std::array<PlacedVoice, 32> _placed_voices;
    size_t _next_plain = 0;
    size_t _next_placed = 0;
    int _starts = 0;
    std::map<std::string, double> _last_limited;  // when each file was last played with `controlla_frequenza`
    Vec3 _listener = {};
    double _sound_volume = 1;
};
