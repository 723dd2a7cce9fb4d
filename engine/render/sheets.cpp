/*
 * Packs pictures and pages of letters into shared textures and tells where each lies. A Page takes
 * the next quarter of the newest sheet, whichever kind it is, so both can share one texture.
 * put_on_sheet() writes its picture at once; letters_on_sheet() only sets pages aside, which
 * send_new_letters() fills later. Colours are stored multiplied by alpha.
 */
#include "engine/render/sheets.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "engine/data/image.h"
#include "engine/text/glyph_pages.h"

namespace {

constexpr int PAGE_SIZE = GlyphPages::SIZE;
// In pixels, each way. It must not exceed PAGE_SIZE, as put_on_sheet() counts on an empty page
// having room.
constexpr int LARGEST = 256;

// A quarter of a sheet: for pictures, or for a page of letters.
class Page {
public:
    Page() {
        static std::shared_ptr<Texture> newest;
        // Starts at 4, as if a sheet were full, so that the first page makes one. Quarters 0 and 1
        // lie side by side, 2 and 3 below them.
        static int quarters = 4;
        if (quarters == 4) {
            newest = std::make_shared<Texture>(2 * PAGE_SIZE, 2 * PAGE_SIZE, Texture::Format::rgba8);
            quarters = 0;
        }
        sheet = newest;
        corner = {quarters % 2 * PAGE_SIZE, quarters / 2 * PAGE_SIZE};
        ++quarters;
    }
    void write(Vec2 at, int width, int height, BytesView pixels) {
        sheet->write(int(corner.x + at.x), int(corner.y + at.y), width, height, pixels);
    }
    std::shared_ptr<Texture> sheet;
    Vec2 corner;
};

// Pictures stand side by side on shelves, which lie one below the other.
struct Shelf {
    int top;
    int height;
    int used = 0;
};

class PicturePage : public Page {
public:
    std::optional<Vec2> room_for(int width, int height) {
        for (Shelf& shelf : _shelves) {
            // At most a quarter of the shelf's height is wasted: a shelf of 40 takes heights from
            // 30 to 40, but not 29.
            const bool fits = height <= shelf.height && 4 * height >= 3 * shelf.height;
            if (!fits || shelf.used + width > PAGE_SIZE) continue;
            return Vec2(std::exchange(shelf.used, shelf.used + width), shelf.top);
        }
        const int top = _shelves.empty() ? 0 : _shelves.back().top + _shelves.back().height;
        if (top + height > PAGE_SIZE) return {};
        _shelves.push_back({top, height, width});
        return Vec2(0, top);
    }

private:
    std::vector<Shelf> _shelves;
};

// Or else the colour of transparent pixels would show at the edges of enlarged pictures.
Bytes multiplied_by_alpha(Bytes pixels) {
    // Adding 127 rounds to the nearest: 200 at alpha 128 gives (25600 + 127) / 255 = 100.
    for (size_t i = 0; i + 3 < pixels.size(); i += 4)
        for (size_t channel = i; channel < i + 3; ++channel)
            pixels[channel] = static_cast<u8>((pixels[channel] * pixels[i + 3] + 127) / 255);
    return pixels;
}

std::vector<Page> letter_pages;

}  // namespace

PicturePlace put_on_sheet(const Image& image) {
    static std::vector<PicturePage> pages;
    if (image.empty()) return {};
    const int width = image.width, height = image.height;
    const Vec2 size(width, height);
    const Bytes pixels = multiplied_by_alpha(image.as(Pixels::rgba8).bytes);
    if (width > LARGEST || height > LARGEST)
        return {std::make_shared<Texture>(width, height, Texture::Format::rgba8, pixels), {{}, size}};

    // Only the newest page is tried; gaps on older ones stay empty.
    std::optional<Vec2> corner = pages.empty() ? std::nullopt : pages.back().room_for(width, height);
    if (!corner) corner = pages.emplace_back().room_for(width, height);
    PicturePage& page = pages.back();
    page.write(*corner, width, height, pixels);
    return {page.sheet, {page.corner + *corner, size}};
}

PicturePlace letters_on_sheet(int page) {
    while (int(letter_pages.size()) <= page) letter_pages.emplace_back();
    return {letter_pages[page].sheet, {letter_pages[page].corner, Vec2(PAGE_SIZE)}};
}

void send_new_letters() {
    // Rows of a page that letters_on_sheet() hasn't set aside yet are not taken.
    for (int page = 0; page < std::min(int(letter_pages.size()), glyph_pages.count()); ++page) {
        const auto rows = glyph_pages.take_new_rows(page);
        if (!rows) continue;
        Bytes white;  // covered as much as the letter is
        white.reserve(4 * rows->pixels.size());
        // White times coverage: 128 becomes four times 128, multiplied by alpha as the pictures
        // are.
        for (const u8 covered : rows->pixels) white.insert(white.end(), 4, covered);
        letter_pages[page].write({0, rows->top}, PAGE_SIZE, rows->count, white);
    }
}
