// Whoever fights stands on guard until some seconds after the last blow, if his model has a clip for it.
#include "src/World/Actors/actor.h"
#include "src/World/Actors/clip_search.h"

void Actor::be_on_guard() {
    constexpr double SECONDS = 6;
    _guard_ends = now() + SECONDS;
}

void Actor::stand() {
    const bool on_guard = now() < _guard_ends && worn.mount == 0 && _anim_player &&
                          !ClipSearch(*_anim_player->clips).ending("guard").empty();
    _riproduci_animazione(on_guard ? "guard" : "wait");
}
