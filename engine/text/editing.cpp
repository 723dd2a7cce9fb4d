/*
 * Translates between places, which count bytes through the whole text, and what was laid out:
 * paragraphs, their lines and their clusters. `spot_at` leads from a place to a paragraph and a
 * cluster, `line_with` from there to the line, and `caret_x` to a height's counterpart, the
 * horizontal position; points go the other way through `line_at_height`. Between two paragraphs
 * lies one byte for the line break, so each walk over them adds the length plus 1. Spots point
 * into the text and are only good until it changes.
 */
#include "engine/text/editing.h"

#include <wordbreak.h>

#include <algorithm>
#include <cmath>

#include "engine/text/utf8.h"

namespace {

struct Spot {
    const Paragraph* paragraph;
    size_t begin;  // the paragraph's first place
    u32 cluster;   // that begins there; past the last one at the paragraph's end

    // In an empty paragraph this holds for cluster 0.
    bool at_end() const { return cluster == paragraph->clusters.size(); }
    size_t place() const { return begin + (at_end() ? paragraph->length : paragraph->clusters[cluster].place); }
};

// A place inside a cluster counts as its beginning, one past the end as the end.
Spot spot_at(const Text& text, size_t place) {
    const Paragraph* paragraph = &text.paragraphs().front();
    size_t begin = 0;
    // The end of a paragraph still belongs to it, hence `>`. With paragraphs of 2 and 3 bytes,
    // place 2 is the end of the first and place 3 the beginning of the second.
    while (place > begin + paragraph->length && paragraph != &text.paragraphs().back())
        begin += paragraph++->length + 1;
    const auto& clusters = paragraph->clusters;
    if (place >= begin + paragraph->length) return {paragraph, begin, static_cast<u32>(clusters.size())};
    // The last cluster that begins at or before the place. When clusters begin at 0, 2 and 3,
    // place 1 finds the second one and steps back to the first. They have to be sorted by place,
    // not by where they are drawn.
    const auto next = std::ranges::upper_bound(clusters, place - begin, {}, &Cluster::place);
    return {paragraph, begin, static_cast<u32>(next - clusters.begin()) - 1};
}

// Null in a paragraph for which there were no lines left.
const TextLine* line_with(const Spot& spot) {
    const auto& lines = spot.paragraph->lines;
    // A cluster where the text wraps belongs to the later line: with lines from 0 to 5 and from 5
    // to 9, cluster 5 is on the second. The paragraph's end, 9, stays on the last line.
    const auto next = std::ranges::upper_bound(lines, spot.cluster, {}, &TextLine::first);
    return next == lines.begin() ? nullptr : &*(next - 1);
}

float caret_x(const Paragraph& paragraph, const TextLine& line, u32 cluster) {
    if (line.first == line.end) return line.position.x;
    const bool behind_last = cluster >= line.end;
    const Cluster& beside = paragraph.clusters[behind_last ? line.end - 1 : cluster];
    // A caret stands where its cluster begins: on the left, or on the right if it reads from right
    // to left. Behind the last cluster it is the other way round: with x 30 and width 10 that
    // gives 40, or 30 from right to left.
    const bool on_its_right = beside.right_to_left() != behind_last;
    return line.position.x + beside.x + (on_its_right ? beside.width : 0);
}

struct LineSpot {
    const Paragraph* paragraph;
    const TextLine* line;
    size_t begin;  // the paragraph's first place
};

// The nearest line above or around that height.
LineSpot line_at_height(const Text& text, float y) {
    LineSpot found = {};
    size_t begin = 0;
    for (const Paragraph& paragraph : text.paragraphs()) {
        // Goes on to the last line that begins at or above the height, so a point below the text
        // gets the last line and one above it the first. Without any lines `line` stays null.
        for (const TextLine& line : paragraph.lines)
            if (!found.line || line.position.y <= y) found = {&paragraph, &line, begin};
        begin += paragraph.length + 1;
    }
    return found;
}

// From left to right; those that touch become one.
void join(std::vector<Rect>& areas) {
    constexpr float ROUNDING = 0.01f;
    std::ranges::sort(areas, {}, [](const Rect& area) { return area.position.x; });
    size_t last = 0;
    for (size_t i = 1; i < areas.size(); ++i) {
        // Areas from 0 to 10, 10 to 20 and 40 to 50 become 0 to 20 and 40 to 50. Those up to
        // `last` are done, and `last` never gets ahead of `i`, so the list can be rewritten in
        // place.
        if (areas[i].position.x > areas[last].end().x + ROUNDING) areas[++last] = areas[i];
        else areas[last].size.x = areas[i].end().x - areas[last].position.x;
    }
    if (!areas.empty()) areas.resize(last + 1);
}

struct Word {
    TextRange range;
    bool blank;
};

// Everything between two borders of words, and what lies between the words.
std::vector<Word> words_of(const Spot& spot) {
    // Joined first, because a word may go on from one run into the next.
    std::string text;
    for (const TextRun& run : spot.paragraph->runs) text += run.text;
    std::vector<u32> letters;
    std::vector<size_t> places;
    for (size_t at = 0; at < text.size();) {
        places.push_back(spot.begin + at);
        letters.push_back(next_code_point(text, at));
    }
    // One more place than there are letters, so that the last word finds its end too.
    places.push_back(spot.begin + text.size());
    std::vector<char> breaks(letters.size());  // behind each letter
    set_wordbreaks_utf32(letters.data(), letters.size(), "", breaks.data());

    std::vector<Word> words;
    for (size_t i = 0; i < letters.size(); ++i) {
        const bool blank = letters[i] == ' ' || letters[i] == '\t';
        // Blanks in a row stay one word, whatever the library says: "ab  cd" gives 0 to 2, 2 to 4
        // (blank) and 4 to 6. The first letter always begins a word, so `words.back()` exists from
        // then on.
        const bool begins = i == 0 || (breaks[i - 1] == WORDBREAK_BREAK && !(blank && words.back().blank));
        if (begins) words.push_back({{places[i], places[i]}, blank});
        words.back().range.end = places[i + 1];
    }
    return words;
}

}  // namespace

// ---- Places and points ----

size_t place_at(const Text& text, Vec2 point) {
    const auto [paragraph, line, begin] = line_at_height(text, point.y);
    if (!line) return 0;
    // The end of a wrapped line is the beginning of the next one, where its caret stands.
    const bool ends_paragraph = line->end == paragraph->clusters.size();
    u32 nearest = line->first;
    // In an empty paragraph's line, too, this looks at one caret. Of two equally near, the earlier
    // cluster wins.
    for (u32 i = line->first; i < line->end + ends_paragraph; ++i)
        if (std::abs(caret_x(*paragraph, *line, i) - point.x) < std::abs(caret_x(*paragraph, *line, nearest) - point.x))
            nearest = i;
    return Spot{paragraph, begin, nearest}.place();
}

Rect caret_at(const Text& text, size_t place) {
    const Spot spot = spot_at(text, place);
    const TextLine* line = line_with(spot);
    // Without a line the caret goes below the text and has no height.
    if (!line) return {{0, text.size().y}, {0, 0}};
    return {{caret_x(*spot.paragraph, *line, spot.cluster), line->position.y}, {0, spot.paragraph->line_height}};
}

std::vector<Rect> areas_of(const Text& text, TextRange selected) {
    std::vector<Rect> areas;
    size_t begin = 0;
    for (const Paragraph& paragraph : text.paragraphs()) {
        for (const TextLine& line : paragraph.lines) {
            std::vector<Rect> parts;
            for (u32 i = line.first; i < line.end; ++i) {
                const Cluster& cluster = paragraph.clusters[i];
                // A cluster is selected if its beginning is. Line breaks have no cluster, so a
                // selected break alone gives no area.
                if (begin + cluster.place < selected.from || begin + cluster.place >= selected.end) continue;
                const float left = line.inside(cluster.x), right = line.inside(cluster.x + cluster.width);
                parts.push_back({line.position + Vec2{left, 0}, {right - left, paragraph.line_height}});
            }
            // Line by line, since `join` compares only horizontal positions.
            join(parts);
            areas.insert(areas.end(), parts.begin(), parts.end());
        }
        begin += paragraph.length + 1;
    }
    return areas;
}

std::string link_at(const Text& text, Vec2 point) {
    const auto [paragraph, line, begin] = line_at_height(text, point.y);
    // The nearest line may still be far from the point, so the height is checked again here.
    if (!line || point.y < line->position.y || point.y >= line->position.y + paragraph->line_height) return "";
    const float x = point.x - line->position.x;
    for (u32 i = line->first; i < line->end; ++i) {
        const Cluster& cluster = paragraph->clusters[i];
        if (x >= cluster.x && x < cluster.x + cluster.width) return paragraph->runs[cluster.run].link;
    }
    return "";
}

// ---- Steps ----

size_t place_before(const Text& text, size_t place) {
    Spot spot = spot_at(text, place);
    // One before the paragraph's beginning is the end of the paragraph above.
    if (spot.cluster == 0) return spot.begin > 0 ? spot.begin - 1 : 0;
    --spot.cluster;
    return spot.place();
}

size_t place_after(const Text& text, size_t place) {
    Spot spot = spot_at(text, place);
    // Steps over the line break, or stays where it is at the end of the text.
    if (spot.at_end()) return spot.place() + (spot.paragraph != &text.paragraphs().back());
    ++spot.cluster;
    return spot.place();
}

size_t place_left_of(const Text& text, size_t place) {
    return spot_at(text, place).paragraph->right_to_left ? place_after(text, place) : place_before(text, place);
}

size_t place_right_of(const Text& text, size_t place) {
    return spot_at(text, place).paragraph->right_to_left ? place_before(text, place) : place_after(text, place);
}

size_t word_before(const Text& text, size_t place) {
    size_t found = place_before(text, place);  // if this paragraph has no word before it
    // The last match wins. In "one two", 6 leads to 4, and 4 to 0, because a word that begins
    // right at the place doesn't count.
    for (const auto& [range, blank] : words_of(spot_at(text, place)))
        if (range.from < place && !blank) found = range.from;
    return found;
}

size_t word_after(const Text& text, size_t place) {
    const Spot spot = spot_at(text, place);
    for (const auto& [range, blank] : words_of(spot))
        if (range.from > place && !blank) return range.from;
    // Without another word it stops at the paragraph's end first, and goes into the next paragraph
    // only from there.
    return spot.at_end() ? place_after(text, place) : spot.begin + spot.paragraph->length;
}

TextRange word_at(const Text& text, size_t place) {
    const Spot spot = spot_at(text, place);
    TextRange found = {spot.begin, spot.begin};
    // At the paragraph's end this is its last word, between words the blanks, and in an empty
    // paragraph an empty range.
    for (const auto& [range, blank] : words_of(spot))
        if (range.from <= place) found = range;
    return found;
}

TextRange line_at(const Text& text, size_t place) {
    const Spot spot = spot_at(text, place);
    const TextLine* line = line_with(spot);
    if (!line) return {spot.place(), spot.place()};
    const bool ends_paragraph = line->end == spot.paragraph->clusters.size();
    const Spot first = {spot.paragraph, spot.begin, line->first};
    // Where a wrapped line ends, the next one already begins, so End stops before the last
    // cluster: for clusters 0 to 5 that is 4. `max` keeps a line without clusters from ending
    // before it begins.
    const Spot last = {
        spot.paragraph,
        spot.begin,
        ends_paragraph ? line->end : std::max(line->end, line->first + 1) - 1};
    return {first.place(), last.place()};
}
