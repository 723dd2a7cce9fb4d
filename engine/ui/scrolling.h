// What is longer than its place.
//
//     scroll{.share = 1}(_rows = column{})
//     scroll{.follows_end = true}(_log = rich_text{})
//     _board->show(*_rows->child("Ada"));
#pragma once

#include "engine/core/signal.h"
#include "engine/ui/control.h"

// Upright. By itself it suits rows that code exchanges: scroll_bar{.most = members - 13, .page = 13, .step = 1}
struct scroll_bar {
    CONTROL_OPTIONS(ScrollBar, stop)
    Visual<float> value = 0;
    Visual<float> most = 0;  // 0: everything shows, so there is no bar
    Visual<float> page = 1;  // how much shows at once
    float step = 0;          // `value` is a multiple of it; 0: anything
    Watched<ScrollBarStyle> style = theme.scroll_bar;
    Signal<void(float value)> moved = {};  // by the player
};
class ScrollBar : public Live<scroll_bar> {
public:
    using Live::Live;
    void move_to(float wanted);  // as if the player did
    bool pointer_input(const PointerEvent& event) override;

private:
    Vec2 content_size() const override { return {style->width, 0}; }
    void draw(const Canvas& canvas) const override;
    bool takes(Vec2 own_point) const override { return most > 0 && contains(own_point); }
    Rect thumb() const;
    float _grip = 0;  // where on the thumb it was taken
};

// Scrolls up and down by wheel, bar and finger. Its content is as wide as it is, without the bar.
struct scroll {
    CONTROL_OPTIONS(Scroll, pass)
    bool follows_end = false;  // stays at the newest line until the player scrolls up
};
class Scroll : public Live<scroll>, public EveryFrame {
public:
    explicit Scroll(scroll options = {});
    static constexpr float END = 1e9f;
    void scroll_to(float height);  // of its content; silent
    float scrolled() const { return _bar ? *_bar->value : 0; }
    bool at_end() const { return _to_end; }            // and stays there, with `follows_end`
    void show(const Control& inside, Rect part = {});  // scrolls no further than it must; `part`: not all of it

private:
    Vec2 content_size() const override { return {}; }
    void arrange() override;
    void place_content();
    void keep_wish();
    void scroll_to_wish();
    bool pointer_input(const PointerEvent& event) override;
    bool takes_drag(Vec2 way) override;
    void update(double delta) override;
    ScrollBar& bar();

    Ref<ScrollBar> _bar;
    // Wishes hold for two frames, because the layout has yet to find the places of what is new.
    int _wish_frames = 0;
    bool _to_end = false;  // with `follows_end` this one stays
    Ref<Control> _to_show;
    Rect _part_to_show;

    bool _by_finger = false;
    float _finger_way = 0;  // since the last frame
    float _speed = 0;       // a second; it runs on for a moment once the finger has left
};
