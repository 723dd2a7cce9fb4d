// What the player does, and who hears it in which order.
//
//   1. nodes that derive from RawInput: the topmost first, until one takes it
//   2. the controls of the interface
//   3. nodes that derive from WorldInput: what no control wanted
//
// Fingers are heard by RawInput only. Unless somebody takes it there, the first one then goes the whole way as a
// pointer.
//
// Everything enters through `tree().input`: the window puts it there, and so do tests.
#pragma once

#include <array>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/core/keys.h"
#include "engine/core/node.h"

struct KeyEvent {
    Key key = Key::none;       // as the layout writes it: Z on the key that says Z; in other scripts the American one
    Key physical = Key::none;  // as if the keyboard were American
    bool pressed = true;
    bool repeated = false;  // it is being held

    bool is(std::string_view action) const;  // one of the keys of that action, "ui_cancel"
};

struct PointerEvent {
    enum Kind { press, motion, release, wheel } kind = press;
    Vec2 position = {};  // on the screen; a control gets it counted from its own top left corner
    Vec2 movement = {};  // on the screen, since the last event; how far the wheel turned
    int button = 1;      // 1 is the left one, 2 the right, 3 the middle
    bool double_click = false;
    bool by_touch = false;  // it is the first finger, which nobody took as such
};

struct TouchEvent {
    enum Kind { press, motion, release } kind = press;
    int finger = 0;
    Vec2 position = {};
    Vec2 movement = {};
};

// True: taken, nobody else hears it.
class RawInput {
public:
    virtual bool raw_key(const KeyEvent&) { return false; }
    virtual bool raw_pointer(const PointerEvent&) { return false; }
    virtual bool raw_touch(const TouchEvent&) { return false; }

protected:
    ~RawInput() = default;
};

class WorldInput {
public:
    virtual bool world_key(const KeyEvent&) { return false; }
    virtual bool world_pointer(const PointerEvent&) { return false; }

protected:
    ~WorldInput() = default;
};

// The second stage; the interface puts itself there.
class ControlInput {
public:
    virtual bool key_input(const KeyEvent& event) = 0;
    virtual bool pointer_input(const PointerEvent& event) = 0;
    virtual void text_input(std::string_view text) = 0;                // typed, or chosen by an input method
    virtual void text_preview(std::string_view text, int cursor) = 0;  // what an input method is about to give

protected:
    ~ControlInput() = default;
};

class Input {
public:
    bool key(KeyEvent event);  // these three tell whether somebody took it
    bool pointer(PointerEvent event);
    bool touch(TouchEvent event);
    void text(std::string_view text);
    void text_preview(std::string_view text, int cursor);
    void release_all();  // the window has lost the player: no key will be heard coming up, and no finger

    bool held(Key key) const { return _held.contains(key); }
    bool held(std::string_view action) const;
    Vec2 pointer_position() const { return _pointer; }

    // Named actions, each with the keys that trigger it.
    std::map<std::string, std::vector<Key>, std::less<>> actions = {
        {"ui_cancel", {Key::escape, Key::back, Key::pad_b}},
    };
    void hold(const std::string& action, bool held);  // as if one of its keys were held

    bool touch_from_pointer = false;  // the left button plays the first finger, to try touch controls on a desktop
    ControlInput* controls = nullptr;

private:
    friend class Tree;

    template <class Listener> struct Hearing {
        Ref<Node> node;
        Listener* listener;
    };
    void node_entered(Node& node);

    std::vector<Hearing<RawInput>> _raw;
    std::vector<Hearing<WorldInput>> _world;
    std::set<Key> _held;
    std::set<std::string, std::less<>> _held_actions;
    std::map<int, Vec2> _fingers;
    Vec2 _pointer = {};
};
