/*
 * Searches two small constant tables from the top and gives 0 when no row fits.
 */
#include "src/Rules/further_bonuses.h"

namespace FurtherBonuses {

int get_material_vnum(int livello) {
    constexpr struct {
        int from, to, material;
    } BANDS[] = {{121, 140, 39070}, {141, 154, 39071}, {155, 170, 39072}, {106, 120, 39073}};
    // Both ends belong to a band: 120 gives 39073, 121 gives 39070, 105 and 171 give 0.
    for (const auto& [from, to, material] : BANDS)
        if (livello >= from && livello <= to) return material;
    return 0;
}

int percent_of_support(int vnum) {
    constexpr struct {
        int vnum, percent;
    } SUPPORTS[] = {{72064, 1}, {72065, 2}, {72066, 4}, {72067, 10}, {72068, 100}};
    for (const auto& support : SUPPORTS)
        if (support.vnum == vnum) return support.percent;
    return 0;
}

}  // namespace FurtherBonuses
