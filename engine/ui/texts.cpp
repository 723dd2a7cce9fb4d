/*
 * Measures and draws texts that are read and not written: plain labels, and rich runs with links.
 * Sizes and drawing both go through shaped(), which keeps a shaped text and fits it to the width
 * at hand. For rich text `_shaped_size` tells whether that text still matches the runs; append()
 * and keep_last() change both alike and then set it again, so that the rest need not be shaped
 * anew.
 */
#include "engine/ui/texts.h"

#include <algorithm>
#include <cmath>

#include "engine/text/editing.h"
#include "engine/ui/canvas.h"

namespace {

// Until the first layout nobody knows how wide a text will be.
float width_to_wrap(const Control& text) {
    // Without a limit the text stays on its unwrapped lines, which gives a first height;
    // Screen::lay_out() goes round again once the width is known.
    return text.size().x > 0 ? text.size().x : std::numeric_limits<float>::infinity();
}

}  // namespace

// ---- Label ----

const Text& Label::shaped(float width) const {
    _shaped.set({{.text = text}}, {.family = font, .size = font_size, .bold = bold});
    _shaped.fit({.width = width, .wrap = wrap, .ellipsis = ellipsis, .most_lines = most_lines, .align = align});
    return _shaped;
}

Vec2 Label::content_size() const {
    if (wrap) return {0, shaped(width_to_wrap(*this)).size().y};
    const Vec2 natural = shaped(std::numeric_limits<float>::infinity()).size();
    const bool takes_what_it_gets = ellipsis || clipping != Clipping::none;
    return {takes_what_it_gets ? 0 : natural.x, natural.y};
}

void Label::draw(const Canvas& canvas) const {
    const Text& fitting = shaped(size().x);
    const float room = size().y - fitting.size().y;
    const float above = upright == Upright::top ? 0 : upright == Upright::middle ? room / 2 : room;
    canvas.text(
        {0, above},
        fitting,
        {
            .color = color,
            .outline = outline,
            .outline_color = outline_color,
            .shadow = shadow,
            .shadow_color = shadow_color,
        }
    );
}

// ---- Rich text ----

void runs_were_set(Control& rich_text) {
    static_cast<RichText&>(rich_text)._shaped_size = 0;
    layout_changed(rich_text);
}

const Text& RichText::shaped() const {
    if (_shaped_size != font_size) _shaped.set(runs, {.family = theme.font, .size = font_size});
    _shaped_size = font_size;
    _shaped.fit({.width = width_to_wrap(*this), .wrap = true, .align = align, .hanging = hanging});
    return _shaped;
}

void RichText::append(const TextRuns& more) {
    // Brings the shaped text up to date before the runs grow; done afterwards, it could take in
    // the new runs, and they would then be appended twice.
    shaped();
    runs.change([&](TextRuns& all) { all.insert(all.end(), more.begin(), more.end()); });
    _shaped.append(more);
    _shaped_size = font_size;
}

float RichText::keep_last(size_t paragraphs) {
    const std::vector<Paragraph>& all = shaped().paragraphs();
    if (all.size() <= std::max<size_t>(1, paragraphs)) return 0;
    const size_t gone = all.size() - std::max<size_t>(1, paragraphs);
    // Read before drop_first() changes the paragraphs that `all` refers to.
    const float height = all[gone].lines.front().position.y;
    runs.change([gone](TextRuns& kept) {
        auto run = kept.begin();
        // Cuts behind the last line end that has to go: with two to go, the runs "a\nb" and "c\nd"
        // leave just "d".
        for (size_t left = gone; left > 0;) {
            const size_t end = run->text.find('\n');
            if (end == run->text.npos) ++run;
            else run->text.erase(0, end + 1), --left;
        }
        kept.erase(kept.begin(), run);
    });
    _shaped.drop_first(gone);
    _shaped_size = font_size;
    return height;
}

// A line end at the very end begins no line that one would see.
Vec2 RichText::content_size() const {
    const Text& text = shaped();
    const Paragraph& last = text.paragraphs().back();
    // "Ada\n" has two paragraphs, of which the empty last one takes no height; a wholly empty text
    // keeps its one line.
    const bool begins_line = text.paragraphs().size() > 1 && last.length == 0;
    return {0, text.size().y - (begins_line ? last.line_height : 0)};
}

void RichText::draw(const Canvas& canvas) const { canvas.text({}, shaped(), {.color = color, .outline = outline}); }

std::string RichText::link_at(Vec2 own_point) const { return ::link_at(shaped(), own_point); }

bool RichText::pointer_input(const PointerEvent& event) {
    const std::string link = link_at(event.position);
    // The press is used, so the screen sends the release here even if the pointer has moved off;
    // it must meet the same link again.
    if (event.kind == PointerEvent::press) _pressed_link = link;
    else if (event.kind == PointerEvent::release && !link.empty() && link == _pressed_link) link_pressed.emit(link);
    return event.kind == PointerEvent::press;
}
