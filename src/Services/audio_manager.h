// Everything that is heard, for the whole run. What others ask of it stands in sound_voices.h, music.h and
// map_sounds.h:
//
//     if (auto* audio = service<AudioManager>()) audio->suona_2d("sound/ui/loginok.wav");
//
// Buttons and text fields of all windows sound by themselves, as do the items that the player uses and moves.
#pragma once

#include <string>

#include "src/Services/music.h"

class Button;
class ClientPackets;
class LineEdit;

// Notes for single controls: `slot.notes.set(AudioMuto{})` keeps one silent.
struct AudioMuto {};
struct AudioMotivo {
    std::string motivo;  // why it is pressed, for the log of sounds
};

class AudioManager : public Music, public EveryFrame, public WhilePaused {
public:
    AudioManager() : Music("AudioManager") {}

    // ---- Items; silent for one that the item table lacks ----
    void suona_oggetto_uso(int vnum, const std::string& motivo = "uso_oggetto");
    void suona_oggetto_sposta(int vnum, const std::string& motivo = "sposta_oggetto");
    void suona_oggetto_terra(int vnum, Vec3 pos, const std::string& motivo = "oggetto_a_terra");  // as it lands
    static int vnum_in_cella(int finestra, int cella);                                            // 0: nothing is there

    void update(double delta) override;

private:
    void entered() override;
    void read_options();
    void node_entered(Node& node);
    void give_sounds_to(Button& button);
    void give_sounds_to(LineEdit& field);
    void follow_items_of(ClientPackets& session);
};
