/*
 * Turns each sky's few colours and distances into the fields the client reads, and writes one
 * preset per sky and one table of bands for all. put_presets goes through the skies and has
 * environment() build each one.
 */
#include "practice/maker/skies.h"

#include <glm/geometric.hpp>

#include "engine/text/fill.h"
#include "src/Services/metre.h"

namespace practice {

void Skies::put_presets(const ContentFolder& content) const {
    Json bands = Json::object();
    for (const auto& [name, sky] : _skies.entries()) {
        const Json preset = {{"ambiente", environment(name)}, {"potenza_luce", 13.0}};
        content.put_json(fill_text("Assets/Ambienti/%s/ambiente.json", name), preset);
        bands.set(name + ".msenv", std::vector<int>{2, 1});  // above and below the horizon
    }
    content.put_json("Assets/Data/cielo_livelli.json", bands);
}

// An unknown name throws, but parts that a sky leaves out have defaults: colours are white, and
// fog goes from 80 to 300 metres.
Json Skies::environment(const std::string& name) const {
    const Json sky = _skies[name];
    if (sky.is_null()) throw Mistake("there is no sky \"" + name + "\"");
    const auto color = [&sky](std::string_view part) { return sky.get(part, Vec3(1)); };
    const Vec2 fog = sky.get("fog", Vec2(80, 300)) * METRE;
    // From the top down. Taken two by two, these are three bands, each beginning in the colour
    // where the last ended: two above the horizon and one below, as put_presets says.
    const std::vector<Vec3> gradient =
        {color("zenith"), color("middle"), color("middle"), color("horizon"), color("horizon"), color("below")};
    // The light's direction may have any length but zero in the sources, as it is normalized here.
    return {
        {"msenv", name + ".msenv"},
        {"nebbia_attiva", true},
        {"nebbia_vicino", fog.x},
        {"nebbia_lontano", fog.y},
        {"nebbia_colore", color("horizon")},
        {"sky_gradiente", gradient},
        {"luce_pers_ambiente", color("shade")},
        {"luce_pers_diffusa", color("sun")},
        {"luce_sfondo_ambiente", color("shade")},
        {"luce_sfondo_diffusa", color("sun")},
        {"luce_direzione", glm::normalize(sky.get("light", Vec3(0.5f, 0.4f, -0.75f)))},
    };
}

}  // namespace practice
