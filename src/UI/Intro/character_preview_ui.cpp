/*
 * Shows one race's figure from the first source that yields one: a body put together from parts, a
 * ready-made scene, or a coloured capsule. A change of looks clears the old figure and turns the
 * view to the front, and the new figure is then measured and framed by the camera. A body with an
 * AnimationPlayer also gets an idle clip, which starts again whenever a clip finishes. Dragging
 * and the slow return to the front both work on the same _angle.
 */
#include "src/UI/Intro/character_preview_ui.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/scene/animation.h"
#include "engine/scene/mesh_node.h"
#include "src/Rules/classes.h"
#include "src/Services/asset_io.h"
#include "src/Services/scene_cache.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/render_config.h"

namespace {

constexpr float PI = std::numbers::pi_v<float>;

// In place of races that have no parts to put together.
const std::string PERCORSO_MODELLI = "Assets/Models/Characters/";
// The index is the race. Entries 0 to 3 and 4 to 7 hold the same four classes in the same order
// with the sexes exchanged; entry 8 repeats the first model.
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

bool is_waiting_clip(const std::string& name) {
    return (name == "wait" || name.ends_with("_wait")) && !name.starts_with("fishing");
}

}  // namespace

CharacterPreviewUI::CharacterPreviewUI()
    : FigureView(
          "CharacterPreviewUI", {.shows_sky = false, .ambient = {1, 0.9f, 0.78f}, .ambient_energy = 0.55f},
          {.samples = RenderConfig::samples(2), .transparent = true}
      ) {
    add_light(-30, 25, {1, 0.88f, 0.7f}, 1.1f);
    add_light(-15, 200, {0.75f, 0.82f, 1}, 0.7f);
    frame_height(1.8f);
}

// The view spans 1.4 times the height, 0.7 on each side of the middle. The feet, half a height
// below it, come at 0.5 + 0.5 / 1.4, about 0.86 of the way down. That is FEET in the header, so
// the two change together.
void CharacterPreviewUI::frame_height(float metres) {
    const float distance = 0.7f * metres / std::tan(FIELD_OF_VIEW / 2 * DEGREE);
    look_at({0, 0.5f * metres, 0}, {0, 0.55f * metres, distance});
}

// ---- The model ----

void CharacterPreviewUI::set_character(int race, u32 main_part, int hair) {
    const Looks wanted = {race, PCModels::forma_da_vnum(int(main_part)), hair};
    // Looks hold the shape and not the armour's number, so another armour of the same shape leaves
    // the figure and its clip alone.
    if (_shown == wanted && _figure) return;
    _shown = wanted;
    clear();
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
    _player = show_figure(std::move(body), facing).descendant<AnimationPlayer>();
    begin_idle();

    constexpr float FLAT = 0.05f;
    const Box around = box_of_meshes(*_pivot);
    if (around.size().y < FLAT) return frame_height(1.8f);
    // Puts the lowest point at height 0 and the middle on the turning axis, so that the figure
    // turns in place.
    _figure->position -= Vec3(around.centre().x, around.low.y, around.centre().z);
    frame_height(std::clamp(around.size().y, 0.6f, 3.0f));
}

void CharacterPreviewUI::show_capsule() {
    const int classe = classe_di_race(std::clamp(_shown->race, 0, 8));
    _figure = _pivot->add(mesh_node{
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
    // The order is the priority, as choose keeps the first name found: for class 2 "intro_wait_2",
    // then "intro_wait", "general_wait" and lastly any waiting clip. Clips of 0.05 seconds or less
    // are passed over.
    const std::string its_own = fill_text("intro_wait_%d", classe_di_race(_shown->race));
    choose([&](const std::string& name) { return name == its_own; });
    choose([](const std::string& name) { return name == "intro_wait"; });
    choose([](const std::string& name) { return name == "general_wait"; });
    choose(is_waiting_clip);
    if (_idle.empty()) return;
    _player->finished.connect(this, &CharacterPreviewUI::_on_clip_finished);
    _player->play(_idle);
}

void CharacterPreviewUI::_on_clip_finished(const std::string&) { _player->play(_idle, {.fade = 0.2}); }

void CharacterPreviewUI::set_animation(const std::string& clip) {
    if (_player) _player->play(clip == "intro_wait" && !_idle.empty() ? _idle : clip, {.fade = 0.1});
}

// ---- Turning ----

void CharacterPreviewUI::rotate_preview(float angle) {
    _angle += angle;
    turn_to(_angle);
}

bool CharacterPreviewUI::pointer_input(const PointerEvent& event) {
    constexpr float RADIANS_PER_UNIT = 0.012f;
    if (event.kind == PointerEvent::motion && _dragging) {
        _left_alone = 0;
        rotate_preview(event.movement.x * RADIANS_PER_UNIT);
    }
    // A wheel event or another button is left to others. A release ends the drag and returns
    // false.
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
    // From 4 radians this gives about 2.28, onward to a full turn, instead of 4 back. The factor
    // stops at 1, so a long frame can't overshoot.
    const float back = -std::remainder(_angle, 2 * PI);  // the shorter way
    rotate_preview(back * float(std::min(1.0, RATE * delta)));
}
