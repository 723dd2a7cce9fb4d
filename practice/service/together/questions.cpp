/*
 * Remembers for each player, by name, the last question put to him, and lets a new one through
 * only when that is settled. Asking writes the record and starts a timer; an answer or the timer
 * closes it, whichever is first. Questions in words take the same path and also keep the function
 * that a yes calls.
 */
#include "practice/service/together/questions.h"

#include <map>

#include "engine/core/wait.h"
#include "practice/service/service.h"
#include "practice/service/story.h"
#include "practice/service/together/exchange.h"

namespace practice {

namespace {

constexpr u32 STAYS_OPEN = 30;      // seconds; the client may have lost it behind another one
constexpr double BEFORE_AGAIN = 5;  // after a no

// Shared by all worded questions, so that answering in words can't settle one of another kind.
constexpr const char* IN_WORDS = "in words";

struct Question {
    std::string about, by;
    // While it is open, when it runs out; after a no, when the same asker may try again; after a
    // yes, 0.
    double until = 0;
    bool open = false;  // he hasn't answered yet
    Agreed agreed = {};
};
// The last one that each was asked, by his name: he may be on his way to another map.
struct Questions {
    std::map<std::string, Question> to;
};
Question& last_question(PracticeService& service, const std::string& asked) {
    return service.notes.get_or_add<Questions>().to[asked];
}

void run_out(PracticeService& service, const std::string& asked, double until) {
    Question& question = last_question(service, asked);
    // Timers aren't cancelled, so each checks that its own question is still open. One asked at
    // 100 ends at 130; if it was answered and another asked at 112, the record says 142 and the
    // first timer does nothing.
    if (!question.open || question.until != until) return;
    question.open = false;
    if (Player* asker = service.find_player(question.by)) asker->hear(asked + ": ^NO_ANSWER*^");
    if (Player* player = service.find_player(asked)) player->hear(question.by + " ^WAITS_NO_MORE*^");
}

}  // namespace

bool is_busy(const Player& player) {
    const auto* stories = player.line.child<Stories>();
    return player.dead() || player.exchange || player.merchant || (stories && stories->wait_for_answer());
}

bool ask(Player& asker, Player& asked, const std::string& about) {
    PracticeService& service = asked.map.service;
    Question& last = last_question(service, asked.name);
    // Only the one who was refused has to wait after a no; others may ask at once.
    const bool is_recent = now() < last.until, refused = is_recent && !last.open && last.by == asker.name;
    if (refused || (is_recent && last.open) || is_busy(asked)) {
        asker.hear(asked.name + (refused ? ": ^REFUSED_JUST_NOW*^" : ": ^ASK_LATER*^"));
        return false;
    }
    last = {.about = about, .by = asker.name, .until = now() + STAYS_OPEN, .open = true};
    asker.hear(asked.name + " ^IS_ASKED*^");
    // Takes the name rather than the player, who may be gone by then.
    service.after(STAYS_OPEN, [&service, asked = asked.name, until = last.until] { run_out(service, asked, until); });
    return true;
}

Player* answer(Player& asked, const std::string& about, bool yes) {
    Question& question = last_question(asked.map.service, asked.name);
    Player* asker = asked.map.service.find_player(question.by);
    const bool in_time = question.open && question.about == about;
    // A wrong or late answer leaves the record as it is.
    if (in_time) {
        question.open = false;
        question.until = yes ? 0 : now() + BEFORE_AGAIN;
    }
    if (in_time && asker) return asker;
    if (yes) asked.hear("^ASKER_IS_GONE*^");
    return nullptr;
}

void ask(Player& asker, Player& asked, const std::string& words, const Agreed& agreed) {
    if (!ask(asker, asked, IN_WORDS)) return;
    // Set after asking, which overwrites the whole record.
    last_question(asked.map.service, asked.name).agreed = agreed;
    const auto question = fixed_text<64>(asker.name + " " + words);
    asked.line.send(packet_of(GC_QUEST_CONFIRM, question, STAYS_OPEN, asker.character.id, u8(0)));
}

void answer_in_words(Player& asked, bool yes) {
    // A copy, since the function may ask him something new and so replace the one in the record
    // while it runs.
    const Agreed agreed = last_question(asked.map.service, asked.name).agreed;
    Player* asker = answer(asked, IN_WORDS, yes);
    if (!asker) return;
    if (yes) agreed(*asker, asked);
    else asker->hear(asked.name + ": ^NO_THANKS*^");
}

}  // namespace practice
