// Turns the letters of a paragraph into glyphs.
#include <fribidi.h>
#include <hb.h>
#include <linebreak.h>

#include <algorithm>

#include "engine/text/letter_kinds.h"
#include "engine/text/paragraph.h"
#include "engine/text/utf8.h"

namespace {

// One entry for each letter in every list, as the libraries want them.
struct Letters {
    // As they are shaped, which isn't quite as they were written: see shown_as().
    std::vector<u32> codes;
    // Counted in bytes from the beginning of the paragraph, not of the run.
    std::vector<u32> places;
    std::vector<u32> runs;
    std::vector<const FontFace*> faces;
    std::vector<hb_script_t> scripts;
    std::vector<FriBidiLevel> levels;
    // Whether a line may begin with letter i therefore stands at i - 1.
    std::vector<char> breaks;  // behind each letter

    size_t count() const { return codes.size(); }
    bool shaped_together(size_t a, size_t b) const {
        return runs[a] == runs[b] && faces[a] == faces[b] && levels[a] == levels[b] && scripts[a] == scripts[b];
    }
};

// Relies on HarfBuzz numbering its five kinds of letters in one row, from lowercase to uppercase.
bool is_letter(u32 code) {
    const hb_unicode_general_category_t kind = category(code);
    return kind >= HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER && kind <= HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER;
}

// Format characters count too: the joiner that ties several emoji into one must stay in the font
// of the emoji before it.
bool belongs_to_letter_before(u32 letter) {
    switch (category(letter)) {
        case HB_UNICODE_GENERAL_CATEGORY_FORMAT:
        case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK:
        case HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK:
        case HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK: return true;
        default: return false;
    }
}

// The word joiner: invisible, without width, and no place for a line to break. Putting it in place
// of a letter keeps one entry for each code point, so the places still match the text.
constexpr char32_t NOTHING = 0x2060;

// Control characters have no picture in any font.
char32_t shown_as(char32_t letter) {
    constexpr char32_t WIDE_BLANK = 0x2003;  // about as wide as four ordinary ones
    if (letter == '\t') return WIDE_BLANK;
    return category(letter) == HB_UNICODE_GENERAL_CATEGORY_CONTROL ? NOTHING : letter;
}

Font font_of(const TextRun& run, const Font& font) {
    return {font.family, run.font_size > 0 ? run.font_size : font.size, run.bold || font.bold};
}

// `place` is where the run begins in the paragraph. Letters of earlier runs are already in the
// lists, so a mark at the start of a run can lean on the last letter of the run before.
void add_letters(Letters& letters, const TextRun& run, u32 run_number, u32 place, FontFamily& family) {
    // No language needs more on one letter. Thousands would tower over the screen and take seconds to shape.
    constexpr int MOST_MARKS = 30;
    int marks = 0;
    for (size_t at = 0; at < run.text.size();) {
        // Must come before the letter is read, because that moves `at` on.
        letters.places.push_back(place + at);
        char32_t letter = shown_as(next_code_point(run.text, at));
        const bool leans = letters.count() > 0 && belongs_to_letter_before(letter);
        marks = leans ? marks + 1 : 0;
        // Of 40 marks on one letter the first 30 stay and the other 10 become nothing.
        if (marks > MOST_MARKS) letter = NOTHING;
        letters.codes.push_back(letter);
        letters.runs.push_back(run_number);
        // A mark from another font than its letter would be shaped apart from it, and couldn't be
        // set onto it.
        letters.faces.push_back(leans ? letters.faces.back() : &family.face_with(letter));

        const hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), letter);
        const bool of_any = script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED;
        // Commas, blanks and digits belong to no script of their own. They take that of the letter
        // before, so "ciao, Ada" stays one piece; only at the very beginning is there none to
        // take.
        letters.scripts.push_back(of_any && !letters.scripts.empty() ? letters.scripts.back() : script);
    }
}

// The answer is that of the whole paragraph: true if one reads it from right to left.
bool find_directions(Letters& letters) {
    const auto count = static_cast<FriBidiStrIndex>(letters.count());
    std::vector<FriBidiCharType> types(count);
    std::vector<FriBidiBracketType> brackets(count);
    // Neutral: the library decides by the first letter that has a direction, and writes its answer
    // back here.
    FriBidiParType direction = FRIBIDI_PAR_ON;
    letters.levels.resize(count);
    fribidi_get_bidi_types(letters.codes.data(), count, types.data());
    fribidi_get_bracket_types(letters.codes.data(), count, types.data(), brackets.data());
    if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, letters.levels.data()))
        std::ranges::fill(letters.levels, 0);  // no memory for it
    return FRIBIDI_IS_RTL(direction);
}

// The library ends the program when it comes to one.
bool is_flag(u32 letter) { return letter >= 0x1F1E6 && letter <= 0x1F1FF; }

void find_breaks(Letters& letters) {
    // The library wants to be initialised once before its first use.
    static const bool ready = (init_linebreak(), true);
    std::vector<u32> codes = letters.codes;
    // Only this copy changes; the flags themselves are still shaped. Between two A's no line may
    // break, so the two halves of a flag stay together.
    std::ranges::replace_if(codes, is_flag, 'A');
    letters.breaks.resize(letters.count());
    if (ready) set_linebreaks_utf32(codes.data(), letters.count(), "", letters.breaks.data());
    // Inside a word only behind a hyphen or a slash with some letters on both sides: "/help" and "s-a" stay whole.
    constexpr size_t SOME = 3;
    const auto some_letters = [&codes](size_t from) {
        return from + SOME <= codes.size() && std::all_of(&codes[from], &codes[from] + SOME, is_letter);
    };
    for (size_t i = 0; i < codes.size(); ++i) {
        if (codes[i] != '/' && codes[i] != '-') continue;
        // "Ada/Eva" may break behind the slash, "and/or" may not, as only two letters follow. The
        // test of `i < SOME` comes first because i - SOME would wrap around below zero.
        if (i < SOME || !some_letters(i - SOME) || !some_letters(i + 1)) letters.breaks[i] = LINEBREAK_NOBREAK;
        // The word may then go to the next line as a whole: in "say /help" the break is allowed
        // behind the blank, whatever the library said.
        const bool begins_word = i > 0 && codes[i - 1] == ' ' && i + 1 < codes.size() && codes[i + 1] != ' ';
        if (begins_word) letters.breaks[i - 1] = LINEBREAK_ALLOWBREAK;
    }
}

// Shapes the letters from `from` up to `end`, which must agree in run, face, level and script, and
// appends their clusters in reading order. The buffer is shared by all calls, so only one thread
// may shape.
void shape(Paragraph& paragraph, const Letters& letters, size_t from, size_t end, float font_size) {
    static hb_buffer_t* const buffer = hb_buffer_create();
    const FontFace& face = *letters.faces[from];
    const bool right_to_left = letters.levels[from] % 2 == 1;
    hb_buffer_clear_contents(buffer);
    // It sees the whole paragraph, because letters join across a change of colour.
    hb_buffer_add_utf32(buffer, letters.codes.data(), letters.count(), from, end - from);
    hb_buffer_set_direction(buffer, right_to_left ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, letters.scripts[from]);
    // Direction and script are set by now, so this only fills in the language.
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(face.shaping, buffer, nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    const float unit = face.unit * font_size;
    const size_t clusters_before = paragraph.clusters.size();
    for (unsigned i = 0; i < count; ++i) {
        // HarfBuzz numbers the letters from the start of the array it was given, not from `from`,
        // so this is an index into all the lists.
        const u32 letter = infos[i].cluster;
        const u32 number = paragraph.glyphs.size();
        // Glyphs of one cluster stand next to each other and bear the same number, so a new number
        // begins a new cluster.
        if (i == 0 || letter != infos[i - 1].cluster) {
            paragraph.clusters.push_back({
                .place = letters.places[letter],
                .run = letters.runs[letter],
                .first_glyph = number,
                .end_glyph = number,
                .width = 0,
                .x = 0,
                .level = static_cast<u8>(letters.levels[letter]),
                .blank = category(letters.codes[letter]) == HB_UNICODE_GENERAL_CATEGORY_SPACE_SEPARATOR,
                .may_begin_line = letter > 0 && letters.breaks[letter - 1] != LINEBREAK_NOBREAK,
            });
        }
        Cluster& cluster = paragraph.clusters.back();
        // A second glyph begins where the advances before it end: at 7, if the first was 7 wide.
        // HarfBuzz counts y upwards, the text downwards, hence the minus.
        const Vec2 offset = {cluster.width + positions[i].x_offset * unit, -positions[i].y_offset * unit};
        paragraph.glyphs.push_back({&face, infos[i].codepoint, font_size, offset});
        cluster.width += positions[i].x_advance * unit;
        cluster.end_glyph = number + 1;
    }
    // Glyphs come from left to right.
    if (right_to_left) std::reverse(paragraph.clusters.begin() + clusters_before, paragraph.clusters.end());
}

}  // namespace

Paragraph::Paragraph(TextRuns paragraph_runs, const Font& text_font)
    : runs(std::move(paragraph_runs)), font(text_font) {
    Letters letters;
    float descent = 0;
    for (u32 i = 0; i < runs.size(); ++i) {
        const auto [family_name, size, bold] = font_of(runs[i], font);
        FontFamily& family = FontFamily::named(family_name, bold);
        // `length` is still that of the runs before, which is where this one begins.
        add_letters(letters, runs[i], i, length, family);
        length += runs[i].text.size();
        // Not those of the fonts that step in: a star mustn't push the lines apart.
        ascent = std::max(ascent, family.face().ascent * size);
        descent = std::max(descent, family.face().descent * size);
    }
    line_height = ascent + descent;
    // An empty paragraph has its height by now, and needs neither clusters nor directions.
    if (letters.count() == 0) return;

    // Directions and breaks must be known before shaping: levels decide which letters go together,
    // and each cluster copies its level and whether it may begin a line.
    right_to_left = find_directions(letters);
    find_breaks(letters);
    // `end` stops at the first letter that differs; the next piece begins there, and `end` moves
    // one further, so that each piece has at least one letter.
    for (size_t from = 0, end = 1; from < letters.count(); from = end++) {
        while (end < letters.count() && letters.shaped_together(from, end)) ++end;
        shape(*this, letters, from, end, font_of(runs[letters.runs[from]], font).size);
    }
    // Blanks at the end count too.
    for (const Cluster& cluster : clusters) natural_width += cluster.width;
}
