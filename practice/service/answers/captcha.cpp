// Whether a person plays: who is asked reads a number from a picture, and hits nobody before.
#include "engine/data/text_forms.h"
#include "engine/platform/platform.h"
#include "practice/service/answers.h"
#include "practice/service/captcha_picture.h"
#include "practice/service/service.h"

namespace practice {

namespace answers {

namespace {

void show(Player& player, const std::string& picture) {
    player.line.send(packet_of(GC_CAPTCHA, fixed_text<16384>(picture)));
}

void ask_for_number(Player& player) {
    player.asked_for = platform.random_whole(0, 999);
    show(player, to_base64(captcha_picture(*player.asked_for)));
}

struct Answer : Packet<3> {
    i16 number = at(1);
};
void answer(Player& player, const Answer& p) {
    if (!player.asked_for) return player.line.mistake("answers %d, but nobody has asked for a number", p.number);
    if (p.number != *player.asked_for) return ask_for_number(player);
    player.asked_for.reset();
    show(player, "1000");  // he has solved it
}

}  // namespace

const Answers CAPTCHA = {{CG_CAPTCHA, answer}};
const Commands CAPTCHA_COMMANDS = {{"/captcha", [](Player& player, const std::string&) { ask_for_number(player); }}};

}  // namespace answers

}  // namespace practice
