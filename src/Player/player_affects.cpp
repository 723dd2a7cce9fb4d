/*
 * Keeps one entry for each type of affect, with the moment it ends. Time alone removes nothing:
 * ended entries stay until the next add(), so has() tests the time as well.
 */
#include "src/Player/player_affects.h"

#include <algorithm>
#include <limits>

#include "engine/core/tree.h"

double LastingAffect::left() const { return ends - now(); }

bool PlayerAffects::has(int type) const {
    const auto found = std::ranges::find(_all, type, &LastingAffect::type);
    return found != _all.end() && found->left() > 0;
}

void PlayerAffects::add(int type, int seconds) {
    constexpr size_t MOST = 200;  // everybody asks for them all the time
    std::erase_if(_all, [](const LastingAffect& affect) { return affect.left() <= 0; });
    // At 100, 60 seconds end at 160. Infinity never runs out, so the cleaning above spares it.
    const double ends = seconds > FOR_EVER ? std::numeric_limits<double>::infinity() : now() + seconds;
    const auto known = std::ranges::find(_all, type, &LastingAffect::type);
    if (known != _all.end()) *known = {type, seconds, ends};
    else if (_all.size() < MOST) _all.push_back({type, seconds, ends});
}

void PlayerAffects::remove(int type) {
    std::erase_if(_all, [type](const LastingAffect& affect) { return affect.type == type; });
}
