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
    const bool rides = worn.mount > 0;
    // The first that holds wins: a rider with a weapon who fishes gets FISHING. The weapon comes
    // before the bare mount, and is told of the mount so that it can choose a stance for riding.
    const MotionMode mode = _is_fishing            ? FISHING
                            : _is_wedding          ? WEDDING_DRESS
                            : _weapon_subtype >= 0 ? MotionConstants::get_mode_for_weapon(_weapon_subtype, rides)
                            : rides                ? HORSE
                                                   : GENERAL;
    if (mode == _motion_mode) return;
    log_line("[Player] Motion mode: %d -> %d", int(_motion_mode), int(mode));
    _motion_mode = mode;
    // The same short name may now lead to another clip, as find_clip puts the stance first. What
    // was asked for last therefore no longer counts.
    _anim_richiesta.clear();
}

// ---- Clips by short names ----

std::string Player::find_clip(const std::string& nome) const {
    const std::string stance = MotionConstants::get_mode_dir(_motion_mode);
    std::vector<std::string> prefixes = {stance + "__", stance + "_"};
    if (worn.mount > 0 && stance != "horse") prefixes.insert(prefixes.end(), {"horse__", "horse_"});
    if (_motion_mode != GENERAL) prefixes.insert(prefixes.end(), {"general__", "general_"});

    // Needs an _anim_player; play_emote checks for it before it calls.
    const ClipSearch clips(*_anim_player->clips);
    const std::string name = lower_case(nome);
    // For "wait" in a stance named horse_bow, the exact name comes first, then horse_bow__wait,
    // horse_bow_wait, the horse ones and the general ones. Plain names and mere beginnings follow,
    // then names that contain it, and at last the clip ACTION. Each step runs only if nothing was
    // found before.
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

double Player::fade_to(const std::string& nome) const {
    // Blows blend in over half the time, so that less of a short strike is lost in the blend.
    const bool strikes = nome == "attack" || nome.starts_with("combo");
    return strikes ? 0.1 : 0.2;
}

void Player::stagger(const std::string& nome) { _staggers_until = now() + start_clip(nome); }

// The player's own command shows it at once, and the server tells it once more.
Task Player::play_emote(std::string nome) {
    // Ends here if this feeling already shows, so that being told twice doesn't start it anew.
    if (!_anim_player || find_clip(nome) == _emozione) co_return;
    _anim_richiesta.clear();
    if (!_riproduci_animazione(nome)) co_return;
    const std::string clip = _emozione = _anim_corrente;
    co_await seconds(_anim_player->clips->find(clip)->length);
    // Walking, a skill or another feeling has changed _emozione meanwhile, and its clip must not
    // be cut off by "wait".
    if (_emozione != clip) co_return;
    _emozione.clear();
    if (!walks()) _riproduci_animazione("wait");
}

// ---- Waiting and walking ----

bool Player::walks() const { return glm::length(velocity) > 0.1f; }

void Player::play_base_motion() {
    constexpr float RUNS = 5;  // metres a second
    // Before the check below, so that a step ends a feeling or a hit in this very frame.
    if (walks()) _emozione.clear(), _staggers_until = 0;
    // The mount keeps its own clip even while the rider strikes or uses a skill.
    if (_mount_node) _mount_node->play(walks() ? "run" : "wait");
    if (is_attacking || usando_skill || !_emozione.empty() || now() < _staggers_until) return;
    // At 3 m a second he walks, at 8 he runs; exactly 5 is still a walk.
    if (!walks()) stand();
    else _riproduci_animazione(glm::length(velocity) > RUNS ? "run" : "walk");
}
