/*
 * Finds the system's fonts for a family and chooses for each letter a face that has it.
 * `FontFamily::named` makes every family once, with a list that fontconfig sorted by fitness; the
 * first font is its main face, and `face_with` searches the others for letters that one lacks. A
 * font file is opened when first needed, once with HarfBuzz for shaping and once with FreeType for
 * drawing, and families share the faces. Families and faces are never freed, so references to them
 * stay good. The tables have no lock, so calls must not overlap.
 */
#include "engine/text/font_face.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include <hb-ot.h>
#include FT_FREETYPE_H

#include <map>
#include <utility>

#include "engine/core/log.h"

// The software driver for graphics keeps things to its end where the leak checker can't see them.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri\nleak:libLLVM"; }

// Only there with a leak checker.
extern "C" [[gnu::weak]] void __lsan_disable();
extern "C" [[gnu::weak]] void __lsan_enable();

namespace {

// fontconfig does so too. Suppressing that by its name would cost each test a second, to look up the names of
// functions.
struct UncheckedForLeaks {
    UncheckedForLeaks() {
        // A weak function that nobody defines has a null address, so it has to be checked before
        // the call.
        if (__lsan_disable) __lsan_disable();
    }
    ~UncheckedForLeaks() {
        if (__lsan_enable) __lsan_enable();
    }
};

// What the interface is drawn with where the wanted family has nothing: the whole look stays of one kind.
constexpr const char* STAND_INS[] = {
    "Noto Sans", "Noto Sans Arabic", "Noto Sans Symbols", "Noto Sans Symbols2", "sans-serif"};

FT_Library drawing_library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made)) log_error("can't draw letters");
        return made;
    }();
    return library;
}

FontFace measured(hb_font_t* font, FT_Face drawing) {
    // Measures come in the font's own units, and this makes them parts of the font size: with 1000
    // units, an ascender of 900 becomes 0.9 and a descender of -200 becomes 0.2, a positive depth.
    const float unit = 1.0f / hb_face_get_upem(hb_font_get_face(font));
    hb_font_extents_t extents = {};
    hb_font_get_h_extents(font, &extents);
    hb_position_t strike_top = 0, strike_thickness = 0;
    hb_ot_metrics_get_position_with_fallback(font, HB_OT_METRICS_TAG_STRIKEOUT_OFFSET, &strike_top);
    hb_ot_metrics_get_position_with_fallback(font, HB_OT_METRICS_TAG_STRIKEOUT_SIZE, &strike_thickness);
    return {
        .shaping = font,
        .drawing = drawing,
        .unit = unit,
        .ascent = extents.ascender * unit,
        .descent = -extents.descender * unit,
        .strike_top = strike_top * unit,
        .strike_thickness = strike_thickness * unit,
    };
}

FontFace open_face(const std::string& path, int index) {
    FT_Face drawing = nullptr;
    hb_blob_t* file = hb_blob_create_from_file(path.c_str());
    // The lower 16 bits choose the face in the file, the upper ones a named instance that counts
    // from 1, with 0 for none. 0x20001 is face 1 with instance 2, which HarfBuzz counts as 1.
    // FreeType takes the index as it is.
    hb_face_t* face = hb_face_create(file, index & 0xFFFF);
    hb_font_t* font = hb_font_create(face);
    // Only gives up our own hold: the font keeps the face, and the face keeps the file.
    hb_face_destroy(face);
    hb_blob_destroy(file);
    if (const int instance = index >> 16) hb_font_set_var_named_instance(font, instance - 1);
    // After a failure the face can still shape, but `drawing` is null, as it also is in `no_face`.
    if (FT_New_Face(drawing_library(), path.c_str(), index, &drawing)) log_error("can't read the font %s", path);
    return measured(font, drawing);
}

const FontFace& face_of(FcPattern* pattern) {
    static auto& faces = *new std::map<std::pair<std::string, int>, FontFace>;  // for good: texts point to them
    FcChar8* path = nullptr;
    int index = 0;
    FcPatternGetString(pattern, FC_FILE, 0, &path);
    FcPatternGetInteger(pattern, FC_INDEX, 0, &index);
    // Copies the path, which belongs to the pattern.
    const std::pair key(reinterpret_cast<const char*>(path), index);
    const auto known = faces.find(key);
    return known != faces.end() ? known->second : faces.emplace(key, open_face(key.first, index)).first->second;
}

const FontFace& no_face() {
    // Has no glyphs, and lets a family without fonts point to a face all the same.
    static const FontFace face = measured(hb_font_get_empty(), nullptr);
    return face;
}

// Pictures of fixed sizes and fonts without one fixed weight can't be drawn at every size.
bool usable(FcPattern* pattern) {
    // A property that the pattern lacks stays false, so a font that doesn't say it has outlines is
    // left out.
    FcBool outline = FcFalse, color = FcFalse, variable = FcFalse;
    FcPatternGetBool(pattern, FC_OUTLINE, 0, &outline);
    FcPatternGetBool(pattern, FC_COLOR, 0, &color);
    FcPatternGetBool(pattern, FC_VARIABLE, 0, &variable);
    return outline && !color && !variable;
}

// All fonts of the system, the most fitting first.
FcFontSet* sorted_fonts(const std::string& family, bool bold) {
    const UncheckedForLeaks unchecked;
    FcPattern* wanted = FcPatternCreate();
    const auto add_family = [wanted](const char* name) {
        FcPatternAddString(wanted, FC_FAMILY, reinterpret_cast<const FcChar8*>(name));
    };
    // The order counts: earlier families are preferred.
    add_family(family.c_str());
    for (const char* name : STAND_INS) add_family(name);
    FcPatternAddInteger(wanted, FC_WEIGHT, bold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
    // Both substitutions have to come before the sorting, which expects a completed pattern.
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    // Untrimmed: trimming drops fonts whose letters earlier ones cover, and those earlier ones may
    // be unusable.
    FcFontSet* sorted = FcFontSort(nullptr, wanted, FcFalse, nullptr, &result);
    FcPatternDestroy(wanted);

    FcFontSet* fonts = FcFontSetCreate();
    for (int i = 0; sorted && i < sorted->nfont; ++i) {
        if (!usable(sorted->fonts[i])) continue;
        // The new set takes over one reference to each font, and destroying the sorted set gives
        // up another.
        FcPatternReference(sorted->fonts[i]);
        FcFontSetAdd(fonts, sorted->fonts[i]);
    }
    if (sorted) FcFontSetDestroy(sorted);
    return fonts;
}

}  // namespace

FontFamily& FontFamily::named(const std::string& name, bool bold) {
    static auto& families = *new std::map<std::pair<std::string, bool>, FontFamily>;
    // Bold is part of the key, since it changes the order of the fonts.
    const std::pair key(name, bold);
    const auto known = families.find(key);
    return known != families.end() ? known->second : families.emplace(key, FontFamily(name, bold)).first->second;
}

FontFamily::FontFamily(const std::string& name, bool bold) : _fonts(sorted_fonts(name, bold)), _face(&no_face()) {
    if (_fonts->nfont > 0) _face = &face_of(_fonts->fonts[0]);
    else log_error("there is no font for %s", name);
}

const FontFace& FontFamily::face_with(char32_t letter) {
    hb_codepoint_t glyph;
    if (hb_font_get_nominal_glyph(_face->shaping, letter, &glyph)) return *_face;
    // Entered with the main face at first. If no font has the letter, that stays as the answer,
    // and the list isn't searched again.
    const auto [place, is_new] = _stand_ins.try_emplace(letter, _face);
    for (int i = 0; is_new && i < _fonts->nfont; ++i) {
        FcCharSet* letters = nullptr;
        // The pattern itself lists the letters, so only the font that is chosen gets opened.
        if (FcPatternGetCharSet(_fonts->fonts[i], FC_CHARSET, 0, &letters) != FcResultMatch) continue;
        if (!FcCharSetHasChar(letters, letter)) continue;
        place->second = &face_of(_fonts->fonts[i]);
        break;
    }
    return *place->second;
}
