/*
 * Keeps a settings file as a list of its lines, so that whatever isn't changed is written back as
 * it was. A change goes into the lines, for reading at once, and into a list of changes, for
 * saving. To save, the file is read again under a lock and the changes are replayed on it, so that
 * what others saved meanwhile survives. Changes that couldn't be written are shared by path among
 * all objects of the program, and a new object applies them after reading.
 */
#include "engine/files/settings.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/files/file_lock.h"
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

// read() needs the path and already runs while the members are initialised, so _path has to stay
// declared before _lines.
Settings::Settings(std::string path) : _path(std::move(path)), _lines(read().value_or(Lines())) {
    for (const Line& change : value_in(_unsaved, place())) make(change, _lines);
}

std::optional<Settings::Lines> Settings::read() const {
    if (!user_data.exists(_path)) return {};
    const std::optional<Bytes> content = user_data.read(_path);
    if (!content || holds_rubbish(*content)) {
        // Moved away, the file is missing for the next read, and a save can write a new one in its
        // place.
        user_data.set_aside(_path, content ? "no text" : "unreadable");
        _damaged.insert(place());
        return {};
    }

    Lines lines;
    std::string section;
    for (std::string_view rest = as_text(*content); !rest.empty();) {
        // Without a line break at the end, find() gives npos, and both minimums stop at the size:
        // the last line is taken whole and the loop ends.
        const size_t end = std::min(rest.find('\n'), rest.size());
        const std::string_view text = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 1, rest.size()));

        const std::string_view line = trimmed(text);
        const bool comment = line.starts_with(';') || line.starts_with('#');
        const bool title = line.starts_with('[') && line.ends_with(']');
        // The title already belongs to its own section, so removing the section takes the title
        // with it.
        if (title) section = line.substr(1, line.size() - 2);
        const size_t equals = comment || title ? line.npos : line.find('=');
        const std::string_view key = equals == line.npos ? "" : trimmed(line.substr(0, equals));
        // The untrimmed text is kept, so that spaces and comments come back unchanged when the
        // file is saved.
        lines.push_back({section, std::string(key), std::string(text)});
    }
    return lines;
}

Json Settings::value(std::string_view section, std::string_view key) const {
    const auto line = std::ranges::find_if(_lines, [&](const Line& line) { return line.is(section, key); });
    if (line == _lines.end()) return {};
    // Cut at the first equals sign, so a value may hold more of them: name="a=b" gives "a=b".
    return parse_json(trimmed(std::string_view(line->text).substr(line->text.find('=') + 1))).value;
}

// ---- Changing ----

void Settings::set(std::string_view section, std::string_view key, const Json& value) {
    change({std::string(section), std::string(key), std::string(key) + "=" + value.to_text()});
}

void Settings::remove_section(std::string_view section) { change({std::string(section), "", ""}); }

void Settings::change(const Line& change) {
    make(change, _lines);
    add(change, _changes);
}

// Applies one change to a list of lines: an empty key deletes all lines of the section, comments
// included; a known key gets new text where it stands; a new key goes to the end of its section,
// which is made if needed.
void Settings::make(const Line& change, Lines& lines) {
    const auto& [section, key, text] = change;
    if (key.empty()) {
        std::erase_if(lines, [&](const Line& line) { return line.section == section; });
        return;
    }
    const auto known = std::ranges::find_if(lines, [&](const Line& line) { return line.is(section, key); });
    if (known != lines.end()) {
        known->text = text;
        return;
    }
    const auto last = std::find_if(lines.rbegin(), lines.rend(), [&](const Line& line) {
        return line.section == section && !trimmed(line.text).empty();
    });
    if (last != lines.rend()) {
        lines.insert(last.base(), change);
        return;
    }
    if (!lines.empty()) lines.push_back({lines.back().section, "", ""});
    lines.push_back({section, "", "[" + section + "]"});
    lines.push_back(change);
}

// It takes the place of those that it makes pointless.
void Settings::add(const Line& change, Changes& changes) {
    std::erase_if(changes, [&](const Line& earlier) {
        return earlier.section == change.section && (change.key.empty() || earlier.key == change.key);
    });
    changes.push_back(change);
}

// ---- Saving ----

bool Settings::save_by(bool (UserData::*write)(std::string_view path, std::string_view content) const) {
    Changes changes = value_in(_unsaved, place());
    // Older changes that failed come first, so that newer ones to the same key replace them.
    for (const Line& change : _changes) add(change, changes);

    const FileLock saving("settings.lock");  // between reading and writing, a second client would lose its changes
    saving.wait_alone();
    // If the file is gone or was just set aside, what this object knows is written instead.
    Lines lines = read().value_or(_lines);
    for (const Line& change : changes) make(change, lines);
    std::string text;
    for (const Line& line : lines) text += line.text + "\n";

    const bool written = (user_data.*write)(_path, text);
    _damaged.erase(place());
    if (written) _unsaved.erase(place());
    else if (!user_data.folder.empty()) _unsaved[place()] = changes;
    _changes.clear();  // a later save would bring them back over newer ones
    return written;
}

Settings::Trouble Settings::trouble() const {
    if (_unsaved.contains(place())) return Trouble::cant_be_saved;
    return _damaged.contains(place()) ? Trouble::was_damaged : Trouble::none;
}
