/*
 * Loads a mount's model, prepares its clips and plays them by loosely matched names. make gives
 * the model its textures and motions before the constructor runs, because that looks for the
 * player, sets all its clips to loop and starts "wait".
 */
#include "src/World/Actors/mount.h"

#include <numbers>

#include "src/Services/metre.h"
#include "src/Services/scene_cache.h"
#include "src/World/Actors/clip_search.h"
#include "src/World/Actors/modelli_client.h"
#include "src/World/Actors/pc_models.h"

std::unique_ptr<Mount> Mount::make(int vnum) {
    auto model = AssetIO::load_scene(PCModels::modello_cavalcatura(vnum));
    if (!model) return nullptr;
    ModelliClient::applica_texture(*model, vnum);
    ModelliClient::applica_motion(*model, vnum);
    return std::unique_ptr<Mount>(new Mount(std::move(model)));
}

Mount::Mount(std::unique_ptr<Node3D> model)
    : Node3D(node3d{.name = "Mount", .rotation = turn_y(std::numbers::pi_v<float>), .scale = Vec3(CENTIMETRE)}),
      _scene(add(std::move(model))),
      _player(descendant<AnimationPlayer>()) {
    constexpr double NOTHING = 0.01;  // seconds: such a clip doesn't know its own length
    if (!_player) return;
    for (const ClipLibrary::Entry& entry : _player->clips->entries) {
        AnimationClip& clip = *entry.clip;
        clip.loops = true;
        // A length of almost nothing would make the clip loop on the spot, so the time of its last
        // key takes its place.
        if (clip.length <= NOTHING && clip.last_key() > NOTHING) clip.length = clip.last_key();
    }
    play("wait");
}

void Mount::play(std::string_view clip) {
    // Compares the name asked for, not the clip found, so asking every frame doesn't restart it.
    // Once the player has stopped, the same name starts it again.
    if (!_player || (clip == _asked && _player->playing())) return;
    _asked = clip;
    const ClipSearch clips(*_player->clips);
    std::string found = clips.named(clip);
    // An exact name wins over one that merely contains the word.
    if (found.empty()) found = clips.containing(clip);
    if (!found.empty()) _player->play(found, {.fade = 0.2});
}
