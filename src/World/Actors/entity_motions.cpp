// Which clip an actor plays, and how a blow, a hit and death show on it.
#include "engine/core/find.h"
#include "engine/text/lower_case.h"
#include "src/World/Actors/clip_search.h"
#include "src/World/Actors/entity.h"
#include "src/World/Actors/motion_eventi.h"
#include "src/World/Actors/skill_motions.h"

namespace {

enum class Kind { waiting, walking, running, attack, damage, death };

// The order decides where a name fits twice: "attack_run" is an attack, not a run. What fits
// nowhere, such as "clap", counts as waiting.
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

}  // namespace

// Both names are reduced to their kinds, so "run" to "normal_attack" takes 0.08. A pair without an
// entry, such as walking to running, takes 0.2.
double Entity::fade_to(const std::string& nome) const {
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
    return value_in(FADES, std::pair(kind_of(wanted_clip()), kind_of(nome)), 0.2);
}

// ---- Clips by short names ----

std::string Entity::find_clip(const std::string& nome) const {
    // Each step below runs only while nothing is found, so their order is the order of preference:
    // the name as given, then a rider's clips, then ever looser matches. _anim_player must be
    // there.
    constexpr std::string_view GENERAL[] = {"general__", "general_", "gen__", "gen_"};
    constexpr std::string_view STANCES[] = {
        "general__", "general_", "gen__", "gen_", "1h__",  "1h_",  "dh__",     "dh_",       "2h__",     "2h_",
        "bell__",    "bell_",    "fan__", "fan_", "bow__", "bow_", "onehand_", "dualhand_", "twohand_",
    };
    const ClipSearch clips(*_anim_player->clips);
    const std::string name = lower_case(nome);
    std::string found = clips.exactly(nome);
    for (const std::string_view prefix : {"horse__", "horse_"})
        if (found.empty() && worn.mount > 0) found = clips.named(std::string(prefix) + name);
    if (found.empty()) found = clips.named(name);
    for (const std::string_view prefix : GENERAL)
        if (found.empty()) found = clips.named(std::string(prefix) + name);
    if (found.empty()) found = clips.beginning(name);
    for (const std::string_view prefix : STANCES)
        if (found.empty()) found = clips.beginning_with(prefix, name);
    return found.empty() ? clips.containing(name) : found;
}

// ---- Blows ----

// Nobody strikes while he runs: the blow ends the way.
void Entity::strike(const std::string& nome, double speed, const std::string& otherwise) {
    // A refused state leaves the actor as he is, still on his way. If neither clip can be started,
    // he goes back to waiting at once, since no timer is set that would end ATTACKING.
    if (!set_state(EntityState::ATTACKING)) return;
    halt();
    be_on_guard();
    // The length is that at normal speed: a clip of 1.2 seconds played at 1.5 is over after 0.8.
    double lasts = start_clip(nome, speed);
    if (lasts == 0 && !otherwise.empty()) lasts = start_clip(otherwise, speed);
    if (lasts == 0) set_state(EntityState::WAITING);
    else back_to_waiting(EntityState::ATTACKING, lasts / speed);
}

double Entity::attack_speed() const {
    constexpr int SLOWEST = 10;  // percent; less can't be meant
    // 150 gives 1.5, while 0 or 5 gives the normal speed, which also keeps strike() from dividing
    // by 0.
    return server_attack_speed < SLOWEST ? 1 : double(server_attack_speed) / 100;
}

// The callers don't wait for this. Each call takes a new number: if blow 4 wakes after blow 5 has
// begun, the numbers differ and it returns without cutting the newer one short. The test of the
// state does the same for an actor that has died meanwhile.
Task Entity::back_to_waiting(EntityState from, double duration) {
    const int motion = ++_motions;
    co_await seconds(duration);
    if (motion != _motions || _state != from) co_return;
    set_state(EntityState::WAITING);
    if (!is_moving) stand();
}

void Entity::play_attack() {
    if (can_attack()) strike("normal_attack", attack_speed(), "attack");
}

void Entity::play_combo(int motion) {
    constexpr int FIRST = 14, LAST = 21;
    // 14 becomes "combo_01" and 21 "combo_08". For a number outside these, or a combo that no
    // clip's name ends with, the normal attack is played instead.
    const std::string name = fill_text("combo_%02d", motion - FIRST + 1);
    const bool known = motion >= FIRST && motion <= LAST && _anim_player &&
                       !ClipSearch(*_anim_player->clips).ending(name).empty();
    if (!known) play_attack();
    else if (can_attack()) strike(name, attack_speed());
}

void Entity::play_mob_skill(int arg) {
    const std::string name = arg == 0 ? "special" : fill_text("special%d", arg);
    // The clip is looked up before strike(), which would otherwise halt the actor for one that
    // isn't there.
    if (_anim_player && _anim_player->clips->find(name)) strike(name, 1);
}

// What others can see of a player's skill.
void Entity::play_skill(int skill, int grade) {
    constexpr int RACES = 8;
    if (!_anim_player || entity_vnum >= RACES) return;
    const SkillMotion motion = motion_skill(entity_vnum, skill, grade);
    const std::string clip = clip_of(motion, *_anim_player->clips, worn.mount > 0);
    if (clip.empty()) return;
    if (auto* events = child<MotionEventi>()) events->imposta_alias(clip, motion.eventi);
    strike(clip, 1);
}

// ---- Motions by the server's numbers ----

void Entity::play_skill_motion(int indice) {
    constexpr int SKILLS_A_GRADE = 25, HIGHEST_GRADE = 3;
    const int first = entity_vnum % 4 * SKILLS_OF_A_CLASS;
    // With 25 numbers to a grade, 53 is the class's first skill plus 3 at grade 2, and 110 is the
    // first plus 10 at grade 3, as the quotient 4 is cut to the highest.
    play_skill(first + indice % SKILLS_A_GRADE, std::min(indice / SKILLS_A_GRADE, HIGHEST_GRADE));
}

namespace {

struct NumberedClips {
    int first, last;
    const char* clip;  // with the place among them, where there are several
    int counted_from = 1;
};
// 54 plays "dance3", 127 "combo_03" and 203 "skill3", as the last row counts from 0. The ranges
// must not overlap, because play_motion() doesn't stop at the first that fits.
constexpr NumberedClips NUMBERED_CLIPS[] = {
    {50, 50, "clap"},
    {51, 51, "cheer"},
    {52, 67, "dance%d"},
    {68, 68, "kiss"},
    {69, 69, "angry"},
    {70, 70, "sad"},
    {71, 71, "shy"},
    {72, 72, "joy"},
    {100, 100, "wait"},
    {101, 101, "walk"},
    {102, 102, "run"},
    {125, 132, "combo_%02d"},
    {200, 249, "skill%d", 0},
};

}  // namespace

void Entity::play_motion(int motion_id) {
    constexpr int ATTACK = 123, DEATH = 255;
    // These two change the actor's state as well; a number in the table just plays its clip, and
    // an unknown one does nothing.
    if (motion_id == ATTACK) return play_attack();
    if (motion_id == DEATH) return play_death();
    for (const auto& [first, last, clip, counted_from] : NUMBERED_CLIPS) {
        if (motion_id < first || motion_id > last) continue;
        _riproduci_animazione(first == last ? clip : fill_text(clip, motion_id - first + counted_from));
    }
}

Task Entity::play_emote(std::string nome) {
    if (!_riproduci_animazione(nome) || !_anim_player->playing()) co_return;
    const std::string clip = _anim_corrente;
    co_await seconds(_anim_player->clips->find(clip)->length);
    // If another clip has begun during the wait, or he is on his way, that one is left to play.
    if (_anim_corrente == clip && !is_moving) _riproduci_animazione("wait");
}

// ---- Moments within a clip ----

namespace {

struct Moment {
    double part;  // of the clip's length
    std::string type;
    std::string data = {};
};

std::vector<Moment> moments_of(const std::string& clip) {
    const std::string name = lower_case(clip);
    const auto has = [&name](const std::string& part) { return name.find(part) != name.npos; };
    if (has("attack")) return {{0.4, "hit"}};
    for (int blow = 1; blow <= 8; ++blow)
        if (has(fill_text("combo_%02d", blow))) return {{0.35, "hit"}};
    for (int special = 1; special <= 3; ++special)
        if (has(fill_text("special_%d", special)))
            return {{0.3, "effect", fill_text("special_attack_%d", special)}, {0.45, "hit"}};
    return {};
}

}  // namespace

void Entity::tell_motion_events() {
    if (!_anim_player || !motion_event.is_heard()) return;
    const std::string& clip = _anim_player->current();
    const AnimationClip* plays = clip.empty() ? nullptr : _anim_player->clips->find(clip);
    if (!plays || plays->length <= 0) {
        _told_clip.clear();
        return;
    }
    if (clip != _told_clip) _told_part = 0;
    _told_clip = clip;
    const double before = _told_part;
    _told_part = _anim_player->position() / plays->length;
    // Only the stretch since the last call counts, without its start and with its end, so a moment
    // is told once in a pass: a hit at 0.4 goes out in the step from 0.35 to 0.45. When the clip
    // starts over, the place falls back and the moment can come again.
    for (const Moment& moment : moments_of(clip))
        if (moment.part > before && moment.part <= _told_part) motion_event.emit(moment.type, moment.data);
}

// ---- Hits and death ----

void Entity::play_damage() {
    if (!_anim_player || !set_state(EntityState::DAMAGED)) return;
    be_on_guard();
    double length = 0;
    for (const char* clip : {"front_damage", "damage"})
        if (length == 0 && !is_moving && can_flinch(clip)) length = start_clip(clip);  // who runs just runs on
    // Needed with a length of 0 as well: an actor hit while he runs plays no clip, but has become
    // DAMAGED all the same.
    back_to_waiting(EntityState::DAMAGED, length);
}

void Entity::play_death() {
    // Set even without a model, so that load_model() finds the state and calls fine_morte() if the
    // model comes later.
    set_state(EntityState::DEAD);
    if (!_anim_player) return;
    if (start_clip("front_dead") == 0) start_clip("dead");
    if (AnimationClip* clip = _anim_player->clips->find(_anim_corrente)) clip->loops = false;  // it stays down
}
