#include "src/UI/Intro/character_preview_ui.h"

#include <algorithm>
#include <boost/algorithm/string/predicate.hpp>
#include <cmath>
#include <numbers>

#include "engine/scene/animation.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "engine/scene/mesh_node.h"
#include "src/Services/asset_io.h"
#include "src/Services/asset_materials.h"
#include "src/Services/scene_cache.h"
#include "src/UI/Intro/intro_tables.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/materiali_kalvo.h"

namespace {

constexpr float PI = std::numbers::pi_v<float>;
constexpr float FIELD_OF_VIEW = 30;
constexpr float CENTIMETRES = 0.01f;

// In place of races that have no parts to put together.
const std::string PERCORSO_MODELLI = "Assets/Models/Characters/";
constexpr const char* MODELLO_PER_RACE[] = {
    "warrior_m_body.glb",
    "assassin_f_body.glb",
    "sura_m_body.glb",
    "shaman_f_body.glb",
    "warrior_f_body.glb",
    "assassin_m_body.glb",
    "sura_f_body.glb",
    "shaman_m_body.glb",
    "warrior_m_body.glb",
};

// By class, of what stands there when there is no model at all.
constexpr Color RACE_COLORS[] = {
    {0.6f, 0.3f, 0.2f},
    {0.2f, 0.2f, 0.5f},
    {0.4f, 0.15f, 0.4f},
    {0.2f, 0.5f, 0.3f},
    {0.5f, 0.4f, 0.2f},
};

std::string ready_made_model(int race) {
    const bool known = race >= 0 && race < int(std::size(MODELLO_PER_RACE));
    return PERCORSO_MODELLI + MODELLO_PER_RACE[known ? race : 0];
}

// The light falls on it as on all characters. It is seen from both sides, and through the gaps of its hair.
void dress(const Node3D& model) {
    const auto configure = [](Material& material) {
        material.two_sided = true;
        const auto& texture = dynamic_cast<const StandardMaterial&>(material).texture;
        if (texture && texture->transparent && boost::icontains(texture->path, "hair")) material.alpha = Alpha::cut_out;
    };
    for (MeshNode* mesh : model.descendants<MeshNode>()) {
        for (int surface = 0; mesh->mesh && surface < int(mesh->mesh->surfaces.size()); ++surface) {
            const auto material = mesh->active_material(surface);
            if (!std::dynamic_pointer_cast<StandardMaterial>(material)) continue;
            const auto own = AssetIO::materiale_configurato(material, "intro", configure);
            mesh->set_surface_material(surface, AmbienteKalvo::shader_personaggio(own));
        }
    }
}

bool is_waiting_clip(const std::string& name) {
    return (name == "wait" || name.ends_with("_wait")) && !name.starts_with("fishing");
}

directional_light light_from(float pitch, float turn, Color color, float energy) {
    const float degree = PI / 180;
    return {.rotation = turn_y(turn * degree) * turn_x(pitch * degree), .color = color, .energy = energy};
}

}  // namespace

CharacterPreviewUI::CharacterPreviewUI()
    : Control(control{.name = "CharacterPreviewUI"}),
      _view(add(view3d{.settings = {.samples = 2, .transparent = true}})) {
    _view.add(environment{.shows_sky = false, .ambient = {1, 0.9f, 0.78f}, .ambient_energy = 0.55f});
    _camera = _view.add(camera{.field_of_view = FIELD_OF_VIEW});
    _view.add(light_from(-30, 25, {1, 0.88f, 0.7f}, 1.3f));
    _view.add(light_from(-15, 200, {0.75f, 0.82f, 1}, 0.7f));
    _pivot = _view.add(node3d{.name = "Pivot"});
    add(view_box{.texture = [this](Vec2 shown_size) {
        _view.settings.size = shown_size;
        _view.settings.pixels_per_unit = screen.pixels_per_unit;
        return _view.texture();
    }});
    frame_height(1.8f);
}

void CharacterPreviewUI::frame_height(float metres) {
    const float distance = 0.7f * metres / std::tan(FIELD_OF_VIEW / 2 * PI / 180);
    _camera->position = {0, 0.55f * metres, distance};
    _camera->look_at({0, 0.5f * metres, 0});
}

// ---- The model ----

void CharacterPreviewUI::set_character(int race, u32 main_part, int hair) {
    const Looks wanted = {race, PCModels::forma_da_vnum(int(main_part)), hair};
    if (_shown == wanted && _holder) return;
    _shown = wanted;
    if (_holder) _holder->free();
    _angle = 0;
    rotate_preview(0);

    if (auto body = assembled()) return show_body(std::move(body), 0);
    if (auto body = AssetIO::load_scene(ready_made_model(race))) return show_body(std::move(body), PI);
    show_capsule();
}

std::unique_ptr<Node3D> CharacterPreviewUI::assembled() const {
    if (!PCModels::disponibile(_shown->race)) return nullptr;
    auto body = PCModels::crea(_shown->race, _shown->shape);
    if (body) PCModels::aggiungi_capelli(*body, _shown->race, _shown->hair);
    return body;
}

void CharacterPreviewUI::show_body(std::unique_ptr<Node3D> body, float facing) {
    _holder = _pivot->add(node3d{.rotation = turn_y(facing), .scale = Vec3(CENTIMETRES)});
    Node3D& model = _holder->add(std::move(body));
    dress(model);
    _player = model.descendant<AnimationPlayer>();
    begin_idle();

    constexpr float FLAT = 0.05f;
    const Box around = box_of_meshes(*_pivot);
    if (around.size().y < FLAT) return frame_height(1.8f);
    _holder->position -= Vec3(around.centre().x, around.low.y, around.centre().z);
    frame_height(std::clamp(around.size().y, 0.6f, 3.0f));
}

void CharacterPreviewUI::show_capsule() {
    const int classe = IntroStyle::classe_di_race(std::clamp(_shown->race, 0, 8));
    _holder = _pivot->add(mesh_node{
        .position = {0, 0.7f, 0},
        .mesh = make_mesh({capsule_surface(0.25f, 1.4f)}),
        .material = make_material(standard_material{.color = RACE_COLORS[classe]}),
    });
    frame_height(1.6f);
}

// ---- Clips ----

void CharacterPreviewUI::begin_idle() {
    constexpr double SHORTEST = 0.05;
    _idle.clear();
    if (!_player) return;
    const auto& clips = _player->clips->entries;
    const auto choose = [&](auto fits) {
        const auto found = std::ranges::find_if(clips, [&](const ClipLibrary::Entry& entry) {
            return entry.clip->length > SHORTEST && fits(entry.name);
        });
        if (_idle.empty() && found != clips.end()) _idle = found->name;
    };
    choose([](const std::string& name) { return name == "intro_wait"; });
    choose([](const std::string& name) { return name == "general_wait"; });
    choose(is_waiting_clip);
    if (_idle.empty()) return;
    _player->finished.connect(this, &CharacterPreviewUI::_on_clip_finished);
    _player->play(_idle);
}

void CharacterPreviewUI::_on_clip_finished(const std::string&) { _player->play(_idle, {.fade = 0.2}); }

void CharacterPreviewUI::set_animation(const std::string& clip) {
    if (_player) _player->play(clip, {.fade = 0.1});
}

// ---- Turning ----

void CharacterPreviewUI::rotate_preview(float angle) {
    _angle += angle;
    _pivot->rotation = turn_y(_angle);
}

bool CharacterPreviewUI::pointer_input(const PointerEvent& event) {
    constexpr float RADIANS_PER_UNIT = 0.012f;
    if (event.kind == PointerEvent::motion && _dragging) {
        _left_alone = 0;
        rotate_preview(event.movement.x * RADIANS_PER_UNIT);
    }
    if (event.button != 1 || event.kind == PointerEvent::wheel) return false;
    if (event.kind == PointerEvent::press) preview_clicked.emit();
    if (event.kind != PointerEvent::motion) _dragging = event.kind == PointerEvent::press;
    return _dragging;
}

void CharacterPreviewUI::update(double delta) {
    constexpr double PATIENCE_S = 4;
    constexpr double RATE = 1.5;  // of the way that is left, a second
    _left_alone += delta;
    if (_left_alone <= PATIENCE_S) return;
    const float back = -std::remainder(_angle, 2 * PI);  // the shorter way
    rotate_preview(back * float(std::min(1.0, RATE * delta)));
}
