/*
 * Turns markup into runs of text in one pass. read() passes the text before the next bracket to
 * write(), then read_tag() takes a tag or, if it is none, the bracket alone as text. Tags only
 * change the list `_open` and set `_new_looks`; the next write() starts a new run and applies the
 * open tags to it in the order they were opened, so a later [color] wins over an earlier one.
 */
#include "engine/text/markup.h"

#include <algorithm>
#include <charconv>
#include <utility>

#include "engine/core/numbers.h"

namespace {

struct Tag {
    std::string_view name;
    std::string_view value;
};

std::optional<Color> color_of(std::string_view text) {
    u32 rgb = 0;
    if (text.size() != 7 || text[0] != '#') return {};
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + 7, rgb, 16);
    // from_chars() stops at the first sign that is no hex digit, so "#12x456" is caught by where
    // it ended.
    if (error != std::errc() || end != text.data() + 7) return {};
    return Color{float(rgb >> 16) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255};
}

// False: there is no such tag.
bool apply(const Tag& tag, TextRun& run) {
    if (tag.name == "b" && tag.value.empty()) return run.bold = true;
    if (tag.name == "s" && tag.value.empty()) return run.struck = true;
    if (tag.name == "center" && tag.value.empty()) return run.align = Align::centre, true;
    if (tag.name == "url" && !tag.value.empty()) return run.link = tag.value, true;
    if (tag.name == "color") return (run.color = color_of(tag.value)).has_value();
    return false;
}

class Reader {
public:
    TextRuns read(std::string_view markup) {
        while (!markup.empty()) {
            const size_t bracket = std::min(markup.find('['), markup.size());
            write(markup.substr(0, bracket));
            markup.remove_prefix(bracket);
            markup.remove_prefix(read_tag(markup));
        }
        return std::move(_runs);
    }

private:
    // Answers how much of the text it was.
    size_t read_tag(std::string_view markup) {
        const size_t end = markup.find(']');
        if (end == markup.npos || !follow(markup.substr(1, end - 1))) {
            // Only the bracket becomes text, so that in "[x [b]" the [b] behind it is still found.
            write(markup.substr(0, 1));
            return std::min<size_t>(markup.size(), 1);
        }
        return end + 1;
    }

    bool follow(std::string_view inside) {
        if (inside.starts_with('/')) return close(inside.substr(1));
        const size_t equals = std::min(inside.find('='), inside.size());
        const Tag tag = {inside.substr(0, equals), inside.substr(std::min(equals + 1, inside.size()))};
        // The tag is tried on a run that is thrown away, just to learn whether it is valid.
        TextRun run;
        if (!apply(tag, run)) return false;
        _open.push_back(tag);
        return _new_looks = true;
    }

    // Tags may close in any order, and once too often: the server's texts do that.
    bool close(std::string_view name) {
        constexpr std::string_view KNOWN[] = {"b", "s", "center", "url", "color"};
        const auto opened = std::find_if(_open.rbegin(), _open.rend(), [&](const Tag& tag) {
            return tag.name == name;
        });
        // base() of a reverse iterator points one element further on, hence the next().
        if (opened != _open.rend()) _open.erase(std::next(opened).base());
        _new_looks = true;
        return std::ranges::find(KNOWN, name) != std::end(KNOWN);
    }

    void write(std::string_view text) {
        if (text.empty()) return;
        // A run begins with its first text, so "[b][/b]" leaves no empty one.
        if (std::exchange(_new_looks, false)) {
            TextRun& run = _runs.emplace_back();
            for (const Tag& tag : _open) apply(tag, run);
        }
        _runs.back().text += text;
    }

    TextRuns _runs;
    std::vector<Tag> _open;
    // True at first, so that `_runs` has an element before write() calls back().
    bool _new_looks = true;
};

}  // namespace

TextRuns from_markup(std::string_view markup) { return Reader().read(markup); }
