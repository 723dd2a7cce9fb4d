// Players' bodies, put together from the game's models: by race, by the shape that their armour gives them, with hair.
//
//     if (PCModels::disponibile(race)) {
//         auto body = PCModels::crea(race, PCModels::forma_da_vnum(armour));
//         if (body) PCModels::aggiungi_capelli(*body, race, hair);
//     }
#pragma once

#include <memory>

#include "engine/scene/node3d.h"

namespace PCModels {

bool disponibile(int razza);   // whether there is a body for that race
int forma_da_vnum(int vnum);   // 0 and 1 are shapes themselves, others are the numbers of armour
std::unique_ptr<Node3D> crea(int razza, int forma = 0);  // null: the model can't be read
void aggiungi_capelli(Node3D& corpo, int razza, int indice);

}  // namespace PCModels
