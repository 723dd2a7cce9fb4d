// Learning skills and using them.
#include <algorithm>

#include "engine/core/tree.h"
#include "engine/core/wait.h"
#include "engine/text/numbers.h"
#include "practice/service/ailments.h"
#include "practice/service/answers.h"
#include "practice/service/fighting.h"
#include "practice/service/service.h"
#include "src/Player/player_skills.h"
#include "src/Services/skill_database.h"

namespace practice {

namespace answers {

namespace {

// ---- Learning ----

void learn_skill(Player& player, const std::string& number) {
    constexpr int MOST = 40, IN_A_GROUP = 6;
    Character& character = player.character;
    // Unreadable and negative numbers become 0, whose place is below 0 and is refused further
    // down.
    const int skill = std::max(read_number<int>(number).value_or(0), 0);
    // Each class has its own run of SKILLS_OF_A_CLASS numbers, and the first run begins at 1. With
    // a race % 4 of 1, the skill SKILLS_OF_A_CLASS + 1 has the place 0 and so belongs to group 1.
    const int place = skill - 1 - character.race % 4 * SKILLS_OF_A_CLASS;
    const int group = place / SKILLS_OF_A_BRANCH + 1;
    // Of each branch only the first six places can be learned; the numbers after them are refused.
    const bool of_class = place >= 0 && place < SKILLS_OF_A_CLASS && place % SKILLS_OF_A_BRANCH < IN_A_GROUP;
    if (!of_class) return player.line.mistake("can't learn skill \"%s\"", number);
    if (character.skill_group != 0 && character.skill_group != group) return player.hear("^OTHER_BRANCH*^");
    if (character.skill_points == 0) return player.hear("^NO_SKILL_POINTS*^");
    // The first skill settles the branch, and only then is the client told of it. This stands
    // after the test for points, so that an attempt without any doesn't bind him.
    if (std::exchange(character.skill_group, group) == 0) player.line.send(say::skill_group(character));
    // A skill he hasn't learned yet gets its entry here, with level 0. The reference lets the step
    // below raise it in place.
    int& level = character.skills[skill];
    if (level == MOST) return player.hear("^NO_BETTER*^");
    ++level;
    --character.skill_points;
    player.line.send(say::skills(character));
    player.refresh_points();
}

// "/combo 2": longer chains of blows, as books teach them elsewhere.
void learn_chains(Player& player, const std::string& level) {
    constexpr int LONGEST = 2;
    // Without a readable number it is the longest: "/combo" gives 2, "/combo 7" also 2, "/combo
    // -1" gives 0.
    player.character.skills[SKILL_COMBO] = std::clamp(read_number<int>(level).value_or(LONGEST), 0, LONGEST);
    player.line.send(say::skills(player.character));
}

// ---- Using ----

// Why it can't be used now; empty: it can.
std::string reason_against(const Player& player, int number, const SkillKind& skill, int level) {
    // The first reason found is the one that gets logged. Waits of up to 0.1 s are let pass.
    constexpr double ON_THE_WAY = 0.1;  // so much later the service hears of it
    const int price = skill.price(level), has = player.character.sp;
    const double wait = player.waits_for(number);
    const Item* weapon = player.character.weapon();
    if (player.dead()) return "is dead";
    if (level == 0) return "doesn't know it";
    if (!skill.suits(weapon ? weapon->kind : nullptr)) return "holds no weapon for it";
    if (wait > ON_THE_WAY) return fill_text("has to wait for %.1f s", wait);
    if (has < price) return fill_text("has %d of %d SP", has, price);
    return "";
}

// With a blow of 100, level 1 does 100 * 11 / 5 = 220 and level 40 does 1000.
int harm(const Player& player, int level) { return blow(player) * (10 + level) / 5; }

void hit_all_around(Player& player, int level) {
    constexpr float AROUND = 6 * METRE;
    // Only monsters are gone through; other players in the circle aren't hit.
    for (const auto& [vid, monster] : player.map.monsters())
        if (glm::distance(monster.at, player.at) < AROUND) hit(player, vid, harm(player, level));
}

// As soon as one sees it spread.
void hit_all_around_soon(const Player& player, int level) {
    constexpr double SPREADS = 0.6;
    // Holds the VID and not the player, who may have left the map by then; in that case nothing is
    // hit. The level is that of the moment of casting, but the circle lies around where he stands
    // when it spreads.
    player.map.after(SPREADS, [&map = player.map, vid = player.vid, level] {
        if (Player* by = map.player(vid)) hit_all_around(*by, level);
    });
}

// He is there at once, unless something stands in his way.
void dash(Player& player, Vec2 to) {
    constexpr float ARM = METRE;
    const Vec2 way = to - player.at;
    const float length = glm::length(way);
    // Near enough already. It also keeps the length from being 0 in the division below.
    if (length <= ARM) return;
    // Stops one metre short: of a way of 5 m he goes 1 - 1 / 5 = 0.8, which is 4 m.
    player.at = player.map.straight_on(player.at, way * (1 - ARM / length));
    player.line.send(say::stands_at(player));
}

// False: that one can't be attacked.
bool hit_one(Player& player, u32 vid, const SkillKind& skill, int level) {
    constexpr float ARM = 1.7f * METRE;
    const Actor* aimed_at = player.map.fighter(vid);
    // Has to come before the search for the victim, which would otherwise measure the reach from
    // the old place.
    if (skill.kind == "charge" && aimed_at) dash(player, aimed_at->at);
    // A skill with less reach than 1.7 m, or with none, still gets that much.
    const Actor* struck = victim(player, vid, std::max(skill.reach, ARM));
    if (!struck) return false;
    // The damage is worked out now and carried along, so a shot does what it was worth when it was
    // loosed.
    const auto arrives = [damage = harm(player, level)](Player& by, u32 whom) { hit(by, whom, damage); };
    if (skill.kind == "shot") launch(player, *struck, skill.with == "BOW" ? BOW_SHOT : SPELL, arrives);
    else arrives(player, vid);
    return true;
}

void help(Player& whom, int number, const SkillKind& skill, int level) {
    if (skill.cures && suffers(whom, POISON)) recover_from(whom, POISON);
    // Either it lasts or it heals at once: at level 4 that is 10 + 5 * 4 = 30.
    if (skill.lasts > 0) whom.strengthen(number, level, skill);
    else whom.heal(10 + 5 * level);
}

struct UseSkill : Packet<9> {
    u32 skill = at(1);
    u32 target = at(5);
};
void use_skill(Player& player, const UseSkill& p) {
    if (player.asked_for) return;
    const int number = int(p.skill);
    Character& character = player.character;
    // This one only switches on and off. It is dealt with before the search among the known
    // skills, and costs neither SP nor waiting.
    if (number == SKILL_COMBO && character.skills[SKILL_COMBO] > 0) {
        player.longer_chains = !player.longer_chains;
        return player.tell_client(player.longer_chains ? "combo 1" : "combo 0");
    }
    const auto& skills = player.map.service.world.skills;
    const auto found = skills.find(number);
    if (found == skills.end()) return player.line.mistake("uses skill %d, which isn't known here", number);
    const SkillKind& skill = found->second;
    if (skill.kind == "passive") return player.hear("^SKILL_IS_PASSIVE*^");
    // Switching off comes before the reasons against it, so it works without SP or while he would
    // have to wait.
    if (skill.toggles && player.is_strengthened(number)) return player.weaken(number);

    // Searched and not indexed, so that a skill he never learned gets no entry.
    const auto known = character.skills.find(number);
    const int level = known == character.skills.end() ? 0 : known->second;
    const std::string reason = reason_against(player, number, skill, level);
    if (!reason.empty()) return player.line.mistake("uses skill %d, but %s", number, reason);

    // The target counts only for a friend and for the attacks at the end. If no player is found
    // for a friend's skill, he helps himself.
    if (skill.kind == "around") hit_all_around_soon(player, level);
    else if (skill.kind == "myself") help(player, number, skill, level);
    else if (skill.kind == "friend") {
        Player* other = player.map.player(p.target);
        help(other ? *other : player, number, skill, level);
    } else if (!hit_one(player, p.target, skill, level)) return;
    // Reached only if the skill was carried out: an attack that finds no victim costs no SP and
    // starts no waiting.
    character.sp -= skill.price(level);
    player.wait_for(number, skill.wait);
    player.refresh_points();
    // The number within his class, counted from 1: with a race % 4 of 1, the skill
    // SKILLS_OF_A_CLASS + 3 is motion 3.
    const int motion = number - character.race % 4 * SKILLS_OF_A_CLASS;
    const bool of_class = motion <= SKILLS_OF_A_CLASS;  // others have no number for those of riders
    player.map.tell_all(say::moves(player, of_class ? say::SKILL | motion : say::STRIKE), &player);
}

}  // namespace

const Answers SKILLS = {{CG_USE_SKILL, use_skill}};
const Commands SKILL_COMMANDS = {{"/skillup", learn_skill}, {"/combo", learn_chains}};

}  // namespace answers

}  // namespace practice
