/*
 * Turns a text into textured letters on a sign and keeps them between frames. add_to() first asks
 * whether the sign is seen, then lets write() renew the letters if something they depend on has
 * changed, and adds them group by group.
 */
#include "engine/scene/label3d.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/render/light_amounts.h"
#include "engine/render/sheets.h"
#include "engine/text/glyph_pages.h"

namespace {

// Letters are made about as large as they are seen, in steps: each size needs pictures of its own.
float letter_scale(float screen_pixels) {
    constexpr float SMALLEST = 0.25f, LARGEST = 4;
    // Rounds up to half powers of two, so that small changes of distance need no new pictures: 1.2
    // gives 1.41, and 1.5 gives 2.
    const float step = std::ceil(std::log2(std::max(screen_pixels, 1e-6f)) * 2) / 2;
    return std::clamp(std::exp2(step), SMALLEST, LARGEST);
}

std::shared_ptr<MaterialTexture> as_picture(const std::shared_ptr<const Texture>& sheet) {
    static std::map<const Texture*, std::shared_ptr<MaterialTexture>> known;  // sheets stay for good
    auto& picture = known[sheet.get()];
    if (!picture) picture = std::make_shared<MaterialTexture>(sheet);
    return picture;
}

}  // namespace

const Text& Label3D::shaped() const {
    _shaped.fit(room);
    _shaped.set({{.text = text}}, font);
    return _shaped;
}

Vec2 Label3D::size() const { return shaped().size(); }

void Label3D::add_to(DrawList& list) const {
    if (text.empty()) return;
    // A generous square, known without shaping the text, so labels out of sight cost little.
    const float longest = font.size * static_cast<float>(text.size());  // no letter is wider than high
    const SeenSign seen(list, *this, sign, {longest, longest});
    if (!seen) return;
    write(letter_scale(seen.screen_pixels()));
    for (const Group& group : _groups) seen.add(*group.material, group.parts);
}

void Label3D::write(float scale) const {
    // Must follow the order of Drawn. An option that changes the letters but is missing here would
    // leave the old ones on show.
    const auto wanted =
        std::tie(text, font, look, room, stands, sign.reads_depth, sign.priority, scale, glyph_pages.edition);
    if (_drawn == wanted) return;
    _drawn = wanted;
    _groups.clear();
    // shaped() also brings _shaped up to date, which quads_of() reads below.
    const Vec2 size = shaped().size();
    const float above = stands == Stands::above ? 1 : stands == Stands::around ? 0.5f : 0;
    const float width = std::isfinite(room.width) ? room.width : size.x;
    // y grows downwards: a text 40 high begins at -40 above its node, at -20 around it and at 0
    // below it.
    const Vec2 corner = {-width / 2, -size.y * above};
    for (const TextQuad& letter : quads_of(_shaped, scale, look)) {
        const PicturePlace page = letters_on_sheet(letter.page);
        const auto material = sign_material(as_picture(page.texture), sign, SignPicture::letters);
        // Compares with the last group only, so the letters keep their order; a material that
        // returns later starts another group.
        if (_groups.empty() || _groups.back().material != material) _groups.push_back({material, {}});
        const Vec2 from = page.rect.position + letter.on_page.position, end = from + letter.on_page.size;
        // Places come at the scale of the letters, and dividing leads back to the sign's pixels:
        // at scale 2, 40 becomes 20.
        _groups.back().parts.push_back({
            .place = {corner + letter.place.position / scale, letter.place.size / scale},
            .on_picture = Vec4(from / page.texture->size(), end / page.texture->size()),
            .color = Vec4(light_seen_as(letter.color), letter.color.a),
        });
    }
}
