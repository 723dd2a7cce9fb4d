// Texts that are only read. What players and servers write is never taken for markup; see engine/text/markup.h for
// the client's own texts.
#pragma once

#include "engine/core/signal.h"
#include "engine/text/quads.h"
#include "engine/ui/control.h"

enum class Upright { top, middle, bottom };

// It asks for as much width as its text needs. With `wrap`, `ellipsis` or a clipping it takes what it gets instead.
struct label {
    CONTROL_OPTIONS(Label, ignore)
    Watched<std::string> text = "";
    Watched<float> font_size = theme.font_size;
    Watched<std::string> font = theme.font;
    Watched<bool> bold = false;
    Visual<Color> color = theme.text;
    Visual<Align> align = Align::left;
    Visual<Upright> upright = Upright::middle;
    Watched<bool> wrap = false;
    Watched<bool> ellipsis = false;
    Watched<int> most_lines = std::numeric_limits<int>::max();
    Visual<float> outline = 0;
    Visual<Color> outline_color = TextLook().outline_color;
    Visual<Vec2> shadow = Vec2();
    Visual<Color> shadow_color = TextLook().shadow_color;
};
class Label : public Live<label> {
    using Live::Live;
    Vec2 content_size() const override;
    void draw(const Canvas& canvas) const override;
    bool height_follows_width() const override { return wrap; }
    const Text& shaped(float width) const;
    mutable Text _shaped;
};

// Several runs, each with its own looks. As high as its wrapped text: in a `scroll` it becomes a log.
//
//     scroll{.follows_end = true}(_log = rich_text{.link_pressed = {this, &GameHUD::_on_link}})
//     _log->append({{.text = "Ada: "}, {.text = "Spada+9\n", .color = GOLD, .link = "item:19"}});
void runs_were_set(Control& rich_text);
struct rich_text {
    CONTROL_OPTIONS(RichText, stop) /* only where a link stands */
    Option<TextRuns, runs_were_set> runs = {};
    Watched<float> font_size = theme.font_size;
    Visual<Color> color = theme.text;
    Visual<Align> align = Align::left;
    Watched<float> hanging = 0;  // how much further in a paragraph goes on, so that one sees where the next one begins
    Visual<float> outline = 0;
    Signal<void(const std::string& link)> link_pressed = {};
};
class RichText : public Live<rich_text> {
public:
    using Live::Live;
    void append(const TextRuns& more);   // shapes only what is new
    float keep_last(size_t paragraphs);  // tells how high those were that went
    std::string plain() const { return shaped().plain(); }

private:
    friend void runs_were_set(Control& rich_text);
    Vec2 content_size() const override;
    void draw(const Canvas& canvas) const override;
    bool height_follows_width() const override { return true; }
    bool takes(Vec2 own_point) const override { return !link_at(own_point).empty(); }
    bool pointer_input(const PointerEvent& event) override;
    std::string link_at(Vec2 own_point) const;
    const Text& shaped() const;

    mutable Text _shaped;
    mutable float _shaped_size = 0;  // of the font; 0: the runs are new
    std::string _pressed_link;
};
