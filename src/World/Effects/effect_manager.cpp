/*
 * Starts effects by path and decides where they live: hung on an actor through EffettiAttore, or
 * free below world(). Paths from callers first pass plays(), which turns away what the content
 * lacks. pulisci_tutti() later clears the free ones below the node that is set at that time.
 */
#include "src/World/Effects/effect_manager.h"

#include <boost/algorithm/string/predicate.hpp>
#include <cmath>
#include <glm/trigonometric.hpp>

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "src/Services/metre.h"
#include "src/World/Actors/actor.h"
#include "src/World/Effects/effect_looks.h"
#include "src/World/Effects/effetti_attore.h"

void EffectManager::entered() {
    log_line("[EffectManager] effetti .mse del client (EffettoKalvo), nessun effetto di ripiego");
}

Node& EffectManager::world() const { return _world ? *_world : tree().root(); }

void EffectManager::pulisci_tutti() {
    for (EffettoKalvo* effect : world().children<EffettoKalvo>()) effect->free();
    // Materials come after the effects that hold them; those still held at this moment stay until
    // the next call.
    forget_unused_effect_looks();
}

bool EffectManager::e_originale(const std::string& path) {
    return boost::iends_with(path, ".mse") && !EffettoKalvo::id_di(path).empty();
}

bool EffectManager::plays(const std::string& path) {
    if (e_originale(path)) return true;
    // The insertion succeeds once per path, so an effect ordered with every blow fills one line of
    // the log, not hundreds.
    if (_told.insert(path).second) log_line("[EffectManager] effetto non del client ignorato: %s", path);
    return false;
}

EffettoKalvo* EffectManager::effetto_speciale(Actor* actor, const EffectOnActor& effect) {
    if (!actor || !plays(effect.file)) return nullptr;
    if (effect.attached) return EffettiAttore::di(*actor).aggancia(effect.file, effect.bone);
    // A path that passed plays() can still fail to give an effect, so this is asked separately.
    auto free = EffettoKalvo::crea(effect.file);
    if (!free) return nullptr;
    EffettoKalvo& placed = world().add(std::move(free));
    // The model's transform brings its own scale; without a model, the file's centimetres have to
    // be scaled to metres here.
    if (const Node3D* model = actor->modello_3d) {
        placed.set_world_transform(model->world_transform());
    } else {
        placed.position = actor->world_position();
        placed.rotation = actor->rotation;
        placed.scale = Vec3(CENTIMETRE);
    }
    return &placed;
}

EffettoKalvo* EffectManager::spawn_hit_effect(Vec3 position, std::optional<Vec3> attacker) {
    constexpr float LARGE_BODY = 0.8f;  // metres from its middle to its hide
    const Vec3 way = attacker ? *attacker - position : Vec3(0);
    // 0 looks along +z, 90 along +x. Without an attacker both parts are 0, and so is the angle.
    const float yaw = glm::degrees(std::atan2(way.x, way.z));
    EffettoKalvo* spark = EffettiAttore::nel_mondo(world(), effects::HIT, position, yaw);
    if (spark) spark->nearer = LARGE_BODY;
    return spark;
}

EffettoKalvo* EffectManager::spawn_effetto(const std::string& path, Vec3 position, Actor* follow) {
    if (!plays(path)) return nullptr;
    // On an actor with a model the given position is ignored; without one, the effect stands there
    // and doesn't follow.
    if (follow && follow->modello_3d) return EffettiAttore::di(*follow).aggancia(path);
    return EffettiAttore::nel_mondo(world(), path, position);
}

EffettoKalvo* EffectManager::spawn_effetto_su_entita(const std::string& path, Actor* actor, float metres_above) {
    if (!actor || !plays(path)) return nullptr;
    // The offset is in the effect's own frame, so the height goes into z and becomes centimetres.
    return EffettiAttore::di(*actor).aggancia(path, "", {0, 0, metres_above * METRE});
}
