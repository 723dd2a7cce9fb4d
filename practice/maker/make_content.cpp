#include "practice/maker/make_content.h"

#include "practice/maker/grounds.h"
#include "practice/maker/land_files.h"
#include "practice/maker/skies.h"
#include "practice/maker/tables.h"
#include "practice/maker/texts.h"

void make_content(const std::filesystem::path& sources, const std::filesystem::path& folder) {
    const std::optional<WorldFile> world = read_world_file(sources / "world.json");
    if (!world) throw Mistake("the world doesn't hold together");
    const ContentFolder content(folder);

    put_texts(content, sources / "texts");
    put_tables(content, *world);

    const Grounds grounds(read_json_file(sources / "land/grounds.json"));
    const Skies skies(read_json_file(sources / "land/skies.json"));
    grounds.put_pictures(content);
    skies.put_presets(content);
    for (const MapKind& map : world->maps)
        put_land(content, map, read_json_file(sources / "land" / (map.name + ".json")), grounds, skies);

    content.add_all_of(sources / "content");  // last: what somebody made by hand counts
}
