/*
 * Fades music tracks in and out over a fixed set of slots, and chooses the track for login,
 * character selection and game. Requests mostly just set a slot's state, speed and limit;
 * update_music() then moves the volumes in equal steps until each slot reaches its goal. A slot is
 * free again once its fade to silence has ended. The common music volume, which in the game also
 * includes the server's share, is the goal of every rising track.
 */
#include "src/Services/music.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/wait.h"
#include "engine/platform/chance.h"

namespace {

// Volume per step, like all speeds here: from 1 to silence takes 100 steps, about 1.7 seconds.
constexpr double SPEED_OF_OTHERS = 0.01;  // of tracks that make room for a new one
constexpr double STEP = 1.0 / 60;         // seconds
constexpr double MOST_UNSTEPPED = 0.25;   // a long frame doesn't end a fade at one blow
// Sums of small fractions may end a hair short of their goal; without this margin a fade or a
// frame would need one step more.
constexpr double ROUNDING = 1e-9;

// Has to stand above the names built from it: they are initialised in the order in which they are
// written.
const std::string FOLDER = "BGM/";
const std::string LOGIN = FOLDER + "login_window.mp3";
const std::string SELECTION = FOLDER + "characterselect.mp3";
const std::string CHRISTMAS = "xmas.mp3";

// Seconds after the start, and how many go off together: five after 2 seconds, two after 5, and 18
// in all.
constexpr struct {
    double seconds;
    int bursts;
} FIREWORKS[] = {{2, 5}, {5, 2}, {7, 3}, {10, 3}, {20, 5}};

const std::string MAPS_WITHOUT_FIREWORKS[] = {
    "kalvo2_map_n_flame_01",
    "tazmeri_pyramide_dungeon",
    "kalvo2_map_n_desert_01",
    "kalvo2_map_spiderdungeon",
    "kalvo2_map_deviltower1",
    "tazmeri_shadow_deviltower",
};

}  // namespace

// ---- Tracks ----

Music::Slot* Music::slot_of(const std::string& file) {
    const std::string track = SoundFiles::normalizza(file);
    // A slot that is off still holds the name of its last track, so the state has to be checked
    // too.
    for (Slot& slot : _slots)
        if (slot.state != State::off && slot.file == track) return &slot;
    return nullptr;
}

void Music::fade_in_music(const std::string& file, double vel) {
    // A track that still has a slot isn't started again: it rises from the volume it has now, even
    // if it was fading out.
    if (Slot* slot = slot_of(file)) {
        slot->state = State::fading_in;
        slot->speed = vel;
        return;
    }
    // The old tracks keep their slots until they are silent, so the new one needs another that is
    // off; if there is none, it doesn't start.
    fade_out_all_music();
    const auto free = std::ranges::find(_slots, State::off, &Slot::state);
    if (free != _slots.end()) begin(*free, file, vel);
}

void Music::begin(Slot& slot, const std::string& file, double speed) {
    const SoundRef track = _files.find(file);
    if (!track) return log_line("[AudioManager] PlayMusic - Failed to load stream sound : %s", file);
    slot.state = State::fading_in;
    slot.file = SoundFiles::normalizza(file);
    slot.volume = 0;
    slot.speed = speed;
    slot.player.play(track, {.volume = 0, .looping = true});
    tell_started("musica", file, fill_text("slot=%d vol_obiettivo=%.3f", &slot - &_slots[0], get_music_volume()));
}

void Music::fade_out_music(const std::string& file, double vel) {
    Slot* slot = slot_of(file);
    if (!slot) return;
    slot->state = State::fading_out;
    slot->speed = vel;
}

void Music::fade_limit_out_music(const std::string& file, double limite, double vel) {
    Slot* slot = slot_of(file);
    if (!slot) return;
    slot->state = State::fading_to_limit;
    slot->speed = vel;
    slot->limit = curva_volume(limite);
}

void Music::fade_out_all_music() {
    // This also sets the speed of tracks that were fading out already.
    for (const Slot& slot : _slots)
        if (slot.state != State::off) fade_out_music(slot.file, SPEED_OF_OTHERS);
}

std::string Music::musica_corrente() const {
    // A track that has come down to its limit counts as playing again; while it is sinking it
    // doesn't count.
    for (const Slot& slot : _slots)
        if (slot.state == State::fading_in || slot.state == State::playing) return slot.file;
    return "";
}

void Music::update_music(double delta) {
    // Equal steps make a fade last as long at any frame rate: a frame of 1/30 second makes two
    // steps, and what is left over waits for the next frame. The cap allows at most 15 steps at
    // once.
    _unstepped = std::min(_unstepped + delta, MOST_UNSTEPPED);
    for (; _unstepped > STEP - ROUNDING; _unstepped -= STEP)
        for (Slot& slot : _slots) step(slot);
}

void Music::step(Slot& slot) {
    if (slot.state == State::off || slot.state == State::playing) return;
    const bool rises = slot.state == State::fading_in;
    const bool ends = slot.state == State::fading_out;
    // Read anew at each step, so a fade heads for the volume as it is now. A limit above the music
    // volume gives way to it.
    const double goal = rises ? get_music_volume() : ends ? 0 : std::min(slot.limit, get_music_volume());
    const double volume = slot.volume + (rises ? slot.speed : -slot.speed);
    // The last step is cut to the goal: 0.495 + 0.01 passes 0.5, so the volume becomes 0.5 and the
    // track counts as playing.
    const bool there = rises ? volume > goal - ROUNDING : volume < goal + ROUNDING;
    slot.set_volume(there ? goal : volume);
    if (!there) return;
    if (ends) slot.player.stop();
    slot.state = ends ? State::off : State::playing;
}

// ---- Volume ----

void Music::set_music_volume(double volume) {
    _music_volume = std::clamp(volume, 0.0, 1.0);
    follow_volume();
}

void Music::set_muted(bool muted) {
    _muted = muted;
    follow_volume();
}

void Music::follow_volume() {
    // Tracks that are fading out are left alone, or they would jump back to full volume.
    for (Slot& slot : _slots)
        if (slot.state != State::off && slot.state != State::fading_out) slot.set_volume(get_music_volume());
}

void Music::imposta_opzione_musica(double value) {
    opzione_musica = std::clamp(value, 0.0, 1.0);
    // In the game an option of 0.5 and a server volume of 0.6 give 0.3; elsewhere the option
    // counts alone.
    set_music_volume(_in_game ? opzione_musica * _server_volume : opzione_musica);
}

// ---- Where the player is ----

void Music::apri_login() {
    // The volume comes before the track: set afterwards, it would lift the new track to its goal
    // at once, and nothing would be left of the fade.
    set_music_volume(opzione_musica);
    fade_in_music(LOGIN);
}
void Music::chiudi_login() { fade_out_music(LOGIN); }

void Music::apri_selezione() {
    set_music_volume(opzione_musica);
    fade_in_music(SELECTION);
}
void Music::chiudi_selezione() { fade_out_music(SELECTION); }
void Music::avvia_gioco_da_selezione() { fade_limit_out_music(SELECTION, 0.05 * opzione_musica); }

void Music::entra_in_gioco() {
    // Set first, because the next line takes the server's volume into account only in the game.
    _in_game = true;
    imposta_opzione_musica(opzione_musica);
    set_sound_volume_grade(_sound_grade);
    // imposta_musica_campo() only notes the server's track, so it has to be called before this to
    // be heard on entering.
    fade_in_music(FOLDER + (_server_track.empty() ? musica_campo : _server_track));
}

void Music::esci_dal_gioco() {
    _in_game = false;
    // Either may be playing; fading out a track that has no slot does nothing.
    fade_out_music(FOLDER + musica_campo);
    fade_out_music(FOLDER + _server_track);
    leave_map();
    ferma_tutti_3d();
}

// ---- What the server asks for ----

void Music::imposta_musica_campo(const std::string& nome, double volume) {
    _server_track = nome;
    // A negative volume keeps the one from before.
    if (volume >= 0) _server_volume = volume;
}

void Music::comando_play_music(int flag, const std::string& nome) {
    // fade_in_music() leaves the others alone if its track has a slot already, so they are sent
    // away here; the wanted one then turns round and rises again.
    fade_out_all_music();
    fade_in_music(FOLDER + (flag ? nome : musica_campo));
}

void Music::xmas_song(bool attivo) {
    if (attivo && !_files.lists(FOLDER + CHRISTMAS)) return;
    // While musica_campo still names the old track. If the new one is the same, the fade is simply
    // turned back.
    fade_out_music(FOLDER + musica_campo);
    musica_campo = attivo ? CHRISTMAS : MUSICA_CAMPO_PREDEFINITA;
    fade_in_music(FOLDER + musica_campo);
}

void Music::xmas_boom(bool attivo, const std::string& mappa) {
    // The map may be named with or without the prefix; both forms are compared.
    const bool unwanted = std::ranges::any_of(MAPS_WITHOUT_FIREWORKS, [&](const std::string& map) {
        return map == mappa || map == "kalvo2_" + mappa;
    });
    if (!attivo || unwanted) return;
    const auto burst = [this] {
        const auto aside = [] { return random_between(-1.5f, 1.5f); };
        // The place is drawn when the burst goes off: up to 1.5 metres to each side of where the
        // listener is by then, at his height.
        suona_3d("sound/common/etc/salute.mp3", listener_position() + Vec3(aside(), 0, aside()), "fuochi_xmas");
    };
    for (const auto& [seconds, bursts] : FIREWORKS)
        after(seconds, [burst, count = bursts] {
            for (int i = 0; i < count; ++i) burst();
        });
}
