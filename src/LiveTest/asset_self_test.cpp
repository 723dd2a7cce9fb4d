/*
 * Loads models, materials, actors, terrain, buildings, icons and tables through AssetIO and the
 * world's classes, and holds them against the raw files or fixed expectations. run() takes the
 * groups in order and passes every finding to check(), which logs it and counts it in _ok or _ko;
 * these two decide the exit code. The groups for actors, terrain and buildings are coroutines,
 * because their nodes need frames or seconds before they can be judged. They free the nodes they
 * added, so that nothing of theirs is left for the next group.
 */
#include "src/LiveTest/asset_self_test.h"

#include <filesystem>
#include <glm/geometric.hpp>

#include "engine/data/image_files.h"
#include "engine/platform/platform.h"
#include "engine/scene/model.h"
#include "engine/text/lower_case.h"
#include "src/Services/asset_io.h"
#include "src/Services/asset_materials.h"
#include "src/Services/locale.h"
#include "src/Services/scene_cache.h"
#include "src/World/Actors/entity.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/render_layers.h"

namespace {

// The key stands before the colon in the log lines. The order counts too, since MOB takes its path
// by position.
constexpr std::pair<const char*, const char*> MODELLI[] = {
    {"pg", "Assets/Models/Characters/sura_m_body.glb"},
    {"mob", "Assets/Models/Monsters/stray_dog.glb"},
    {"edificio", "Assets/Models/Buildings/c1-034-stonedoor.glb"},
};
const std::string MOB = MODELLI[1].second;
const std::string MAPPA = "map_c1_new";

template <class... Values> void tell(std::string_view pattern, const Values&... values) {
    log_line("[ASSET-SELFTEST] %s", fill_text(pattern, values...));
}

// An empty image reads as null in the log, so a failed load is told apart from one with a size.
std::string size_of(const Image& image) {
    return image.empty() ? "null" : fill_text("(%d, %d)", image.width, image.height);
}

// ---- What a model consists of ----

struct ModelDescription {
    std::vector<std::string> anim = {};  // names of clips
    std::vector<int> ossa = {};          // bones of each skeleton
    int mesh = 0;
    int superfici = 0;
    Vec3 aabb = {};
    double len_wait = 0;

    std::string text() const {
        return Json({
                        {"anim", anim},
                        {"ossa", ossa},
                        {"mesh", mesh},
                        {"superfici", superfici},
                        {"aabb", aabb},
                        {"len_wait", len_wait},
                    })
            .to_text();
    }
};

// Adds up what the whole tree below the model holds, wherever it hangs. Two trees of different
// build can therefore be compared field by field.
ModelDescription _descrivi(const Node3D& model) {
    ModelDescription found = {.aabb = box_of_meshes(model).size()};
    for (const auto* player : model.descendants<AnimationPlayer>())
        for (const auto& [name, clip] : player->clips->entries) {
            found.anim.push_back(name);
            // Only the ending counts, in either case, so "dog_WAIT" matches. If several clips
            // match, the last one visited gives the length; if none does, it stays 0.
            if (lower_case(name).ends_with("wait")) found.len_wait = clip->length;
        }
    for (const auto* skeleton : model.descendants<Skeleton>()) found.ossa.push_back(skeleton->bone_count());
    for (const auto* node : model.descendants<MeshNode>()) {
        // A node may stand without a mesh, which has no surfaces to count.
        if (!node->mesh) continue;
        ++found.mesh;
        found.superfici += int(node->mesh->surfaces.size());
    }
    // Vectors compare in order, and the two ways of loading may list clips and skeletons
    // differently. Names that occur twice are kept, so a lost duplicate still shows.
    std::ranges::sort(found.anim);
    std::ranges::sort(found.ossa);
    return found;
}

bool same_size(Vec3 a, Vec3 b) { return glm::distance(a, b) < 0.01f * glm::length(b) + 0.001f; }
// The tolerance grows with a but never falls below 1e-5: 20 seconds allow 0.0002. Two models
// without a wait clip compare 0 with 0 and pass.
bool same_length(double a, double b) { return std::abs(a - b) < 1e-5 * std::max(1.0, std::abs(a)); }

// ---- Materials ----

MeshNode* first_mesh(const Node& node) {
    for (MeshNode* mesh : node.descendants<MeshNode>())
        if (mesh->mesh) return mesh;
    return nullptr;
}

// Null stands for three cases: no node, no mesh below it, or a first surface whose active material
// is of another type.
std::shared_ptr<StandardMaterial> material_of(const Node* node) {
    const MeshNode* mesh = node ? first_mesh(*node) : nullptr;
    return mesh ? std::dynamic_pointer_cast<StandardMaterial>(mesh->active_material(0)) : nullptr;
}

bool glows(const StandardMaterial& material) { return material.emission != Color{0, 0, 0}; }

// ---- Actors ----

// Looks that the game has no use for. Whoever gives them to actors hears of it here.
template <class Actor> std::string invented_looks() {
    std::string found;
// The test depends on the template parameter, so a member that Actor lacks merely makes it false.
// With a fixed class in its place, the missing name would stop the compilation.
#define LOOK_FOR(name) \
    if constexpr (requires { &Actor::name; }) found += #name " "
    LOOK_FOR(set_outline);
    LOOK_FOR(apply_legendary_shining);
    LOOK_FOR(add_status_effect);
    LOOK_FOR(add_buff_aura);
    LOOK_FOR(apply_stun_visual);
    LOOK_FOR(apply_poison_visual);
    LOOK_FOR(apply_slow_visual);
    LOOK_FOR(apply_frozen_visual);
    LOOK_FOR(spawn_damage_number);
    LOOK_FOR(show_chat_bubble);
    LOOK_FOR(set_monster_ai_state);
    LOOK_FOR(play_special_attack);
#undef LOOK_FOR
    return found;
}

// Sets type, number and name before the caller adds the entity to the tree, so they are already
// there when it enters.
std::unique_ptr<Entity> actor(EntityType type, int vnum, const std::string& name) {
    auto made = std::make_unique<Entity>();
    made->entity_type = type;
    made->entity_vnum = vnum;
    made->entity_name = name;
    return made;
}

}  // namespace

void AssetSelfTest::entered() {
    at_frame_end([this] { run(); });
}

// Each co_await lets a group finish before the next begins. Without them the groups would overlap,
// and the result would be told and the client ended before their checks were counted.
Task AssetSelfTest::run() {
    tell("inizio (editor=%s, renderer=%s)", platform.exported ? "false" : "true", platform.graphics);
    check_models();
    check_materials();
    co_await check_actors();
    co_await check_terrain();
    co_await check_map_objects();
    check_interface_and_data();
    tell("ESITO ok=%d fail=%d", _ok, _ko);
    platform.quit(_ko == 0 ? 0 : 1);
}

// A failed check only counts and logs; the run goes on, so one run shows all failures it can
// reach.
void AssetSelfTest::check(bool passed, const std::string& text) {
    // The conditional yields the member itself, not a copy, so the increment lands in _ok or _ko.
    ++(passed ? _ok : _ko);
    tell("%s %s", passed ? "OK  " : "FAIL", text);
}

// The client's models are what their files hold.
void AssetSelfTest::check_models() {
    for (const auto& [key, path] : MODELLI) {
        // Fills the pattern first and then puts the key before it, which gives lines like "mob:
        // load_scene stray_dog.glb".
        const auto check_that = [&, key = key](bool same, std::string_view pattern, const auto&... values) {
            check(same, fill_text("%s: %s", key, fill_text(pattern, values...)));
        };
        const std::unique_ptr<Node3D> loaded = AssetIO::load_scene(path);
        check_that(loaded != nullptr, "load_scene %s", std::filesystem::path(path).filename().string());
        if (!loaded) continue;
        const ModelDescription own = _descrivi(*loaded);
        tell("     importato: %s", own.text());

        // Reads the same file again from its bytes, past load_scene, as the measure for what
        // load_scene gave.
        const auto file = read_model(AssetIO::read_bytes(path), path);
        if (!file) continue;
        const ModelDescription raw = _descrivi(*file->instance());
        tell("     runtime:   %s", raw.text());
        check_that(own.anim == raw.anim, "stessi nomi animazione (%d)", own.anim.size());
        check_that(own.ossa == raw.ossa, "stesso scheletro %s", Json(own.ossa).to_text());
        check_that(
            own.mesh == raw.mesh && own.superfici == raw.superfici,
            "stesse mesh/superfici (%d/%d)",
            own.mesh,
            own.superfici
        );
        const std::string size = Json(own.aabb).to_text(), raw_size = Json(raw.aabb).to_text();
        check_that(same_size(own.aabb, raw.aabb), "stesse dimensioni %s vs %s", size, raw_size);
        check_that(same_length(own.len_wait, raw.len_wait), "durata 'wait' %.3f vs %.3f", own.len_wait, raw.len_wait);
    }
}

// All instances of a model share its materials, and nobody changes these.
void AssetSelfTest::check_materials() {
    // Only the first instance is changed below. The second is the witness that still has to wear
    // the imported material.
    const std::unique_ptr<Node3D> first = AssetIO::load_scene(MOB), second = AssetIO::load_scene(MOB);
    const auto material = material_of(first.get());
    // Compares pointers: equal contents in two separate materials would not count as shared.
    const bool shared = AssetIO::materiale_condiviso(material.get()) && material == material_of(second.get());
    check(
        shared,
        fill_text("materiali: istanze importate condividono il materiale (%s)", material ? material->path : "")
    );

    constexpr Color RED = {1, 0, 0};
    // Kept by value before the variant is made, to show afterwards whether the original was
    // painted. An original that is already red would prove nothing, so the check below also
    // demands another colour.
    const Color color = material ? material->color : RED;
    const auto configured = [&](const AssetIO::Configure& configure) {
        return std::dynamic_pointer_cast<StandardMaterial>(
            AssetIO::materiale_configurato(material, "selftest", configure)
        );
    };
    const auto copy = configured([&](Material& own) { dynamic_cast<StandardMaterial&>(own).color = RED; });
    if (material) first_mesh(*first)->set_surface_material(0, copy);
    check(
        material && material->color == color && color != RED && material_of(second.get()) == material,
        "materiali: materiale_configurato non tocca l'originale importato"
    );
    // The second call passes a function that changes nothing and still has to get the red copy.
    // The variant is thus found by its material and the name "selftest", not by what the function
    // does.
    check(copy && configured([](Material&) {}) == copy, "materiali: stessa variante -> stessa copia condivisa");

    // The first instance wears the shared copy by now, so this has to part it from that copy and
    // not from the imported material.
    if (material) AssetIO::materiale_proprio(*first_mesh(*first), 0);
    const auto own = material_of(first.get());
    // If the instance still shared the copy, this light would show in the copy too and fail the
    // check.
    if (own) own->emission = {1, 1, 1};
    check(own && own != copy && !glows(*copy), "materiali: materiale_proprio isola la singola istanza");
}

Task AssetSelfTest::check_actors() {
    // Two monsters of one kind, so that a change to a shared material shows on the one that nobody
    // touched.
    const Ref<Entity> first = add(actor(EntityType::MONSTER, 101, "SelfTest"));
    const Ref<Entity> second = add(actor(EntityType::MONSTER, 101, "SelfTest"));
    co_await next_frame();
    const bool animated = first->clip_player();
    check(
        first->modello_3d && second->modello_3d,
        fill_text("entity mob 101: modello reale caricato (anim=%s)", animated ? "true" : "false")
    );
    const std::string looks = invented_looks<Entity>();
    check(looks.empty(), "entity: nessun effetto inventato (contorno, bagliore, aure...) " + looks);

    first->set_targeted(true);
    // An entity without a mesh is not plain, so a model that failed to load cannot pass for one
    // without effects.
    const auto is_plain = [](const Entity& entity) {
        const MeshNode* mesh = first_mesh(entity);
        const auto material = material_of(&entity);
        return mesh && !mesh->overlay && !(material && glows(*material));
    };
    check(
        is_plain(*first) && is_plain(*second),
        "entity: bersaglio senza contorno ne' bagliore sul modello (solo click_glow_select.mse)"
    );
    first->set_targeted(false);

    // Gives zero for a missing entity or model. The check after die() refuses a zero starting
    // scale, as two missing models would otherwise compare as equal.
    const auto scale_of = [](const Entity* entity) {
        return entity && entity->modello_3d ? entity->modello_3d->scale : Vec3(0);
    };
    const Vec3 scale = scale_of(first);
    first->die();
    co_await seconds(2.5);
    // The Ref turns null once its entity is removed, so testing it first shows that the corpse is
    // still there.
    check(
        first && scale != Vec3(0) && scale_of(first) == scale && !first->is_alive,
        fill_text("entity: dopo die() il cadavere resta a terra intero (scala %s)", Json(scale_of(first)).to_text())
    );

    if (first) first->dissolvi_e_rimuovi();
    co_await seconds(0.33);
    const MeshNode* fading = first ? first_mesh(*first) : nullptr;
    // After 0.33 of 0.67 seconds an even fade stands near 1 - 0.49 = 0.51. The wide limits leave
    // room for the length of frames, and -1 for a missing mesh falls outside them.
    const float alpha = fading ? 1 - fading->transparency : -1;
    check(alpha > 0.3f && alpha < 0.7f, fill_text("entity: dissolvenza a meta' (alfa %.2f a 0,33 s)", alpha));
    // Together with the wait before, 0.83 seconds have passed, which is beyond the end of the
    // fade.
    co_await seconds(0.5);
    check(!first, "entity: rimossa dopo la dissolvenza (0,67 s)");

    // The loaded scene is gone at the end of this line; the shared pointer alone keeps its
    // material alive.
    const auto material = material_of(AssetIO::load_scene(MOB).get());
    check(material && !glows(*material), "entity: il materiale importato originale non e' stato modificato in place");

    const Ref<Entity> player = add(actor(EntityType::PLAYER, 2, "SelfTestPG"));
    co_await next_frame();
    const size_t clips = player->clip_player() ? player->clip_player()->clips->entries.size() : 0;
    check(player->modello_3d && clips > 0, fill_text("entity PG race 2: modello + animazioni (%d)", clips));
    for (Entity* left : children<Entity>()) left->free();
}

Task AssetSelfTest::check_terrain() {
    const Ref<MapManager> maps = add<MapManager>();
    check(!maps->_maps.empty(), fill_text("terreno: map_index.json letto (%d mappe)", maps->_maps.size()));

    const auto is_whole = [](const TerrainData* land) { return land && land->heightmap_tex && land->splatmap_tex; };
    const auto land = maps->load_terrain_data(MAPPA);
    const std::string size = size_of(land->heightmap_img);
    check(is_whole(land.get()), fill_text("terreno %s: heightmap %s + splatmap caricate", MAPPA, size));

    const auto file = [&](const char* name) { return land->terrain_folder + "/" + name; };
    if (!land->heightmap_img.empty() && AssetIO::exists(file("heightmap.png"))) {
        // The PNG is brought to one float per pixel, the form it is compared in with the terrain's
        // own heights.
        const Image heights = decode_image(AssetIO::read_bytes(file("heightmap.png"))).as(Pixels::one_float);
        check(heights == land->heightmap_img, "terreno: heightmap identica al PNG (bit a bit)");
        const Image covers = AssetIO::load_image(file("splatmap_full.png"));
        // Two failed readings would be two equal empty images, so the check also asks that the
        // picture is not empty.
        const bool same = covers == decode_image(AssetIO::read_bytes(file("splatmap_full.png")));
        check(!covers.empty() && same, "terreno: splatmap identica al PNG (bit a bit)");
    }

    std::shared_ptr<TerrainData> later;
    maps->load_terrain_data_async(MAPPA, {this, [&later](std::shared_ptr<TerrainData> data) { later = data; }});
    // Ten seconds at 60 frames per second. After that the empty pointer fails the check, where an
    // open wait would hang the whole run.
    constexpr int MOST_FRAMES = 600;
    for (int frame = 0; frame < MOST_FRAMES && !later; ++frame) co_await next_frame();
    check(is_whole(later.get()), "terreno: caricamento asincrono (thread) completo");
    maps->free();
}

Task AssetSelfTest::check_map_objects() {
    const Ref<MapManager> maps = add<MapManager>();
    const Ref<BuildingLoader> loader = add<BuildingLoader>(*maps);
    // The map's name has to stand before load_objects_data(), and the objects have to be read
    // before the models are preloaded.
    loader->map_name = MAPPA;
    check(loader->load_objects_data(), "edifici: objects.json + vnum_to_glb.json letti");
    co_await loader->preload_models();
    const int loaded = loader->unique_models_loaded;
    check(loaded > 0, fill_text("edifici: %d modelli GLB in cache", loaded));

    // One building is enough: the loop passes over numbers without a cached model and stops after
    // the first that has one. The file's keys are text, the cache's are numbers, hence the
    // conversion.
    for (const auto& [vnum, file] : loader->_vnum_to_glb.entries()) {
        const auto known = loader->_model_cache.find(Json(vnum).as(-1));
        if (known == loader->_model_cache.end() || !known->second) continue;
        // Works on a copy, which ends with this block and leaves the cached model in place.
        const std::unique_ptr<Node3D> building = known->second->copy();
        const MeshNode* mesh = first_mesh(*building);
        check(mesh && mesh->layers == WORLD_BUILDING, "edifici: istanza con mesh e layer WORLD_BUILDING");
        break;
    }
    maps->free();
    loader->free();
}

void AssetSelfTest::check_interface_and_data() {
    const std::string textures = "Assets/Textures/", ui = textures + "UI/", icons = textures + "Items";
    const std::vector<std::string> names = AssetIO::list_dir(icons, "png");
    check(names.size() > 100, fill_text("ui: %d icone item elencate", names.size()));
    // A shorter list is taken whole: 5 names give 5, where a fixed 20 would run past the end.
    const size_t some = std::min<size_t>(20, names.size());
    const auto loads = [&](const std::string& name) { return AssetIO::load_texture(icons + "/" + name) != nullptr; };
    const auto loaded = size_t(std::count_if(names.begin(), names.begin() + std::ptrdiff_t(some), loads));
    check(loaded == some, fill_text("ui: icone item caricate %d/20", loaded));

    const Image cursor = AssetIO::load_image(ui + "cursor.png");
    check(cursor.width >= 256, fill_text("ui: cursor.png come Image %s", size_of(cursor)));
    check(!AssetIO::load_image(ui + "skillwarrior.png").empty(), "ui: sprite sheet skill come Image");
    check(AssetIO::load_texture("Assets/Terrain/" + MAPPA + "/minimap.png") != nullptr, "ui: minimap");
    const bool rock = AssetIO::load_texture(textures + "Terrain/terrain_tex0_rock.png") != nullptr;
    check(rock, fill_text("terreno: texture tile (%s)", rock ? "MaterialTexture" : "null"));
    check(!AssetIO::list_subdirs(ui).empty(), "ui: categorie skin (list_subdirs)");

    const std::string monsters = "Assets/Models/Monsters";
    const size_t models = AssetIO::list_dir(monsters, "glb").size();
    check(models > 300, fill_text("modelli: list_dir Monsters glb = %d", models));
    check(!AssetIO::read_text("Assets/Locale/it/mob_names.txt").empty(), "dati: Locale/it/mob_names.txt");
    const std::string caption = service<Locale>()->translations["it"]["LOGIN_INSERT_USERNAME"];
    check(!caption.empty(), fill_text("dati: traduzioni caricate (it: '%s')", caption));
    check(AssetIO::read_json(monsters + "/mob_vnum_to_glb.json").is_object(), "dati: mob_vnum_to_glb.json");
}
