// What a player answers to a question that another one has put to him in words.
#include "practice/service/together/questions.h"

#include "practice/service/answers.h"

namespace practice {

namespace answers {

namespace {

struct Confirm : Packet<6> {
    u8 yes = at(1);
};
void confirm(Player& player, const Confirm& p) { answer_in_words(player, p.yes); }

const Answers CONFIRMATIONS = {{CG_QUEST_CONFIRM, confirm}};

}  // namespace

}  // namespace answers

}  // namespace practice
