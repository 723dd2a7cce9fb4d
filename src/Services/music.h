// Music: up to three tracks, one of which is to be heard while the others fade out.
//
//     audio->fade_in_music("BGM/login_window.mp3");  // all others fade out
//
// The screens of the game tell only where the player is: apri_login(), entra_in_gioco(). Inside the game the field's
// track plays, at the volume that the server wants.
#pragma once

#include <array>
#include <string>

#include "src/Services/map_sounds.h"

class Music : public MapSounds {
public:
    using MapSounds::MapSounds;

    // ---- Tracks; `vel` is how much the volume changes in a sixtieth of a second ----
    static constexpr double VEL_FADE = 0.016;
    void fade_in_music(const std::string& file, double vel = VEL_FADE);
    void fade_out_music(const std::string& file, double vel = VEL_FADE);
    void fade_limit_out_music(const std::string& file, double limite, double vel = VEL_FADE);  // down to that
    void fade_out_all_music();
    std::string musica_corrente() const;  // empty: all fade out, or nothing plays

    void set_music_volume(double volume);  // from 0 to 1; heard at once
    double get_music_volume() const { return _muted ? 0 : _music_volume; }

    double opzione_musica = 1;  // what the player has set
    void imposta_opzione_musica(double value);

    // ---- Where the player is ----
    void apri_login();
    void chiudi_login();
    void apri_selezione();
    void chiudi_selezione();
    void avvia_gioco_da_selezione();
    void entra_in_gioco();
    void esci_dal_gioco();

    // ---- What the server asks for ----
    void imposta_musica_campo(const std::string& nome, double volume = -1);  // below 0: as before
    void comando_play_music(int flag, const std::string& nome);              // 0: back to the field's
    void xmas_song(bool attivo);
    void xmas_boom(bool attivo, const std::string& mappa);

    static inline const std::string MUSICA_CAMPO_PREDEFINITA = "K2BG.mp3";
    std::string musica_campo = MUSICA_CAMPO_PREDEFINITA;

protected:
    void update_music(double delta);
    void set_muted(bool muted);

private:
    enum class State { off, playing, fading_in, fading_out, fading_to_limit };
    struct Slot {
        State state = State::off;
        std::string file = {};
        double volume = 0;
        double speed = 0;
        double limit = 0;
        SoundPlayer player = {};
        void set_volume(double wanted) { player.set_volume(volume = wanted); }
    };
    Slot* slot_of(const std::string& file);
    void begin(Slot& slot, const std::string& file, double speed);
    void step(Slot& slot);
    void follow_volume();

    std::array<Slot, 3> _slots;
    double _unstepped = 0;  // seconds
    double _music_volume = 1;
    bool _in_game = false;
    std::string _server_track;
    double _server_volume = 0.02;  // quiet, until a server wants something else
};
