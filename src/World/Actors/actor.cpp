/*
 * Dresses an actor's model, plays its clips by short names and lets its picture trail behind its
 * position. show_model() puts a scene into a turned and scaled holder, dresses it and then looks
 * for its clip player, on which _riproduci_animazione() and start_clip() depend. For movement,
 * position is where the actor stands and _way_left is what its picture still lacks; settle()
 * shortens that, carried_transform() shows it, and whatever moves the actor anew must reckon with
 * it.
 */
#include "src/World/Actors/actor.h"

#include <boost/algorithm/string/predicate.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <numbers>

#include "engine/text/lower_case.h"
#include "src/Services/asset_materials.h"
#include "src/Services/metre.h"
#include "src/Services/scene_cache.h"
#include "src/World/Actors/clip_search.h"
#include "src/World/Actors/etichetta_nome.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/materiali_kalvo.h"
#include "src/World/render_layers.h"

namespace {

// Clips that go on until another one is asked for.
void make_idle_clips_loop(ClipLibrary& clips) {
    for (const ClipLibrary::Entry& entry : clips.entries) {
        const std::string clip = lower_case(entry.name);
        if (clip == ClipSearch::ACTION) entry.clip->loops = true;
        // The underscore keeps chance endings out: horse_wait loops, while await doesn't.
        for (const std::string idle : {"wait", "walk", "run", "wait1", "wait2", "wait_1", "guard"})
            if (clip == idle || clip.ends_with("_" + idle)) entry.clip->loops = true;
    }
}

bool is_white(Color color) { return color.r > 0.95f && color.g > 0.95f && color.b > 0.95f; }

}  // namespace

std::string body_of_race(int race) {
    // The place in the table is the race's number, so race 2 gives sura_m_body.glb; the order must
    // stay.
    constexpr const char* BODIES[] = {
        "warrior_m",
        "assassin_f",
        "sura_m",
        "shaman_f",
        "warrior_f",
        "assassin_m",
        "sura_f",
        "shaman_m",
    };
    const bool known = race >= 0 && race < int(std::size(BODIES));
    return known ? fill_text("Assets/Models/Characters/%s_body.glb", BODIES[race]) : "";
}

// ---- Materials ----

void Actor::dress(Node3D& part) {
    const Look look = this->look();
    const auto configure = [&look](Material& material) {
        auto& own = dynamic_cast<StandardMaterial&>(material);
        own.two_sided = true;
        own.roughness = 1;
        own.metallic = 0;
        own.lit = true;
        const bool may_have_holes = look.holes == Look::Holes::everywhere ||
                                    (look.holes == Look::Holes::in_hair && own.texture &&
                                     boost::icontains(own.texture->path, "hair"));
        // Only an opaque material whose picture has transparent parts is changed: what is below
        // half alpha is left out, the rest stays solid. One that blends already is left as it is.
        if (own.texture && own.texture->transparent && own.alpha == Alpha::opaque && may_have_holes) {
            own.alpha = Alpha::cut_out;
            own.cut_at = 0.5f;
        }
        if (!own.texture && is_white(own.color)) own.color = look.instead_of_white;
    };
    for (MeshNode* mesh : part.descendants<MeshNode>()) {
        mesh->layers = WORLD_ENTITY;
        mesh->visible_range = look.seen;
        mesh->cull_margin = 0.5f;
        for (int surface = 0; mesh->mesh && surface < int(mesh->mesh->surfaces.size()); ++surface) {
            const auto material = mesh->active_material(surface);
            if (!material) {
                const standard_material bare = {.two_sided = true, .color = look.without_material};
                mesh->set_surface_material(surface, make_material(bare));
            } else if (std::dynamic_pointer_cast<StandardMaterial>(material)) {
                const auto own = AssetIO::materiale_configurato(material, look.variant, configure);
                mesh->set_surface_material(surface, AmbienteKalvo::shader_personaggio(own));
            }
        }
    }
}

void Actor::follow_sun(double delta) {
    constexpr double EVERY = 0.2;
    // It starts at 0, so the first call updates at once; afterwards about every 12th frame does at
    // 60 a second.
    _to_shadow -= delta;
    if (_to_shadow > 0) return;
    _to_shadow = EVERY;
    AmbienteKalvo::aggiorna_ombra_sole(this, modello_3d);
}

// ---- The model ----

void Actor::show_model(std::unique_ptr<Node3D> scene) {
    drop_model();
    const node3d turned = {
        .name = "Modello3D",
        .position = {0, _raised, 0},
        .rotation = turn_y(std::numbers::pi_v<float>),
        .scale = Vec3(CENTIMETRE),
    };
    Node3D& holder = add(turned);
    holder.add(std::move(scene));
    modello_3d = holder;
    dress(holder);
    _anim_player = PCModels::player_of(holder);
    if (_anim_player) make_idle_clips_loop(*_anim_player->clips);
}

void Actor::drop_model() {
    if (modello_3d) modello_3d->free();
    // Both names belong to the clips of the model that goes; kept, they would tell of clips the
    // next one never started.
    _anim_richiesta.clear();
    _anim_corrente.clear();
}

// ---- Clips by short names ----

bool Actor::_riproduci_animazione(const std::string& nome, double speed) {
    if (!_anim_player || (lies_dead() && lower_case(nome).find("dead") == nome.npos)) return false;
    if (nome == _anim_richiesta && _anim_player->playing()) return true;
    // Asked before the names change, because the fade is from the present clip.
    const double fade = fade_to(nome);
    _anim_richiesta = nome;
    const std::string clip = find_clip(nome);
    if (clip.empty()) return false;
    _anim_corrente = clip;
    return _anim_player->play(clip, {.fade = fade, .speed = speed});
}

double Actor::start_clip(const std::string& nome, double speed) {
    // Without this, a clip already running under the same name would just go on, and not from its
    // beginning.
    if (_anim_player) _anim_player->stop();
    const bool plays = _riproduci_animazione(nome, speed);
    const AnimationClip* clip = plays ? _anim_player->clips->find(_anim_corrente) : nullptr;
    return clip ? clip->length : 0;
}

// ---- Its guild ----

void Actor::set_guild(int guild_id, const std::string& guild_name) {
    EtichettaGilda::imposta(name_label, guild_id, guild_name);
}
void Actor::set_guild_mark(std::shared_ptr<MaterialTexture> texture) {
    EtichettaGilda::imposta_stemma(name_label, std::move(texture));
}

// ---- Its place ----

void Actor::turn_to(Vec3 direction) {
    direction.y = 0;
    if (glm::length(direction) > 1e-4f) rotation = facing(direction);
}

void Actor::face(const Node3D& other) {
    constexpr float BESIDE = 0.1f;
    const Vec3 way = levelled(other.position - position);
    if (glm::length(way) > BESIDE) turn_to(way);
}

void Actor::put_at(Vec3 place) {
    position = place;
    _way_left = {};
}

void Actor::settle_at(Vec3 place, float speed) {
    // position - _way_left is where it is seen now. Seen at x = 2 and sent to 5, it has 3 left; at
    // speed 2, half a second later, settle() has brought that down to 2.
    _way_left = place - (position - _way_left);
    // At least 1, or a speed of 0 would leave it short of its place for ever.
    _settling_speed = std::max(speed, 1.0f);
    position = place;
}

std::optional<Mat4> Actor::carried_transform() const {
    if (_way_left == Vec3(0)) return {};
    Mat4 place = own_transform();
    // The fourth column of the matrix holds the place, so only that shifts, and the turn and scale
    // stay.
    place[3] -= Vec4(_way_left, 0);
    return place;
}

void Actor::settle(double delta) {
    const float left = glm::length(_way_left), step = _settling_speed * float(delta);
    _way_left = left > step ? _way_left * (1 - step / left) : Vec3(0);
}

void Actor::go_on_from_here() {
    // From here on it really stands where it was seen, so a new way begins without a jump.
    position -= _way_left;
    _way_left = {};
}
