// What the player can change about the look of his world by typing: weather, clouds, and the season of the ground.
#include <algorithm>
#include <cstdlib>

#include "engine/scene/environment.h"
#include "engine/scene/mesh_node.h"
#include "engine/text/lower_case.h"
#include "src/Client/chat_manager.h"
#include "src/Client/game_client.h"
#include "src/World/Ground/terreno_kalvo.h"
#include "src/World/Sky/weather_system.h"
#include "src/World/world_manager.h"

namespace {

// Null both without a world and when the world holds no such child, so a command has to test the
// result before it uses it.
WeatherSystem* weather_of(const GameClient& gc) {
    return gc.world_manager ? gc.world_manager->child<WeatherSystem>() : nullptr;
}

// "summer" and "off" hold the same values: a strength of 0 with a tint of 1 in each channel.
struct Season {
    std::string_view name;
    Vec3 tint;
    float strength;
};
constexpr Season SEASONS[] = {
    {"spring", {1.05f, 1.1f, 0.95f}, 0.6f},
    {"summer", {1, 1, 1}, 0},
    {"autumn", {1.2f, 0.95f, 0.7f}, 0.7f},
    {"winter", {0.85f, 0.9f, 1.05f}, 0.6f},
    {"off", {1, 1, 1}, 0},
};

// Of newer maps and of older ones.
ShaderMaterial* material_of_ground(const WorldManager& world) {
    // A newer map's body carries its material itself. Otherwise the first slot of the body's first
    // mesh is taken, and a ground, mesh or shader material that isn't there ends in null.
    const auto* ground = world.child<StaticBody>("Terreno");
    if (const auto* newer = dynamic_cast<const TerrainBody*>(ground)) return newer->materiale.get();
    const auto* mesh = ground ? ground->child<MeshNode>() : nullptr;
    return mesh ? dynamic_cast<ShaderMaterial*>(mesh->active_material(0).get()) : nullptr;
}

}  // namespace

void ChatManager::run_weather(const Arguments& arguments) {
    WeatherSystem* weather = weather_of(gc);
    system_message.emit(weather ? weather->handle_weather_command(arguments.all) : "Sistema meteo non disponibile");
}

void ChatManager::run_weather_test(const Arguments& arguments) {
    constexpr std::string_view MODES[] = {"clear", "rain", "snow", "storm", "foggy", "ash"};  // as WeatherType counts
    // Written out by hand for the player, so a word added to MODES has to be added here too.
    constexpr auto ALL = "clear, rain, snow, storm, foggy, ash";
    WeatherSystem* weather = weather_of(gc);
    if (!weather) return system_message.emit("WeatherSystem non disponibile");
    if (arguments.first.empty()) return system_message.emit(fill_text("Modes: %s", ALL));
    const auto* mode = std::ranges::find(MODES, lower_case(arguments.first));
    if (mode == std::end(MODES)) return system_message.emit(fill_text("Mode invalido. Usa: %s", ALL));
    // The position in MODES is the number of the weather: "storm" stands at index 3 and becomes
    // WeatherType(3). A word put in the middle would shift those behind it.
    weather->set_weather(WeatherType(mode - MODES));
    system_message.emit(fill_text("Weather: %s", *mode));
}

void ChatManager::run_clouds(const Arguments& arguments) {
    if (arguments.first.empty()) return system_message.emit("Uso: /clouds <0.0-4.0>");
    const auto* around = gc.world_manager ? gc.world_manager->child<Environment>() : nullptr;
    const auto* sky = around ? std::get_if<std::shared_ptr<ShaderMaterial>>(&around->sky) : nullptr;
    WeatherSystem* weather = weather_of(gc);
    // std::max gives back its first argument when the comparison fails, as it does with NaN, so
    // 0.0f has to stand first. "7" becomes 4, "-1" becomes 0, and a word that isn't a number reads
    // as 0.
    const float density = std::min(std::max(0.0f, float(std::atof(arguments.first.c_str()))), 4.0f);  // 0 for "nan"
    // The sky is a variant. A shader sky takes the density and the storm value derived from it
    // directly, while a gradient sky is changed through the weather system and therefore needs
    // one.
    if (sky && *sky) {
        (*sky)->parameters["cloud_density"] = density;
        (*sky)->parameters["cloud_storm"] = GradientSky{.clouds = density}.storm();
    } else if (around && weather && std::holds_alternative<GradientSky>(around->sky)) {
        weather->cover_sky(density);
    } else {
        return system_message.emit("Sky shader non disponibile");
    }
    system_message.emit(fill_text("Cloud density: %.2f", density));
}

void ChatManager::run_seasonal_tint(const Arguments& arguments) {
    if (arguments.first.empty()) return system_message.emit("Uso: /seasonal_tint spring|summer|autumn|winter|off");
    const auto* season = std::ranges::find(SEASONS, lower_case(arguments.first), &Season::name);
    if (season == std::end(SEASONS) || !gc.world_manager)
        return system_message.emit("Terrain shader non disponibile o preset invalido");
    if (ShaderMaterial* ground = material_of_ground(*gc.world_manager)) {
        // For "Autumn" the lowered name finds the third row, which writes the tint (1.2, 0.95,
        // 0.7) with strength 0.7.
        ground->parameters["seasonal_tint"] = season->tint;
        ground->parameters["seasonal_tint_strength"] = season->strength;
    }
    system_message.emit(fill_text("Seasonal tint: %s", season->name));
}
