/*
 * Keeps the time at which each affect ends, on the game's clock. One that has run out counts as
 * off in has(), but stays in the table, without a signal, until remove() is called.
 */
#include "src/Client/player_affects.h"

#include <limits>

#include "engine/core/tree.h"

bool PlayerAffects::has(int type) const {
    const auto ends = _ends.find(type);
    return ends != _ends.end() && ends->second > now();
}

void PlayerAffects::add(int type, int seconds) {
    _ends[type] = seconds > FOR_EVER ? std::numeric_limits<double>::infinity() : now() + seconds;
    added.emit(type, seconds);
}

void PlayerAffects::remove(int type) {
    if (_ends.erase(type)) removed.emit(type);
}

// Goes through remove(), so that listeners hear of each affect that ends.
void PlayerAffects::forget() {
    while (!_ends.empty()) remove(_ends.begin()->first);
}
