/*
 * Loads effects by their content path, plays their meshes and particles, and hands them to the
 * draw list. crea finds the id and the shared description; the players are built when the effect
 * first enters the tree. From then on update fades it, works out how it is watched and steps each
 * part, until it ends itself. Descriptions, mesh files and the eye of the frame are kept in the
 * notes of the tree's root, so all effects share them.
 */
#include "src/World/Effects/effetto_kalvo.h"

#include <algorithm>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <map>

#include "engine/core/tree.h"
#include "engine/render/draw_list.h"
#include "src/Services/asset_io.h"
#include "src/Services/audio_manager.h"
#include "src/Services/content_table.h"
#include "src/World/Effects/effect_looks.h"
#include "src/World/Ground/ground_heights.h"

namespace {

const std::string FOLDER = "Assets/EffettiKalvo/";
constexpr float FADE = 0.35f;  // seconds

struct EffectIndex {
    Json by_path;
};
using Descriptions = std::map<std::string, std::shared_ptr<const EffectDescription>>;
using MeshFiles = std::map<std::string, std::shared_ptr<const std::vector<MeshFrames>>>;

std::shared_ptr<const EffectDescription> description_of(const std::string& id) {
    // A reference into the map: an unknown id makes an empty entry, which is filled in place below
    // and read from the file just once.
    auto& known = tree().root().notes.get_or_add<Descriptions>()[id];
    if (!known) {
        const Json file = AssetIO::read_json(FOLDER + id + ".json");
        known = std::make_shared<EffectDescription>(EffectDescription::read(file));
    }
    return known;
}

std::shared_ptr<const std::vector<MeshFrames>> mesh_file(const std::string& name) {
    auto& known = tree().root().notes.get_or_add<MeshFiles>()[name];
    if (!known) {
        const Bytes file = AssetIO::read_bytes(FOLDER + name);
        known = std::make_shared<std::vector<MeshFrames>>(read_mesh_frames(file));
    }
    return known;
}

// Where one looks from; the same for all effects of a frame.
struct EyeNow {
    i64 frame = -1;
    const View3D* view = nullptr;
    bool there = false;
    Vec3 place = {};
    Frustum frustum = Frustum(Mat4(1));
};

const EyeNow& eye_now(const View3D* view) {
    auto& known = tree().root().notes.get_or_add<EyeNow>();
    // The view counts as well as the frame, since two views drawn in one frame have different
    // eyes.
    if (known.frame == tree().frame_number() && known.view == view) return known;
    const Camera* camera = active_camera(view);
    // Assigning a whole new value also resets the place and frustum, so nothing of an earlier
    // camera remains when there is none.
    known = {.frame = tree().frame_number(), .view = view, .there = camera != nullptr};
    if (camera) known.place = camera->world_position(), known.frustum = camera->frustum();
    return known;
}

}  // namespace

size_t EffettoKalvo::known_meshes() { return tree().root().notes.get_or_add<MeshFiles>().size(); }
// Whoever still holds a shared pointer to a file keeps it; the next effect that needs the file
// reads it again.
void EffettoKalvo::forget_meshes() { tree().root().notes.get_or_add<MeshFiles>().clear(); }

std::string EffettoKalvo::id_di(const std::string& path) {
    const auto read = [] { return EffectIndex{AssetIO::read_json(FOLDER + "effetti.json")}; };
    const std::string key = AssetIO::normal_path(path);
    // The index has its paths with the drive in front, so one without it gets it here. An unknown
    // path gives an empty id, and crea then answers null.
    return content_table<EffectIndex>(read).by_path.get(key.starts_with("d:/") ? key : "d:/" + key, "");
}

std::unique_ptr<EffettoKalvo> EffettoKalvo::crea(const std::string& path) {
    const std::string id = id_di(path);
    if (id.empty()) return nullptr;
    const auto description = description_of(id);
    if (description->empty()) return nullptr;
    std::unique_ptr<EffettoKalvo> made(new EffettoKalvo(path, id, description));
    if (osservatore) osservatore(path, *made);
    return made;
}

EffettoKalvo::EffettoKalvo(
    const std::string& path, const std::string& id, std::shared_ptr<const EffectDescription> description
)
    : Visual3D(effetto_kalvo{
          .name = "Effetto_" + id,
          .casts_shadow = false,
          .visible_range = {.end = DISTANZA_ATTIVO, .fade = 15},
      }),
      percorso(path),
      dati_effetto(std::move(description)) {}

// ---- Its life ----

void EffettoKalvo::entered() {
    // An effect that leaves the tree and enters again keeps its players and doesn't sound a second
    // time.
    if (_built) return;
    _built = true;
    if (auto* audio = service<AudioManager>()) audio->suona_effetto(percorso, *this);
    for (const MeshEntry& entry : dati_effetto->meshes) {
        _meshes.emplace_back(entry, mesh_file(entry.file));
        _reach = std::max(_reach, _meshes.back().reach());
    }
    // Each EffectParticles keeps a pointer to its group, so dati_effetto must live as long as they
    // do.
    for (const ParticleGroup& group : dati_effetto->groups) {
        // Judged by the group's own textures: replacements don't bring to life a group that has
        // none. They must be set before the effect enters the tree, as the looks are made here.
        if (group.textures.empty()) continue;
        _groups.emplace_back(
            group,
            particle_look(group, texture_sostitutive.empty() ? group.textures : texture_sostitutive)
        );
        _reach = std::max(_reach, group.reach());
        _lies |= _groups.back().lies();
    }
}

void EffettoKalvo::leaving() {
    for (EffectParticles& group : _groups) group.clear();
}

// Moves the meshes alone, without pace; particles stay where they are.
void EffettoKalvo::catch_up(double seconds) {
    for (MeshPlayer& mesh : _meshes) mesh.step(float(seconds));
}

void EffettoKalvo::fade_in() { _presence = 0, _fading = 1 / FADE; }

// Starts from the presence it has now: at a half, it is gone after 0.175 seconds.
void EffettoKalvo::fade_out() { _fading = -1 / FADE; }

void EffettoKalvo::finish() {
    for (EffectParticles& group : _groups) group.stop();  // what has been left behind burns out
    _meshes.clear();
    // Without this the effect would stay in the tree after its last particle.
    autodistruggi = true;
}

void EffettoKalvo::update(double delta) {
    // Right after fade_in the presence is 0. A frame without time would leave it there, and the
    // test below would end the effect before it was ever seen.
    if (delta <= 0) return;
    _presence = std::clamp(_presence + _fading * float(delta), 0.0f, 1.0f);
    if (_presence == 0) return end();
    const Mat4& place = standing_in_frame().world;
    const EffectParticles::Watched by_player = watched();
    if (_lies && by_player == EffectParticles::Watched::yes) lean_with_ground(place);
    _alive = false;
    // Comes after the fading, which therefore takes the same time at any pace.
    delta *= pace;
    for (EffectParticles& group : _groups) {
        // The smoke of a runner who has left the picture is still in it.
        const bool seen = by_player == EffectParticles::Watched::not_now &&
                          group.is_seen(eye_now(standing_in_frame().view).frustum, place);
        // The step stands to the right of |=, so every group moves even when an earlier one is
        // already alive.
        _alive |= group.step(float(delta), place, seen ? EffectParticles::Watched::yes : by_player);
    }
    for (MeshPlayer& mesh : _meshes) {
        // An endless mesh that isn't watched stands still but keeps the effect alive. One with an
        // end goes on unseen, so that it is over in time.
        const bool rests = mesh.endless() && by_player != EffectParticles::Watched::yes;
        _alive |= rests || mesh.step(float(delta));
    }
    if (!_alive && autodistruggi) end();
}

EffectParticles::Watched EffettoKalvo::watched() const {
    using enum EffectParticles::Watched;
    const Standing& standing = standing_in_frame();
    const Mat4& place = standing.world;
    const EyeNow& eye = eye_now(standing.view);
    if (!eye.there || glm::distance(eye.place, Vec3(place[3])) > DISTANZA_ATTIVO) return too_far;
    // The length of the first axis is the scale, taken as equal in all directions. A reach of 300
    // at a scale of 0.01 makes 3 metres, and 4 with the one to spare.
    const float reach = _reach * glm::length(Vec3(place[0])) + 1;
    return eye.frustum.sees(place[3], reach) ? yes : not_now;
}

// What lies flat around somebody's feet would vanish in a hill.
void EffettoKalvo::lean_with_ground(const Mat4& place) {
    constexpr float STEP = 0.2f, AROUND = 0.8f, ON_GROUND = 0.6f;  // metres
    const Vec3 here = place[3];
    // Asks for the ground again after 20 centimetres of way, not in each frame.
    if (glm::distance(here, _leans_at) < STEP) return;
    _leans_at = here;
    const auto* ground = ancestor<GroundHeights>();
    // With the ground at 10 metres, an effect at 10.5 leans with it; at 10.7 it counts as in the
    // air and stays level.
    const bool stands = ground && std::abs(ground->calcola_altezza_terreno(here.x, here.z) - here.y) < ON_GROUND;
    // Read from right to left: to the origin, turn, and back. Turning alone would swing the effect
    // around the origin of the world.
    const Mat4 there = glm::translate(Mat4(1), here), back = glm::translate(Mat4(1), -here);
    _slope = stands ? there * glm::mat4_cast(slope_at(*ground, here, AROUND)) * back : Mat4(1);
}

// With the holder that was made for it alone.
void EffettoKalvo::end() {
    Node* holder = parent();
    // Any other parent may be the actor's model or the world, and must outlive the effect. A
    // marked holder with a second child stays too.
    const bool alone = holder && holder->notes.get<SoloEffetto>() && holder->children().size() == 1;
    if (alone) holder->free();
    else free();
}

// ---- Pictures ----

void EffettoKalvo::add_to(DrawList& list) const {
    const Mat4& place = list.place_of(*this);
    // The three factors multiply: a strength of 1, half faded in and half gone with distance,
    // gives 0.25.
    const float opacity = strength * _presence * opacity_from(glm::distance(list.sight.eye, Vec3(place[3])));
    if (opacity <= 0) return;
    // Meshes get no slope; leaning with the ground is for particles.
    for (const MeshPlayer& mesh : _meshes) mesh.add_to(list, place, opacity);
    for (const EffectParticles& group : _groups) group.add_to(list, place, opacity, _slope, nearer);
}
