/*
 * Plays sounds through two fixed sets of voices, one for plain sounds and one for sounds with a
 * place in the world. The placed ones all go through start(), which finds a voice, fixes the
 * loudness by distance and gives the start a number. With that number a caller can later change or
 * stop the sound. A sound that finds no free voice is dropped, and only those that started are
 * announced through suono_avviato.
 */
#include "src/Services/sound_voices.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/scene/camera.h"
#include "src/Services/heard_game.h"
#include "src/Services/metre.h"

namespace {

constexpr double FULL_DISTANCE_FAR = 1000;  // of what is heard from far away
// Keeps far sounds from fading to nothing: the gain never falls below 1/50.
constexpr double QUIETEST_AT = 50;          // times the full distance

constexpr double LIMITED_DISTANCE_CM = 5000;
constexpr double LIMITED_GAP = 0.3;  // seconds

const char* as_text(bool value) { return value ? "true" : "false"; }

// The next free one, so that they take turns. Null: all are busy.
template <class Voices, class Busy> auto* free_voice(Voices& voices, size_t& next, Busy busy) {
    // The turn moves on even if no voice is free; the remainder below brings the counter back into
    // range.
    const size_t first = next++;
    for (size_t i = 0; i < voices.size(); ++i)
        if (auto& voice = voices[(first + i) % voices.size()]; !busy(voice)) return &voice;
    return static_cast<typename Voices::value_type*>(nullptr);
}

}  // namespace

void SoundVoices::suona_2d(const std::string& file, const std::string& motivo) {
    const double volume = get_sound_volume();
    if (volume == 0) return;
    const SoundRef sound = _files.find(file);
    if (!sound) return;
    SoundPlayer* voice = free_voice(_plain_voices, _next_plain, [](const SoundPlayer& voice) {
        return voice.playing();
    });
    if (!voice) return;
    voice->play(sound, {.volume = volume});
    tell_started("2d", file, fill_text("motivo=%s vol=%.2f", motivo, volume));
}

void SoundVoices::suona_3d(const std::string& file, Vec3 pos, const std::string& motivo) {
    if (get_sound_volume() == 0) return;
    const Started started = start(file, {.place = pos, .volume = get_sound_volume()});
    if (!started) return;
    tell_started("3d", file, fill_text("motivo=%s dist=%.0fcm vol=%.2f", motivo, started.distance_cm, started.volume));
}

void SoundVoices::suona_musica_3d(const std::string& file, Vec3 pos, const std::string& motivo) {
    // Twice as loud as other sounds but never above 1: 0.3 becomes 0.6, and 0.7 becomes 1.
    const double volume = std::min(2 * get_sound_volume(), 1.0);
    const Started started = start(file, {.place = pos, .full_distance_cm = FULL_DISTANCE_FAR, .volume = volume});
    if (!started) return;
    tell_started("musica3d", file, fill_text("motivo=%s dist=%.0fcm vol=%.2f", motivo, started.distance_cm, volume));
}

void SoundVoices::suona_personaggio_3d(
    const std::string& file, Vec3 pos, bool controlla_frequenza, const std::string& categoria
) {
    if (get_sound_volume() == 0) return;
    if (controlla_frequenza) {
        update_listener();
        const Vec3 way = pos - _listener;
        // Height doesn't count here. This comes before the time is noted, so a sound too far away
        // doesn't hold back a near one.
        if (std::hypot(way.x, way.z) * METRE > LIMITED_DISTANCE_CM) return;
        const auto [last, is_first] = _last_limited.try_emplace(SoundFiles::normalizza(file), now());
        // The gap is kept for each file by itself. What is dropped doesn't renew the time: of
        // requests at 0, 0.2 and 0.35 seconds, the first and the third pass.
        if (!is_first && now() - last->second < LIMITED_GAP) return;
        last->second = now();
    }
    const Started started = start(file, {.place = pos, .volume = get_sound_volume()});
    if (!started) return;
    const std::string limited = as_text(controlla_frequenza);
    const std::string details = fill_text("dist=%.0fcm vol=%.2f freq=%s", started.distance_cm, started.volume, limited);
    tell_started(categoria, file, details);
}

// Returns the number for volume_3d() and ferma_3d(), or 0 if nothing started. A looping sound
// holds its voice until it is stopped, so the caller should keep the number.
int SoundVoices::suona_ambiente_3d(const std::string& file, Vec3 pos, bool ciclo) {
    const double volume = get_sound_volume();
    if (volume == 0) return 0;
    const Started started = start(
        file,
        {.place = pos, .full_distance_cm = FULL_DISTANCE_FAR, .volume = volume, .looping = ciclo}
    );
    if (!started) return 0;
    tell_started("ambiente", file, fill_text("dist=%.0fcm ciclo=%s", started.distance_cm, as_text(ciclo)));
    return started.number;
}

SoundVoices::Started SoundVoices::start(const std::string& file, PlacedSound sound) {
    const SoundRef samples = _files.find(file);
    if (!samples) return {};
    PlacedVoice* voice = free_voice(_placed_voices, _next_placed, [](const PlacedVoice& voice) {
        return voice.player.playing();
    });
    if (!voice) return {};
    update_listener();
    const double distance_cm = glm::distance(sound.place, _listener) * METRE;
    // Full volume up to the full distance, then in inverse proportion: with 1000 cm, a sound 4000
    // cm away has a gain of 0.25.
    voice->gain = 1 / std::clamp(distance_cm / sound.full_distance_cm, 1.0, QUIETEST_AT);
    // A new number for each start makes the voice's previous number void, so whoever still holds
    // that one can't stop or change the sound that plays now.
    voice->start = ++_starts;
    const double volume = sound.volume * voice->gain;
    voice->player.play(samples, {.volume = volume, .looping = sound.looping, .place = sound.place});
    return {.number = voice->start, .distance_cm = distance_cm, .volume = volume};
}

// ---- Sounds that are looked after ----

int SoundVoices::suoni_3d_attivi() const {
    return int(std::ranges::count_if(_placed_voices, [](const PlacedVoice& voice) { return voice.player.playing(); }));
}

SoundVoices::PlacedVoice* SoundVoices::voice_of(int start) {
    return start > 0 ? find_in(_placed_voices, start, &PlacedVoice::start) : nullptr;
}

void SoundVoices::volume_3d(int start, double volume) {
    // The gain is the one from the start; it doesn't follow a listener who has moved since.
    if (PlacedVoice* voice = voice_of(start)) voice->player.set_volume(volume * voice->gain);
}
void SoundVoices::ferma_3d(int start) {
    if (PlacedVoice* voice = voice_of(start)) voice->player.stop();
}
void SoundVoices::ferma_tutti_3d() {
    for (PlacedVoice& voice : _placed_voices) voice.player.stop();
}

// ---- Volumes and the listener ----

void SoundVoices::set_sound_volume(double volume) { _sound_volume = std::clamp(volume, 0.0, 1.0); }

void SoundVoices::imposta_opzione_suoni(double value) {
    const double ratio = std::clamp(value, 0.0, 1.0);
    // The grade is cut down, not rounded: 0.5 gives 2, and only a full 1 gives 5.
    _sound_grade = static_cast<int>(5 * ratio);
    set_sound_volume_ratio(ratio);
}

// Loudness grows by powers of ten, so the middle of the slider gives about 0.32. Below 0.1 it is
// linear, since the power would still give 0.1 at 0 and never fall silent.
double SoundVoices::curva_volume(double ratio) { return ratio < 0.1 ? ratio : std::pow(10, ratio - 1); }

// One hears from where the avatar stands, or from the camera when there is none, but always turned
// as the camera is. So distance follows the character, while left and right follow the picture.
void SoundVoices::update_listener() {
    const HeardGame* game = heard_game();
    const Camera* camera = active_camera();
    const Node3D* avatar = game ? game->avatar() : nullptr;
    const Node3D* ears = avatar ? avatar : camera;
    _listener = ears ? ears->world_position() : Vec3(0);
    place_listener(_listener, camera ? glm::quat_cast(camera->world_transform()) : Quat());
}

void SoundVoices::tell_started(const std::string& category, const std::string& file, const std::string& details) {
    if (platform.has_argument("--live-test-audio"))
        log_line("[LIVETEST] AUDIO %s %s %s", category, SoundFiles::normalizza(file), details);
    suono_avviato.emit(category, file, details);
}
