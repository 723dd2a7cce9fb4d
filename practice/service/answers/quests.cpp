// What a player answers to those who tell him something.
#include "practice/service/answers.h"
#include "practice/service/story.h"

namespace practice {

namespace answers {

namespace {

// The member pointer picks the signal, so choices and typed text share one way to whoever is
// telling now.
void tell(Player& player, auto Story::*heard, const auto& said) {
    if (Story* teller = player.line.child<Stories>()->teller()) (teller->*heard).emit(said);
    else player.line.mistake("answers, though nobody asks");
}

struct Answer : Packet<2> {
    u8 choice = at(1);
};
void answer(Player& player, const Answer& p) { tell(player, &Story::answered, int(p.choice)); }

// One byte goes before the text: 64 make a packet of 65 bytes. The base must be named in full,
// since the field text hides the function of the same name.
template <size_t length> struct Typed : Packet<length + 1> {
    std::string text = this->Packet<length + 1>::text(1, length);
};
template <size_t length> void type(Player& player, const Typed<length>& p) { tell(player, &Story::typed, p.text); }

struct Letter : Packet<5> {
    u32 number = at(1);
};
// Needs no teller, unlike the answers above.
void read_letter(Player& player, const Letter& p) { player.line.child<Stories>()->read_letter(p.number); }

}  // namespace

const Answers QUESTS = {
    {CG_SCRIPT_ANSWER, answer},
    {CG_QUEST_INPUT_STRING, type<64>},
    {CG_SCRIPT_BUTTON, read_letter},
    {CG_QUEST_INPUT_LONG_STRING, type<511>},
};

}  // namespace answers

}  // namespace practice
