// What all controls have in common: place, size, visibility, pointer, and how they get onto the screen. The controls
// themselves stand in controls.h.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/input.h"
#include "engine/ui/style.h"
#include "engine/ui/view.h"

// Where a control stands in its parent, or in the cell that a row, column or grid gives it. Points are parts of a size:
// {0, 0} is the top left corner, {1, 1} the bottom right one.
//
//     centred                                        as large as it wants
//     pinned({1, 0}, {-8, 8})                        by its top right corner, a little inwards
//     stretched({0, 1}, {1, 1}, {0, -40, 0, 0})      a strip along the lower edge, 40 high
struct Place {
    Vec2 parent_point = {};
    Vec2 own_point = {};  // lies there; so a control that becomes larger grows away from it
    Vec2 offset = {};
    // In a direction in which these differ from the above, it reaches from there to here, whatever it wants.
    Vec2 parent_end = parent_point;
    Vec2 end_offset = offset;
    friend bool operator==(const Place&, const Place&) = default;

    Rect in(Rect room, Vec2 wanted) const;
};
constexpr Place stretched(Vec2 from, Vec2 to, Sides inwards = {}) {
    return {
        .parent_point = from,
        .offset = inwards.corner(),
        .parent_end = to,
        .end_offset = {-inwards.right, -inwards.bottom},
    };
}
constexpr Place pinned(Vec2 point, Vec2 offset = {}) {
    return {.parent_point = point, .own_point = point, .offset = offset};
}
inline constexpr Place fill_parent = stretched({0, 0}, {1, 1});
inline constexpr Place centred = pinned({0.5f, 0.5f});
constexpr Place top_left(Vec2 offset) { return {.offset = offset}; }
constexpr Place top_centre(float part_of_height) {
    return {.parent_point = {0.5f, part_of_height}, .own_point = {0.5f, 0}};
}

enum class Pointer {
    stop,    // a press on the control ends here, whether it does anything with it or not
    pass,    // what it doesn't use goes on to its parent
    ignore,  // it is like air, though its children aren't: right for a window's root that covers the screen
};

// Where a control and what lies inside it show.
enum class Clipping { none, rect, circle };

class Canvas;
class Control;
struct Earlier;
void layout_changed(Control& control);
void looks_changed(Control& control);          // it draws itself again; no other control does
inline Control* control_being_made = nullptr;  // options that are copied meanwhile will tell it of their changes

// Of a list; other values have none.
template <class T> struct ElementOf { using Type = void*; };
template <class T> struct ElementOf<std::vector<T>> { using Type = T; };

// An option that tells its control of every change. Assign, read and compare it like a plain value.
template <class T, void (*changed)(Control&)> class Option {
public:
    Option() = default;
    template <std::convertible_to<T> U> Option(U&& value) : _value(std::forward<U>(value)) {}
    template <class... Numbers>  // .color = {0.9f, 0.8f, 0.6f}
    requires(sizeof...(Numbers) > 1 && (std::is_arithmetic_v<Numbers> && ...)) Option(Numbers... numbers)
        : _value(numbers...) {}
    using Elements = std::initializer_list<typename ElementOf<T>::Type>;  // .items = {{.text = "One"}, {.text = "Two"}}
    Option(Elements elements) requires std::same_as<T, std::vector<typename Elements::value_type>> : _value(elements) {}
    Option(T value, Control* control) : _value(std::move(value)), _control(control) {}
    Option(const Option& option) : _value(option._value) {}

    template <std::convertible_to<T> U> Option& operator=(U&& new_value) {
        T value(std::forward<U>(new_value));
        if (value == _value) return *this;
        _value = std::move(value);
        if (_control) changed(*_control);
        return *this;
    }
    Option& operator=(const Option& other) { return *this = other._value; }
    Option& operator=(Elements elements) requires std::same_as<T, std::vector<typename Elements::value_type>> {
        return *this = T(elements);
    }

    // In place, for what is too large to be copied: runs.change([&](TextRuns& all) { all.push_back(run); })
    template <std::invocable<T&> Change> void change(Change change_it) {
        change_it(_value);
        if (_control) changed(*_control);
    }

    operator const T&() const { return _value; }
    const T& operator*() const { return _value; }
    const T* operator->() const { return &_value; }
    friend bool operator==(const Option& option, const T& value) { return option._value == value; }

private:
    T _value = {};
    Control* _control = control_being_made;
};
template <class T> using Watched = Option<T, layout_changed>;  // decides over sizes and places
template <class T> using Visual = Option<T, looks_changed>;    // only changes how the control looks

template <class Class, class Options, class... Children>
std::unique_ptr<Class> make_control(Options options, Children... children) {
    auto made = std::make_unique<Class>(std::move(options));
    (made->add(std::move(children)), ...);
    return made;
}

// What every control's options begin with, and what makes `column{.gap = 8}(first, second)` a column with two
// children. A macro, because C++20's named options don't reach into base classes. Texts and containers are made
// with Pointer::ignore, boxes and what one can press with Pointer::stop.
#define CONTROL_OPTIONS(Class, default_pointer)                                              \
    using Described = class Class;                                                           \
    template <class... Children> std::unique_ptr<Class> operator()(Children... children)&& { \
        return make_control<Class>(std::move(*this), std::move(children)...);                \
    }                                                                                        \
    std::string name = {};                                                                   \
    Place place = fill_parent;                                                               \
    Vec2 min_size = {};                                                                      \
    float share = 0; /* of what a row or column has left over */                             \
    Pointer pointer = Pointer::default_pointer;                                              \
    std::string tooltip = {};                                                                \
    Color tint = {}; /* of it and all inside; above 1 it brightens */                        \
    bool visible = true;                                                                     \
    Clipping clipping = Clipping::none;

struct control {
    CONTROL_OPTIONS(Control, stop)
};
// Only holds others, or keeps a place free: what the pointer does there isn't its business.
struct space {
    CONTROL_OPTIONS(Control, ignore)
};

class Control : public Node {
public:
    template <Description Options = control> explicit Control(const Options& options = {})
        : Node(options.name),
          place(options.place, this),
          min_size(options.min_size, this),
          share(options.share, this),
          visible(options.visible, this),
          pointer(options.pointer),
          tooltip(options.tooltip),
          tint(options.tint, this),
          clipping(options.clipping, this) {}

    Watched<Place> place;
    Watched<Vec2> min_size;
    Watched<float> share;
    Watched<bool> visible;
    Pointer pointer;
    std::string tooltip;
    Visual<Color> tint;
    Visual<Clipping> clipping;

    // These change how it lies on the screen. The layout around it doesn't take notice.
    Visual<float> scale = {1, this};
    Visual<float> angle = {0, this};           // in radians, clockwise
    Visual<Vec2> pivot = {Vec2(), this};       // stays where it is; {0.5, 0.5} is the middle
    Visual<Color> own_tint = {Color(), this};  // not of what lies inside
    Visual<bool> behind_parent = {false, this};

    Control* around() const;                     // in which it lies; null for a layer
    bool visible_in_tree() const;                // it and everything around it
    Vec2 position() const { return _position; }  // in its parent
    Vec2 size() const { return _size; }
    Vec2 wanted_size() const;
    Transform2D in_parent() const;
    Transform2D to_screen() const;
    Vec2 on_screen(Vec2 own_point = {}) const { return to_screen()(own_point); }

    // Containers give their children their places with these.
    void lay_out(Vec2 position, Vec2 size);
    void lay_out_in(Rect room) {  // where `place` says
        const Rect found = place->in(room, wanted_size());
        lay_out(found.position, found.size);
    }
    bool contains(Vec2 own_point) const;
    Control* hit(Vec2 own_point);  // the topmost control there: itself, one below it, or null

    // ---- What the player does; true: used ----
    virtual bool pointer_input(const PointerEvent&) { return false; }  // after a used press come motion and release
    // A finger came down on something inside and has moved so far: from now on that is this control's.
    virtual bool takes_drag(Vec2) { return false; }
    // Only while it is screen.focus:
    virtual bool key_input(const KeyEvent&) { return false; }
    virtual void text_input(std::string_view) {}
    virtual void text_preview(std::string_view, int) {}
    virtual void focus_changed() {}                    // it has got the keys, or lost them
    virtual bool takes_keys() const { return false; }  // the Tab key stops at it
    virtual bool keeps_keys() const { return false; }  // all of them, also those that it doesn't use

protected:
    virtual void draw(const Canvas&) const {}  // called only when something has changed; see canvas.h
    virtual Sides padding() const { return {}; }
    virtual Vec2 content_size() const;  // what lies inside needs this much
    virtual void arrange();             // lays out the children
    // Wrapped text: content_size() asks for the height that the present size().x needs. The width may not depend on it.
    virtual bool height_follows_width() const { return false; }
    virtual bool takes(Vec2 own_point) const { return contains(own_point); }  // false: there it is like air
    std::vector<Control*> shown_children() const;

private:
    friend class Layer;
    friend class Screen;
    friend void layout_changed(Control& control);
    friend void looks_changed(Control& control);
    void children_changed() override { layout_changed(*this); }
    Canvas seen_on(const Canvas& parents) const;
    void show(const Canvas& parents, const Earlier& earlier, const Earlier& present);

    Vec2 _position;
    Vec2 _size;
    bool _is_layer = false;
    bool _laid_out = false;
    mutable std::optional<Vec2> _wanted;  // worked out once after each change

    // Its part of the layer's drawing, with all that lies inside; see layer.cpp.
    bool _to_draw = true;  // it, or something inside
    u64 _drawn = 0;        // the number of its last drawing
    u64 _drawn_in = 0;     // and of its parent's
    u32 _first = 0;        // corner, counted from its parent's first
    u32 _corners = 0;
    View _view;
};

// There, and visible with everything around it.
inline bool is_shown(const Control* control) { return control && control->visible_in_tree(); }

// A control with options of its own: `class Label : public Live<label>`. What the options say, the living control
// has under the same name, and most of it can be changed.
template <class Options> class Live : public Control, public Options {
public:
    explicit Live(Options options = {}) : Control(options), Options((control_being_made = this, std::move(options))) {
        control_being_made = nullptr;
    }
    // Control has taken over the common options; those in `Options` are of no more use.
    using Control::name, Control::place, Control::min_size, Control::share, Control::pointer, Control::tooltip,
        Control::tint, Control::visible, Control::clipping;
};

// A drawing layer over the whole screen, wherever in the tree it stands; higher numbers lie above. What changes all
// the time is best kept on a layer of its own.
class Layer : public Control {
public:
    explicit Layer(int layer_number, std::string layer_name = "")
        : Control(control{.name = std::move(layer_name), .pointer = Pointer::ignore}), number(layer_number) {
        _is_layer = true;
    }
    const int number;

private:
    friend class Screen;
    struct Picture;
    void entered() final;
    void draw_on_screen(bool anew);

    std::shared_ptr<Picture> _picture;
};

class Screen : public ControlInput {
public:
    Vec2 size = {1280, 720};
    float pixels_per_unit = 1;
    Ref<Control> hovered;  // lies under the pointer
    Ref<Control> focus;    // gets what is typed; a press beside it takes it away
    Ref<Control> held;     // used the press, so it gets motion and release
    Ref<Control> dragged;  // being dragged and not dropped yet
    std::vector<Ref<Layer>> layers;

    void lay_out();                         // once a frame, before anything is drawn
    void draw();                            // above what is there already
    void draw_anew() { _shown_scale = 0; }  // with nothing kept from earlier pictures
    Control* hit(Vec2 point);               // the topmost control there, or null
    bool keeps_keys() const;                // from the game: while the player writes, or has a question to answer

    bool pointer_input(const PointerEvent& event) override;
    bool key_input(const KeyEvent& event) override;
    void text_input(std::string_view text) override;
    void text_preview(std::string_view text, int cursor) override;

private:
    std::vector<Layer*> from_top();
    void follow_focus();
    void move_focus(bool backwards);
    void hand_over_drag(Vec2 finger);
    bool letters_and_pictures_are_new();
    void draw_states_again();

    Ref<Control> _had_focus;
    Vec2 _pressed_at;
    std::array<Ref<Control>, 3> _shown_states;  // which controls were drawn as hovered, focused and held
    float _shown_scale = 0;
    u32 _letters = 0;
};
inline Screen screen;
