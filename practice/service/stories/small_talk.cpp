/*
 * Gives villagers something to say when no other story speaks for them: the fisherman and the
 * woodcutter have one page each, and the porter offers a card game, which the client starts if the
 * player picks the first answer.
 */
#include "practice/service/stories/small_talk.h"

namespace practice {

Task SmallTalk::talk(u32 person) {
    if (person == FISHERMAN) end(person, "FISHERMAN_SAYS");
    if (person == WOODCUTTER) end(person, "WOODCUTTER_SAYS");
    if (person == PORTER) return plays_cards();
    return {};
}

Task SmallTalk::plays_cards() {
    if (co_await ask(PORTER, "PORTER_SAYS", {"PORTER_CARDS", "PORTER_BYE"}) == 0) player.tell_client("StartCatchKing");
}

}  // namespace practice
