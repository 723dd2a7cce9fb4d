// The automatic hunt: the client asks for it, and hunts by itself once the service has told it to.
#include "engine/text/split.h"
#include "practice/service/answers.h"

namespace practice {

namespace answers {

namespace {

// "/auto_hunt start 0?0?0 1?3 60 1 0" and "/auto_hunt end". Everybody sees that he isn't there to talk.
void hunt(Player& player, const std::string& how) {
    constexpr u64 HUNTS_BY_ITSELF = u64(1) << 53;
    constexpr size_t WORDS = 6;
    const bool begins = how.starts_with("start ") && split(how, ' ').size() == WORDS;
    if (!begins && how != "end") return player.line.mistake("wants to hunt like this: \"%s\"", how);
    player.affects = begins ? player.affects | HUNTS_BY_ITSELF : player.affects & ~HUNTS_BY_ITSELF;
    player.refresh_look();
    player.tell_client("auto_hunt " + how);
}

const Commands COMMANDS = {{"/auto_hunt", hunt}};

}  // namespace

}  // namespace answers

}  // namespace practice
