// How the player's character looks while it uses a skill.
#include <algorithm>
#include <map>

#include "engine/core/find.h"
#include "src/Services/skill_database.h"
#include "src/World/Actors/motion_eventi.h"
#include "src/World/Player/player.h"

namespace {

// These have a clip for each weapon: "horse_bow_skill_charge".
const std::map<int, std::string> SKILL_CAVALLO = {
    {137, "skill_wildattack"},
    {138, "skill_charge"},
    {139, "skill_splash"},
};

}  // namespace

SkillMotion Player::motion_of(int skill_id) const {
    // Skill 138 in a stance named horse_bow gives "horse_skill_charge", with
    // "horse_bow_skill_charge" as its alias.
    if (const auto* mounted = find_in(SKILL_CAVALLO, skill_id))
        return {
            .anim = "horse_" + *mounted,
            .alias = MotionConstants::get_mode_dir(_motion_mode) + "_" + *mounted,
        };
    return motion_skill(std::max(_race, 0), skill_id, grade_of(SkillDatabase::own_level(skill_id)));
}

void Player::play_skill_animation(int skill_id) {
    if (!_anim_player || morto) return;
    const SkillMotion motion = motion_of(skill_id);
    const std::string clip = clip_of(motion, *_anim_player->clips, worn.mount > 0);
    if (clip.empty()) return log_line("[Player] motion skill %d non trovata (%s)", skill_id, motion.anim);
    perform(clip, motion);
}

// In place of another one that isn't over yet.
void Player::perform(const std::string& clip, const SkillMotion& motion) {
    // Both flags hold back the base motion, and usando_skill also keeps him from moving and
    // striking. They stay set until end_skill_after clears them.
    is_attacking = usando_skill = true;
    _emozione.clear();
    _staggers_until = 0;
    _skill_clip = clip;
    _skill_loop = motion.loop;
    if (!motion.eventi.empty()) MotionEventi::di(*this).imposta_alias(clip, motion.eventi);
    double duration = start_clip(clip);
    if (_skill_loop.count > 0) {
        // With count 3, a part from 0.5 to 1.1 and a clip of 2 s, two repeats are left and the
        // skill lasts 2 + 2 * 0.6 = 3.2 s.
        --_skill_loop.count;  // once it comes by itself
        duration += _skill_loop.count * std::max(0.0, _skill_loop.to - _skill_loop.from);
    }
    // The former skill's wait must end first, or it would clear the flags in the middle of this
    // one.
    _skill_motion.stop();
    _skill_motion = end_skill_after(duration);
}

Task Player::end_skill_after(double duration) {
    co_await seconds(duration);
    is_attacking = usando_skill = false;
    _skill_loop = {};
}

void Player::repeat_skill_part() {
    // If another clip has taken over, its position says nothing about this part, so nothing is
    // wound back.
    if (_skill_loop.count <= 0 || !_anim_player || _anim_player->current() != _skill_clip) return;
    if (_anim_player->position() < _skill_loop.to) return;
    // Counted down at each jump back; at 0 the clip runs past the part to its end.
    --_skill_loop.count;
    _anim_player->seek(_skill_loop.from);
}
