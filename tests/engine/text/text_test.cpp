// Texts: their widths, orders and borders. Nothing here depends on how a letter looks.
#include "engine/text/text.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/text/editing.h"

namespace {

using namespace std::string_literals;

constexpr const char* LATIN = "Zażółć gęślą jaźń, (Löwe)";
constexpr const char* ARABIC = "السلام عليكم يا لاعبين";
constexpr const char* MIXED = "Ada: السلام عليكم 250 Yang";

// Makes a text of one plain run and fits it at once, since lines exist for a given box. The
// default box sets no limits, so the lines are those of the text itself.
Text text_of(const std::string& text, const TextBox& box = {}) {
    Text made({{.text = text}});
    made.fit(box);
    return made;
}

// The lines as one reads them, with "/" between them.
std::string lines_of(const Text& text) {
    std::string lines;
    for (const Paragraph& paragraph : text.paragraphs()) {
        std::string plain;
        for (const TextRun& run : paragraph.runs) plain += run.text;
        // Lines count in clusters, while substr wants bytes. The end of a line is one past its
        // last cluster, and at the end of a paragraph no such cluster exists, so the length of the
        // paragraph stands in for it.
        const auto place = [&](u32 i) {
            return i < paragraph.clusters.size() ? paragraph.clusters[i].place : plain.size();
        };
        // No slash is written while the result is still empty, so an empty line at the very
        // beginning leaves no trace: "\nx" would read as "x". Empty lines further on do show, as
        // in "three//four".
        for (const TextLine& line : paragraph.lines)
            lines += (lines.empty() ? "" : "/") + plain.substr(place(line.first), place(line.end) - place(line.first));
    }
    return lines;
}

// Steps through the text as the caret would. The walk ends when place_after gives back the place
// it was given, which it has to do at the end of the text.
std::vector<size_t> all_places(const Text& text) {
    std::vector<size_t> places = {0};
    while (place_after(text, places.back()) != places.back()) places.push_back(place_after(text, places.back()));
    return places;
}

// The natural width is given back as the limit, with wrapping and dots both allowed. An exact fit
// leaves no slack, so a small rounding error would push the last word onto a new line or replace
// it with dots.
TEST(Text, FitsIntoTheWidthThatItAsksFor) {
    for (const char* plain : {LATIN, ARABIC, MIXED, "blank at the end ", "a\tb", "x"}) {
        Text text = text_of(plain);
        const Vec2 natural = text.natural_size();
        EXPECT_EQ(text.size(), natural) << plain;
        text.fit({.width = natural.x, .wrap = true, .ellipsis = true});
        EXPECT_EQ(lines_of(text), plain);
        EXPECT_TRUE(text.paragraphs()[0].ellipsis.glyphs.empty()) << plain;
    }
}

// Breaks come after blanks where possible, and the blank stays with the line that it ends even if
// it reaches over the width: the limit is that of "one two", yet the first line is "one two ".
TEST(Text, WrapsBetweenWordsAndBreaksThoseThatAreTooLong) {
    const float width = text_of("one two").natural_size().x;
    EXPECT_EQ(lines_of(text_of("one two three\n\nfour", {.width = width, .wrap = true})), "one two /three//four");
    const Text long_word = text_of("a iiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiii", {.width = width, .wrap = true});
    // One slash could be just the break after "a ", so two or more are needed to show that the
    // long word itself was broken.
    EXPECT_GT(std::ranges::count(lines_of(long_word), '/'), 1);
    EXPECT_LE(long_word.size().x, width + 0.01f);
    // Even where nothing fits, a line takes one letter. Without that rule, wrapping would never
    // get to the end.
    EXPECT_EQ(lines_of(text_of("abc", {.width = 0, .wrap = true})), "a/b/c");
    // Each row has a text, a shorter one whose width becomes the limit, and the lines expected. In
    // the first row one slash of "//" belongs to the text and the other marks the break. The next
    // rows show that "s-a" moves down whole even where "one s-" would fit, while "time-piece" may
    // be broken after its hyphen.
    for (const auto& [plain, fits, lines] : {
             std::tuple{"one /two", "one /t", "one //two"},
             {"one s-a two", "one s-a", "one s-a /two"},
             {"one s-a two", "one s-", "one /s-a /two"},
             {"one time-piece", "one time-p", "one time-/piece"},
         })
        EXPECT_EQ(lines_of(text_of(plain, {.width = text_of(fits).size().x, .wrap = true})), lines);
}

// Dots appear only where they are asked for and something visible is lost. A blank at the end that
// reaches over the width is no loss, and a text cut by most_lines without ellipsis just stops.
TEST(Text, LeavesOutWhatHasNoRoom) {
    const float width = text_of("one two").natural_size().x;
    struct Case {
        const char* text;
        TextBox box;
        size_t lines;
        bool cut;
    };
    for (const auto& [plain, box, lines, cut] : {
             Case{"one two three", {.width = width, .ellipsis = true}, 1, true},
             Case{"one two ", {.width = width, .ellipsis = true}, 1, false},
             Case{
                 "one two three four five",
                 {.width = width, .wrap = true, .ellipsis = true, .most_lines = 2},
                 2,
                 true},
             Case{"one\ntwo", {.ellipsis = true, .most_lines = 1}, 1, true},
             Case{"one two three", {.width = width, .wrap = true, .most_lines = 1}, 1, false},
             Case{"one two", {.width = 1, .ellipsis = true}, 1, true},
         }) {
        const Text text = text_of(plain, box);
        EXPECT_EQ(std::ranges::count(lines_of(text), '/') + 1u, lines) << plain;
        EXPECT_EQ(!text.paragraphs()[0].ellipsis.glyphs.empty(), cut) << plain;
        // A box of width 1 is narrower than the dots themselves, which are shown all the same. The
        // bound is therefore the larger of the two widths.
        EXPECT_LE(text.size().x, std::max(box.width, text_of("…").size().x) + 0.01f) << plain;
    }
}

TEST(Text, ReadsInBothDirections) {
    // Whether each letter stands to the right of the one before it.
    const auto directions = [](const std::string& plain) {
        const Text text = text_of(plain);
        std::string steps;
        const std::vector<Cluster>& clusters = text.paragraphs()[0].clusters;
        // Clusters are stored in the order of reading, so comparing the x of neighbours tells
        // which way the text runs at that point.
        for (size_t i = 1; i < clusters.size(); ++i) steps += clusters[i].x > clusters[i - 1].x ? '>' : '<';
        return steps;
    };
    EXPECT_EQ(directions("abc"), ">>");
    EXPECT_EQ(directions("سلم"), "<<");
    // The step from the blank to the first Arabic letter goes right, because that letter stands at
    // the far right of its word; the two steps within the word go left, and the next one jumps
    // right over the whole word.
    EXPECT_EQ(directions("a سلم b"), ">><<>>");
    // Digits run to the right even within Arabic: the 2 stands left of the blank, the 5 right of
    // the 2, and the mark again left of the 5.
    EXPECT_EQ(directions("سل 25!"), "<<<><");

    const float width = text_of(ARABIC).natural_size().x;
    const Text cut = text_of(ARABIC, {.width = width / 2, .ellipsis = true});
    EXPECT_EQ(cut.paragraphs()[0].ellipsis.x, 0);  // it ends on the left
    const Text wrapped = text_of(ARABIC, {.width = width / 2, .wrap = true});
    for (const TextLine& line : wrapped.paragraphs()[0].lines)  // they begin below each other, on the right
        EXPECT_FLOAT_EQ(
            caret_at(wrapped, wrapped.paragraphs()[0].clusters[line.first].place).position.x,
            wrapped.size().x
        );
}

// Arabic letters change their form when they join a neighbour. If each run were shaped alone, both
// letters here would take the form of a single one, and the glyph numbers would differ.
TEST(Text, JoinsArabicLettersAcrossAChangeOfColour) {
    const Text whole({{.text = "بب"}});
    const Text coloured({{.text = "ب", .color = Color{1, 0, 0}}, {.text = "ب"}});
    EXPECT_EQ(whole.paragraphs()[0].glyphs.back().number, coloured.paragraphs()[0].glyphs.front().number);
}

// Glyph 0 is what a font gives for a character it lacks, so none may remain, whichever font was
// asked for. The last byte is broken UTF-8 and needs a glyph as well.
TEST(Text, FindsLettersThatItsFontLacks) {
    const Font serif = {.family = "Noto Serif", .bold = true};
    for (const Font& font : {Font{}, Font{.bold = true}, serif, Font{.family = "None"}}) {
        const Text text({{.text = "Aż•★◆…س\xFF"}}, font);
        for (const Glyph& glyph : text.paragraphs()[0].glyphs) EXPECT_NE(glyph.number, 0u);
    }
    // A letter taken from another font must not make its line taller than the others.
    EXPECT_EQ(text_of("★").size().y, text_of("A").size().y);
}

// Equal addresses of the glyphs show that a paragraph was kept and not shaped again. "three" moves
// from index 2 to 3 when a line is put in before it, so paragraphs have to be found by what they
// hold and not by their index.
TEST(Text, ShapesOnlyParagraphsThatChange) {
    Text text = text_of("one\ntwo\nthree", {.width = 100, .wrap = true});
    const auto glyphs = [&](int paragraph) { return text.paragraphs()[paragraph].glyphs.data(); };
    const Glyph* first = glyphs(0);
    const Glyph* last = glyphs(2);
    text.set({{.text = "one\ntwo!\nnew\nthree"}});
    EXPECT_EQ(glyphs(0), first);
    EXPECT_EQ(glyphs(3), last);
    // The break comes first here, so "three" is complete and stays as it is. The last break opens
    // an empty paragraph, which "five" fills in the next call.
    text.append({{.text = "\nfour"}, {.text = "\n"}});
    EXPECT_EQ(glyphs(3), last);
    text.append({{.text = "five", .bold = true}});
    EXPECT_EQ(text.plain(), "one\ntwo!\nnew\nthree\nfour\nfive");
    EXPECT_EQ(lines_of(text), "one/two!/new/three/four/five");
    EXPECT_FLOAT_EQ(text.size().y, 6 * text_of("x").size().y);
}

TEST(Text, AlignsParagraphs) {
    Text text(
        {{.text = "wide line\n"}, {.text = "mid\n", .align = Align::centre}, {.text = "end", .align = Align::right}}
    );
    // Lines are placed within the width of the box, not within that of the longest line. In a box
    // 300 wide, a centred line of 40 would begin at 130 and one on the right at 260.
    for (const float width : {text.natural_size().x, 300.0f}) {
        text.fit({.width = width});
        const auto line = [&](int paragraph) { return text.paragraphs()[paragraph].lines[0]; };
        EXPECT_EQ(line(0).position.x, 0);
        EXPECT_FLOAT_EQ(line(1).position.x, (width - line(1).width) / 2);
        EXPECT_FLOAT_EQ(line(2).position.x + line(2).width, width);
    }
}

// Hanging moves every line of a paragraph but its first. The indent is taken from the room for the
// line: of 80 there remain 68, and the next paragraph begins at 0 again.
TEST(Text, ShowsWhereAParagraphGoesOn) {
    const Text text = text_of("Ada : ok\u00A0\u00A0 Dorina : I pay\nx", {.width = 80, .wrap = true, .hanging = 12});
    const std::vector<TextLine>& lines = text.paragraphs()[0].lines;
    // With a single line the loop below would check nothing and still pass.
    ASSERT_GT(lines.size(), 1);
    EXPECT_EQ(lines[0].position.x, 0);
    for (size_t i = 1; i < lines.size(); ++i) {
        EXPECT_EQ(lines[i].position.x, 12);
        EXPECT_LE(lines[i].position.x + lines[i].width, 80.01f);
    }
    EXPECT_EQ(text.paragraphs()[1].lines[0].position.x, 0);
}

TEST(Text, HostileTextsHangNothing) {
    std::string marks, nested;
    for (int i = 0; i < 10'000; ++i) marks += "\u0301";
    // Every round opens two more levels of direction and a bracket, and closes none of them. That
    // makes 4,000 levels, far beyond the 125 that the Unicode algorithm for directions allows.
    for (int i = 0; i < 2'000; ++i) nested += "\u202E(\u202Aa";
    for (const std::string& plain :
         {std::string(),
          marks,
          "a" + marks,
          nested,
          std::string(10'000, 'w'),
          std::string(10'000, ' '),
          std::string(3'000, '\n'),
          std::string(3'000, '\xC3'),
          "a\0\r\x1B\x7F\u200B\u2028\uFEFF!"s,
          std::string("Ciao \U0001F1EE\U0001F1F9 \xEF\xBF\xBF!"),  // a flag, and no letter at all
          std::string("\xF0\x9F\x98")}) {
        Text text = text_of(plain);
        // One and the same text is fitted again and again, so nothing may be left over from the
        // box before.
        for (const TextBox& box : {
                 TextBox{.width = 1, .ellipsis = true, .most_lines = 1},
                 TextBox{.width = 120, .wrap = true, .ellipsis = true, .most_lines = 500},
                 TextBox{.width = 120, .wrap = true},
             }) {
            text.fit(box);
            // The middle can fall inside a character and the last place lies beyond the end.
            // Whatever comes back must still lie within the text.
            for (const size_t place : {size_t(0), plain.size() / 2, plain.size(), plain.size() + 1}) {
                EXPECT_LE(place_at(text, caret_at(text, place).position), plain.size());
                EXPECT_LE(line_at(text, place).end, plain.size());
                EXPECT_LE(word_at(text, place).end, plain.size());
                // The result does not matter here, only that the call returns.
                areas_of(text, {place / 2, place});
            }
        }
        // Broken and invisible bytes are changed for display at most: plain() returns exactly what
        // was put in, and places count in those bytes.
        EXPECT_EQ(text.plain(), plain);
        EXPECT_EQ(all_places(text).back(), plain.size());
        // The text still has the last box, 120 wide; 1 is left for rounding.
        EXPECT_LE(text.size().x, 121);
    }
}

// ---- Editing ----

TEST(TextEditing, CaretNeverSplitsWhatBelongsTogether) {
    // The accent takes bytes 2 and 3 and belongs to the e at 1, so the next stop is the b at 4.
    EXPECT_EQ(all_places(text_of("ae\u0301b")), (std::vector<size_t>{0, 1, 4, 5}));
    EXPECT_EQ(all_places(text_of("سلام")), (std::vector<size_t>{0, 2, 6, 8}));  // lam and alef are one letter here
    EXPECT_EQ(all_places(text_of("è\nx")), (std::vector<size_t>{0, 2, 3, 4}));
    // A place in the middle of a cluster counts as the beginning of that cluster.
    EXPECT_EQ(caret_at(text_of("ae\u0301b"), 2), caret_at(text_of("ae\u0301b"), 1));
}

TEST(TextEditing, PointsAndPlacesAgree) {
    for (const char* plain : {LATIN, ARABIC, "one two three four", "one\n\ntwo "})
        for (const float width : {40.0f, 1000.0f}) {
            const Text text = text_of(plain, {.width = width, .wrap = true, .align = Align::centre});
            for (const size_t place : all_places(text)) {
                const Rect caret = caret_at(text, place);
                EXPECT_EQ(place_at(text, caret.position + caret.size / 2.0f), place) << plain << " " << width;
                // One step back and one forward lead to the same place again, except at 0: there
                // is nothing before it, so the step forward ends at the first stop after it.
                EXPECT_EQ(place_after(text, place_before(text, place)), std::max(place, place_after(text, 0)));
            }
        }
    const Text text = text_of("one\ntwo");
    // Points outside the text go to the nearest end of it instead of failing.
    EXPECT_EQ(place_at(text, {-50, -50}), 0u);
    EXPECT_EQ(place_at(text, {500, 500}), 7u);
    EXPECT_EQ(place_right_of(text, 1), 2u);
    // Right is meant as on the screen, so in Arabic it leads back towards the beginning, from 2 to
    // 0.
    EXPECT_EQ(place_right_of(text_of(ARABIC), 2), 0u);
}

TEST(TextEditing, SelectionFollowsTheDirections) {
    const Text text = text_of("abسلم");
    // Letters of both directions are selected here, but what touches on one line becomes a single
    // area.
    EXPECT_EQ(areas_of(text, {0, 8}).size(), 1u);
    const std::vector<Rect> areas = areas_of(text, {1, 4});  // b, and the rightmost letter
    ASSERT_EQ(areas.size(), 2u);
    EXPECT_FLOAT_EQ(areas[1].end().x, text.size().x);
    EXPECT_EQ(areas_of(text_of("one two", {.width = 30, .wrap = true}), {1, 6}).size(), 2u);
}

TEST(TextEditing, StepsOverWordsAndLines) {
    const Text text = text_of("dell'amico, 3.5  più\nfine");
    std::vector<size_t> forwards = {0}, backwards = {text.plain().size()};
    while (forwards.back() < text.plain().size()) forwards.push_back(word_after(text, forwards.back()));
    while (backwards.back() > 0) backwards.push_back(word_before(text, backwards.back()));
    // A step forwards takes a word together with the blanks behind it: from the 3 at 12 it goes
    // over "3.5" and two blanks to 17. Neither the apostrophe nor the decimal point splits a word,
    // the comma is a stop of its own, and so is the line break at 21. Backwards the stops are the
    // same.
    EXPECT_EQ(forwards, (std::vector<size_t>{0, 10, 12, 17, 21, 22, 26}));
    EXPECT_EQ(backwards, (std::vector<size_t>{26, 22, 21, 17, 12, 10, 0}));
    EXPECT_EQ(word_at(text, 18), (TextRange{17, 21}));
    // Between words, the run of blanks counts as the word.
    EXPECT_EQ(word_at(text, 15), (TextRange{15, 17}));
    EXPECT_EQ(line_at(text, 24), (TextRange{22, 26}));
    // The blank at which the line was wrapped is not part of the range, so it ends at 3 and not at
    // 4.
    EXPECT_EQ(line_at(text_of("one two", {.width = 30, .wrap = true}), 1), (TextRange{0, 3}));
}

TEST(TextEditing, LinksAnswerOnlyOverTheirLetters) {
    const Text text({{.text = "see "}, {.text = "this", .link = "item:19"}, {.text = "\n"}});
    const Rect link = areas_of(text, {4, 8})[0];
    EXPECT_EQ(link_at(text, link.position + link.size / 2.0f), "item:19");
    // The points lie right, left, above and below. place_at would still find some nearest letter
    // for them, so a link must also check that the point is really over it.
    for (const Vec2& beside : {Vec2{link.size.x + 1, 5}, Vec2{-link.size.x, 5}, Vec2{5, -1}, Vec2{5, link.size.y + 1}})
        EXPECT_EQ(link_at(text, link.position + beside), "");
}

}  // namespace
