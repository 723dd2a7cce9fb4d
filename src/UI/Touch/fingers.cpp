// What the fingers do: each walks, presses a button, turns the camera or does as a pointer, until it is lifted.
#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/platform/platform.h"
#include "src/Client/game_client.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/world_manager.h"

namespace {

// Seconds a button is held before it acts again, and between one repeat and the next.
constexpr double REPEAT_AFTER = 0.35;

}  // namespace

bool MobileControls::raw_touch(const TouchEvent& event) {
    // As long as another finger is the pointer, raw_touch returns true for each event, whatever
    // else becomes of it.
    const bool another_points = _pointing && _pointing != event.finger;  // then the first one doesn't
    if (event.kind == TouchEvent::press) return comes_down(event) || another_points;
    const auto known = _touches.find(event.finger);
    // A finger without an entry has no task among the controls, so it can only be the pointer.
    if (known == _touches.end()) return points(event) || another_points;
    // Worked out before lifts, because extract takes the entry out of the map and known is no
    // longer valid then. A finger on the world is not claimed, unless another one points.
    const bool leaves_pointer = known->second.does == Touch::turns_camera && !another_points;
    if (event.kind == TouchEvent::motion) moves(known->second, event.position);
    else lifts(_touches.extract(known).mapped(), event.position);
    return !leaves_pointer;
}

bool MobileControls::comes_down(const TouchEvent& event) {
    // So far off that the lift can't pass for a tap, whose limit is 24 pixels, and that the
    // pointer isn't released over a control.
    constexpr Vec2 NOWHERE = {-1e6f, -1e6f};
    // It may have been lifted meanwhile.
    if (auto unheard = _touches.extract(event.finger)) lifts(unheard.mapped(), NOWHERE);
    if (_pointing == event.finger) points({.kind = TouchEvent::release, .finger = event.finger, .position = NOWHERE});
    Control* there = screen.hit(event.position);
    auto* button = dynamic_cast<TouchButton*>(there);
    const bool of_others = there && there != this && !button;
    // While the groups are being moved, the fingers go to the editor as pointers and get no entry
    // in _touches.
    if (_editor || !is_shown(this) || of_others) return points(event);
    // What it comes down on decides once and for all: a button is pressed, the control itself is
    // the stick, and nothing at all means the world.
    _touches[event.finger] = {
        .does = button  ? Touch::presses
                : there ? Touch::walks
                        : Touch::turns_camera,
        .button = button,
        .began_at = event.position,
        .point = event.position,
        .began_ms = platform.milliseconds(),
        .until_repeat = REPEAT_AFTER,
    };
    if (button) {
        // Needs the entry made above, since it reads _touches.
        show_pressed();
        _trigger(button->name);
    } else if (there) {
        _joy_active = true;
        // The stick's centre jumps to the finger, so the push begins at zero and the player
        // doesn't lurch off.
        _joy_center = event.position;
        push_stick(event.position);
    }
    // Null, and so false, for a finger on the world, just as raw_touch answers for its later
    // events.
    return there;
}

// The first finger does as a pointer, unless it walks, fights or turns the camera. Then another one may press what lies
// in a window: so one thumb answers a question while the other one walks.
bool MobileControls::points(const TouchEvent& event) {
    const bool first_is_busy = _touches.contains(0);
    // Only a press can make a finger the pointer, and only while there is none; a third finger has
    // to wait until that one is lifted.
    if (event.kind == TouchEvent::press && first_is_busy && !_pointing) _pointing = event.finger;
    if (_pointing != event.finger) return false;
    if (event.kind == TouchEvent::release) _pointing.reset();
    // The cast needs both Kind enums to number press, motion and release alike.
    tree().input.pointer({.kind = PointerEvent::Kind(event.kind), .position = event.position, .by_touch = true});
    return true;
}

void MobileControls::moves(Touch& touch, Vec2 point) {
    if (touch.does == Touch::walks) push_stick(point);
    if (touch.does == Touch::turns_camera) turn_camera(touch, point);
    // Last, because turn_camera needs the point before this motion.
    touch.point = point;
}

void MobileControls::lifts(const Touch& touch, Vec2 point) {
    constexpr float TAP_MAX_MOVE = 24;
    constexpr i64 TAP_MAX_MS = 400;
    if (touch.does == Touch::presses) show_pressed();
    if (touch.does == Touch::walks) release_stick();
    // With a second finger still on the world it was a pinch, so lifting the first one is no tap.
    if (touch.does != Touch::turns_camera || other_on_world(touch)) return;
    const bool stayed = glm::distance(touch.began_at, point) <= TAP_MAX_MOVE;
    const bool short_enough = platform.milliseconds() - touch.began_ms <= TAP_MAX_MS;
    // Moved 10 pixels in 200 ms is a tap; the same in 450 ms isn't. Nor is it one if a control now
    // lies under the finger.
    if (stayed && short_enough && gc.world_manager && !screen.hit(point)) gc.world_manager->handle_tap(point);
}

const MobileControls::Touch* MobileControls::other_on_world(const Touch& touch) const {
    for (const auto& [finger, other] : _touches)
        if (other.does == Touch::turns_camera && &other != &touch) return &other;
    return nullptr;
}

void MobileControls::turn_camera(const Touch& touch, Vec2 point) {
    constexpr float CLOSEST = 1;  // two fingers in one place have no distance that could change
    auto* camera = gc.world_manager ? gc.world_manager->child<Camera3DController>() : nullptr;
    if (!camera) return;
    const Touch* other = other_on_world(touch);
    // One finger turns the camera by the way it has gone since its last motion.
    if (!other) return camera->touch_orbit(point - touch.point);
    const float distance = glm::distance(point, other->point);
    // The old distance over the new one: from 100 to 200 pixels apart gives 0.5, back again gives
    // 2.
    if (distance > CLOSEST) camera->touch_zoom_rapporto(glm::distance(touch.point, other->point) / distance);
}

void MobileControls::show_pressed() {
    // Worked out anew from all touches, so a button under two fingers stays pressed until both are
    // gone.
    for (TouchButton* button : _buttons)
        button->pressed = std::ranges::any_of(_touches, [button](const auto& touch) {
            return touch.second.does == Touch::presses && touch.second.button == button;
        });
}

void MobileControls::forget(const std::function<bool(const Touch&)>& which) {
    for (auto& [finger, touch] : _touches)
        if (which(touch)) touch.does = Touch::nothing;
    show_pressed();
}

void MobileControls::rilascia_tutto() {
    forget([](const Touch&) { return true; });
    release_stick();
}

void MobileControls::repeat_held(double delta) {
    std::vector<std::string> again;
    for (auto& [finger, touch] : _touches) {
        // The time runs only for held buttons that repeat. touch.button is read after the first
        // test because other touches have none.
        if (touch.does != Touch::presses || !touch.button->repeats || (touch.until_repeat -= delta) > 0) continue;
        touch.until_repeat = REPEAT_AFTER;
        again.push_back(touch.button->name);
    }
    // After the loop, so that a _trigger which changes _touches can't upset the walk through it.
    for (const std::string& id : again) _trigger(id);
}

// ---- The stick ----

bool MobileControls::takes(Vec2 own_point) const {
    constexpr float THUMBS_MISS = 1.6f, LEFT_HAND = 0.45f;
    const float reach = THUMBS_MISS * _joy_radius;
    // On a screen 1000 wide with the stick at rest at x = 300 and a reach of 160, the limit is 460
    // rather than 450, so the resting stick stays in reach on its right side too.
    const float furthest = std::max(LEFT_HAND * screen.size.x, _joy_rest.x + reach);
    const bool reached = own_point.x < furthest && glm::distance(own_point, _joy_center) <= reach;
    return reached && !_window_open && !window_at(own_point);
}

void MobileControls::push_stick(Vec2 finger) {
    constexpr float TREMBLES = 0.15f;
    Vec2 way = (finger - _joy_center) / _joy_radius;
    const float length = glm::length(way);
    // Beyond the rim only the direction counts: with a radius of 100, a finger 250 away leaves the
    // knob at 100 and the push at 1.
    if (length > 1) way /= length;
    _knob = _joy_center + way * _joy_radius;
    // The knob follows even the smallest movement, but at 0.1 of the radius the player still
    // stands.
    if (gc.world_manager) gc.world_manager->analog_move = length < TREMBLES ? Vec2() : way;
    looks_changed(*this);
}

void MobileControls::release_stick() {
    forget([](const Touch& touch) { return touch.does == Touch::walks; });
    _joy_active = false;
    // The last push would otherwise stay in force and the player would walk on.
    if (gc.world_manager) gc.world_manager->analog_move = {};
    _layout();
}
