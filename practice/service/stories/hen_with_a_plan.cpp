/*
 * Leads the story of the lost hen from her keeper to the fisherman and back. talk() picks a
 * conversation by the person and the stage, and each conversation moves the stage on with reach():
 * asked for help, hen found, hen home. Finding her means to give no answer while a countdown runs,
 * and at the end the player names her; the name is kept in progress.word, from which later pages
 * take it.
 */
#include "practice/service/stories/hen_with_a_plan.h"

#include "engine/core/tree.h"
#include "engine/text/trim.h"
#include "engine/text/utf8.h"

namespace practice {

namespace {

constexpr u32 FLOWER_WREATH = 305;

// It comes back within other texts, where digits, signs and plain blanks have a meaning.
std::string as_a_name(const std::string& typed) {
    constexpr char32_t FIRM_BLANK = 0xA0;
    std::u32string name;
    for (const char32_t letter : to_code_points(trimmed(typed))) {
        // Blanks at the start or in a row are dropped, and the others become firm. "Big  Hen2"
        // turns into "Big", one firm blank and "Hen": the digit falls out below, as do ASCII
        // signs.
        if (letter == ' ' && !name.empty() && name.back() != FIRM_BLANK) name += FIRM_BLANK;
        const bool latin = (letter >= 'A' && letter <= 'Z') || (letter >= 'a' && letter <= 'z');
        if ((latin || letter > 0x7F) && name.size() < 16) name += letter;
    }
    // "123" leaves nothing, and a text that ends with an empty name would have nothing to show.
    return name.empty() ? "Berta" : to_utf8(name);
}

}  // namespace

HenWithAPlan::HenWithAPlan(Player& player) : Story(player, 1, "HEN") {
    // Connected for as long as the story lives, so answers to its other pages set the flag too.
    answered.connect(this, [this](int) { _twitched = true; });
}

Task HenWithAPlan::talk(u32 person) {
    const int stage = progress.stage;
    if (person == HEN_KEEPER && stage == FOUND) return comes_home();
    if (person == HEN_KEEPER && stage == SEARCHED) end(HEN_KEEPER, "HEN_GO");
    if (person == HEN_KEEPER && stage == OVER) end(HEN_KEEPER, "HEN_AFTER " + progress.word);
    if (person == HEN_KEEPER && stage == NOT_YET) return is_missing();
    if (person == FISHERMAN && stage == SEARCHED) return sits_in_the_boat();
    return {};
}

Task HenWithAPlan::is_missing() {
    int answer = co_await ask(HEN_KEEPER, "HEN_LOST", {"HEN_YES", "HEN_WHAT", "HEN_NO"});
    if (answer == 1) answer = co_await ask(HEN_KEEPER, "HEN_PLAN", {"HEN_YES", "HEN_NO"});
    if (answer != 0) co_return end(HEN_KEEPER, "HEN_LATER");
    reach(SEARCHED);
    end(HEN_KEEPER, "HEN_GO");
}

Task HenWithAPlan::sits_in_the_boat() {
    if (co_await ask(FISHERMAN, "HEN_BOAT", {"HEN_STAND", "HEN_HURRY"}) == 0) co_await counts_to_eight();
    else end(FISHERMAN, "HEN_LATER");
}

Task HenWithAPlan::counts_to_eight() {
    constexpr int SECONDS = 8;
    count_down(FISHERMAN, "HEN_STILL", SECONDS);
    // The answers that led here have set the flag already. Without this the wait below would end
    // at once.
    _twitched = false;
    const double comes_at = now() + SECONDS;
    co_await until([=, this] { return _twitched || now() >= comes_at; });
    // Asked before the time is, so an answer that comes in the same moment as the end of the
    // countdown still counts as a move.
    if (_twitched) co_return end(FISHERMAN, "HEN_MOVED");
    stop_counting();
    reach(FOUND);
    end(FISHERMAN, "HEN_CAME");
}

Task HenWithAPlan::comes_home() {
    // Set before reach(), which sends the letters anew and saves.
    progress.word = as_a_name(co_await ask_to_write(HEN_KEEPER, "HEN_HOME"));
    reach(OVER);
    give(FLOWER_WREATH, 1, 150, 250);
    end(HEN_KEEPER, "HEN_NAMED " + progress.word, FLOWER_WREATH);
}

}  // namespace practice
