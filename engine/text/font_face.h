// Font files, and which of them has which letter.
#pragma once

#include <string>
#include <unordered_map>

struct hb_font_t;
struct FT_FaceRec_;
struct _FcFontSet;

// One font file. Lengths are parts of the font size; upwards is positive.
struct FontFace {
    hb_font_t* shaping;
    FT_FaceRec_* drawing;  // null if there is no font at all
    float unit;            // of the numbers that shaping gives
    float ascent, descent;
    float strike_top, strike_thickness;
};

// A family in one weight, or the nearest that there is. Other fonts step in for letters that it lacks.
class FontFamily {
public:
    static FontFamily& named(const std::string& name, bool bold);

    const FontFace& face() const { return *_face; }
    const FontFace& face_with(char32_t letter);  // its own if no font has that letter

private:
    FontFamily(const std::string& name, bool bold);

    _FcFontSet* _fonts;  // the most fitting first
    const FontFace* _face;
    std::unordered_map<char32_t, const FontFace*> _stand_ins;
};
