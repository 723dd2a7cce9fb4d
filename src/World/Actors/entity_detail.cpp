// How often an actor's clip moves it: as often as one can see, from its distance. Off the screen, four times a second
// keep it in time.
#include <glm/geometric.hpp>

#include "engine/platform/platform.h"
#include "engine/scene/camera.h"
#include "engine/scene/mesh_node.h"
#include "src/World/Actors/entity.h"
#include "src/World/Actors/regole_nomi.h"

namespace {

struct Eye {  // the same for all actors of a frame
    i64 frame = -1;
    std::optional<Frustum> frustum = {};  // none: there is no camera
    Vec3 place = {};
};
// The first actor to ask in a frame does the work, and the others get the note kept at the tree's
// root. The exchange stores the new frame number and compares the old one in a single step; -1
// makes the very first call count as new.
const Eye& eye() {
    Eye& known = tree().root().notes.get_or_add<Eye>();
    if (std::exchange(known.frame, tree().frame_number()) == tree().frame_number()) return known;
    const Camera* camera = active_camera();
    known.frustum = camera ? std::optional(camera->frustum()) : std::nullopt;
    if (camera) known.place = camera->world_position();
    return known;
}

}  // namespace

void Entity::begin_detail() {
    if (!_anim_player || platform.has_argument("--anim-lod-spento")) return;
    if (const Box box = box_of_meshes(*this); !box.empty()) {
        _visual_radius = std::max(1.0f, box.radius());
        _visual_centre = box.centre().y;
    }
    _anim_player->updating = false;  // from now on it moves by advance()
    _passed = 0;
    _clip_step = 0;
    // A random start within the tenth of a second spreads the actors' checks of their distance
    // over several frames, instead of having a whole crowd do them in one.
    _to_clip_step = platform.random() * DETAIL_EVERY;
}

// Skipped frames aren't lost: their time adds up in _passed and is handed to the clip in one
// piece, so a clip that is rarely moved still keeps time.
void Entity::advance_clip(double delta) {
    if (!_anim_player || _anim_player->updating) return;
    _passed += delta;
    _to_clip_step -= delta;
    if (_to_clip_step <= 0) {
        _to_clip_step = DETAIL_EVERY;
        _clip_step = clip_step();
    }
    constexpr double ROUNDING = 0.0005;  // or every second frame becomes every third
    if (_passed + ROUNDING < _clip_step) return;
    _anim_player->advance(std::exchange(_passed, 0));
}

double Entity::clip_step() const {
    constexpr float ANIM_FPS_MIN = 30, ANIM_FPS_MAX = 120, ANIM_LOD_DISTANZA = 80, ANIM_LOD_DAL_CENTRO = 5;
    constexpr float ANIM_FUORI_SCHERMO_HZ = 4, ANIM_MARGINE_SCHERMO = 3;
    const Eye& seen_from = eye();
    if (!seen_from.frustum) return 0;
    const Vec3 centre = position + UP * (_visual_centre * scale.y);
    // This is asked before the distance to the player, so even an actor right beside him falls to
    // four poses a second once it is more than the margin out of view.
    if (!seen_from.frustum->sees(centre, _visual_radius * scale.y + ANIM_MARGINE_SCHERMO))
        return 1 / ANIM_FUORI_SCHERMO_HZ;

    const auto player = RegoleNomi::sguardo().posizione_player;
    if (!player || glm::distance(from_above(position), from_above(*player)) <= ANIM_LOD_DAL_CENTRO) return 0;
    const float near = std::clamp(
        ANIM_LOD_DISTANZA - glm::distance(position, seen_from.place),
        0.0f,
        ANIM_LOD_DISTANZA
    );
    // The rate falls with the distance from the camera. At 20 metres near is 60, which gives 97.5,
    // cut to 90 poses a second; at 50 metres it is 63.75, cut to 60; from 80 metres on it stays at
    // 30.
    const float wanted = (ANIM_FPS_MAX - ANIM_FPS_MIN) * near / ANIM_LOD_DISTANZA + ANIM_FPS_MIN;
    return 1 / (std::floor(wanted / 10) * 10);
}

// ---- Motions one after the other ----

void Entity::queue_motion(const std::string& anim_name) {
    constexpr size_t MAX_MOTION_QUEUE = 4;
    // Four wait and one plays, which makes five. Testing for equality is enough as long as motions
    // are added only here, one at a time.
    if (_motion_queue.size() == MAX_MOTION_QUEUE) _motion_queue.pop_front();
    _motion_queue.push_back(anim_name);
}

void Entity::play_queued_motion() {
    if (_motion_queue.empty() || !_anim_player || _anim_player->playing()) return;
    const std::string next = std::move(_motion_queue.front());
    _motion_queue.pop_front();
    _riproduci_animazione(next);
}

// ---- For developers ----

void Entity::log_way(double delta) {
    constexpr double EVERY = 5;
    // The countdown comes last in the condition, so only time spent walking counts toward the next
    // entry.
    if (!is_moving || !_anim_player || (_to_log -= delta) > 0) return;
    _to_log = EVERY;
    const AnimationClip* clip = _anim_player->clips->find(_anim_player->current());
    log_line(
        "[AnimDBG] VNUM=%d name=%s | playing=%s cur='%s' pos=%.3f curlen=%.2f reallen=%.2f tracks=%d cbmode=%d "
        "richiesta=%s",
        entity_vnum,
        entity_name,
        _anim_player->playing() ? "true" : "false",
        _anim_player->current(),
        _anim_player->position(),
        clip ? clip->length : 0,
        clip ? clip->length : -1,
        clip ? int(clip->tracks.size()) : 0,
        _anim_player->updating ? 1 : 2,
        _anim_richiesta
    );
}
