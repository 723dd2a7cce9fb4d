/*
 * Turns a folder with terreno.json into ground that can be walked on and seen. carica_dati checks
 * and reads the files into a TerrainData; crea_nodo makes of it a static body with the heights as
 * its shape, one material, and blocks of cells gathered in groups. put_textures fills the material
 * from the layers that the json lists. It has to run before looks_of, which copies the switches
 * for the blocks' other looks. Maps with heights alone stop before both and get no blocks.
 */
#include "src/World/Ground/terreno_kalvo.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "engine/data/byte_reader.h"
#include "engine/platform/platform.h"
#include "engine/render/light_amounts.h"
#include "engine/scene/view3d.h"
#include "engine/text/lower_case.h"
#include "src/Services/asset_io.h"
#include "src/Services/metre.h"
#include "src/World/Ground/fine_tiles.h"
#include "src/World/Ground/ground_from_afar.h"
#include "src/World/Ground/mountain_strokes.h"
#include "src/World/Ground/terrain_block.h"
#include "src/World/Sky/ambiente_kalvo.h"

namespace {

// In lower case, since solo_altezze lowers the name it is asked about and then compares letter for
// letter: an entry with a capital would not be found.
constexpr std::string_view MAPPE_SOLO_ALTEZZE[] = {
    "kalvo2_map_spiderdungeon",
    "kalvo2_map_monkeydungeon",
    "kalvo2_map_monkeydungeon_02",
    "kalvo2_map_monkeydungeon_03",
    "kalvo2_map_deviltower1",
};

constexpr TextureLook NUMBERS = {.mipmaps = true, .repeats = true};  // such as directions: no colours
constexpr TextureLook FROM_AFAR = {.srgb = true, .mipmaps = true};
// Its texels are numbers of layers, which must not be blended: halfway between 1 and 3 lies 2,
// which is another layer.
constexpr TextureLook TILES = {.smooth = false};

// Of all layers, what they say under that name.
std::vector<std::string> ids_of(const Json& layers, std::string_view name) {
    std::vector<std::string> ids;
    for (const Json& layer : layers.items()) ids.push_back(layer.get(name, ""));
    return ids;
}

// Square pictures one below the other, in one file of the map's own folder.
std::vector<Image> pictures_of_strip(const std::string& path) {
    const Image strip = AssetIO::load_image(path);
    // The test for an empty picture comes first, as the remainder must not divide by a width of 0.
    // A strip 256 wide and 1024 high gives four layers; one 1000 high is no whole number of
    // squares and gives none.
    if (strip.empty() || strip.height % strip.width) return {};
    std::vector<Image> layers;
    for (int top = 0; top < strip.height; top += strip.width)
        layers.push_back(strip.part(0, top, strip.width, strip.width));
    return layers;
}

// Of the library Assets/Terrain/_tex/; none if one is missing.
std::vector<Image> pictures_of_library(const std::vector<std::string>& ids) {
    std::vector<std::string> paths;
    for (const std::string& id : ids) paths.push_back("Assets/Terrain/_tex/" + id + ".png");
    std::vector<Image> images = AssetIO::load_images(paths);
    const auto missing = std::ranges::find_if(images, &Image::empty);
    if (missing == images.end()) return images;
    // One gap drops the whole set: a layer is known by its place in the array, so leaving out a
    // picture would shift those that follow.
    log_warning("[TerrenoKalvo] texture di libreria mancante: %s", ids[size_t(missing - images.begin())]);
    return {};
}

std::shared_ptr<MaterialTexture> array_of(const std::vector<Image>& pictures, const TextureLook& look) {
    if (pictures.empty()) return nullptr;
    try {
        return std::make_shared<MaterialTexture>(pictures, look);
    } catch (const std::invalid_argument&) {  // of different sizes
        log_warning("[TerrenoKalvo] array di %d texture non creato", pictures.size());
        return nullptr;
    }
}

constexpr float WET = 0.6f;  // ground that shines more mirrors sky and lamps

// Has 32 entries however many layers there are: unused ones stay 0, and layers past the 32nd are
// dropped. A layer that names no value gets 0.5, which is below WET.
std::vector<float> shine_of(const Json& layers) {
    std::vector<float> shine(32, 0.0f);
    for (size_t i = 0; i < std::min(shine.size(), layers.size()); ++i) shine[i] = layers[i].get("speculare", 0.5f);
    return shine;
}

// Lawns are calm, and yet their blades reach over a border: they have a higher "rilievo".
std::vector<Vec4> means_of(const Json& layers, const std::vector<Color>& means) {
    std::vector<Vec4> all(32, Vec4(0));
    for (size_t i = 0; i < std::min(all.size(), means.size()); ++i)
        all[i] = Vec4(light_seen_as(means[i]), layers[i].get("rilievo", 1.0f));
    return all;
}

// The colour of each zone of a mountain: see ground_from_afar.h.
std::vector<Vec4> zones_of(const Json& layers, const std::vector<Color>& means) {
    // Zones count from 1 in the json, so a "quota" of 3 fills zones[2]; 0 or a missing value fills
    // nothing. Where layers share a zone, the last one wins. A w of 1 marks a filled zone, which
    // put_textures looks for before it asks for strokes.
    std::vector<Vec4> zones(GROUND_ZONES, Vec4(0));
    for (size_t i = 0; i < means.size(); ++i)
        if (const int zone = layers[i].get("quota", 0); zone > 0 && zone <= GROUND_ZONES)
            zones[size_t(zone - 1)] = Vec4(light_seen_as(means[i]), 1);
    return zones;
}

// All maps whose mountains are as far away have the same picture.
struct Strokes {
    std::shared_ptr<MaterialTexture> from_near, from_afar;
};
std::shared_ptr<MaterialTexture> strokes_for(const TerrainData& data) {
    constexpr float SMALL = 600;  // metres: there mountains are never far away
    const bool near = std::max(data.width, data.depth) < SMALL;
    // Kept in the notes of the tree's root, so that a later map finds the picture already made.
    // The longer side decides: a ground of 500 by 700 metres gets the one from afar.
    Strokes& known = tree().root().notes.get_or_add<Strokes>();
    std::shared_ptr<MaterialTexture>& picture = near ? known.from_near : known.from_afar;
    if (!picture) picture = std::make_shared<MaterialTexture>(mountain_strokes::picture(near), NUMBERS);
    return picture;
}

void put_textures(ShaderMaterial& material, const TerrainData& data) {
    const Json layers = data.meta["layer"];
    // The first layer decides for all: if it names a "tex", colours and normals both come from the
    // library, otherwise both come from strips in the map's folder.
    const bool in_library = !layers[size_t(0)].get("tex", "").empty();
    const auto pictures = [&](std::string_view id, const std::string& strip) {
        return in_library ? pictures_of_library(ids_of(layers, id)) : pictures_of_strip(data.terrain_folder + strip);
    };
    const std::vector<Image> colored = pictures("tex", "/layer.png");
    const auto colors = array_of(colored, MaterialTexture::PICTURE);
    const auto normals = array_of(pictures("nm", "/normal.png"), NUMBERS);

    ShaderValues& parameters = material.parameters;
    if (colors) {
        parameters["layer_tex"] = colors;
        std::vector<Color> means;
        std::ranges::transform(colored, std::back_inserter(means), mean_color);
        parameters["from_afar"] = std::make_shared<MaterialTexture>(ground_from_afar(data, means), FROM_AFAR);
        const std::vector<Vec4> zones = zones_of(layers, means);
        const bool mountains = std::ranges::any_of(zones, [](const Vec4& zone) { return zone.w > 0; });
        if (mountains && !main_view.plain) {  // there the processor has no time for it
            parameters["strokes"] = strokes_for(data);
            parameters["strokes_size"] = Vec2(mountain_strokes::WIDE, mountain_strokes::TALLEST);
        }
        parameters["medie"] = means_of(layers, means);
        parameters["fasce"] = zones;
        parameters["tiles"] = Vec2(data.tile_img.width, data.tile_img.height);
        material.switches.push_back("LAYERS");
    } else {
        log_warning("[TerrenoKalvo] texture dei layer non disponibili per %s", data.terrain_folder);
    }
    if (normals) {
        parameters["normal_tex"] = normals;
        parameters["potenza_luce"] = data.meta.get("potenza_luce", 13.0f);
        parameters["neve"] = data.meta.get("mappa", "") == "map_n_snowm_01" ? 1.0f : 0.0f;
        const std::vector<float> shine = shine_of(layers);
        // A highest shine of exactly 0.6 is not wet yet. One layer above it is enough to switch
        // WET on for the whole ground, which then gets no FLAT form.
        if (std::ranges::max(shine) > WET) material.switches.push_back("WET");  // and would be dull when simple
        else material.when_simple = {"FLAT"};
        parameters["mirrors_from"] = WET;
        parameters["speculare"] = shine;
        material.switches.push_back("NORMALS");
    } else {
        parameters["potenza_luce"] = 100.0f;
        parameters["taratura"] = 1.0f;
    }
}

// Alike, and their parameters change together.
GroundLooks looks_of(const std::shared_ptr<ShaderMaterial>& whole) {
    // Switches and when_simple are copied as they stand now, so a switch added to whole later does
    // not reach these looks.
    const auto with = [&](std::initializer_list<std::string> own) {
        const auto look = make_material(shader_material{
            .shader = whole->shader,
            .switches = whole->switches,
            .when_simple = whole->when_simple,
            .others_from = whole,
        });
        look->switches.insert(look->switches.end(), own);
        return look;
    };
    return {
        .whole = whole,
        .even = with({"EVEN"}),
        .near = with({"NEAR"}),
        .near_and_even = with({"NEAR", "EVEN"}),
        .afar = with({"AFAR", "EVEN"}),
    };
}

}  // namespace

// ---- Reading ----

bool TerrenoKalvo::disponibile(const std::string& folder) { return AssetIO::exists(folder + "/terreno.json"); }

bool TerrenoKalvo::solo_altezze(const std::string& source_name) {
    const std::string name = lower_case(source_name);
    return std::ranges::find(MAPPE_SOLO_ALTEZZE, name) != std::end(MAPPE_SOLO_ALTEZZE);
}

// Whatever is found wrong here, the result is a default record: formato 1 and no heights, for
// which height_at gives 0. Callers tell success by formato 2.
TerrainData TerrenoKalvo::carica_dati(const std::string& folder) {
    const Json meta = AssetIO::read_json(folder + "/terreno.json");
    if (!meta.is_object()) return {};
    const auto size_of = [&](std::string_view name) {
        return glm::ivec2(meta[name][size_t(0)].as(0), meta[name][size_t(1)].as(0));
    };
    const glm::ivec2 points = size_of("punti"), tiles = size_of("tile");
    const Bytes heights = AssetIO::read_bytes(folder + "/altezze.bin");
    Bytes tile_bytes = AssetIO::read_bytes(folder + "/tile.bin");
    // The file must have exactly the size that the json promises: 513 by 513 points of two bytes
    // make 526338. Both sides are tested first, as the casts would turn a negative one into a huge
    // number.
    const auto fits = [](glm::ivec2 size, size_t each, const Bytes& file) {
        return size.x > 0 && size.y > 0 && u64(size.x) * u64(size.y) * each == file.size();
    };
    TerrainData data = {.formato = 2, .terrain_folder = folder, .meta = meta};
    // cell() reads the json through data, so data is made before this test. A single row or a cell
    // of 0 would make width or depth 0, by which height_at divides.
    const bool is_wide = points.x > 1 && points.y > 1 && data.cell() > 0;  // one row of points is no ground
    if (!is_wide || !fits(points, sizeof(u16), heights) || !fits(tiles, 1, tile_bytes)) {
        log_warning("[TerrenoKalvo] dati incompleti in %s", folder);
        return {};
    }

    data.heightmap_img = Image(points.x, points.y, Pixels::one_float);
    const float unit = meta.get("height_scale", 0.5f) / METRE;
    const std::vector<u16> stored = ByteReader(heights).list<u16>(heights.size() / sizeof(u16));
    std::ranges::transform(stored, data.heightmap_img.numbers().begin(), [unit](u16 height) { return height * unit; });
    const auto [lowest, highest] = std::ranges::minmax(stored);
    data.alt_min = lowest * unit;
    data.alt_max = highest * unit;
    data.width = float(points.x - 1) * data.cell();
    data.depth = float(points.y - 1) * data.cell();
    data.tile_img = Image(tiles.x, tiles.y, Pixels::one8);
    data.tile_img.bytes = std::move(tile_bytes);
    return data;
}

// ---- The body ----

std::unique_ptr<TerrainBody> TerrenoKalvo::crea_nodo(
    std::shared_ptr<const TerrainData> data, float base_x, float base_z
) {
    const Image& heights = data->heightmap_img;
    const std::span<const f32> points = heights.numbers();
    // The shape takes the points without alt_scale and alt_offset. That fits records of
    // carica_dati, which stores metres and leaves those two at 1 and 0.
    auto body = std::make_unique<TerrainBody>(static_body{
        .name = "Terreno",
        .position = {base_x, 0, base_z},
        .shape = HeightField{heights.width, heights.height, data->cell(), {points.begin(), points.end()}},
    });

    const bool flat = platform.mobile || platform.has_argument("--terreno-piatto");
    body->materiale = make_material(shader_material{
        .shader = flat ? "terreno_kalvo_piatto" : "terreno_kalvo",
        .throws_its_shape = true,
    });
    constexpr int LARGEST = 4096;
    // The 1 keeps an empty tile picture from dividing by 0. parts is how often the longer side
    // goes into LARGEST, held between 1 and 4: 1024 gives 4, 1500 gives 2, and 5000 gives 0, which
    // is raised to 1.
    const int longer = std::max({1, data->tile_img.width, data->tile_img.height});
    const int parts = flat || main_view.plain ? std::clamp(LARGEST / longer, 1, 4) : 1;
    const auto tiles = std::make_shared<const Image>(
        parts > 1 ? fine_tiles(data->tile_img, parts) : marked_tiles(data->tile_img)
    );
    body->materiale->parameters["tile_map"] = std::make_shared<MaterialTexture>(*tiles, TILES);
    body->materiale->parameters["parti"] = float(parts);
    body->materiale->parameters["ambiente"] = AmbienteKalvo::colore_ambiente_vec();
    body->materiale->parameters["afar"] = Vec2(TerrainBlock::AFAR_BEGINS, TerrainBlock::AFAR_ENDS);
    body->materiale->parameters["steep_below"] = TerrainBlock::STEEP;
    body->solo_altezze = solo_altezze(data->meta.get("mappa", ""));
    if (body->solo_altezze) return body;

    put_textures(*body->materiale, *data);
    const GroundLooks looks = looks_of(body->materiale);
    std::map<std::pair<int, int>, std::vector<TerrainBlock*>> groups;
    // There is one cell less than points each way: 513 points make 512 cells, and so 16 blocks in
    // a row. The loops stop before the last point, at which no cell begins.
    for (int z = 0; z < heights.height - 1; z += TerrainBlock::CELLS)
        for (int x = 0; x < heights.width - 1; x += TerrainBlock::CELLS) {
            TerrainBlock& block = body->add(terrain_block{
                .name = fill_text("Blocco_%d_%d", x / TerrainBlock::CELLS, z / TerrainBlock::CELLS),
                .ground = data,
                .first = {x, z},
                .tiles = tiles,
                .looks = looks,
            });
            // Whole division puts blocks at x 0, 32, 64 and 96 into one group, and 128 begins the
            // next. So up to 16 blocks share a group, which gets plain pointers to them.
            groups[{x / TerrainGroup::CELLS, z / TerrainGroup::CELLS}].push_back(&block);
        }
    for (auto& [_, blocks] : groups) body->add<TerrainGroup>(std::move(blocks));
    return body;
}
