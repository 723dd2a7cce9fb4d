/*
 * Places a camera on a sphere around the character and keeps it above the ground. Pointer and
 * touch turns are only gathered as they come; update then applies them, places the eye, tells the
 * shaders whether a hill hides the character, and shakes the picture. The ground check writes
 * distance and pitch back, so the next frame goes on from what was really shown. The view is
 * stored in the notes of the tree's root on leaving and taken up again on entering.
 */
#include "src/World/Player/camera3d_controller.h"

#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/trigonometric.hpp>
#include <map>

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "engine/files/settings.h"
#include "engine/platform/chance.h"
#include "engine/platform/platform.h"
#include "engine/scene/material.h"
#include "src/World/Ground/ground_heights.h"
#include "src/World/render_config.h"

namespace {

constexpr float RESISTENZA = 0.3f;      // from dragged pixels to degrees, and from the wheel to metres
constexpr float ROTELLA_SCATTO = 120;   // one notch
constexpr float AUTO_ROTAZIONE = 20;    // degrees a second, for who walks straight to the side
constexpr float RAGGIO_TERRENO = 0.5f;  // metres
constexpr float FOV_MIN = 30, FOV_MAX = 100;
const std::string CAMERA_FILE = "camera.cfg";
const std::string HIDDEN = "kalvo_pg_nascosto";  // for shaders

// Outlasts the camera, whose world is built anew with every map.
struct CameraMemory {
    struct View {
        float distance, x, y;
    };
    std::optional<View> view = {};
    int far_option = 0;
};
CameraMemory& memory() { return tree().root().notes.get_or_add<CameraMemory>(); }

float largest_distance() {
    using Controller = Camera3DController;
    return memory().far_option ? Controller::DISTANZA_MAX_LONTANA : Controller::DISTANZA_MAX_VICINA;
}

// A direction that is all but upright has no heading, hence the substitute. At the steepest pitch
// of 80 degrees, looking ahead still leaves 0.17 on the ground.
Vec3 on_ground(Vec3 direction, Vec3 otherwise) {
    direction.y = 0;
    const float length = glm::length(direction);
    return length < 0.001f ? otherwise : direction / length;
}

}  // namespace

Camera3DController::Camera3DController() : Node3D(node3d{.name = "Camera3DController"}) {}

void Camera3DController::entered() {
    // The limit comes first, since the remembered distance is held within it.
    distanza_max = largest_distance();
    if (const auto& last = memory().view) {
        distanza_zoom = std::clamp(last->distance, distanza_min, distanza_max);
        rotazione_x = last->x;
        rotazione_y = last->y;
        log_line(
            "[Camera] ripresa dalla finestra di gioco precedente: distanza %.2f pitch %.1f rotazione %.1f",
            distanza_zoom,
            -rotazione_x,
            rotazione_y
        );
    }
    if (!_camera) _camera = add(camera{.name = "Camera3D", .field_of_view = fov_kalvo(), .near = 1, .far = 150});
    // place gives it positions in the world, while this node itself moves to the point looked at.
    _camera->follows_parent = false;
    _camera->make_active();
}

void Camera3DController::leaving() {
    memory().view = {distanza_zoom, rotazione_x, rotazione_y};
    shader_globals.erase(HIDDEN);
}

// ---- What the player sets ----

float Camera3DController::fov_kalvo() {
    const double stored = Settings(CAMERA_FILE).get("camera", "perspective", 30.0);
    const auto wanted = platform.argument("--fov");
    // The argument goes before the file. A text that is no number gives 0 and so ends at FOV_MIN.
    return std::clamp(wanted ? float(std::atof(wanted->c_str())) : float(stored), FOV_MIN, FOV_MAX);
}

void Camera3DController::imposta_fov(float valore) {
    const float degrees = std::clamp(valore, FOV_MIN, FOV_MAX);
    if (_camera) _camera->field_of_view = degrees;
    Settings settings(CAMERA_FILE);
    settings.set("camera", "perspective", degrees);
    settings.save();
}

int Camera3DController::indice_distanza_max() { return memory().far_option; }

void Camera3DController::imposta_distanza_max(int indice) {
    // Any index but 1 means near; an eye 35 metres away is then drawn in to 25.
    memory().far_option = indice == 1;
    distanza_max = largest_distance();
    set_distance(distanza_zoom);
}

void Camera3DController::set_distance(float distance) {
    distanza_zoom = std::clamp(distance, distanza_min, distanza_max);
}

// ---- What the player does ----

bool Camera3DController::raw_pointer(const PointerEvent& event) {
    const bool orbit_button = event.button == 2 || event.button == 3;
    // This sets a speed, not a distance: 120 * 0.3 / 100 = 0.36 metres in the first frame.
    // turn_and_zoom halves it every frame until it is below 0.01, so one notch moves the eye about
    // 0.71 metres in all.
    if (event.kind == PointerEvent::wheel && event.movement.y != 0)
        _zooming = (event.movement.y > 0 ? 1.0f : -1.0f) * ROTELLA_SCATTO * RESISTENZA / 100;
    else if (event.kind == PointerEvent::press && orbit_button) _orbits = true;
    else if (event.kind == PointerEvent::release && orbit_button) _orbits = false;
    else if (event.kind == PointerEvent::motion && _orbits) touch_orbit(event.movement);
    return false;
}

void Camera3DController::touch_orbit(Vec2 relative) {
    _dragged += relative;
    _is_dragged = true;
}

void Camera3DController::touch_zoom_rapporto(float rapporto) {
    if (rapporto > 0) set_distance(distanza_zoom * rapporto);
}
void Camera3DController::touch_zoom(float amount) { set_distance(distanza_zoom + amount); }

void Camera3DController::auto_rotazione(Vec2 dir_schermo, double delta) {
    const float length = glm::length(dir_schermo);
    if (length < 0.001f) return;
    // Straight to the side gives 90 degrees and so the full 20 a second, a diagonal 45 and so 10,
    // straight ahead none. Rounding could push the quotient past 1, where asin gives no number;
    // hence the clamp.
    const float sideways = glm::degrees(std::asin(std::clamp(dir_schermo.x / length, -1.0f, 1.0f)));
    rotazione_y -= AUTO_ROTAZIONE * float(delta) * sideways / 90;
}

// ---- Every frame ----

void Camera3DController::segui_target(Vec3 posizione_target) { _target = posizione_target; }

// The pitch acts first and the yaw then turns about the upright axis; the other way round the
// horizon would tilt.
Quat Camera3DController::turn() const { return turn_y(glm::radians(rotazione_y)) * turn_x(glm::radians(rotazione_x)); }

Vec3 Camera3DController::get_direzione_avanti() const { return on_ground(turn() * Vec3(0, 0, -1), {0, 0, -1}); }
Vec3 Camera3DController::get_direzione_destra() const { return on_ground(turn() * Vec3(1, 0, 0), {1, 0, 0}); }

void Camera3DController::update(double delta) {
    // The order counts: place needs the new angles, and it sets _hill_between for the line below
    // and _on_ground for the next frame's turn.
    turn_and_zoom();
    place();
    shader_globals[HIDDEN] = _hill_between ? 1.0f : 0.0f;  // it is drawn before the hill then
    shake_on(delta);
}

void Camera3DController::turn_and_zoom() {
    if (_is_dragged) {
        _turning = _dragged * RESISTENZA;
        if (_on_ground) _turning.y = std::max(_turning.y, 0.0f);  // it may only be lifted
        _dragged = {};
        _is_dragged = false;
    }
    if (_turning != Vec2(0)) {
        // rotazione_x is the pitch with its sign turned: from -27, a turn of 6 gives -(27 + 6) =
        // -33, and the eye rises.
        rotazione_x = -std::clamp(-rotazione_x + _turning.y, -PITCH_LIMITE, PITCH_LIMITE);
        rotazione_y = std::fmod(rotazione_y - _turning.x, 360.0f);
    }
    set_distance(distanza_zoom - _zooming);

    // Lets a movement run out: 6 degrees are followed by 3 and 1.5; then 0.75 is below the least
    // and becomes 0.
    const auto fade = [](float speed, float least) { return std::abs(speed / 2) < least ? 0 : speed / 2; };
    _turning = {fade(_turning.x, 1), fade(_turning.y, 1)};
    _zooming = fade(_zooming, 0.01f);
}

void Camera3DController::place() {
    constexpr float STANDARD_HEIGHT = 1, FACE_HEIGHT = 1.5f;  // above the feet: where it looks from far away, and close
    if (!_target || !_camera) return;
    const float span = distanza_max - DISTANZA_MIN;
    // Worked out here only at first. Later the height of the last frame serves, because
    // above_ground can still change the distance; the end of this method renews it. With a limit
    // of 25 it is 1.5 at 2 metres, 1.25 at 13.5 and 1 at 25.
    if (!_look_height)
        _look_height = STANDARD_HEIGHT + (FACE_HEIGHT - STANDARD_HEIGHT) * (distanza_max - distanza_zoom) / span;
    const Vec3 looks_at = *_target + UP * _look_height;
    position = looks_at;
    _camera->subject = looks_at;
    _camera->position = above_ground(looks_at, looks_at + turn() * Vec3(0, 0, distanza_zoom));
    if (glm::distance(_camera->position, looks_at) > 0.01f) _camera->look_at(looks_at);
    _look_height = STANDARD_HEIGHT + (FACE_HEIGHT - STANDARD_HEIGHT) * (distanza_max - distanza_zoom) / span;
}

// Ground between the eye and the character only keeps the player from turning further down; the eye itself never
// comes too close to it.
Vec3 Camera3DController::above_ground(Vec3 target, Vec3 eye) {
    constexpr int SAMPLES = 12;
    _on_ground = _hill_between = false;
    const auto* world = ancestor<GroundHeights>();
    if (!world) return eye;
    const auto ground_at = [world](Vec3 point) { return world->calcola_altezza_terreno(point.x, point.z); };
    // The line ends half a metre under the eye, so ground counts before the eye reaches it.
    const Vec3 end = eye - UP * RAGGIO_TERRENO;
    // With the eye 15.5 metres away the points lie some 1.3 apart. The first one under the ground
    // ends the search.
    for (int i = 1; i <= SAMPLES && !_on_ground; ++i) {
        const Vec3 point = glm::mix(target, end, float(i) / SAMPLES);
        _on_ground = point.y < ground_at(point);
    }
    // Kept before the eye is raised, which sets _on_ground as well, even with no hill between.
    _hill_between = _on_ground;
    const float lowest = ground_at(eye) + 2 * RAGGIO_TERRENO;
    if (eye.y >= lowest) return eye;
    _on_ground = true;
    eye.y = lowest;
    const Vec3 way = eye - target;
    if (glm::length(way) > 0.001f) {
        // The raised eye becomes the new setting, so the next frame doesn't fall back: 4 metres
        // along and 3 up give a distance of 5 and a pitch of about 36.9.
        distanza_zoom = glm::length(way);
        const float pitch = glm::degrees(std::atan2(way.y, glm::length(from_above(way))));
        rotazione_x = -std::clamp(pitch, -PITCH_LIMITE, PITCH_LIMITE);
    }
    return eye;
}

float Camera3DController::distanza_effettiva() const {
    return _camera ? glm::distance(_camera->world_position(), world_position()) : distanza_zoom;
}

// ---- Shakes ----

void Camera3DController::shake(float intensity, float duration) {
    if (RenderConfig::is_motion_sickness_mode()) return;
    _shake = intensity;
    // shake_on divides by this, so it may not be 0.
    _shake_duration = std::max(duration, 0.001f);
    _shake_left = duration;
    // With no time left shake_on returns at once and would leave the last offset standing.
    if (duration <= 0 && _camera) _camera->offset = {};
}

void Camera3DController::shake_preset(std::string_view preset_name) {
    struct Preset {
        float intensity, duration;
    };
    static const std::map<std::string_view, Preset> PRESETS = {
        {"melee", {0.1f, 0.2f}},
        {"ranged", {0.08f, 0.15f}},
        {"aoe", {0.25f, 0.5f}},
        {"big_skill", {0.4f, 0.8f}},
        {"critical", {0.15f, 0.25f}},
        {"death", {0.3f, 0.6f}},
        {"explosion", {0.45f, 0.7f}},
        {"earthquake", {0.6f, 1.5f}},
    };
    const auto preset = PRESETS.find(preset_name);
    if (preset == PRESETS.end()) log_warning("[Camera3DController] shake_preset sconosciuto: %s", preset_name);
    else shake(preset->second.intensity, preset->second.duration);
}

void Camera3DController::shake_on(double delta) {
    if (_shake_left <= 0 || !_camera) return;
    _shake_left = std::max(0.0f, _shake_left - float(delta));
    // Fades evenly: big_skill begins at 0.4 and has 0.2 left after half of its 0.8 seconds. At the
    // end the offset is exactly 0, and the picture stands where it belongs.
    const float reach = _shake * _shake_left / _shake_duration;
    const auto anywhere = [reach] { return random_between(-reach, reach); };
    _camera->offset = _shake_left > 0 ? Vec2(anywhere(), anywhere()) : Vec2(0);
}
