/*
 * Answers that no race has a body and makes none; negative numbers become shape 0.
 */
#include "src/World/pc_models.h"

#include <algorithm>

bool PCModels::disponibile(int) { return false; }
int PCModels::forma_da_vnum(int vnum) { return std::max(vnum, 0); }
std::unique_ptr<Node3D> PCModels::crea(int, int) { return nullptr; }
void PCModels::aggiungi_capelli(Node3D&, int, int) {}
