// The automatic hunt: the client asks for it, and hunts by itself once the service has told it to.
#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/text/split.h"
#include "practice/service/answers.h"
#include "practice/service/game_map.h"

namespace practice {

namespace answers {

namespace {

bool is_near_beasts(const Player& player) {
    constexpr float AS_FAR_AS_ONE_HUNTS = 56 * METRE;
    return std::ranges::any_of(player.map.monsters(), [&](const auto& beast) {
        return !beast.second.dead() && glm::distance(beast.second.at, player.at) <= AS_FAR_AS_ONE_HUNTS;
    });
}

// "/auto_hunt start 0?0?0 1?3 60 1 0" and "/auto_hunt end". Everybody sees that he isn't there to talk.
void hunt(Player& player, const std::string& how) {
    constexpr size_t WORDS = 6;
    const bool begins = how.starts_with("start ") && split(how, ' ').size() == WORDS;
    if (!begins && how != "end") return player.line.mistake("wants to hunt like this: \"%s\"", how);
    player.affects = begins ? player.affects | Player::HUNTS_BY_ITSELF : player.affects & ~Player::HUNTS_BY_ITSELF;
    player.refresh_look();
    player.tell_client("auto_hunt " + how);
    if (begins && !is_near_beasts(player)) player.hear("^NO_BEASTS_NEAR*^");
}

const Commands COMMANDS = {{"/auto_hunt", hunt}};

}  // namespace

}  // namespace answers

}  // namespace practice
