/*
 * Keeps a text as a list of shaped paragraphs, and shapes again only those whose runs or font
 * change. Each change ends in arrange(), which wraps the paragraphs that need it, stacks their
 * lines and then has align() move them sideways. A paragraph without lines is one that still has
 * to be wrapped. There is at least one paragraph, and each has at least one run; append() and
 * align() rely on that.
 */
#include "engine/text/text.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

// An empty run says nothing, unless it is all that a paragraph has: then it gives the line its height.
void add_run(TextRuns& paragraph, TextRun run) {
    if (!paragraph.empty() && run.text.empty()) return;
    // An empty run in front is the only one there, so clearing removes nothing that one could
    // read.
    if (!paragraph.empty() && paragraph.front().text.empty()) paragraph.clear();
    paragraph.push_back(std::move(run));
}

std::vector<TextRuns> split(const TextRuns& runs) {
    std::vector<TextRuns> paragraphs(1);
    for (const TextRun& run : runs) {
        // "Ada\n" gives "Ada" and an empty part, so a line end at the very end opens a new
        // paragraph, with the looks of its run.
        for (size_t from = 0, end = 0; end != run.text.npos; from = end + 1) {
            end = run.text.find('\n', from);
            if (from > 0) paragraphs.emplace_back();
            TextRun part = run;
            part.text = run.text.substr(from, end - from);
            add_run(paragraphs.back(), std::move(part));
        }
    }
    // Happens only if there were no runs at all.
    if (paragraphs.back().empty()) paragraphs.back().emplace_back();
    return paragraphs;
}

}  // namespace

void Text::set(const TextRuns& runs, const Font& font) {
    const std::vector<TextRuns> wanted = split(runs);
    std::vector<Paragraph> old = std::exchange(_paragraphs, {});
    // All looks count, so a new colour or link also shapes the paragraph again.
    const auto same = [&font](const Paragraph& known, const TextRuns& now) {
        return known.font == font && known.runs == now;
    };
    const size_t shorter = std::min(old.size(), wanted.size());
    size_t kept_in_front = 0, kept_at_end = 0;
    while (kept_in_front < shorter && same(old[kept_in_front], wanted[kept_in_front])) ++kept_in_front;
    // The sum is limited so that no old paragraph is taken twice. From A B C to A X B C, one is
    // kept in front and two at the end; only X is shaped.
    while (kept_in_front + kept_at_end < shorter &&
           same(old[old.size() - 1 - kept_at_end], wanted[wanted.size() - 1 - kept_at_end]))
        ++kept_at_end;

    _paragraphs.reserve(wanted.size());
    for (size_t i = 0; i < wanted.size(); ++i) {
        const size_t from_end = wanted.size() - i;
        // Kept paragraphs bring their lines along, and without a limit of lines they aren't
        // wrapped again either.
        if (i < kept_in_front) _paragraphs.push_back(std::move(old[i]));
        else if (from_end <= kept_at_end) _paragraphs.push_back(std::move(old[old.size() - from_end]));
        else _paragraphs.emplace_back(wanted[i], font);
    }
    _font = font;
    arrange();
}

void Text::append(const TextRuns& runs) {
    TextRuns rest = _paragraphs.back().runs;
    rest.insert(rest.end(), runs.begin(), runs.end());
    const std::vector<TextRuns> wanted = split(rest);
    // If the new runs begin with "\n", the last paragraph comes out of split() as it was, and
    // stays.
    if (wanted.front() != _paragraphs.back().runs) _paragraphs.back() = Paragraph(wanted.front(), _font);
    for (size_t i = 1; i < wanted.size(); ++i) _paragraphs.emplace_back(wanted[i], _font);
    arrange();
}

void Text::drop_first(size_t paragraphs) {
    _paragraphs.erase(_paragraphs.begin(), _paragraphs.begin() + std::min(paragraphs, _paragraphs.size() - 1));
    arrange();
}

void Text::fit(const TextBox& box) {
    // Asking again for the same room costs nothing.
    if (box == _box) return;
    _box = box;
    // The shaped clusters stay; clearing the lines only tells arrange() to wrap them anew.
    for (Paragraph& paragraph : _paragraphs) paragraph.lines.clear();
    arrange();
}

Vec2 Text::natural_size() const {
    Vec2 size;
    for (const Paragraph& paragraph : _paragraphs)
        size = {std::max(size.x, paragraph.natural_width), size.y + paragraph.line_height};
    return size;
}

std::string Text::plain() const {
    std::string text;
    for (const Paragraph& paragraph : _paragraphs) {
        if (&paragraph != &_paragraphs.front()) text += '\n';
        for (const TextRun& run : paragraph.runs) text += run.text;
    }
    return text;
}

void Text::arrange() {
    const bool limited = _box.most_lines < std::numeric_limits<int>::max();
    int lines_left = _box.most_lines;
    _size = {};
    for (Paragraph& paragraph : _paragraphs) {
        // With a limit, the lines of a paragraph depend on how many those before it took, so all
        // are wrapped again. With a limit of 3 and a first paragraph of 2 lines, the second gets 1
        // and the rest get none.
        if (limited || paragraph.lines.empty()) paragraph.wrap(_box, lines_left, &paragraph != &_paragraphs.back());
        lines_left -= static_cast<int>(paragraph.lines.size());
        for (TextLine& line : paragraph.lines) {
            line.position.y = _size.y;
            _size = {std::max(_size.x, inset(paragraph, line) + line.width), _size.y + paragraph.line_height};
        }
    }
    // Comes last, because it needs the width of the widest line.
    align();
}

float Text::inset(const Paragraph& paragraph, const TextLine& line) const {
    // Compares addresses: `line` must be the element in `lines`, not a copy.
    return &line == &paragraph.lines.front() ? 0 : _box.hanging;
}

// Where something had to be wrapped, one sees at which side each line begins, so those of Arabic begin at the right.
void Text::align() {
    const auto goes_on = [](const Paragraph& one) { return one.right_to_left && one.lines.size() > 1; };
    const bool both_sides = std::ranges::any_of(_paragraphs, goes_on);
    // Without a width to fill, lines are aligned within the widest of them.
    const float room = std::isfinite(_box.width) ? _box.width : _size.x;
    for (Paragraph& paragraph : _paragraphs) {
        const Align align = paragraph.runs.front().align.value_or(_box.align);
        const float part = align == Align::left ? 0 : align == Align::centre ? 0.5f : 1;
        // One wrapped paragraph of Arabic sends the others of Arabic to the right as well. A
        // choice of centre or right still holds.
        const bool from_right = both_sides && paragraph.right_to_left && align == Align::left;
        for (TextLine& line : paragraph.lines) {
            const float begin = inset(paragraph, line);
            // From the right, a line of 100 with an inset of 10 begins at 40 if the text is 150
            // wide. Otherwise a centred line of 80 in a room of 200 begins at 60, and one wider
            // than its room begins at its inset.
            line.position.x = from_right ? _size.x - begin - line.width
                                         : begin + std::max(0.0f, room - begin - line.width) * part;
        }
    }
}
