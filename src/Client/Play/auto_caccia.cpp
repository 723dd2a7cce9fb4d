/*
 * Lets the character hunt by himself around a centre. impostazioni() reads the server's settings;
 * while they are active, update() makes a step five times a second at most, and step() decides
 * whether he rises, uses something, walks on, picks a prey or gives it up. The walking and
 * striking itself is left to AttackControl and Targeting. `_got_to` and `_got_there` hold where
 * and when he last got on, which shows that he is stuck, and `_left_alone` keeps him from a prey
 * he has given up until its time is over.
 */
#include "src/Client/Play/auto_caccia.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <limits>

#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "src/Client/Play/attack_control.h"
#include "src/Client/Play/skill_use.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Player/skill_positions.h"
#include "src/Services/skill_database.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

constexpr double IN_VAIN = 5, STUCK = 1.5, LEFT_ALONE = 10;  // seconds
constexpr float STEPS_BEYOND = 5;                            // that he follows somebody out of his range; metres

bool is_stone(const Entity& actor) { return actor.entity_vnum >= 8001 && actor.entity_vnum <= 8999; }
// Without a known maximum the hit points say nothing, and only is_alive counts.
bool lives(const Entity& actor) { return actor.is_alive && (actor.max_hp <= 0 || actor.get_hp_percent() > 0); }

// "1?0?3": three fields; "empty": none.
std::vector<std::string_view> fields(const std::string& word) {
    return word == "empty" ? std::vector<std::string_view>() : split(word, '?');
}

}  // namespace

// ---- What the server asks for ----

void AutoCaccia::impostazioni(const std::vector<std::string>& parti) {
    // The place in this table is the place in the server's list: "1?0?1" switches on 70005 and
    // 70038. The times are in seconds.
    constexpr struct {
        int vnum;
        double every;
    } OGGETTI[] = {{70005, 3600}, {71016, 1800}, {70038, 4}};
    constexpr size_t MOST_SKILLS = 6, WORDS = 7;

    // Whatever the message says, he first drops his prey and stops.
    _prey.reset();
    stop_walking();
    if (parti.size() < 2) return;
    if (parti[1] == "end") attiva = false;
    // "end" leaves items, skills and range as they were; only a "start" with all its words
    // replaces them.
    if (parti[1] != "start" || parti.size() < WORDS) return;

    _items.clear();
    const auto items = fields(parti[2]);
    for (size_t i = 0; i < std::min(items.size(), std::size(OGGETTI)); ++i)
        if (items[i] == "1") _items.push_back({OGGETTI[i].vnum, OGGETTI[i].every});
    _skills.clear();
    // What is no number becomes 0 and still takes one of the six places.
    for (const std::string_view position : fields(parti[3]))
        if (_skills.size() < MOST_SKILLS) _skills.push_back(read_number<int>(position).value_or(0));
    // A range of 20 gives (20 + 80) * 40 / 100 = 40 metres. Zero or an unreadable word keeps the
    // radius he had.
    if (const float range = read_number<float>(parti[4]).value_or(0); range > 0) _raggio = (range + 80) * 40 / 100;
    _mostri = parti[5] == "1";
    _pietre = parti[6] == "1";
    attiva = true;
    hunt_around(gc.player() ? gc.player()->position : Vec3());
}

void AutoCaccia::hunt_around(Vec3 place) {
    _centre = _got_to = place;
    _got_there = now();
    _left_alone.clear();
}

void AutoCaccia::riancora() {
    // Only noted here: the next step() takes the centre from wherever he stands by then. The hunt
    // itself stays switched on.
    _moves_centre = true;
    _prey.reset();
    stop_walking();
    _left_alone.clear();
    _died.reset();
}

// ---- One step after the other ----

void AutoCaccia::update(double delta) {
    constexpr double PASSO = 0.2;
    if (!attiva || !gc.world_manager || gc.network_manager._is_warping || !gc.is_in_game) return;
    _since_step += delta;
    if (_since_step < PASSO) return;
    _since_step = 0;
    if (gc.player()) step();
}

void AutoCaccia::step() {
    const Vec3 own = gc.player()->position;
    if (std::exchange(_moves_centre, false)) {
        hunt_around(own);
        log_line("[AutoCaccia] punto di partenza riancorato all'arrivo: (%.1f, %.1f)", own.x, own.z);
    }
    if (gc.network_manager.player_dead) return rise_again();
    _died.reset();
    use_items();

    // Noting the place keeps the time spent on a skill from counting as being stuck.
    if (gc.player()->usando_skill) return note_place();  // he stands still meanwhile
    const Entity* const target = prey();
    if (target && use_skill()) return;
    if (gc.world_manager->click_moving) return go_on(target);
    if (!target) return choose();
    // Measured from the centre: with a radius of 40 metres he follows up to 45. The 0 sets no time
    // of rest, so the same beast may be chosen again once it is back in range.
    if (!within_range(*target, STEPS_BEYOND)) return leave_prey(0);
    // Still at full health after five seconds: his blows don't arrive. If the maximum is unknown,
    // this can't be told and he stays.
    const bool unhurt = target->max_hp > 0 && target->hp >= target->max_hp;
    if (unhurt && now() - _prey->since >= IN_VAIN) return leave_prey(LEFT_ALONE);
    if (glm::distance(own, target->position) > gc.attacks.portata_attacco()) go_on(target);
    else note_place();
}

void AutoCaccia::rise_again() {
    constexpr double RIPOSO_RINASCITA = 3;
    _prey.reset();
    // The first step after his death only starts the clock. After sending, it is cleared, so if he
    // is still dead the three seconds begin anew and he asks again.
    if (!_died) {
        _died = now();
    } else if (now() - *_died >= RIPOSO_RINASCITA) {
        _died.reset();
        gc.network_manager.send_chat("/restart_here");
    }
}

void AutoCaccia::use_items() {
    for (UsedItem& item : _items) {
        if (now() < item.next) continue;
        // Set before the search, so an item missing from the bag is not looked for again until its
        // interval has passed.
        item.next = now() + item.every;
        const std::vector<ItemCell> bag = gc.items.filled(ItemPlace::bag);
        const auto cell = std::ranges::find(bag, item.vnum, [this](ItemCell one) { return gc.items.vnum_at(one); });
        if (cell != bag.end()) gc.network_manager.send_item_use(cell->number);
    }
}

// One at a time.
bool AutoCaccia::use_skill() {
    constexpr double SHORTEST_WAIT = 2;
    const auto is_on = [this](int skill) { return SkillDatabase::ha_flag(skill, "TOGGLE") && gc.affects.has(skill); };
    if (gc.skill_use.is_queued()) return false;
    for (const int position : _skills) {
        const int skill = id_skill_da_posizione(gc, position);
        double& ready = _skill_ready[skill];
        // A skill that is switched on already is passed over, as is a position without a skill.
        if (skill <= 0 || now() < ready || is_on(skill)) continue;
        // At least two seconds, even for a skill with no cooldown, so that the others in the list
        // get their turn.
        ready = now() + std::max(SkillDatabase::get_cooldown(skill), SHORTEST_WAIT);
        gc.skill_use.usa_skill_id(skill);
        return true;
    }
    return false;
}

// ---- Walking ----

// Wherever the beast has gone meanwhile, or back to where he began.
void AutoCaccia::go_on(const Entity* target) {
    constexpr float PROGRESS = 0.5f;
    // Measured from the last noted place, so small steps add up: at 0.2 metres a step, the third
    // one makes 0.6 and counts.
    const bool gets_on = glm::distance(gc.player()->position, _got_to) > PROGRESS;
    if (!gets_on && now() - _got_there >= STUCK) return leave_prey(LEFT_ALONE);
    if (gets_on) note_place();
    // While he gets nearer he can't have hurt it yet, so the five seconds start again.
    if (gets_on && _prey) _prey->since = now();
    if (gc.skill_use.is_queued()) return;
    if (target) gc.attacks.attack(*target);
    else gc.world_manager->walk_to(_centre);
}

void AutoCaccia::note_place() {
    _got_to = gc.player()->position;
    _got_there = now();
}

void AutoCaccia::stop_walking() {
    gc.skill_use.forget_queued();
    if (gc.world_manager) gc.world_manager->click_moving = false;
}

// ---- Whom ----

Entity* AutoCaccia::prey() const {
    // Looked up by its id each time: a prey that has died or vanished counts as none, and choose()
    // looks for the next.
    Entity* actor = _prey ? gc.other(_prey->vid) : nullptr;
    return actor && lives(*actor) ? actor : nullptr;
}

bool AutoCaccia::within_range(const Entity& actor, float more) const {
    return glm::distance(actor.position, _centre) <= _raggio + more;
}

// Who was badly hurt looks for no more trouble until he feels well again. Whoever comes to him he still fights.
bool AutoCaccia::needs_rest() {
    constexpr double HURT = 0.55, WELL = 0.9;  // one rises with half of it
    // Two limits, so that he doesn't waver around one: with 1000 points he begins to rest below
    // 550 and stops only at 900.
    _rests = double(gc.points[POINT_HP]) < double(gc.points[POINT_MAX_HP]) * (_rests ? WELL : HURT);
    return _rests;
}

Entity* AutoCaccia::_scegli_vittima() {
    constexpr float BESIDE = 5;
    std::erase_if(_left_alone, [](const auto& left) { return now() >= left.second; });
    const Vec3 own = gc.player()->position;
    // Both the limit and the best way so far. When he rests it starts at 5 metres, so only those
    // closer than that are considered.
    float distance = needs_rest() ? BESIDE : std::numeric_limits<float>::infinity();
    Entity* nearest = nullptr;
    for (Entity* actor : gc.world_manager->entities()) {
        const bool wanted = actor->entity_type == EntityType::MONSTER && (is_stone(*actor) ? _pietre : _mostri);
        if (!wanted || !lives(*actor) || _left_alone.contains(actor->entity_id) || !within_range(*actor)) continue;
        const float way = glm::distance(actor->position, own);
        if (way >= distance) continue;
        distance = way;
        nearest = actor;
    }
    return nearest;
}

void AutoCaccia::choose() {
    constexpr float HERE = 2;
    if (const Entity* next = _scegli_vittima()) {
        _prey = {next->entity_id, now()};
        note_place();
        gc.targets._on_entity_clicked(next->entity_id);  // which attacks it
    } else if (glm::distance(gc.player()->position, _centre) > HERE) {
        // Nobody to hunt: he goes back until he is within two metres of the centre.
        go_on(nullptr);
    } else {
        note_place();
    }
}

void AutoCaccia::leave_prey(double seconds) {
    if (_prey) {
        // Has to come before the reset below, which loses the id.
        _left_alone[_prey->vid] = now() + seconds;
        if (gc._target_entity_id == _prey->vid) gc.targets._on_target_deselected();
    }
    _prey.reset();
    stop_walking();
    // Starts the clock anew, so that the next prey doesn't inherit the time he was stuck.
    note_place();
}
