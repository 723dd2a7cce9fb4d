// A map's air: its light, fog and sky, as a record of its folder tells.
//
//     AmbienteKalvo::applica(environment_of(), sun, fill_light, data->meta["ambiente"], data->terrain_folder);
//
// While such a record holds, `attivo()` is true, and the world's own day and night, weather and biomes stand back.
// Whoever builds a world sets `ambiente_kalvo` to false first: its map may have no record.
//
// Every shader of the world can read kalvo_luce_ambiente, kalvo_luce_diffusa, kalvo_materiale_ambiente and
// kalvo_oggetti_diffusa, which are colours as the record has them, and the ways that the sunlight takes:
// kalvo_luce_dir, and for characters kalvo_luce_dir_pg, which follows slowly.
#pragma once

#include <string>

#include "engine/files/json.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "src/World/materiali_kalvo.h"

namespace AmbienteKalvo {

inline bool ambiente_kalvo = false;
inline bool attivo() { return ambiente_kalvo; }

// Any of the nodes may be null. Pictures of the sky lie in the folder.
void applica(
    Environment* around, DirectionalLight* sun, DirectionalLight* fill, const Json& record, const std::string& folder
);

void aggiorna_sole(double delta);  // every frame
Vec3 sole_pg();                    // the way of the light on characters: now,
Vec3 sole_meta();                  // and once it has arrived

inline Vec3 direzione_sole = {};
Vec3 colore_ambiente_vec();  // the light from everywhere

}  // namespace AmbienteKalvo
