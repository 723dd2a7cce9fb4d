// Players' characters, put together from the game's models: a body by race and armour, its hair, weapons, sash, mount.
//
//     if (PCModels::disponibile(race))
//         if (auto body = PCModels::crea(race, PCModels::forma_da_vnum(armour))) {
//             PCModels::aggiungi_capelli(*body, race, hair);
//             if (PCModels::stola_permessa(shape)) PCModels::aggiungi_stola(*body, race, sash);
//             actor.add(node3d{.rotation = turn_y(PI), .scale = Vec3(CENTIMETRE)}).add(std::move(body));
//         }
//
// The models count in centimetres. Another armour, or other hair, takes a new body. What is missing is left out.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/animation.h"
#include "engine/scene/node3d.h"

class Material;

namespace PCModels {

// ---- Body and hair ----
bool disponibile(int razza);                             // whether there is a body for that race
int forma_da_vnum(int vnum);                             // what an armour looks like; 0 and 1 are shapes themselves
std::unique_ptr<Node3D> crea(int razza, int forma = 0);  // null: it can't be read
void aggiungi_capelli(Node3D& corpo, int razza, int indice);

// ---- Weapons: a model for each of the bones that carry it, turned by ROTAZIONE_ARMA_X about the x axis ----
inline constexpr float ROTAZIONE_ARMA_X = 1.5707964f;
enum TipoArma { SPADA, PUGNALE, ARCO, DUE_MANI, CAMPANA, VENTAGLIO, FRECCIA, LANCIA_CAVALCATURA, ARTIGLIO, FARETRA };
std::string arma_da_vnum(int vnum);  // a model's path; empty: not listed
int tipo_arma(int vnum);
std::string_view sottotipo_arma(int tipo);  // as the item table calls it: "WEAPON_BOW"
std::vector<std::string> ossa_arma(int razza, int tipo, bool a_cavallo = false);
std::vector<Node3D*> aggiungi_arma(Node3D& corpo, const std::string& glb, const std::vector<std::string>& ossa);

// ---- Mounts ----
std::string modello_cavalcatura(int vnum);
float altezza_sella(const Node3D& cavalcatura);  // metres; that is how high the rider's model stands

// ---- Sashes; they follow the spine ----
bool stola_permessa(int forma);
Node3D* aggiungi_stola(Node3D& corpo, int razza, u32 parte, bool a_cavallo = false);  // in place of an earlier one
void togli_stola(Node3D& corpo);

// ---- What a character consists of, for tests and reports ----
struct Corpo {  // a note of the body
    std::string glb = {};
    int forma = -1;
    int capelli = -1;
};
struct Descrizione : Corpo {
    std::vector<std::string> mesh;  // "m0_body[armour.png]"
    std::vector<std::string> armi;  // bones that carry weapons
    int bind_orfani = 0;            // bones that a mesh asks for and the skeleton lacks
    std::string stola;
};
Descrizione descrivi(const Node3D& modello);
std::string immagine(const Material* materiale);  // the file that is painted on it; "-": none
std::vector<std::string>& ultimi_errori();

AnimationPlayer* player_of(const Node3D& modello);  // that of the body, never of the sash
Skeleton* skeleton_of(const Node3D& modello);

}  // namespace PCModels
