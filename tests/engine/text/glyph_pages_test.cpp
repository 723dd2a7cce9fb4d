// Pictures of letters: they stay good for as long as they are promised to.
#include "engine/text/glyph_pages.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/text/quads.h"

namespace {

// Mixes Latin letters, a symbol and Arabic, which is written from right to left and joined.
const Text SAMPLE({{.text = "Spada Lunare+9 ★ سلام"}}, {.size = 24});

// Tells whether each quad names an existing page and ends within it.
bool on_pages(const std::vector<TextQuad>& quads) {
    return std::ranges::all_of(quads, [](const TextQuad& quad) {
        const Vec2 end = quad.on_page.end();
        return quad.page < glyph_pages.count() && end.x <= GlyphPages::SIZE && end.y <= GlyphPages::SIZE;
    });
}

TEST(GlyphPages, AreEmptiedOnlyBetweenFrames) {
    // Each frame shows the same texts at another scale, as if the player drew the slider.
    for (float scale = 0.5f; scale < 6; scale += 0.05f) {
        glyph_pages.begin_frame();
        // The edition changes when the pages are emptied. Quads made earlier in a frame point into
        // the pages, so it must hold until the next begin_frame.
        const u32 edition = glyph_pages.edition;
        const std::vector<TextQuad> early = quads_of(SAMPLE, scale, {.outline = 4});
        // The quads are dropped; the calls only crowd the pages while the early ones are still in
        // use.
        for (int i = 0; i < 5; ++i) quads_of(SAMPLE, scale + i * 0.01f);
        ASSERT_EQ(glyph_pages.edition, edition);
        ASSERT_TRUE(on_pages(early));
    }
    // Shows that the pages were emptied at some point; otherwise the checks above would have
    // proved nothing.
    EXPECT_GT(glyph_pages.edition, 0u);
}

TEST(GlyphPages, GrowWithAScreenThatNeedsMore) {
    const auto show_much = [] {
        glyph_pages.begin_frame();
        for (float scale = 5; scale < 9; scale += 0.1f) quads_of(SAMPLE, scale);
    };
    // Five rounds give the pages time to grow. After that the same frames must fit without any
    // more emptying.
    for (int i = 0; i < 5; ++i) show_much();
    const u32 edition = glyph_pages.edition;
    for (int i = 0; i < 5; ++i) show_much();
    EXPECT_EQ(glyph_pages.edition, edition);
}

TEST(GlyphPages, TellWhatIsNew) {
    glyph_pages.picture({&FontFamily::named("Noto Sans", false).face(), 40, 21.5f});
    // Clears what is already waiting, so that only the next picture's rows can be reported.
    for (int page = 0; page < glyph_pages.count(); ++page) glyph_pages.take_new_rows(page);
    const GlyphPicture& picture = glyph_pages.picture({&FontFamily::named("Noto Sans", false).face(), 41, 21.5f});
    const auto rows = glyph_pages.take_new_rows(picture.page);
    ASSERT_TRUE(rows);
    EXPECT_LE(rows->top, picture.on_page.position.y);
    EXPECT_GE(rows->top + rows->count, picture.on_page.end().y);
    // The rows span the full width of the page, not just the picture.
    EXPECT_EQ(rows->pixels.size(), size_t(rows->count) * GlyphPages::SIZE);
    EXPECT_FALSE(glyph_pages.take_new_rows(picture.page));
}

TEST(TextQuads, AreCrispAtEveryScale) {
    for (const float scale : {0.5f, 1.0f, 1.25f, 2.0f})
        for (const TextQuad& quad : quads_of(SAMPLE, scale, {.outline = 2, .shadow = {1, 1}})) {
            // Whole pixels and equal sizes mean that a picture is copied dot for dot, without
            // blurring.
            EXPECT_EQ(quad.place.position, glm::round(quad.place.position));
            EXPECT_EQ(quad.place.size, quad.on_page.size);
        }
    EXPECT_TRUE(on_pages(quads_of(SAMPLE, 100)));  // larger than a page
    EXPECT_TRUE(quads_of(SAMPLE, 0).empty());
}

TEST(TextQuads, LieInLayersAndOnlyInView) {
    const Color red = {1, 0, 0};
    const Text text({{.text = "a"}, {.text = "b", .color = red, .struck = true}, {.text = "\nc"}});
    const TextLook look = {.color = {0, 1, 0}, .outline = 2, .outline_color = {0, 0, 0}};
    std::vector<Color> colors;
    for (const TextQuad& quad : quads_of(text, 1, look, {.bottom = 10})) colors.push_back(quad.color);
    const Color black = look.outline_color;
    // Outlines come first, so none covers a neighbour's letter: one each for a, b and the line
    // through b. Then follow a in the look's color, and b and its line in red. The second line
    // starts below the view's bottom and is left out.
    EXPECT_EQ(colors, (std::vector<Color>{black, black, black, look.color, red, red}));
}

}  // namespace
