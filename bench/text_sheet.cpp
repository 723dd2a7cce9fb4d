// Draws texts into a PNG picture, to be looked at: `text_sheet sheet.png 1.5` at one and a half times the size.
#include <png.h>

#include <cmath>
#include <cstdlib>

#include "engine/core/log.h"
#include "engine/text/editing.h"
#include "engine/text/glyph_pages.h"
#include "engine/text/quads.h"

namespace {

constexpr Color GOLD = {0.97f, 0.87f, 0.6f};
constexpr Color LIGHT = {0.92f, 0.9f, 0.85f};
// In units before scaling: at a scale of 1.5 the picture is 1350 by 1140 pixels.
constexpr Vec2 SHEET = {900, 760};

// A picture in plain memory, three bytes to a pixel, onto which texts are drawn without a graphics
// card. It keeps its own copy of the glyph pages and brings that up to date before each text is
// drawn. Positions and areas come in sheet units and are scaled here.
class Canvas {
public:
    explicit Canvas(float scale)
        : _scale(scale), _width(SHEET.x * scale), _height(SHEET.y * scale), _pixels(3 * _width * _height, 0) {
        fill({{0, 0}, SHEET}, {0.2f, 0.24f, 0.2f});
    }

    void fill(Rect area, Color color) {
        // Both edges are cut down to whole pixels in the same way, so areas that touch neither
        // overlap nor leave a gap: at 1.5, an edge at 31 falls on pixel 46 for the area that ends
        // there and for the one that begins there.
        for (int y = area.position.y * _scale; y < int(area.end().y * _scale); ++y)
            for (int x = area.position.x * _scale; x < int(area.end().x * _scale); ++x) blend(x, y, color, 1);
    }

    void draw(const Text& text, Vec2 position, const TextLook& look) {
        // Has to come before the pages are copied, since making the quads can put new glyphs onto
        // them.
        const std::vector<TextQuad> quads = quads_of(text, _scale, look);
        for (int page = 0; page < glyph_pages.count(); ++page)
            if (const auto rows = glyph_pages.take_new_rows(page)) {
                // Adds empty pages, one byte to a pixel, for those that are new, and keeps what
                // the others already hold.
                _pages.resize(glyph_pages.count(), Bytes(GlyphPages::SIZE * GlyphPages::SIZE));
                std::ranges::copy(rows->pixels, _pages[page].begin() + rows->top * GlyphPages::SIZE);
            }
        // The corner is rounded once for the whole text, so its letters keep their distances: at a
        // scale of 1.33, an x of 460 is 611.8 and becomes 612.
        for (const TextQuad& quad : quads) draw(quad, glm::round(position * _scale));
    }

    void save(const char* path) {
        png_image picture = {};
        picture.version = PNG_IMAGE_VERSION;
        picture.width = _width;
        picture.height = _height;
        picture.format = PNG_FORMAT_RGB;
        // The 0 tells libpng that the rows follow each other without gaps, which is how _pixels
        // holds them.
        if (!png_image_write_to_file(&picture, path, false, _pixels.data(), 0, nullptr))
            log_error("can't write %s", path);
    }

private:
    void draw(const TextQuad& quad, Vec2 corner) {
        const Vec2 size = quad.place.size;
        for (int y = 0; y < size.y; ++y)
            for (int x = 0; x < size.x; ++x) {
                // Takes the nearest page pixel without smoothing. Where 20 pixels on the page fill
                // 10 in the picture, x = 3 reads the page 6 pixels in; with equal sizes it is a
                // plain copy.
                const Vec2 from = quad.on_page.position + glm::floor(Vec2{x, y} * quad.on_page.size / size);
                const u8 covered = _pages[quad.page][int(from.y) * GlyphPages::SIZE + int(from.x)];
                blend(
                    corner.x + quad.place.position.x + x,
                    corner.y + quad.place.position.y + y,
                    quad.color,
                    covered / 255.0f
                );
            }
    }

    // Whatever lies outside the picture is dropped here, so the callers need not cut their areas
    // or quads to fit.
    void blend(int x, int y, Color color, float covered) {
        if (x < 0 || y < 0 || x >= _width || y >= _height) return;
        u8* pixel = &_pixels[3 * (size_t(y) * _width + x)];
        const float part = color.a * covered;
        for (const float channel : {color.r, color.g, color.b}) {
            *pixel = std::lround(*pixel * (1 - part) + 255 * channel * part);
            ++pixel;
        }
    }

    float _scale;
    // _pixels gets its length from these two, so they have to stay declared before it.
    int _width, _height;
    Bytes _pixels;
    std::vector<Bytes> _pages;
};

constexpr const char* LANGUAGES[] = {
    "Italiano: Hai ricevuto 250.000 Yang – la città è in pericolo!",
    "English: You can't equip this item until level 30.",
    "Deutsch: Größe, Stärke & Glück: „Löwenherz“ übt heute",
    "Español: ¿Quieres volver al pueblo? ¡Mañana será tarde!",
    "Polski: Zażółć gęślą jaźń, książę Łukasz",
    "Português: Missão concluída: três dragões, não dois",
    "Română: Știința și țara: înțelepciune în bătălie",
    "Türkçe: İğne ışığı, fiyat düştü – çok güçlü kılıç",
    "العربية: لقد حصلت على 250 قطعة ذهبية (Ada) اليوم!",
};

// Works down the sheet with y as the running top edge, so a part that gets higher pushes down all
// that follow it.
void draw_sheet(Canvas& canvas) {
    const TextLook plain = {.color = LIGHT};
    const TextLook outlined = {.color = LIGHT, .outline = 4, .outline_color = {0, 0, 0, 1}};
    const TextLook shadowed = {.color = GOLD, .shadow = {1, 1}};
    float y = 10;
    for (const char* line : LANGUAGES) {
        canvas.draw(Text({{.text = line}}), {10, y}, plain);
        canvas.draw(Text({{.text = line}}), {460, y}, outlined);
        y += 22;
    }
    for (const float size : {9.0f, 10.0f, 11.0f, 12.0f, 13.0f, 16.0f, 18.0f, 22.0f, 28.0f}) {
        // Sizes from 16 up are bold, 13 is not yet.
        const Text text({{.text = "Spada Lunare+9 • ★ ◆ 12.450"}}, {.size = size, .bold = size > 13});
        canvas.draw(text, {10, y}, {.color = LIGHT, .outline = 2});
        canvas.draw(text, {460, y}, shadowed);
        y += text.size().y + 2;
    }
    canvas.draw(
        Text({{.text = "Quenmar World"}}, {.family = "Noto Serif", .size = 40, .bold = true}),
        {10, y},
        {.color = GOLD, .outline = 8}
    );

    // Takes the text by value, so each box fits a copy of its own and the same text can be shown
    // in all four.
    const auto boxed = [&](Text text, Vec2 corner, const TextBox& box) {
        text.fit(box);
        // The height is known only after fit() has broken the lines. The background, the marked
        // areas and the letters follow in this order because each is painted over the one before.
        canvas.fill({corner, {box.width, text.size().y}}, {0.08f, 0.06f, 0.04f});
        for (const Rect& area : areas_of(text, {5, 30}))
            canvas.fill({corner + area.position, area.size}, {0.5f, 0.4f, 0.1f});
        canvas.draw(text, corner, plain);
    };
    y += 70;
    const Text rich({
        {.text = "Ada: ", .bold = true, .color = GOLD},
        {.text = "vendo "},
        {.text = "[Spada Lunare+9]", .color = Color{0.5f, 1, 0.5f}, .link = "item:19"},
        {.text = " a 500.000 Yang, "},
        {.text = "prima 800.000", .struck = true},
        {.text = "\nUna parolalunghissimachenonpuòstareinunarigasola."},
        {.text = "\nمرحبا بالعالم Ada! السيف القمري الجديد معروض للبيع"},
    });
    boxed(rich, {10, y}, {.width = 210, .wrap = true});
    boxed(rich, {235, y}, {.width = 210, .wrap = true, .align = Align::centre});
    boxed(rich, {460, y}, {.width = 210, .wrap = true, .ellipsis = true, .most_lines = 3, .align = Align::right});
    // Without wrap, unlike the three boxes before it. It ends at 890, ten short of the sheet's
    // right edge.
    boxed(rich, {685, y}, {.width = 205, .ellipsis = true});
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) return log_error("give a file name and a scale"), 1;
    Canvas canvas(std::atof(arguments[2]));
    draw_sheet(canvas);
    canvas.save(arguments[1]);
    log_line("%d pages", glyph_pages.count());
}
