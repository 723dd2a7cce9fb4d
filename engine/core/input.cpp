/*
 * Passes key, pointer and touch events down the stages until one takes them: raw listeners, the
 * controls, then the world. Input keeps which keys and fingers are down and where the pointer is,
 * and brings this up to date before anybody hears of the event. touch and pointer can turn into
 * each other; by_touch keeps that from going round in circles.
 */
#include "engine/core/input.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "engine/core/find.h"
#include "engine/core/log.h"
#include "engine/core/tree.h"

namespace {

// Asks one after the other, the topmost first, until one takes the event.
template <class Hearings, class Ask> bool offer(Hearings& hearings, Ask ask) {
    std::erase_if(hearings, [](const auto& hearing) { return !hearing.node; });
    // Asked from a copy, because a listener may add nodes while it works, and that changes the
    // list. One that is deleted meanwhile leaves an empty node behind, hence the second test
    // below.
    auto in_order = hearings;
    std::ranges::sort(in_order, [](const auto& a, const auto& b) { return b.node->before(*a.node); });
    // Stays false if the listener throws, so the next one is asked.
    bool taken = false;
    for (const auto& [node, listener] : in_order) {
        if (node && node->in_tree() && !node->paused())
            guarded([&, listener = listener] { taken = std::invoke(ask, *listener); });
        if (taken) return true;
    }
    return false;
}

// Where a letter lies on a Greek or an Arabic keyboard doesn't matter, only what an American one says there: W walks,
// and Ctrl+C copies.
Key latin(const KeyEvent& event) {
    constexpr Key OTHER_SCRIPTS = Key(0x370);  // from the Greek letters on
    const bool other_script = event.key >= OTHER_SCRIPTS && event.key < Key::escape;
    // The Cyrillic letter on the American C key has the code 0x441 and becomes C; é, at 0xe9,
    // stays what it is.
    return other_script && event.physical != Key::none ? event.physical : event.key;
}

}  // namespace

bool KeyEvent::is(std::string_view action) const {
    const auto* keys = find_in(tree().input.actions, action);
    return keys && find_in(*keys, key);
}

void Input::node_entered(Node& node) {
    if (auto* listener = dynamic_cast<RawInput*>(&node)) _raw.push_back({node, listener});
    if (auto* listener = dynamic_cast<WorldInput*>(&node)) _world.push_back({node, listener});
}

bool Input::key(KeyEvent event) {
    event.key = latin(event);
    if (event.pressed) _held.insert(event.key);
    else _held.erase(event.key);
    if (offer(_raw, [&](RawInput& listener) { return listener.raw_key(event); })) {
        _held.erase(event.key);  // who took it wants nobody else to act on it
        return true;
    }
    return (controls && controls->key_input(event)) ||
           offer(_world, [&](WorldInput& listener) { return listener.world_key(event); });
}

bool Input::pointer(PointerEvent event) {
    // Motion counts only while finger 0 is down, so a pointer that merely hovers stays a pointer.
    const bool of_finger = event.kind == PointerEvent::motion ? _fingers.contains(0)
                                                              : event.kind != PointerEvent::wheel && event.button == 1;
    if (touch_from_pointer && !event.by_touch && of_finger)
        return touch({.kind = TouchEvent::Kind(event.kind), .position = event.position});

    // The wheel brings its own movement, which must not be overwritten.
    if (event.kind != PointerEvent::wheel) event.movement = event.position - std::exchange(_pointer, event.position);
    return offer(_raw, [&](RawInput& listener) { return listener.raw_pointer(event); }) ||
           (controls && controls->pointer_input(event)) ||
           offer(_world, [&](WorldInput& listener) { return listener.world_pointer(event); });
}

bool Input::touch(TouchEvent event) {
    // A new finger begins at its own position and so with no movement; one known at (10, 10) that
    // comes to (14, 10) has moved by (4, 0).
    const auto before = _fingers.try_emplace(event.finger, event.position).first;
    event.movement = event.position - std::exchange(before->second, event.position);
    if (event.kind == TouchEvent::release) _fingers.erase(before);
    if (offer(_raw, [&](RawInput& listener) { return listener.raw_touch(event); })) return true;
    return event.finger == 0 &&
           pointer({.kind = PointerEvent::Kind(event.kind), .position = event.position, .by_touch = true});
}

void Input::text(std::string_view text) {
    if (controls) controls->text_input(text);
}

void Input::text_preview(std::string_view text, int cursor) {
    if (controls) controls->text_preview(text, cursor);
}

void Input::release_all() {
    // Over copies, here and below, since key and touch take out of the originals what is released.
    for (const Key held_key : std::set(_held)) key({.key = held_key, .physical = held_key, .pressed = false});
    constexpr Vec2 NOWHERE = {-1e6f, -1e6f};  // so that it neither taps nor clicks
    for (const auto& [finger, _] : std::map(_fingers))
        touch({.kind = TouchEvent::release, .finger = finger, .position = NOWHERE});
}

bool Input::held(std::string_view action) const {
    const auto* keys = find_in(actions, action);
    // An action without keys can still be held, through hold.
    return _held_actions.contains(action) ||
           (keys && std::ranges::any_of(*keys, [this](Key key) { return held(key); }));
}

void Input::hold(const std::string& action, bool held) {
    if (held) _held_actions.insert(action);
    else _held_actions.erase(action);
}
