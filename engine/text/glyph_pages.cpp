/*
 * Draws glyphs with FreeType and packs them onto pages of coverage values, one byte for each
 * pixel. picture() looks in `_pictures` first and calls draw() only for a new look; draw() gets
 * the bitmap from draw_glyph() and a place from put_on_page(), which also widens the range of rows
 * that take_new_rows() later hands out. Pictures name their page by its index, so begin_frame()
 * drops pages and pictures together, and references from picture() and solid() last only until
 * then.
 */
#include "engine/text/glyph_pages.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include <algorithm>
#include <cmath>
#include <utility>

#define STBRP_STATIC
#define STB_RECT_PACK_IMPLEMENTATION
#include <stb/stb_rect_pack.h>

namespace {

constexpr int RIM = 1;  // empty, around each picture: its edges fade out when it is drawn larger or between pixels

// FreeType counts in 64ths of a pixel here: 1.5 becomes 96.
FT_Pos fixed(float pixels) { return std::lround(pixels * 64); }

void take_outline(FT_Glyph& glyph, float width) {
    FT_Stroker pen = nullptr;
    if (FT_Stroker_New(glyph->library, &pen)) return;
    FT_Stroker_Set(pen, fixed(width / 2), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&glyph, pen, false, true);
    FT_Stroker_Done(pen);
}

struct Free {
    void operator()(FT_Glyph glyph) const { FT_Done_Glyph(glyph); }
};

std::unique_ptr<FT_GlyphRec, Free> draw_glyph(const GlyphLook& look) {
    FT_Face font = look.face->drawing;
    FT_Glyph glyph = nullptr;
    // The light way moves edges up and down onto whole pixels and leaves all widths alone.
    if (!font || FT_Set_Char_Size(font, 0, fixed(look.size), 72, 72) ||
        FT_Load_Glyph(font, look.number, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) || FT_Get_Glyph(font->glyph, &glyph))
        return nullptr;
    if (look.outline > 0) take_outline(glyph, look.outline);
    FT_Vector shift = {fixed(look.shift), 0};
    // If this fails, the glyph stays an outline; draw() notices that by its format.
    FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &shift, true);
    return std::unique_ptr<FT_GlyphRec, Free>(glyph);
}

}  // namespace

struct GlyphPages::Page {
    // The packer keeps pointers into `room` and `nodes`, so a page must not move in memory;
    // `_pages` holds it by unique_ptr, which keeps it in place.
    Page() { stbrp_init_target(&room, SIZE, SIZE, nodes.data(), SIZE); }

    stbrp_context room;
    std::vector<stbrp_node> nodes = std::vector<stbrp_node>(SIZE);
    Bytes pixels = Bytes(SIZE * SIZE);
    // At first all rows are new: the texture may still show a page of the edition before.
    int new_from = 0, new_end = SIZE;
};

GlyphPages::GlyphPages() = default;
GlyphPages::~GlyphPages() = default;

// With a limit of 8, a ninth page makes the next call empty them all. If the frame after that
// fills 6 pages, the limit rises to 12; otherwise a screen that needs many pages would be emptied
// again and again.
void GlyphPages::begin_frame() {
    // The frame after they were emptied has shown how many pages the screen really needs.
    if (std::exchange(_just_emptied, false)) _most_pages = std::max(_most_pages, 2 * count());
    if (count() <= _most_pages) return;
    _pages.clear();
    _pictures.clear();
    _just_emptied = true;
    ++edition;
}

size_t GlyphPages::Hash::operator()(const GlyphLook& look) const {
    size_t hash = reinterpret_cast<size_t>(look.face);
    for (const float part : {float(look.number), look.size, look.outline, look.shift})
        hash = hash * 0x9E3779B97F4A7C15 + std::hash<float>()(part);
    return hash;
}

const GlyphPicture& GlyphPages::picture(const GlyphLook& look) {
    const auto known = _pictures.find(look);
    // draw() may call picture() itself and add an entry, which can invalidate `known`, so that
    // must not be used afterwards.
    return known != _pictures.end() ? known->second : _pictures.emplace(look, draw(look)).first->second;
}

GlyphPicture GlyphPages::draw(const GlyphLook& look) {
    // Written this way round, the test also catches NaN. Infinity has to go as well, since the
    // halving below would never end.
    if (!(look.size > 0) || !std::isfinite(look.size)) return {};
    if (look.size < SIZE) {
        const auto glyph = draw_glyph(look);
        if (!glyph || glyph->format != FT_GLYPH_FORMAT_BITMAP) return {};
        const auto& [_, left, top, bitmap] = *reinterpret_cast<const FT_BitmapGlyphRec*>(glyph.get());
        if (bitmap.width == 0 || bitmap.rows == 0) return {};
        if (std::max(bitmap.width, bitmap.rows) <= SIZE - 2 * RIM) {
            GlyphPicture picture = put_on_page(bitmap.width, bitmap.rows, bitmap.buffer, bitmap.pitch);
            // FreeType measures `top` upwards, the page counts downwards: left 2 and top 10 give
            // {1, -11} with the rim.
            picture.around_pen.position = {left - RIM, -top - RIM};
            return picture;
        }
    }
    // Larger than a page: drawn at half the size, and stretched.
    GlyphPicture stretched = picture({look.face, look.number, look.size / 2, look.outline / 2});
    stretched.around_pen = {stretched.around_pen.position * 2.0f, stretched.around_pen.size * 2.0f};
    return stretched;
}

const GlyphPicture& GlyphPages::solid() {
    const GlyphLook key = {.face = nullptr, .number = 0, .size = 0};
    const auto known = _pictures.find(key);
    if (known != _pictures.end()) return known->second;
    constexpr u8 FULL[] = {255, 255, 255, 255, 255, 255, 255, 255, 255};
    GlyphPicture block = put_on_page(3, 3, FULL, 3);
    block.on_page = {block.on_page.position + Vec2{1 + RIM}, {1, 1}};  // its middle, far from what lies around it
    return _pictures.emplace(key, block).first->second;
}

GlyphPicture GlyphPages::put_on_page(int width, int height, const u8* pixels, int pitch) {
    const Vec2 size = {width + 2 * RIM, height + 2 * RIM};
    stbrp_rect place = {.id = 0, .w = int(size.x), .h = int(size.y), .x = 0, .y = 0, .was_packed = 0};
    int number = 0;
    while (number < count() && !stbrp_pack_rects(&_pages[number]->room, &place, 1)) ++number;
    if (number == count()) {
        _pages.push_back(std::make_unique<Page>());
        // There is room on an empty page, as draw() lets through at most SIZE - 2 * RIM pixels
        // each way.
        stbrp_pack_rects(&_pages.back()->room, &place, 1);
    }
    Page& page = *_pages[number];
    for (int row = 0; row < height; ++row)
        std::copy_n(pixels + row * pitch, width, page.pixels.begin() + (place.y + RIM + row) * SIZE + place.x + RIM);
    page.new_from = std::min(page.new_from, place.y);
    page.new_end = std::max(page.new_end, place.y + place.h);
    return {number, {{place.x, place.y}, size}, {{0, 0}, size}};
}

std::optional<GlyphPages::Rows> GlyphPages::take_new_rows(int number) {
    Page& page = *_pages[number];
    // SIZE and 0 make an empty range that min and max can widen again. A picture placed at y 40
    // with height 12, rim included, then gives rows 40 to 51.
    const int from = std::exchange(page.new_from, SIZE);
    const int end = std::exchange(page.new_end, 0);
    if (from >= end) return {};
    return Rows{from, end - from, BytesView(page.pixels).subspan(from * SIZE, (end - from) * SIZE)};
}
