/*
 * Sets sky, lights, fog, rain and the camera's range, from the map's own record or from a preset's
 * folder. Both ways meet in _imposta_ambiente, where an empty record stands for open air.
 * _applica_ambiente_kalvo has to come first, because scegli_ambiente does nothing until it has a
 * ground to fall back on. The chosen number is saved by character and applied again on later maps.
 */
#include "src/Client/Entry/ambient_presets.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <functional>

#include "engine/files/user_data.h"
#include "engine/scene/camera.h"
#include "src/Services/asset_io.h"
#include "src/Services/metre.h"
#include "src/World/Ground/regole_mappe.h"
#include "src/World/Ground/terreno_kalvo.h"
#include "src/World/Sky/ambiente_kalvo.h"
#include "src/World/Sky/meteo_kalvo.h"
#include "src/World/Sky/open_air.h"

namespace {

struct Option {
    std::string_view folder = {};  // below Assets/Ambienti/; empty: the map's own air
    int rain = 0;
};
// Its entry is as empty as that of 1, so a saved 13 isn't brought back on a new map: the map's own
// air is already set by then.
constexpr int CLEAR = 13;
constexpr std::array<Option, 17> OPTIONS = {{
    {},  // they count from 1
    {},
    {"environment_01"},
    {"environment_02"},
    {"environment_03"},
    {"environment_04"},
    {"environment_05"},
    {"environment_06"},
    {"environment_07"},
    {"environment_08"},
    {"environment_09"},
    {"environment_10"},
    {"environment_11"},
    {},
    {"moonlight04", 1},
    {"moonlight04", 2},
    {"storm", 3},
}};

struct MapFog {
    std::string_view part;  // of the map's name
    float density;          // a metre
    Color color;
};
// The first part found in the name counts. The empty one fits every name and has to stay last, or
// those below it would never be reached.
constexpr MapFog MAP_FOG_SETTINGS[] = {
    {"deviltower", 0.003f, {0.15f, 0.1f, 0.08f}},
    {"monkey_dungeon", 0.002f, {0.2f, 0.18f, 0.12f}},
    {"spiderdungeon", 0.004f, {0.1f, 0.08f, 0.06f}},
    {"skipia_dungeon", 0.003f, {0.12f, 0.1f, 0.15f}},
    {"dawnmist", 0.005f, {0.25f, 0.15f, 0.1f}},
    {"desert", 0.0008f, {0.85f, 0.78f, 0.65f}},
    {"milgyo", 0.001f, {0.45f, 0.55f, 0.4f}},
    {"trent", 0.0012f, {0.4f, 0.5f, 0.38f}},
    {"flame", 0.002f, {0.5f, 0.25f, 0.15f}},
    {"", 0.0003f, {0.7f, 0.78f, 0.88f}},
};

Json own_air_of(const TerrainData& ground) {
    const Json own = ground.meta["ambiente"];
    if (!own.is_object()) return Json::object();
    Json air = Json::object();
    for (const auto& [name, value] : own.entries()) air.set(name, value);
    // Added to the new object, not to the ground's record. It also keeps the result from being
    // empty, which _imposta_ambiente would take for open air.
    air.set("msenv", ground.meta.get("ambiente_file", ""));
    return air;
}

// Names that differ keep different files.
std::string as_file_name(const std::string& name) {
    constexpr std::string_view FORBIDDEN = "\\/:*?\"<>|";
    std::string file = name;
    // The cast matters where char is signed: the bytes of accented letters would be negative
    // there, count as less than a space and be replaced.
    std::ranges::replace_if(
        file,
        [=](char c) { return u8(c) < ' ' || FORBIDDEN.find(c) != FORBIDDEN.npos; },
        '_'
    );
    // "A:B" becomes "A_B_" and eight hexadecimal digits of its hash, while "A_B" stays as it is.
    return file == name ? file : fill_text("%s_%08x", file, u32(std::hash<std::string>()(name)));
}

}  // namespace

void AmbientPresets::_applica_ambiente_kalvo(std::shared_ptr<const TerrainData> ground) {
    if (!world) return;
    _td_ambiente = std::move(ground);
    _imposta_ambiente(own_air_of(*_td_ambiente), _td_ambiente->terrain_folder);
    const int saved = ambiente_salvato();
    const bool wanted = saved > 1 && saved != CLEAR && RegoleMappe::carica_ambiente_salvato(_maps.nome_client);
    // The ground isn't built yet, so the choice waits until "Terreno" can be there to take its
    // light. It has just been read from the file and needn't be saved again.
    if (wanted) at_frame_end([this, saved] { scegli_ambiente(saved, false); });
}

void AmbientPresets::_lascia_ambiente() {
    if (_td_ambiente) _td_ambiente = _maps.current_map_data;  // or "the map's own" would be that of the last one
    if (world) _imposta_ambiente(Json::object(), "");
    AmbienteKalvo::ambiente_kalvo = false;
}

void AmbientPresets::_imposta_ambiente(const Json& record, const std::string& folder) {
    constexpr float IN_OPEN_AIR = 480;  // metres
    // Asked before applica, which can change the answer. Who was in open air already has nothing
    // to return from.
    const bool was_open = !AmbienteKalvo::attivo();
    AmbienteKalvo::applica(
        world->child<Environment>("WorldEnvironment"),
        world->child<DirectionalLight>("Sole"),
        world->child<DirectionalLight>("FillLight"),
        record,
        folder
    );
    if (record.size() == 0 && !was_open) return_to_open_air(*world, _maps.current_map);
    // The camera sees 20 metres past the end of the fog, but at least 150: fog that ends at 300
    // metres gives 320, at 100 metres 150.
    _far = record.size() == 0 ? IN_OPEN_AIR : std::max(150.0f, record.get("nebbia_lontano", 15000.0f) / METRE + 20);
    fit_far_distance();
    at_frame_end([this] { fit_far_distance(); });  // a new world has its camera by then
}

void AmbientPresets::fit_far_distance() const {
    Camera* const eye = active_camera();
    if (eye && _far > 0) eye->far = _far;
}

void AmbientPresets::scegli_ambiente(int option, bool save) {
    if (!world || !_td_ambiente) return;
    ambiente_scelto = option;
    // A number outside 1 to 16 gives an empty option: the map's own air and no rain. 15 gives
    // "moonlight04" with rain 2.
    const Option chosen = option > 0 && option < int(OPTIONS.size()) ? OPTIONS[size_t(option)] : Option();
    Json air = own_air_of(*_td_ambiente);
    std::string folder = _td_ambiente->terrain_folder;
    float light = _td_ambiente->meta.get("potenza_luce", 13.0f);
    if (!chosen.folder.empty()) {
        folder = "Assets/Ambienti/" + std::string(chosen.folder);
        const Json preset = AssetIO::read_json(folder + "/ambiente.json");
        // A preset may lack its record or its light; the map's own then stays in that place.
        if (preset["ambiente"].is_object()) air = preset["ambiente"];
        light = preset.get("potenza_luce", light);
    }
    _imposta_ambiente(air, folder);
    if (const auto* ground = world->child<TerrainBody>("Terreno")) {
        ground->materiale->parameters["potenza_luce"] = light;
        // Asked for after _imposta_ambiente, so that the ground gets the colour of the new air.
        ground->materiale->parameters["ambiente"] = AmbienteKalvo::colore_ambiente_vec();
    }
    // Set for dry options too: going from 16 to 7 takes the rain from 3 to 0.
    livello_pioggia = chosen.rain;
    if (auto* weather = world->child<MeteoKalvo>())
        weather->imposta(livello_pioggia, _td_ambiente->meta.get("mappa", "") == "map_n_snowm_01");
    if (save) user_data.write(_file_ambiente(), std::to_string(option));
}

int AmbientPresets::ambiente_salvato() const {
    // atoi gives 0 for a text without a number, and that, like every number outside the table,
    // becomes 1.
    const int saved = std::atoi(user_data.read_text(_file_ambiente()).c_str());
    return saved >= 1 && saved < int(OPTIONS.size()) ? saved : 1;
}

std::string AmbientPresets::_file_ambiente() const {
    // While no character is known, the choice goes under "pg".
    return fill_text("ambiente/%s.cfg", character.empty() ? "pg" : as_file_name(character));
}

void AmbientPresets::_configure_map_environment(const std::string& map) {
    auto* around = world ? world->child<Environment>("WorldEnvironment") : nullptr;
    if (!around || AmbienteKalvo::attivo()) return;
    const auto fits = [&](const MapFog& fog) { return map.find(fog.part) != map.npos; };
    // The last entry fits whatever the others don't, so there is always something to dereference.
    // A name with "desert" in it gets 0.0008 a metre.
    const MapFog& fog = *std::ranges::find_if(MAP_FOG_SETTINGS, fits);
    around->fog.density = fog.density;
    around->fog.color = fog.color;
}
