// Which clip the player's character plays. A stance's own clips go before the general ones.
#include <glm/geometric.hpp>

#include "engine/text/lower_case.h"
#include "src/World/Actors/clip_search.h"
#include "src/World/Player/player.h"

void Player::set_fishing(bool fishing) {
    _is_fishing = fishing;
    choose_motion_mode();
}

void Player::set_wedding(bool wedding) {
    _is_wedding = wedding;
    choose_motion_mode();
}

void Player::choose_motion_mode() {
    const bool rides = _vnum_cavalcatura > 0;
    const MotionMode mode = _is_fishing            ? FISHING
                            : _is_wedding          ? WEDDING_DRESS
                            : _weapon_subtype >= 0 ? MotionConstants::get_mode_for_weapon(_weapon_subtype, rides)
                            : rides                ? HORSE
                                                   : GENERAL;
    if (mode == _motion_mode) return;
    log_line("[Player] Motion mode: %d -> %d", int(_motion_mode), int(mode));
    _motion_mode = mode;
    _anim_richiesta.clear();
}

// ---- Clips by short names ----

std::string Player::find_clip(const std::string& nome) const {
    const std::string stance = MotionConstants::get_mode_dir(_motion_mode);
    std::vector<std::string> prefixes = {stance + "__", stance + "_"};
    if (_vnum_cavalcatura > 0 && stance != "horse") prefixes.insert(prefixes.end(), {"horse__", "horse_"});
    if (_motion_mode != GENERAL) prefixes.insert(prefixes.end(), {"general__", "general_"});

    const ClipSearch clips(*_anim_player->clips);
    const std::string name = lower_case(nome);
    std::string found = clips.exactly(nome);
    for (const std::string& prefix : prefixes)
        if (found.empty()) found = clips.named(prefix + name);
    if (found.empty()) found = clips.named(name);
    if (found.empty()) found = clips.beginning(name);
    for (const std::string& prefix : prefixes)
        if (found.empty()) found = clips.beginning_with(prefix, name);
    if (found.empty()) found = clips.containing(name);
    return found.empty() ? clips.named(ClipSearch::ACTION) : found;
}

bool Player::play_animation(const std::string& nome, ClipOptions options) {
    if (!_anim_player || (morto && !nome.ends_with("dead"))) return false;
    if (nome == _anim_richiesta && _anim_player->playing()) return true;
    _anim_richiesta = nome;
    const std::string clip = find_clip(nome);
    if (clip.empty()) return false;
    if (lower_case(clip) == ClipSearch::ACTION) _anim_player->clips->find(clip)->loops = true;
    _anim_corrente = clip;
    return _anim_player->play(clip, options);
}

double Player::start_clip(const std::string& nome, ClipOptions options) {
    if (_anim_player) _anim_player->stop();
    const bool plays = play_animation(nome, options);
    const AnimationClip* clip = plays ? _anim_player->clips->find(_anim_corrente) : nullptr;
    return clip ? clip->length : 0;
}

void Player::stagger(const std::string& nome) { _staggers_until = now() + start_clip(nome); }

// The player's own command shows it at once, and the server tells it once more.
Task Player::play_emote(std::string nome) {
    if (!_anim_player || find_clip(nome) == _emozione) co_return;
    _anim_richiesta.clear();
    if (!play_animation(nome)) co_return;
    const std::string clip = _emozione = _anim_corrente;
    co_await seconds(_anim_player->clips->find(clip)->length);
    if (_emozione != clip) co_return;
    _emozione.clear();
    if (!walks()) play_animation("wait");
}

// ---- Waiting and walking ----

bool Player::walks() const { return glm::length(velocity) > 0.1f; }

void Player::play_base_motion() {
    constexpr float RUNS = 5;  // metres a second
    if (walks()) _emozione.clear(), _staggers_until = 0;
    if (_mount_node) _mount_node->play(walks() ? "run" : "wait");
    if (is_attacking || usando_skill || !_emozione.empty() || now() < _staggers_until) return;
    play_animation(!walks() ? "wait" : glm::length(velocity) > RUNS ? "run" : "walk");
}
