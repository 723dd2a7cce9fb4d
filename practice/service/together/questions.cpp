#include "practice/service/together/questions.h"

#include "engine/core/tree.h"
#include "practice/service/service.h"

namespace practice {

namespace {

constexpr double STAYS_OPEN = 30;   // seconds; the client may have lost it behind another one
constexpr double BEFORE_AGAIN = 5;  // after a no

}  // namespace

bool ask(Player& asker, Player& asked, const std::string& about) {
    const Player::Question& last = asked.question;
    const bool refused = !last.open && last.by == asker.name;
    if (now() < last.until && (last.open || refused)) {
        asker.hear(asked.name + ": ^ASK_LATER*^");
        return false;
    }
    asked.question = {.about = about, .by = asker.name, .until = now() + STAYS_OPEN, .open = true};
    return true;
}

Player* answer(Player& asked, const std::string& about, bool yes) {
    Player::Question& question = asked.question;
    Player* asker = asked.map.service.find_player(question.by);
    const bool in_time = question.open && question.about == about && now() < question.until;
    if (in_time) {
        question.open = false;
        question.until = yes ? 0 : now() + BEFORE_AGAIN;
    }
    if (in_time && asker) return asker;
    if (yes) asked.hear("^ASKER_IS_GONE*^");
    return nullptr;
}

}  // namespace practice
