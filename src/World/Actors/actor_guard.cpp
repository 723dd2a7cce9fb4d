// Whoever fights stands on guard until some seconds after the last blow, if his model has a clip for it.
#include "engine/text/lower_case.h"
#include "src/World/Actors/actor.h"
#include "src/World/Actors/clip_search.h"

void Actor::be_on_guard() {
    constexpr double SECONDS = 6;
    _guard_ends = now() + SECONDS;
}

bool Actor::can_flinch(const std::string& nome) const {
    return worn.mount <= 0 || (_anim_player && lower_case(find_clip(nome)).starts_with("horse"));
}

void Actor::stand() {
    const bool on_guard = now() < _guard_ends && worn.mount == 0 && _anim_player &&
                          !ClipSearch(*_anim_player->clips).ending("guard").empty();
    _riproduci_animazione(on_guard ? "guard" : "wait");
}
