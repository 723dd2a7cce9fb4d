/*
 * Turns the JSON of a flight into a FlightDescription, with a fallback for what the JSON lacks.
 * read() fills the flight's own fields first, then its attachments, which go through
 * read_attachment and there have their trail's colour unpacked. Nothing is kept between calls.
 */
#include "src/World/Effects/flight_description.h"

#include <algorithm>

namespace {

// Takes 0xAARRGGBB apart into red, green, blue and alpha from 0 to 1: 0x80ff0000 becomes (1, 0, 0,
// 0.502).
Vec4 color_of(i64 code) {
    const auto part = [code](int bits) { return float((code >> bits) & 0xff) / 255; };
    return {part(16), part(8), part(0), part(24)};
}

// The period is held at 0.001 seconds or more, so that it is never zero or negative.
FlightDescription::Attachment read_attachment(const Json& json) {
    using enum FlightDescription::Attachment::Way;
    constexpr i64 WHITE = 0xffffffff;
    constexpr FlightDescription::Attachment::Way WAYS[] = {ahead, beside, swinging, out_and_back};
    // The JSON counts the ways from 1, so 3 picks WAYS[2], swinging. Other numbers than 1 to 4
    // mean ahead.
    const int way = json.get("tipo_volo", 1);
    return {
        .effect = json.get("mse", ""),
        .way = way >= 1 && way <= 4 ? WAYS[way - 1] : ahead,
        .roll = json.get("roll", 0.0f),
        .distance = json.get("distanza", 0.0f),
        .amplitude = json.get("ampiezza", 0.0f),
        .period = std::max(json.get("periodo", 1.0f), 0.001f),
        .trail =
            {
                .drawn = json.get("coda", 0) == 1,
                .seconds = json.get("lunghezza", 1.0f),
                .color = color_of(json.get("colore", WHITE)),
                .half_width = json.get("dimensione", 10.0f),
                .keeps_width = json.get("rett", 0) == 1,
            },
    };
}

}  // namespace

FlightDescription FlightDescription::read(const Json& json) {
    FlightDescription read = {
        .speed = json.get("velocita", 0.0f),
        .acceleration = json.get("accelerazione", Vec3(0)),
        .gravity = json.get("gravita", 0.0f),
        .roll = json.get("rollio", 0.0f),
        .cone = json.get("cono", 0.0f),
        .fans = json.get("a_ventaglio", 0) == 1,
        .range = json.get("portata", 10000.0f),
        .pierces = json.get("perfora", 0),
        .aims_higher = json.get("parallelo", 0) == 1,
        .follows = json.get("insegue", 0) == 1,
        .follows_after = json.get("inizio_inseguimento", 0.0f),
        .most_turn = json.get("angolo_max", 180.0f),
        .arrival_radius = json.get("raggio_arrivo", 10.0f),
        .arrival_effect = json.get("effetto_arrivo", ""),
        .attachments = {},
        .spin = json.get("velocita_angolare", Vec3(0)),
    };
    for (const Json& attachment : json["allegati"].items()) read.attachments.push_back(read_attachment(attachment));
    // The plain list of names counts only if "allegati" gave nothing. Its attachments keep the
    // struct's defaults: straight ahead, with no trail drawn.
    if (read.attachments.empty())
        for (const Json& effect : json["effetti"].items()) read.attachments.push_back({.effect = effect.as("")});
    return read;
}
