/*
 * Writes the maker's output below one root folder and reads its input, turning each failure it
 * checks for into a Mistake that names the file.
 */
#include "practice/maker/content_folder.h"

#include <fstream>

#include "engine/files/read_file.h"
#include "engine/text/fill.h"

namespace practice {

void ContentFolder::put(const std::string& path, BytesView content) const {
    const std::filesystem::path file = _path / path;
    std::filesystem::create_directories(file.parent_path());
    std::ofstream out(file, std::ios::binary);
    out.write(reinterpret_cast<const char*>(content.data()), static_cast<std::streamsize>(content.size()));
    out.close();
    // Closing comes before the test because it flushes what is still buffered: a disk that fills
    // up only then still counts as a failure, and so does a file that never opened.
    if (!out) throw Mistake("can't write " + file.string());
}

void ContentFolder::add_all_of(const std::filesystem::path& folder) const {
    using std::filesystem::copy_options;
    std::filesystem::copy(folder, _path, copy_options::recursive | copy_options::overwrite_existing);
}

Bytes read_needed_file(const std::filesystem::path& path) {
    std::optional<Bytes> content = read_file(path);
    if (!content) throw Mistake("can't read " + path.string());
    return std::move(*content);
}

Json read_json_file(const std::filesystem::path& path) {
    const ParsedJson parsed = parse_json(as_text(read_needed_file(path)));
    // The row goes right after the path, as in "effects.json:12: ...", followed by the parser's
    // own words.
    if (!parsed.error.empty()) throw Mistake(fill_text("%s:%d: %s", path.string(), parsed.row, parsed.error));
    return parsed.value;
}

}  // namespace practice
