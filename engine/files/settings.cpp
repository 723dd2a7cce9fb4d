#include "engine/files/settings.h"

#include <algorithm>

#include "engine/files/user_data.h"

namespace {

std::string_view trimmed(std::string_view text) {
    constexpr std::string_view BLANKS = " \t\r";
    const size_t first = text.find_first_not_of(BLANKS);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(BLANKS) + 1 - first);
}

// A disk that failed leaves zeros or pieces of other files, and no text holds such bytes.
bool holds_rubbish(BytesView content) {
    return std::ranges::any_of(content, [](u8 byte) {
        return byte < ' ' && byte != '\n' && byte != '\r' && byte != '\t';
    });
}

}  // namespace

Settings::Settings(std::string path) : _path(std::move(path)) {
    if (const auto unsaved = _unsaved.find(place()); unsaved != _unsaved.end()) {
        _lines = unsaved->second;
        return;
    }
    if (!user_data.exists(_path)) return;
    const std::optional<Bytes> content = user_data.read(_path);
    if (!content || holds_rubbish(*content)) {
        user_data.set_aside(_path, content ? "no text" : "unreadable");
        _damaged.insert(place());
        return;
    }

    std::string section;
    for (std::string_view rest = as_text(*content); !rest.empty();) {
        const size_t end = std::min(rest.find('\n'), rest.size());
        const std::string_view text = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 1, rest.size()));

        const std::string_view line = trimmed(text);
        const bool comment = line.starts_with(';') || line.starts_with('#');
        const bool title = line.starts_with('[') && line.ends_with(']');
        if (title) section = line.substr(1, line.size() - 2);
        const size_t equals = comment || title ? line.npos : line.find('=');
        const std::string_view key = equals == line.npos ? "" : trimmed(line.substr(0, equals));
        _lines.push_back({section, std::string(key), std::string(text)});
    }
}

Json Settings::value(std::string_view section, std::string_view key) const {
    const auto line = std::ranges::find_if(_lines, [&](const Line& line) { return line.is(section, key); });
    if (line == _lines.end()) return {};
    return parse_json(trimmed(std::string_view(line->text).substr(line->text.find('=') + 1))).value;
}

void Settings::set(std::string_view section, std::string_view key, const Json& value) {
    const std::string text = std::string(key) + "=" + value.to_text();
    const auto known = std::ranges::find_if(_lines, [&](const Line& line) { return line.is(section, key); });
    if (known != _lines.end()) {
        known->text = text;
        return;
    }
    const auto last = std::find_if(_lines.rbegin(), _lines.rend(), [&](const Line& line) {
        return line.section == section && !trimmed(line.text).empty();
    });
    const Line line = {std::string(section), std::string(key), text};
    if (last != _lines.rend()) {
        _lines.insert(last.base(), line);
        return;
    }
    if (!_lines.empty()) _lines.push_back({_lines.back().section, "", ""});
    _lines.push_back({line.section, "", "[" + line.section + "]"});
    _lines.push_back(line);
}

void Settings::remove_section(std::string_view section) {
    std::erase_if(_lines, [&](const Line& line) { return line.section == section; });
}

std::string Settings::text() const {
    std::string all;
    for (const Line& line : _lines) all += line.text + "\n";
    return all;
}

bool Settings::note(bool written) const {
    _damaged.erase(place());
    if (written) _unsaved.erase(place());
    else if (!user_data.folder.empty()) _unsaved[place()] = _lines;
    return written;
}

Settings::Trouble Settings::trouble() const {
    if (_unsaved.contains(place())) return Trouble::cant_be_saved;
    return _damaged.contains(place()) ? Trouble::was_damaged : Trouble::none;
}
