/*
 * Looks up a race's class and sex in CLASSI, with index 0 for unknown races.
 */
#include "src/Rules/classes.h"

#include <algorithm>
#include <iterator>

int classe_di_race(int race) {
    // Unchecked, a race of -1 would match the wolfman's missing female.
    const auto has_it = [race](const Classe& classe) { return race >= 0 && std::ranges::count(classe.razze, race); };
    const auto* found = std::ranges::find_if(CLASSI, has_it);
    return found == std::end(CLASSI) ? 0 : int(found - CLASSI);
}

bool race_donna(int race) { return race >= 0 && CLASSI[classe_di_race(race)].razze[1] == race; }
