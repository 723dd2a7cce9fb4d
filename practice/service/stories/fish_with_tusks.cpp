/*
 * Leads the fisherman's story through its two conversations. The first asks whether the player
 * will help and moves him on to LOOKING; the second begins once he comes back with a tusk, asks
 * for a length and pays him. In between and afterwards the fisherman has a single page to say, and
 * before the hen's story is over he leaves the talk to others.
 */
#include "practice/service/stories/fish_with_tusks.h"

#include "engine/text/numbers.h"
#include "engine/text/trim.h"
#include "practice/service/village/workbench.h"

namespace practice {

namespace {

constexpr u32 BOAR_TUSK = 502, RED_POTION = 401;

}  // namespace

bool FishWithTusks::may_begin() const { return is_over("HEN"); }

Task FishWithTusks::talk(u32 person) {
    if (person != FISHERMAN || !may_begin()) return {};
    if (progress.stage == NOT_YET) return was_a_lie();
    if (progress.stage == LOOKING && place_with(player, BOAR_TUSK, 1)) return grows();
    end(FISHERMAN, progress.stage == OVER ? "FISH_AFTER" : "FISH_WAIT");
    return {};
}

Task FishWithTusks::was_a_lie() {
    int answer = co_await ask(FISHERMAN, "FISH_LIE", {"FISH_YES", "FISH_TRUTH", "FISH_NO"});
    // The second question has no FISH_TRUTH, but FISH_YES comes first in both, so 0 means yes
    // whichever page was answered last.
    if (answer == 1) answer = co_await ask(FISHERMAN, "FISH_NAME", {"FISH_YES", "FISH_NO"});
    if (answer != 0) co_return end(FISHERMAN, "FISH_LATER");
    reach(LOOKING);
    end(FISHERMAN, "FISH_GO", BOAR_TUSK);
}

Task FishWithTusks::grows() {
    constexpr int SHORTEST = 5, LONGEST = 40;
    std::string question = "FISH_LENGTH";
    int hands = 0;
    // Zero hands is out of range, so he is asked at least once. 3 asks again with "FISH_SHORT 3",
    // 50 with "FISH_LONG 50", and -2 or a word with "FISH_NO_NUMBER".
    while (hands < SHORTEST || hands > LONGEST) {
        const auto number = read_number<int>(trimmed(co_await ask_to_write(FISHERMAN, question)));
        hands = number.value_or(0);
        if (!number || hands < 0) question = "FISH_NO_NUMBER";
        else question = fill_text(hands < SHORTEST ? "FISH_SHORT %d" : "FISH_LONG %d", hands);
    }
    // He may have sold it meanwhile.
    if (!place_with(player, BOAR_TUSK, 1)) co_return end(FISHERMAN, "FISH_WAIT");
    // From the check above to reach() nothing waits, so the tusk can't go in between. The scene
    // comes after them: whoever leaves during it has his reward and can't earn it twice.
    pay(player, {.needs = {{BOAR_TUSK, 1}}});
    give(RED_POTION, 10, 400, 600);
    reach(OVER);
    co_await play(fill_text(
        "[DELAY value;40]^FISH_TALE*^[ENTER][ENTER][SLEEP value;900]^FISH_GROWS %d*^[ENTER][SLEEP value;900]",
        hands
    ));
    end(FISHERMAN, "FISH_END", RED_POTION);
}

}  // namespace practice
