// Which clip an actor plays, and how a blow, a hit and death show on it.
#include "src/World/clip_search.h"
#include "src/World/entity.h"

namespace {

enum class Kind { waiting, walking, running, attack, damage, death };

// The first test that fits decides, so the order ranks the kinds: "run_attack" is an attack and
// not a run. A name without a known word counts as waiting.
Kind kind_of(const std::string& request) {
    const std::string name = lower_case(request);
    const auto has = [&name](std::string_view part) { return name.find(part) != name.npos; };
    if (has("dead") || has("die")) return Kind::death;
    if (has("damage") || has("hit")) return Kind::damage;
    if (has("attack") || has("combo")) return Kind::attack;
    if (has("run")) return Kind::running;
    if (has("walk")) return Kind::walking;
    return Kind::waiting;
}

// The direction matters: waiting to running takes 0.15 seconds, and the way back 0.25. Pairs that
// are not listed, such as walking to running, take 0.2.
double fade_between(Kind from, Kind to) {
    using enum Kind;
    const std::map<std::pair<Kind, Kind>, double> FADES = {
        {{waiting, running}, 0.15},
        {{waiting, walking}, 0.2},
        {{running, waiting}, 0.25},
        {{walking, waiting}, 0.25},
        {{waiting, attack}, 0.1},
        {{running, attack}, 0.08},
        {{attack, waiting}, 0.2},
        {{attack, running}, 0.15},
        {{waiting, death}, 0.1},
        {{waiting, damage}, 0.05},
        {{damage, waiting}, 0.15},
        {{death, waiting}, 0.3},
    };
    const auto found = FADES.find({from, to});
    return found == FADES.end() ? 0.2 : found->second;
}

}  // namespace

// ---- Clips by short names ----

std::string Entity::find_clip(const std::string& nome) const {
    constexpr std::string_view GENERAL[] = {"general__", "general_", "gen__", "gen_"};
    constexpr std::string_view STANCES[] = {
        "general__", "general_", "gen__", "gen_", "1h__",  "1h_",  "dh__",     "dh_",       "2h__",     "2h_",
        "bell__",    "bell_",    "fan__", "fan_", "bow__", "bow_", "onehand_", "dualhand_", "twohand_",
    };
    // Goes from the strictest question to the loosest, and each step asks only if nothing has been
    // found. For "Run", "general_run" wins over "run_fast", because a whole name behind a general
    // prefix comes before a mere beginning.
    const ClipSearch clips(*_anim_player->clips);
    const std::string name = lower_case(nome);
    std::string found = clips.exactly(nome);
    if (found.empty()) found = clips.named(name);
    for (const std::string_view prefix : GENERAL)
        if (found.empty()) found = clips.named(std::string(prefix) + name);
    if (found.empty()) found = clips.beginning(name);
    // Other words may stand between prefix and name here: "onehand_" and "attack" fit
    // "onehand_normal_attack". General stances are tried before those of weapons.
    for (const std::string_view prefix : STANCES)
        if (found.empty()) found = clips.beginning_with(prefix, name);
    return found.empty() ? clips.containing(name) : found;
}

bool Entity::_riproduci_animazione(const std::string& nome) {
    if (!_anim_player) return false;
    // The dead accept only requests with "dead" in them, so whoever rises needs another state
    // before another clip can play.
    if (_state == EntityState::DEAD && lower_case(nome).find("dead") == nome.npos) return false;
    // The same request while a clip plays lets it run on instead of starting it again, so it may
    // be repeated at will.
    if (nome == _anim_richiesta && _anim_player->playing()) return true;
    // Has to be reckoned before the next line replaces the old request, from which the fade
    // starts.
    const double fade = fade_between(kind_of(_anim_richiesta), kind_of(nome));
    _anim_richiesta = nome;
    const std::string clip = find_clip(nome);
    if (clip.empty()) return false;
    _anim_corrente = clip;
    return _anim_player->play(clip, {.fade = fade});
}

// Gives the length of the clip in seconds at normal speed, or 0 if nothing plays; callers take the
// 0 as a sign to try another name. It stops the player first, because otherwise a repeated request
// would count as already running and a second blow would not be seen.
double Entity::start_clip(const std::string& nome) {
    if (!_anim_player) return 0;
    _anim_player->stop();
    const bool plays = _riproduci_animazione(nome);
    const AnimationClip* clip = plays ? _anim_player->clips->find(_anim_corrente) : nullptr;
    return clip ? clip->length : 0;
}

// ---- Blows ----

// Nobody strikes while he runs: the blow ends the way.
void Entity::strike(const std::string& nome, const std::string& otherwise) {
    if (!set_state(EntityState::ATTACKING)) return;
    is_moving = false;
    velocity = {};
    // 100 is the normal speed. At 150 a clip of 1.2 seconds is over in 0.8, and the wait below is
    // shortened alike. Values under 10 count as normal, which also keeps the division away from 0.
    const double speed = server_attack_speed < 10 ? 1 : double(server_attack_speed) / 100;
    double length = start_clip(nome);
    if (length == 0 && !otherwise.empty()) length = start_clip(otherwise);
    // Without a clip there is nothing to wait for, so the state is given back at once and the
    // actor does not stay in his attack.
    if (length == 0) {
        set_state(EntityState::WAITING);
        return;
    }
    _anim_player->speed = speed;
    back_to_waiting(EntityState::ATTACKING, length / speed);
}

Task Entity::back_to_waiting(EntityState from, double duration) {
    // Each motion takes a new number, and only the latest may end the state. If a hit comes during
    // a blow, the wait of the blow wakes to a higher number and leaves without touching anything.
    const int motion = ++_motions;
    co_await seconds(duration);
    if (motion != _motions) co_return;
    // Before the test of the state, because the speed of this blow must go even if the actor has
    // died or changed state meanwhile.
    if (_anim_player) _anim_player->speed = 1;
    if (_state != from) co_return;
    set_state(EntityState::WAITING);
    // Who has begun to move keeps the clip of his way.
    if (!is_moving) _riproduci_animazione("wait");
}

void Entity::play_attack() {
    if (can_attack()) strike("normal_attack", "attack");
}

// Motions 14 to 21 stand for "combo_01" to "combo_08". Only the end of a clip's name is compared,
// so one with the prefix of a weapon fits too. Other numbers and missing clips become a plain
// attack.
void Entity::play_combo(int motion) {
    constexpr int FIRST = 14, LAST = 21;
    const std::string name = fill_text("combo_%02d", motion - FIRST + 1);
    const bool known = motion >= FIRST && motion <= LAST && _anim_player &&
                       !ClipSearch(*_anim_player->clips).ending(name).empty();
    if (!known) play_attack();
    else if (can_attack()) strike(name);
}

void Entity::play_mob_skill(int arg) {
    const std::string name = arg == 0 ? "special" : fill_text("special%d", arg);
    // The clip is looked for before the state changes, so a mob without that skill does not enter
    // an attack it could not show. With 0 the name is "special", with 2 "special2".
    if (!_anim_player || !_anim_player->clips->find(name) || !set_state(EntityState::ATTACKING)) return;
    back_to_waiting(EntityState::ATTACKING, start_clip(name));
}

// ---- Hits and death ----

void Entity::play_damage() {
    if (!_anim_player || !set_state(EntityState::DAMAGED)) return;
    _anim_player->speed = 1;
    double length = 0;
    if (!is_moving) {  // who runs just runs on
        length = start_clip("front_damage");
        if (length == 0) length = start_clip("damage");
    }
    // For one who runs, or has neither clip, the length is 0 and the damaged state ends after a
    // wait of no length.
    back_to_waiting(EntityState::DAMAGED, length);
}

void Entity::play_death() {
    // Set first, and also without a player of clips. From here on only names with "dead" are let
    // through, as both names below are.
    set_state(EntityState::DEAD);
    if (!_anim_player) return;
    _anim_player->speed = 1;
    if (start_clip("front_dead") == 0) start_clip("dead");
    // This changes the clip in the library itself and not just this one playing of it.
    if (AnimationClip* clip = _anim_player->clips->find(_anim_corrente)) clip->loops = false;  // it stays down
}
