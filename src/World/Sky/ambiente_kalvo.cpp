/*
 * Turns a map's record into settings of the Environment, the sun, the fill light and the shader
 * globals. The order in applica matters, as put_sun reads the sun's way and the ambient light that
 * were stored just before. The way of the light on characters lives in the notes of the tree's
 * root: light_from sets its target, and aggiorna_sole moves it there and publishes it. A record
 * without a way leaves both ways as they were.
 */
#include "src/World/Sky/ambiente_kalvo.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/render/light_amounts.h"
#include "engine/text/lower_case.h"
#include "src/Services/asset_io.h"
#include "src/Services/content_table.h"
#include "src/Services/metre.h"
#include "src/World/Objects/object_frame.h"

namespace {

constexpr size_t SKY_BANDS = 16;  // of two colours each
constexpr float STEEPER = 1.5f;   // the sun stands higher than the record says

Vec3 ambient_light = {};

// Three numbers; more are left out.
std::optional<Vec3> three_of(const Json& list) {
    Vec3 three;
    for (int i = 0; i < 3; ++i) {
        const std::optional<double> number = list[size_t(i)].number();
        if (!list.is_list() || !number) return {};
        three[i] = float(*number);
    }
    return three;
}

Color color(Vec3 stored) { return {stored.x, stored.y, stored.z}; }

class Record {
public:
    explicit Record(const Json& record) : _record(record) {}
    const Json& json() const { return _record; }
    Vec3 color_of(std::string_view name, Vec3 otherwise = Vec3(1)) const {
        return three_of(_record[name]).value_or(otherwise);
    }
    Vec3 fog() const { return color_of("nebbia_colore", Vec3(0.6f)); }
    Vec3 ambient() const { return color_of("luce_pers_ambiente", Vec3(0.4f)); }
    std::optional<Vec3> light_way() const { return three_of(_record["luce_direzione"]); }

private:
    const Json& _record;
};

// ---- The light on characters follows that of the map slowly ----

struct CharacterLight {
    bool fixed = false;
    Vec3 now = {};  // as the record has it, but for the height
    Vec3 target = {};

    // The height is kept STEEPER times too large, and this takes it back: a record's -0.6 is kept
    // as -0.9 and shines as -0.6. So characters get the record's own slope, while kalvo_luce_dir
    // is steeper.
    static Vec3 way(Vec3 light) { return unit(to_scene({light.x, light.y, light.z / STEEPER})); }
    void publish() const {
        if (const Vec3 seen = way(now); seen != Vec3(0)) shader_globals["kalvo_luce_dir_pg"] = seen;
    }
};
CharacterLight& character_light() { return tree().root().notes.get_or_add<CharacterLight>(); }

void light_from(Vec3 way) {
    AmbienteKalvo::direzione_sole = unit(to_scene({way.x, way.y, way.z * STEEPER}));
    shader_globals["kalvo_luce_dir"] = AmbienteKalvo::direzione_sole;
    CharacterLight& light = character_light();
    light.target = {way.x, way.y, way.z * STEEPER};
    // The first way holds at once; later ones only set the target.
    if (std::exchange(light.fixed, true)) return;
    light.now = light.target;
    light.publish();
}

// ---- Sky ----

struct SkyLevels {
    Json of_files;  // the lists of levels, by the name of the record's source
};

// How many of the bands lie below the horizon.
size_t lower_bands(const Json& record, size_t bands) {
    const auto read = [] { return SkyLevels{AssetIO::read_json("Assets/Data/cielo_livelli.json")}; };
    const Json known = content_table<SkyLevels>(read).of_files[lower_case(record.get("msenv", ""))];
    // The clamp keeps `bands - lower` in put_gradient from wrapping, as both are unsigned.
    return size_t(std::clamp(known[size_t(1)].as(1), 0, int(bands)));
}

// True if each face but the bottom could be loaded. Otherwise FACES stays off, and put_sky tries
// the gradient instead.
bool put_faces(ShaderMaterial& sky, const Json& faces, const std::string& folder) {
    constexpr TextureLook FACE = {.srgb = true, .mipmaps = true};
    bool complete = true;
    for (const std::string side : {"front", "back", "left", "right", "top", "bottom"}) {
        const std::string file = faces.get(side, "");
        Image image = file.empty() ? Image() : AssetIO::load_image(folder + "/" + file);
        if (image.empty()) complete = complete && side == "bottom";
        else sky.parameters["faccia_" + side] = std::make_shared<MaterialTexture>(std::move(image), FACE);
    }
    if (complete) sky.switches.push_back("FACES");
    return complete;
}

bool put_gradient(ShaderMaterial& sky, Fog& fog, const Json& record) {
    const Json rows = record["sky_gradiente"];
    // Two rows make a band: nine rows give four bands, and the ninth row is left out.
    const size_t bands = std::min(SKY_BANDS, rows.size() / 2);
    if (bands == 0) return false;
    std::vector<Vec4> colors(2 * SKY_BANDS);
    for (size_t i = 0; i < 2 * bands; ++i)
        colors[i] = Vec4(light_seen_as(color(three_of(rows[i]).value_or(Vec3(0)))), 1);
    const size_t lower = lower_bands(record, bands);
    // With 5 bands, 1 of them below, this is colors[3]. If all lie below, the index would wrap, so
    // fog.above stays as put_air left it.
    if (bands > lower) fog.above = seen_color(colors[bands - lower - 1]);
    sky.parameters["gradiente_attivo"] = 1;
    sky.parameters["colori"] = colors;
    sky.parameters["fasce_su"] = int(bands - lower);
    sky.parameters["fasce_giu"] = int(lower);
    return true;
}

void put_sky(Environment& around, const Record& record, const std::string& folder) {
    const auto sky = make_material(shader_material{.shader = "sky_kalvo"});
    const std::optional<Vec3> scale = three_of(record.json()["sky_scala"]);
    // The record's third number is the height, which is y in the scene. Measured by x, the default
    // becomes (1, 1, 2); the lower limit of 1 keeps a zero scale from dividing.
    const Vec3 half_axes = scale ? Vec3(scale->x, scale->z, scale->y) : Vec3(1500, 1500, 3000);
    sky->parameters["semiassi"] = half_axes / std::max(half_axes.x, 1.0f);
    sky->parameters["cloud_density"] = 1.0f;
    around.background = color(record.fog());
    around.sky_energy = 1;
    around.sky = {};
    if (put_faces(*sky, record.json()["sky_facce"], folder) || put_gradient(*sky, around.fog, record.json())) {
        around.sky = sky;
        around.shows_sky = true;
    }
}

// ---- Air and lights ----

void put_air(Environment& around, const Record& record) {
    around.finish = {};
    around.fog = {
        .on = record.json().get("nebbia_attiva", true),
        .color = color(record.fog()),
        .begin = record.json().get("nebbia_vicino", 5000.0f) / METRE,
        .end = record.json().get("nebbia_lontano", 25000.0f) / METRE,
    };
    around.ambient = color(record.ambient());
    around.ambient_energy = 1;
    around.ambient_from_sky = 0;
}

void put_sun(DirectionalLight& sun, const Record& record) {
    sun.color = color(record.color_of("luce_pers_diffusa"));
    // The brighter the light from everywhere, the weaker the sun: a mean of 0.4 leaves 0.6, and
    // 0.8 stops at 0.3.
    sun.energy = glm::clamp(1 - (ambient_light.x + ambient_light.y + ambient_light.z) / 3, 0.3f, 1.0f);
    sun.shadow = {.on = true, .cascades = 2, .distance = 60, .splits = {0.27f, 1, 1}};
    const Vec3 way = AmbienteKalvo::direzione_sole;
    // The record has to be asked, too: direzione_sole may still hold the way of an earlier one.
    if (!record.light_way() || way == Vec3(0)) return;
    // A light that falls almost straight down is nearly parallel to UP, which then can't fix its
    // roll, so another axis does.
    sun.rotation = facing(way, std::abs(way.y) < 0.99f ? UP : Vec3(0, 0, -1));
}

}  // namespace

void AmbienteKalvo::applica(
    Environment* around, DirectionalLight* sun, DirectionalLight* fill, const Json& json, const std::string& folder
) {
    // Without an Environment or with an empty record only the flag changes: lights and shader
    // globals keep their values.
    ambiente_kalvo = around && json.size() > 0;
    if (!ambiente_kalvo) return;
    const Record record(json);
    // It replaces the whole fog, so it comes before put_gradient sets fog.above.
    put_air(*around, record);
    put_sky(*around, record, folder);

    const Vec3 material = record.color_of("materiale_ambiente");
    shader_globals["kalvo_luce_ambiente"] = record.ambient();
    shader_globals["kalvo_luce_diffusa"] = record.color_of("luce_pers_diffusa");
    shader_globals["kalvo_materiale_ambiente"] = material;
    shader_globals["kalvo_oggetti_diffusa"] = record.color_of("luce_sfondo_diffusa") *
                                              record.color_of("materiale_diffusa");
    if (const std::optional<Vec3> way = record.light_way()) light_from(*way);

    ambient_light = light_sent_as(color(record.ambient()));
    if (sun) put_sun(*sun, record);
    if (fill) fill->visible = false;

    const Vec3 glow = record.color_of("materiale_emissiva", Vec3(0));
    // What shines by itself is added and may exceed white: 0.8 * 0.5 + 0.7 is 1.1 and becomes 1.
    const Vec3 scenery = glm::clamp(material * record.color_of("luce_sfondo_ambiente") + glow, 0.0f, 1.0f);
    imposta_colore_sfondo(light_sent_as(color(scenery)));
}

void AmbienteKalvo::aggiorna_sole(double delta) {
    CharacterLight& light = character_light();
    if (!light.fixed || light.now == light.target) return;
    // Steps are meant for 60 frames a second: a delta of 1/30 counts as two, so x and y move by up
    // to 0.05 and the height by 0.75. After a long pause it is ten at most.
    const float frames = std::clamp(float(delta) * 60, 0.0f, 10.0f);
    const Vec3 steps = Vec3(0.025f, 0.025f, 0.375f) * frames;
    for (int axis = 0; axis < 3; ++axis) {
        float& value = light.now[axis];
        if (std::abs(value) > 2) value = 0;
        const float way = light.target[axis] - value;
        if (std::abs(way) > 0.001f) value += std::clamp(way, -steps[axis], steps[axis]);
        // Lands exactly on the target, so that the comparison at the top can end the updates.
        if (std::abs(light.target[axis] - value) <= 0.001f) value = light.target[axis];
    }
    light.publish();
}

Vec3 AmbienteKalvo::sole_pg() { return CharacterLight::way(character_light().now); }
Vec3 AmbienteKalvo::sole_meta() { return CharacterLight::way(character_light().target); }
Vec3 AmbienteKalvo::colore_ambiente_vec() { return ambient_light; }
