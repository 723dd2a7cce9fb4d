// What an actor looks like, and when its model is loaded: a crowd that comes at once is seen some frames later, so that
// nothing stands still.
#include <algorithm>
#include <filesystem>
#include <glm/geometric.hpp>
#include <limits>
#include <numbers>

#include "engine/platform/platform.h"
#include "src/Services/asset_io.h"
#include "src/Services/asset_registry.h"
#include "src/Services/metre.h"
#include "src/Services/scene_cache.h"
#include "src/World/Actors/entity.h"
#include "src/World/Actors/modelli_client.h"
#include "src/World/Actors/motion_eventi.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Actors/regole_nomi.h"
#include "src/World/Objects/gruppi_statici.h"
#include "src/World/Objects/unione_mesh.h"

namespace {

struct Range {
    int first, last;
};
// Both ends belong to a range. The last one is open upwards, so every monster from 8000 on is a
// boss.
constexpr Range BOSSES[] = {
    {1091, 1099},
    {1301, 1304},
    {2091, 2099},
    {2191, 2199},
    {2491, 2495},
    {3090, 3093},
    {6091, 6091},
    {6191, 6191},
    {6291, 6291},
    {8000, std::numeric_limits<int>::max()},
};
constexpr Range PEACEFUL = {101, 109};

bool contains(Range range, int vnum) { return range.first <= vnum && vnum <= range.last; }

// The time that models may take in a frame, shared by all actors. Those who have to wait come in the next frames, the
// nearest to the player first.
class ModelBudget {
public:
    // Tells only whether work may begin: a load begun with 3900 microseconds spent may take far
    // more than the 100 that are left, and then nobody else gets a turn until the next frame.
    bool is_free() {
        begin_frame();
        return _spent < BUDGET_MODELLI_US;
    }
    // Counts work that didn't ask is_free() first as well, such as a player's model, which leaves
    // less of the frame for the others.
    template <class Work> bool spend(Work work) {
        begin_frame();
        const i64 began = platform.microseconds();
        const bool done = work();
        _spent += platform.microseconds() - began;
        return done;
    }
    void wait(Entity& actor) { _waiting.push_back(actor); }
    // The sort puts the farthest first, so that pop_back() takes the nearest: ways of 30, 5 and 12
    // become 30, 12, 5, and the one at 5 loads. is_free() is asked again before each load, and
    // whoever is left stays on the list for a later call.
    template <class Load> void go_on(Load load) {
        if (_waiting.empty() || !is_free()) return;
        std::ranges::stable_sort(_waiting, std::greater(), way_from_player);
        while (!_waiting.empty() && is_free()) {
            const Ref<Entity> next = std::move(_waiting.back());
            _waiting.pop_back();
            if (next) load(*next);
        }
    }

private:
    static constexpr i64 BUDGET_MODELLI_US = 4000;
    // Both is_free() and spend() come through here, so whichever is called first in a new frame
    // sets the count back to 0.
    void begin_frame() {
        if (_frame != tree().frame_number()) _spent = 0;
        _frame = tree().frame_number();
    }
    // Without a player or an actor the way is 0, so an empty entry sorts to the end of the list,
    // where it is soon taken off and dropped.
    static float way_from_player(const Ref<Entity>& actor) {
        const auto player = RegoleNomi::sguardo().posizione_player;
        return actor && player ? glm::distance(actor->position, *player) : 0;
    }

    i64 _frame = -1;
    i64 _spent = 0;
    std::vector<Ref<Entity>> _waiting;
};
ModelBudget& budget() { return tree().root().notes.get_or_add<ModelBudget>(); }

}  // namespace

// Only monsters are judged; the flags of others stay as they were. 1093 is a boss and aggressive,
// 500 is aggressive only, and 105 is neither.
void Entity::choose_flags() {
    if (entity_type != EntityType::MONSTER) return;
    is_boss = std::ranges::any_of(BOSSES, [this](Range range) { return contains(range, entity_vnum); });
    is_aggressive = is_boss || !contains(PEACEFUL, entity_vnum);
}

bool Entity::wants_model() const {
    return entity_type != EntityType::ITEM && (entity_vnum > 0 || entity_type == EntityType::PLAYER);
}

// An actor put on the waiting list gets neither model nor placeholder here. The budget is asked
// last, so a player, or an actor that wants no model, goes straight on to load_now().
void Entity::load_or_wait() {
    if (has_body()) return;
    _waits_for_budget = wants_model() && caricamento_progressivo && entity_type != EntityType::PLAYER &&
                        !platform.has_argument("--modelli-subito") && !budget().is_free();
    if (_waits_for_budget) budget().wait(*this);
    else load_now();
}

// Clearing the flag first ends the waiting even if the load fails. scene_of_model() sets
// _invisible for a non-player without a model file, who then gets no placeholder; one whose file
// exists but can't be loaded does get it.
void Entity::load_now() {
    _waits_for_budget = false;
    const bool shown = wants_model() && budget().spend([this] { return load_model(); });
    if (!shown && !_invisible) show_placeholder();
}

void Entity::load_in_time() {
    if (_waits_for_budget) budget().go_on([](Entity& next) { next.load_now(); });
}

// ---- Which model ----

std::unique_ptr<Node3D> Entity::scene_of_model() {
    // The path stays empty for an assembled body and after a failure. look() and
    // follow_motion_events() read it, so one from an earlier load must not remain.
    _model_path.clear();
    if (auto body = assembled_body()) return body;
    std::string path;
    if (entity_type != EntityType::PLAYER) {
        path = ModelliClient::percorso(entity_vnum);
        _invisible = !AssetIO::exists(path);
    } else if (entity_vnum < 8) {
        path = body_of_race(entity_vnum);
    } else if (const auto* registry = service<AssetRegistry>()) {
        path = registry->get_modello_mob(entity_vnum);
    }
    if (!AssetIO::exists(path)) return nullptr;
    auto scene = AssetIO::load_scene(path);
    if (!scene) return log_warning("[Entity] Errore caricamento GLB (VNUM %d): %s", entity_vnum, path), nullptr;
    _model_path = path;
    // Both go by the vnum and change the scene itself, so they have to be done before load_model()
    // merges its meshes.
    ModelliClient::applica_texture(*scene, entity_vnum);
    ModelliClient::applica_motion(*scene, entity_vnum);
    return scene;
}

// A pack that appears together doesn't breathe as one.
void Entity::wait_in_own_time() {
    // A length of 0 means that no clip started, and then _anim_player isn't touched. With a length
    // of 4 and a random number of 0.25 the clip begins at second 1.
    if (const double length = start_clip("wait")) _anim_player->seek(platform.random() * length);
}

bool Entity::load_model() {
    auto scene = scene_of_model();
    if (!scene) return false;
    show_model(std::move(scene));
    applica_scala_client();
    follow_motion_events();
    // The key holds the vnum beside the path, because applica_texture() may have given two vnums
    // different pictures on the same file.
    if (entity_type != EntityType::PLAYER)
        UnioneMesh::unisci(*modello_3d, fill_text("%s|%d", _model_path, entity_vnum));
    begin_detail();
    GruppiStatici::registra(*this, *modello_3d);
    put_on();
    // The actor may have died before its model came, as play_death() sets the state even without
    // one.
    if (_state == EntityState::DEAD) fine_morte();
    else wait_in_own_time();
    if (!platform.has_argument("--net-verbose")) return true;
    if (_anim_player) log_line("[Entity] VNUM %d: %d anim loaded", entity_vnum, _anim_player->clips->entries.size());
    else log_line("[Entity] Modello GLB caricato per VNUM %d: %s (no anim)", entity_vnum, _model_path);
    return true;
}

// Other players without an assembled body are silent.
void Entity::follow_motion_events() {
    using Models = AssetRegistry;
    const auto lies_in = [this](const std::string& folder) { return _model_path.starts_with(folder); };
    const std::array folders = {
        Models::MODELLI_MOB_BASE,
        Models::MODELLI_NPC_BASE,
        Models::MODELLI_MOUNT_BASE,
        Models::MODELLI_PET_BASE};
    // An assembled body has no path and is known by its vnum. The others are known by the stem of
    // their file, "wolf" for "wolf.glb", and only if it lies in one of the four folders.
    if (is_assembled()) MotionEventi::di(*this).imposta(*modello_3d, entity_vnum, false);
    else if (std::ranges::any_of(folders, lies_in))
        MotionEventi::di(*this).imposta_mob(*modello_3d, std::filesystem::path(_model_path).stem());
}

void Entity::applica_scala_client() {
    if (!modello_3d || entity_type == EntityType::PLAYER) return;
    modello_3d->scale = ModelliClient::scala(entity_vnum, char_type_server, level) * CENTIMETRE;
}

Actor::Look Entity::look() const {
    using Holes = Look::Holes;
    const auto plain = [this]() -> Color {
        switch (entity_type) {
            case EntityType::MONSTER: return {0.6f, 0.35f, 0.25f};
            case EntityType::NPC: return {0.5f, 0.55f, 0.45f};
            case EntityType::PLAYER: return {0.7f, 0.65f, 0.55f};
            default: return {0.6f, 0.55f, 0.5f};
        }
    };
    const Holes holes = entity_type == EntityType::PLAYER     ? Holes::in_hair
                        : ModelliClient::gestito(_model_path) ? Holes::nowhere
                                                              : Holes::everywhere;
    return {
        .variant = fill_text("entity:%d|%s", int(entity_type), _model_path),
        .without_material = {0.6f, 0.55f, 0.5f},
        .instead_of_white = plain(),
        .holes = holes,
        .seen = SEEN,
    };
}

// ---- Without a model: a body with a face, which shows where it looks ----

void Entity::show_placeholder() {
    struct Body {
        float radius, height;
        Color color;
    };
    const Body body = [this]() -> Body {
        switch (entity_type) {
            case EntityType::ITEM: return {0.15f, 0.3f, {0.9f, 0.8f, 0.3f}};
            case EntityType::MONSTER:
                if (is_boss) return {0.6f, 2.4f, {0.6f, 0.2f, 0.6f}};
                return {0.4f, 1.6f, {0.7f, 0.25f, 0.2f}};
            case EntityType::NPC: return {0.3f, 1.8f, {0.5f, 0.7f, 0.85f}};
            case EntityType::PLAYER: return {0.3f, 1.8f, {0.85f, 0.7f, 0.55f}};
        }
        return {0.3f, 1.8f, {0.5f, 0.5f, 0.5f}};
    }();
    const auto painted = [](Color color) { return make_material(standard_material{.color = color}); };
    const auto part = [](const char* name, Vec3 place, Surface surface, std::shared_ptr<Material> material) {
        return mesh_node{
            .name = name,
            .position = place,
            .mesh = make_mesh({std::move(surface)}),
            .material = std::move(material)};
    };
    // The capsule's place is its middle, so it is raised by half its height to stand on the
    // ground: 0.9 for a player's 1.8.
    _placeholder = add(
        part("MeshInstance", {0, body.height / 2, 0}, capsule_surface(body.radius, body.height), painted(body.color))
    );
    if (entity_type == EntityType::ITEM) return;
    const float r = body.radius, eye = 0.18f * r, height = 0.75f * body.height;
    const auto white = painted({0.95f, 0.95f, 0.95f}), black = painted({0.05f, 0.05f, 0.05f});
    Node3D& face = add(node3d{.name = "FaceIndicator"});
    for (const float side : {-0.45f * r, 0.45f * r}) {
        face.add(part("Eye", {side, height, -0.85f * r}, sphere_surface(eye), white));
        // Set 0.6 of the eye's radius forward and half as large, the pupil reaches 1.1 radii out
        // and so shows in front of the white.
        face.add(part("Pupil", {side, height, -0.85f * r - 0.6f * eye}, sphere_surface(eye / 2), black));
    }
    const Vec3 before_it = {0, height - eye / 2, -0.85f * r - 0.8f * eye};
    auto& nose = face.add(part("DirectionNose", before_it, cone_surface(0.7f * eye, 0, 1.5f * eye), white));
    // A quarter turn about x lays the upright cone along -z, the side on which the eyes are.
    nose.rotation = turn_x(-std::numbers::pi_v<float> / 2);
}
