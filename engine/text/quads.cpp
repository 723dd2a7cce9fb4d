/*
 * Turns the wrapped lines of a text into rectangles, one whole layer after another, so the order
 * in the result is the order of painting. For each layer a writer walks through the lines in view
 * and appends to the one shared list. Places stay in units of the interface until the last step,
 * where they are multiplied by the scale and rounded to pixels.
 */
#include "engine/text/quads.h"

#include <algorithm>
#include <cmath>

#include "engine/text/glyph_pages.h"

namespace {

// A text is drawn in layers: all shadows lie below all outlines, and those below all letters.
struct Layer {
    // In units of the interface, like the offset; the writer multiplies both by the scale.
    float outline = 0;
    Vec2 offset = {};
    std::optional<Color> color = {};  // none: that of each run
};

class LayerWriter {
public:
    // The writer keeps references, so list, looks and layer must outlive it. The offset is rounded
    // once for the whole layer: a shadow thus moves by whole pixels, and its letters keep the
    // quarters on which those above them stand.
    LayerWriter(std::vector<TextQuad>& quads, float scale, const TextLook& look, const Layer& layer)
        : _quads(quads), _scale(scale), _look(look), _layer(layer), _offset(glm::round(layer.offset * scale)) {}

    void write(const Paragraph& paragraph, const TextLine& line) {
        // Glyph offsets count from the baseline, which lies one ascent below the top of the line.
        const Vec2 pen = line.position + Vec2{0, paragraph.ascent};
        for (u32 i = line.first; i < line.end; ++i) {
            const Cluster& cluster = paragraph.clusters[i];
            const TextRun& run = paragraph.runs[cluster.run];
            for (u32 glyph = cluster.first_glyph; glyph < cluster.end_glyph; ++glyph)
                write(paragraph.glyphs[glyph], pen + Vec2{cluster.x, 0}, run);
            // A cluster has at least one glyph, because shaping creates it together with its
            // first.
            const Glyph& first = paragraph.glyphs[cluster.first_glyph];
            if (run.struck) rule(first.face->strike_top, first, cluster, line, pen, run);
            if (!run.link.empty()) rule(BELOW_LETTERS, first, cluster, line, pen, run);
        }
        // This compares addresses, so `line` must be the element of `paragraph.lines` itself and
        // not a copy.
        if (&line != &paragraph.lines.back()) return;
        for (const Glyph& glyph : paragraph.ellipsis.glyphs)
            write(glyph, pen + Vec2{paragraph.ellipsis.x, 0}, paragraph.runs[paragraph.ellipsis.run]);
    }

private:
    void write(const Glyph& glyph, Vec2 pen, const TextRun& run) {
        // Small letters stand on quarters of a pixel, or the gaps between them would look uneven.
        constexpr float SMALL = 32;
        const float size = glyph.size * _scale;
        const float steps = size < SMALL ? 4 : 1;
        const Vec2 exact = (pen + glyph.offset) * _scale;
        // With size 14 and x at 10.3, 41.2 quarters become 41, which is 10.25: the quad begins at
        // pixel 10, and the picture is asked for with the remaining 0.25. Large letters have no
        // remainder.
        const float x = std::round(exact.x * steps) / steps;
        const Vec2 pixel = {std::floor(x), std::round(exact.y)};
        const GlyphPicture& picture = glyph_pages.picture(
            {glyph.face, glyph.number, size, _layer.outline * _scale, x - pixel.x}
        );
        const Rect place = {pixel + picture.around_pen.position, picture.around_pen.size};
        // A glyph without a picture, such as a blank, needs no quad.
        if (place.size.x > 0) add(picture, place, run);
    }

    static constexpr float BELOW_LETTERS = -0.1f;  // a link's line: part of the font size, upwards

    void rule(
        float height, const Glyph& glyph, const Cluster& cluster, const TextLine& line, Vec2 pen, const TextRun& run
    ) {
        // Blanks that hang over the edge get no line under or through them.
        const float left = line.inside(cluster.x), right = line.inside(cluster.x + cluster.width);
        const float top = pen.y - height * glyph.size;
        const float thickness = std::max(1.0f, std::round(glyph.face->strike_thickness * glyph.size * _scale));
        const float rim = std::round(_layer.outline / 2 * _scale);
        // Both ends are rounded, not the width, so the lines of neighbouring clusters meet: if one
        // ends at 17.6, it stops at 18, and the next begins at 18.
        const Vec2 corner = glm::round(Vec2{pen.x + left, top} * _scale);
        const float end = std::round((pen.x + right) * _scale);
        const Rect place = {corner - Vec2{0, rim}, {end - corner.x, thickness + 2 * rim}};
        add(glyph_pages.solid(), place, run);
    }

    void add(const GlyphPicture& picture, Rect place, const TextRun& run) {
        // The colour of the layer goes first, then that of the run, then that of the whole text.
        const Color color = _layer.color.value_or(run.color.value_or(_look.color));
        _quads.push_back({picture.page, picture.on_page, {place.position + _offset, place.size}, color});
    }

    std::vector<TextQuad>& _quads;
    const float _scale;
    const TextLook& _look;
    const Layer& _layer;
    const Vec2 _offset;
};

}  // namespace

std::vector<TextQuad> quads_of(const Text& text, float scale, const TextLook& look, TextView view) {
    std::vector<Layer> layers;
    // The shadow takes the outline's width too, so it is as broad as the outlined letter.
    if (look.shadow != Vec2{}) layers.push_back({look.outline, look.shadow, look.shadow_color});
    if (look.outline > 0) layers.push_back({.outline = look.outline, .color = look.outline_color});
    layers.push_back({});

    std::vector<TextQuad> quads;
    for (const Layer& layer : layers) {
        LayerWriter writer(quads, scale, look, layer);
        for (const Paragraph& paragraph : text.paragraphs())
            for (const TextLine& line : paragraph.lines)
                if (line.position.y < view.bottom && line.position.y + paragraph.line_height > view.top)
                    writer.write(paragraph, line);
    }
    return quads;
}
