/*
 * Fills gaps in the content with copies of handmade icons and a body, and with empty models under
 * numbered names.
 */
#include "practice/maker/full_size.h"

#include "engine/text/fill.h"
#include "practice/maker/packed.h"

namespace practice {

namespace {

using std::filesystem::path;

std::vector<path> files_in(const path& folder) {
    if (!is_directory(folder)) return {};
    std::vector<path> files(std::filesystem::directory_iterator(folder), {});
    // A directory lists its files in no fixed order. Sorted, 00011.png comes after 00010.png and
    // so replaces the copy that the latter made for its second grade.
    std::ranges::sort(files);
    return files;
}

// An item's first two grades have the same picture.
void put_icons(const ContentFolder& content, const path& icons) {
    for (const path& icon : files_in(icons)) {
        const int number = std::atoi(icon.stem().c_str());
        // Names that don't start with a number give 0 and are passed over.
        if (!number) continue;
        for (int grade = 0; grade < 2; ++grade)
            content.put(fill_text("Assets/Textures/Items/%05d.png", number + grade), read_needed_file(icon));
    }
}

// A model file in which nothing is.
Bytes empty_model() {
    std::string scene = R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{}]})";
    // A chunk's length has to be a multiple of four, and JSON is filled up with spaces: 57
    // characters become 60.
    scene.resize((scene.size() + 3) / 4 * 4, ' ');
    Bytes file = {'g', 'l', 'T', 'F'};
    add_number(file, u32(2));
    // The whole file's length: 12 bytes of header, 8 that introduce the chunk, and the text, so 80
    // here.
    add_number(file, u32(20 + scene.size()));
    add_number(file, u32(scene.size()));
    std::ranges::copy(std::string_view("JSON"), std::back_inserter(file));
    std::ranges::copy(scene, std::back_inserter(file));
    return file;
}

}  // namespace

void fill_up(const ContentFolder& content, const path& made_by_hand) {
    put_icons(content, made_by_hand / "Assets/Textures/UI/icon/item");
    for (int i = 1; i <= 300; ++i) content.put(fill_text("Assets/Models/Monsters/empty_%03d.glb", i), empty_model());

    const path body = made_by_hand / "Assets/Models/Characters/warrior_m_body.glb";
    if (exists(body)) content.put("Assets/Models/PC/0/body.glb", read_needed_file(body));
}

}  // namespace practice
