// Whoever fights stands on guard until some seconds after the last blow, if his model has a clip for it.
#include "src/World/Actors/actor.h"
#include "src/World/Actors/clip_search.h"

void Actor::be_on_guard() {
    constexpr double SECONDS = 6;
    _guard_ends = now() + SECONDS;
}

bool Actor::is_on_guard() const {
    return now() < _guard_ends && worn.mount == 0 && _anim_player &&
           !ClipSearch(*_anim_player->clips).ending("guard").empty();
}

void Actor::stand() { _riproduci_animazione(is_on_guard() ? "guard" : "wait"); }
