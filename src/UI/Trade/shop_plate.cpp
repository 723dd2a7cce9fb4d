/*
 * Puts a plate together from pictures and writes the title on it. pieces() loads the pictures of
 * the style when needed and works out where they go. Then either draw() paints them or, with
 * of_controls, arrange() gives the same pieces to child controls; both take the place of the text
 * from text_room(), which keeps the two ways alike.
 */
#include "src/UI/Trade/shop_plate.h"

#include <algorithm>

#include "engine/text/utf8.h"
#include "engine/ui/canvas.h"

namespace {

constexpr float FONT_SIZE = 12, MARGIN = 8;

// Style 0 and numbers outside the table are plain, so only 1 to 5 reach FOLDERS as an index.
bool is_plain(int style) { return style <= 0 || style >= int(SHOP_PLATE_STYLES.size()); }

void show_again_and_again(const Canvas& canvas, Rect place, const Picture& picture) {
    const Vec2 size = picture.size();
    // A picture 32 wide fills 100 with three whole tiles and a last one cut to 4. The test of
    // size.x ends the loop for a picture without width, where x would stay at 0 for ever.
    for (float x = 0; x < place.size.x && size.x > 0; x += size.x) {
        const Vec2 part = {std::min(size.x, place.size.x - x), std::min(size.y, place.size.y)};
        canvas.picture({place.position + Vec2(x, 0), part}, picture.part({{}, part}));
    }
}

}  // namespace

std::array<std::string, 8> shop_plate_files(int style) {
    constexpr const char* FOLDERS[] = {"", "fire", "ice", "paper", "ribon", "wing"};
    constexpr const char* PLAIN_PARTS[] = {
        "corner_lefttop",
        "corner_leftbottom",
        "corner_righttop",
        "corner_rightbottom",
        "line_left",
        "line_right",
        "line_top",
        "line_bottom"};
    // The order must stay the same as in PLAIN_PARTS, as pieces() takes the pictures by number: 0
    // to 3 are the corners, 6 the top and 7 the bottom. For style 1 the first file ends in
    // "myshop/fire/p_fire_left_top.png".
    constexpr const char* PARTS[] =
        {"left_top", "left_bottom", "right_top", "right_bottom", "left", "right", "top", "bottom"};
    const std::string patterns = "Assets/Textures/UI/pattern/";
    std::array<std::string, 8> files;
    for (size_t i = 0; i < files.size(); ++i)
        if (is_plain(style)) files[i] = fill_text("%sthinboard_%s.png", patterns, PLAIN_PARTS[i]);
        else files[i] = fill_text("%smyshop/%s/p_%s_%s.png", patterns, FOLDERS[style], FOLDERS[style], PARTS[i]);
    return files;
}

ShopPlate::ShopPlate(shop_plate options) : Live(std::move(options)) {
    if (!of_controls) return;
    // One box for each piece, so that arrange() can pair them by index.
    for (size_t i = 0; i < pieces().size(); ++i) add<PictureBox>();
    add(label{.font_size = FONT_SIZE, .color = {}, .align = Align::centre, .ellipsis = true, .most_lines = 1});
}

Vec2 ShopPlate::content_size() const {
    // The width is reckoned from the length of the text, not measured: 10 characters give 220 by
    // 48, or 170 by 32 on the plain plate.
    const float wanted = 6 * float(length(*text)) + 160;
    return is_plain(style) ? Vec2(wanted - 50, 32) : Vec2(wanted, 48);
}

Rect ShopPlate::text_room() const { return {is_plain(style) ? Vec2() : Vec2(-10, 5), size()}; }

// The edges to the left and right never show: the corners meet.
std::vector<ShopPlate::Piece> ShopPlate::pieces() const {
    // _pictures_of starts at 0, which is also a real style, so only the empty first picture shows
    // that nothing has been loaded yet.
    if (!_pictures[0] || _pictures_of != style) {
        _pictures_of = style;
        std::ranges::copy(shop_plate_files(style), _pictures.begin());
    }
    // At a width of 220 in a special style, the right corners begin at 152, and the edges at top
    // and bottom fill the 104 between 48 and 152.
    const float left = is_plain(style) ? 16 : 48, right = size().x - (is_plain(style) ? 16 : 68);
    const float lower = is_plain(style) ? 16 : 32;
    const Vec2 corners[] = {{0, 0}, {0, lower}, {right, 0}, {right, lower}};
    std::vector<Piece> all;
    all.reserve(_pictures.size());
    for (size_t i = 0; i < std::size(corners); ++i)
        all.push_back({_pictures[i], {corners[i], _pictures[i].size()}, false});
    const Picture &top = _pictures[6], &bottom = _pictures[7];
    all.push_back({top, {{left, 0}, {right - left, top.size().y}}, true});
    all.push_back({bottom, {{left, lower}, {right - left, bottom.size().y}}, true});
    return all;
}

void ShopPlate::draw(const Canvas& canvas) const {
    if (of_controls) return;
    for (const Piece& piece : pieces())
        if (piece.edge) show_again_and_again(canvas, piece.place, piece.picture);
        else canvas.picture(piece.place, piece.picture);
    _line.set({{.text = *text}}, {.family = theme.font, .size = FONT_SIZE});
    const Rect room = text_room();
    _line.fit({.width = room.size.x - 2 * MARGIN, .ellipsis = true, .most_lines = 1});
    // Rounding down keeps the centred text at a whole offset within its room.
    canvas.text(room.position + glm::floor((room.size - _line.size()) / 2.0f), _line);
}

void ShopPlate::arrange() {
    if (!of_controls) return;
    const std::vector<PictureBox*> pictures = children<PictureBox>();
    const std::vector<Piece> all = pieces();
    for (size_t i = 0; i < all.size(); ++i) {
        pictures[i]->picture = all[i].picture;
        pictures[i]->fit = all[i].edge ? Fit::tile : Fit::stretch;
        pictures[i]->lay_out(all[i].place.position, all[i].place.size);
    }
    Label* line = child<Label>();
    line->text = *text;
    // The margin is taken off on both sides, as draw() does when it fits the line.
    line->lay_out(text_room().position + Vec2(MARGIN, 0), text_room().size - Vec2(2 * MARGIN, 0));
}
