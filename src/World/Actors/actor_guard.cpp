// Whoever fights stands on guard until some seconds after the last blow, if his model has a clip for it.
#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include "src/World/Actors/actor.h"
#include "src/World/Actors/clip_search.h"

namespace {

struct Fight {  // of a player: the last one
    Vec3 place = {};
    double ends = 0;
};
Fight& last_fight() { return tree().root().notes.get_or_add<Fight>(); }

}  // namespace

void Actor::be_on_guard() {
    constexpr double SECONDS = 6;
    _guard_ends = now() + SECONDS;
    if (is_player()) last_fight() = {position, _guard_ends};
}

bool Actor::is_on_guard() const {
    return now() < _guard_ends && worn.mount == 0 && _anim_player &&
           !ClipSearch(*_anim_player->clips).ending("guard").empty();
}

void Actor::stand() { _riproduci_animazione(is_on_guard() ? "guard" : "wait"); }

void Actor::heed_fight(double delta) {
    constexpr float NEARBY = 7, TURNS = 5;  // metres; parts of the way a second
    const Fight& fight = last_fight();
    if (now() >= fight.ends) return;
    const Vec3 way = levelled(fight.place - position);
    if (glm::length(way) > NEARBY || glm::length(way) < 0.1f) return;
    _guard_ends = std::max(_guard_ends, fight.ends);
    if (wanted_clip() == "wait") stand();
    if (wanted_clip() == "guard") rotation = glm::slerp(rotation, facing(way), std::min(1.0f, TURNS * float(delta)));
}
