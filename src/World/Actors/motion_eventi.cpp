/*
 * Follows the clip that a model plays and sets off what the content lists for it. Each frame
 * update compares the clip's position with the last one; begin loads the list when another clip
 * plays or the same one starts over, and happen_until works through it up to the present time.
 * happen then picks the method for the event's kind. One of the imposta methods must have given it
 * a model with a player first, or update does nothing.
 */
#include "src/World/Actors/motion_eventi.h"

#include <algorithm>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <limits>

#include "engine/core/find.h"
#include "engine/scene/camera.h"
#include "engine/scene/mesh_node.h"
#include "src/Services/asset_io.h"
#include "src/Services/audio_manager.h"
#include "src/Services/content_table.h"
#include "src/Services/metre.h"
#include "src/World/Actors/actor.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Effects/effetti_attore.h"
#include "src/World/Effects/volo_kalvo.h"
#include "src/World/Objects/object_frame.h"
#include "src/World/Player/camera3d_controller.h"

namespace {

// Each table has its own type, because events_of is told by type alone which file to read.
struct EventsOfPlayers {  // by race and clip
    Json list = AssetIO::read_json("Assets/Models/PC/eventi_motion.json");
};
struct EventsOfMonsters {  // by model and clip
    Json list = AssetIO::read_json("Assets/Models/Monsters/eventi_motion_mob.json");
};
template <class Events> Json events_of(const std::string& whom) {
    return content_table<Events>([] { return Events(); }).list[whom];
}

}  // namespace

MotionEventi& MotionEventi::di(Actor& attore, const std::string& nome) {
    auto* known = attore.child<MotionEventi>(nome);
    return known ? *known : attore.add<MotionEventi>(attore, nome);
}

// Forgetting the clip makes the next update begin its list afresh, even if the new model plays one
// of the same name. An alias set earlier stays.
void MotionEventi::imposta(Node3D& modello, int razza, bool locale) {
    _modello = modello;
    _clips = PCModels::player_of(modello);
    _razza = razza;
    _locale = locale;
    _modello_mob.clear();
    _clip.clear();
}

void MotionEventi::imposta_mob(Node3D& modello, const std::string& nome_glb) {
    imposta(modello, 0, false);
    // Must come after imposta, which empties this name. The name decides whether listed reads the
    // monsters' table or the players'.
    _modello_mob = nome_glb;
}

void MotionEventi::imposta_alias(const std::string& anim, const std::string& chiave) {
    _eventi_anim = anim;
    _eventi_chiave = chiave;
}

// ---- What happens when ----

void MotionEventi::update(double) {
    // The position must fall by more than this to count as a new start, or a rounding error would
    // make the whole list happen again.
    constexpr double ROUNDING = 0.0001;
    if (!_modello || !_clips) return;
    const double position = _clips->position();
    const bool another = _clips->playing() && _clips->current() != _clip;
    if (another || position + ROUNDING < _position) {
        const AnimationClip* clip = another ? nullptr : _clips->clips->find(_clip);
        // A looping clip may jump over its last events. With one at 0.95, the last frame at 0.94
        // and this one at 0.02, it happens here before the list starts over. A clip that was
        // replaced, or doesn't loop, drops what was left.
        if (clip && clip->loops) happen_until(std::numeric_limits<double>::infinity());  // it has come to its end
        if (_clips->playing()) begin(_clips->current());
    }
    // Set before the events happen, because keep_up measures from it how late an effect is.
    _position = position;
    happen_until(position);
}

// Stops at the first event still to come, so the list has to be in order of time. _next moves on
// before the event runs, which keeps it from happening twice in one pass.
void MotionEventi::happen_until(double time) {
    while (_next < _eventi.size() && _eventi[_next].t <= time) happen(Json(_eventi[_next++].what));
}

void MotionEventi::begin(const std::string& clip) {
    // Meshes hidden by the old clip come back when another takes over. The same clip starting anew
    // leaves them hidden until its own list shows them.
    if (clip != _clip) mostra({});
    _clip = clip;
    _eventi = listed();
    _next = 0;
}

std::vector<MotionEventi::Evento> MotionEventi::listed() const {
    // The alias counts only while its own clip plays; every other clip is looked up under its own
    // name. An event without "t" happens at the very start.
    const bool has_alias = _clip == _eventi_anim && !_eventi_chiave.empty();
    const Json by_clip = _modello_mob.empty() ? events_of<EventsOfPlayers>(std::to_string(_razza))
                                              : events_of<EventsOfMonsters>(_modello_mob);
    std::vector<Evento> found;
    for (const Json& evento : by_clip[has_alias ? _eventi_chiave : _clip].items())
        found.push_back({evento.get("t", 0.0), evento});
    return found;
}

void MotionEventi::happen(const Json& evento) {
    static const std::map<std::string, void (MotionEventi::*)(const Json&)> KINDS = {
        {"suono", &MotionEventi::suono},
        {"scossa", &MotionEventi::scossa},
        {"volo", &MotionEventi::volo},
        {"effetto", &MotionEventi::effetto},
        {"effetto_bersaglio", &MotionEventi::effetto_bersaglio},
        {"nascondi", &MotionEventi::nascondi},
        {"mostra", &MotionEventi::mostra},
    };
    // An event of a kind that isn't in the map, or that has none, is passed over silently.
    if (const auto* kind = find_in(KINDS, evento.get("tipo", ""))) (this->**kind)(evento);
}

// ---- Heard and felt ----

void MotionEventi::suono(const Json& evento) {
    const bool one_of_many = !_modello_mob.empty();
    if (auto* audio = service<AudioManager>())
        audio->suona_personaggio_3d(evento.get("file", ""), _modello->world_position(), one_of_many);
}

// The player feels all that his own character does, and what others do near him.
void MotionEventi::scossa(const Json& evento) {
    const Camera* eye = active_camera();
    auto* orbit = eye ? eye->ancestor<Camera3DController>() : nullptr;
    // Only a camera below a Camera3DController can shake; with any other view nothing is felt.
    if (!orbit) return;
    const float reach = evento.get("raggio", 0.0f) / METRE;
    if (!_locale && glm::distance(orbit->world_position(), _modello->world_position()) > reach) return;
    // The strength comes in thousandths and is held between 0.03 and 0.3: 100 gives 0.1, 500 would
    // give 0.5 and becomes 0.3, 10 becomes 0.03.
    orbit->shake(std::clamp(evento.get("forza", 100.0f) / 1000, 0.03f, 0.3f), evento.get("durata", 0.2f));
}

// ---- Seen ----

std::optional<Vec3> MotionEventi::place_of_bone(const std::string& osso) const {
    const Skeleton* skeleton = PCModels::skeleton_of(*_modello);
    const int bone = skeleton ? skeleton->bone(EffettiAttore::nome_osso(skeleton, osso)) : -1;
    if (bone < 0) return {};
    // The fourth column of the bone's transform is its origin within the skeleton, which the
    // skeleton's own transform then carries into the world.
    return Vec3(skeleton->world_transform() * skeleton->bone_transform(bone)[3]);
}

void MotionEventi::volo(const Json& evento) {
    const Mat4 model = _modello->world_transform();
    // Without such a bone the flight starts at the model's origin.
    const Vec3 start = place_of_bone(evento.get("osso", "")).value_or(Vec3(model[3]));
    // The 3x3 part leaves out the model's place, so the offset is only turned and scaled with it;
    // start already holds the place.
    const Vec3 offset = glm::mat3(model) * to_scene(evento.get("pos", Vec3(0)));
    auto flight = VoloKalvo::crea_da_msf(evento.get("msf", ""), start + offset, _attore.bersaglio_volo);
    if (flight) EffettiAttore::di(_attore).mondo().add(std::move(flight));
}

// It follows him or one of his bones, or stays where that was.
void MotionEventi::effetto(const Json& evento) {
    const std::string file = evento.get("mse", ""), osso = evento.get("osso", "");
    const Vec3 offset = evento.get("pos", Vec3(0));
    const bool stays = evento.get("indip", 0) == 1, follows = evento.get("segue", 0) == 1;
    // An event that names a bone hangs on it unless "aggancio" says otherwise; one that names none
    // belongs to the whole body.
    const bool on_bone = evento.get("aggancio", int(!osso.empty())) == 1;
    const std::optional<Vec3> bone = place_of_bone(osso);

    EffettiAttore& effetti = EffettiAttore::di(_attore);
    Mat4 place = _modello->world_transform();
    // "indip" comes before all else: the effect is left at the model's place, whatever bone is
    // named. After it, an effect that wants no bone, or would follow one that isn't there, goes
    // with the actor. One that follows hangs on its bone, and one that doesn't is left where the
    // bone is now. If it neither follows nor finds its bone, nothing appears.
    if (stays) {
        leave(file, place, offset);
    } else if (!on_bone || (follows && !bone)) {
        if (EffettoKalvo* effect = effetti.aggancia(file, "", offset)) keep_up(*effect, evento.get("t", 0.0));
    } else if (follows) {
        effetti.aggancia(file, osso, offset, _modello);
    } else if (bone) {
        // Only the place is replaced; the model's turn and scale remain, and leave applies them to
        // the offset.
        place[3] = Vec4(*bone, 1);
        leave(file, place, offset);
    }
}

// A blade is far from where its light began, one frame later.
void MotionEventi::keep_up(EffettoKalvo& effect, double began) const {
    effect.pace = float(_clips->playing_speed());
    // An event at 0.50 that is noticed at 0.52 starts its effect 0.02 in. When the end of a loop
    // is made up for, _position is still that of the frame before, so the difference is negative
    // and becomes 0.
    effect.catch_up(std::max(_position - began, 0.0));
}

void MotionEventi::leave(const std::string& file, const Mat4& place, Vec3 offset) {
    auto effect = EffettoKalvo::crea(file);
    if (!effect) return;
    // The offset is applied inside `place`, so it turns and scales with the model that the effect
    // is left by.
    effect->set_transform(glm::translate(place, to_scene(offset)));
    EffettiAttore::di(_attore).mondo().add(std::move(effect));
}

void MotionEventi::effetto_bersaglio(const Json& evento) {
    if (evento.get("pesca", 0) == 1) return;
    const auto* aimed_at = std::get_if<Ref<Node3D>>(&_attore.bersaglio_volo);
    const Vec3* aimed_there = std::get_if<Vec3>(&_attore.bersaglio_volo);
    Node3D* target = aimed_at ? static_cast<Node3D*>(*aimed_at) : nullptr;
    // The target is either a node or a fixed place. If it is neither, or the node no longer
    // exists, there is nowhere to show the effect.
    if (!target && !aimed_there) return;
    const std::string file = evento.get("mse", "");
    const Vec3 offset = evento.get("pos", Vec3(0));
    // Only an Actor can carry an effect along. At any other target it is left in the world, even
    // if "segue" is set.
    auto* actor = evento.get("segue", 0) == 1 ? dynamic_cast<Actor*>(target) : nullptr;
    if (actor) {
        EffettiAttore::di(*actor).aggancia(file, "", offset);
    } else {
        const Vec3 place = target ? target->world_position() : *aimed_there;
        // No model's transform scales the offset here, so it is brought to the world's size by
        // hand.
        EffettiAttore::nel_mondo(EffettiAttore::di(_attore).mondo(), file, place + to_scene(offset) * CENTIMETRE);
    }
}

void MotionEventi::nascondi(const Json&) {
    for (MeshNode* mesh : _modello->descendants<MeshNode>()) {
        // Meshes that were already invisible aren't noted, so mostra won't show what something
        // else has hidden.
        if (!mesh->visible) continue;
        mesh->visible = false;
        _hidden.emplace_back(mesh);
    }
}

void MotionEventi::mostra(const Json&) {
    // The list is emptied as it is taken, so a second call changes nothing. A mesh that is gone by
    // now is skipped.
    for (const Ref<MeshNode>& mesh : std::exchange(_hidden, {}))
        if (mesh) mesh->visible = true;
}
