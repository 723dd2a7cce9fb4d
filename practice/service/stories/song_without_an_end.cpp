/*
 * Leads the minstrel's story: the player agrees to help, slays the howling dogs and then chooses
 * the word that ends the song. talk() starts the conversation for the stage, while done() counts
 * the dogs between the two. The count lives in progress, and letter() adds it to the text.
 */
#include "practice/service/stories/song_without_an_end.h"

namespace practice {

namespace {

constexpr u32 STRAW_HAT = 304;
constexpr int DOGS = 3;

}  // namespace

Task SongWithoutAnEnd::talk(u32 person) {
    if (person != MINSTREL) return {};
    if (progress.stage == NOT_YET) return is_howled_down();
    if (progress.stage == SILENCE) return is_sung();
    end(MINSTREL, progress.stage == OVER ? "RHYME_AFTER" : "RHYME_GO");
    return {};
}

Task SongWithoutAnEnd::is_howled_down() {
    int answer = co_await ask(MINSTREL, "RHYME_DOGS", {"RHYME_YES", "RHYME_HOW", "RHYME_NO"});
    if (answer == 1) answer = co_await ask(MINSTREL, "RHYME_BAD", {"RHYME_YES", "RHYME_NO"});
    if (answer != 0) co_return end(MINSTREL, "RHYME_LATER");
    reach(DOGS_HOWL);
    end(MINSTREL, "RHYME_GO");
}

std::string SongWithoutAnEnd::letter() const {
    // After the first dog this gives "RHYME_DO_1 1": the stage is part of the key, and the number
    // behind it fills the text.
    return Story::letter() + (progress.stage == DOGS_HOWL ? fill_text(" %d", progress.count) : "");
}

void SongWithoutAnEnd::done(std::string_view deed) {
    if (deed != "slain 101" || progress.stage != DOGS_HOWL) return;
    player.hear(fill_text("^RHYME_COUNT %d*^", ++progress.count));
    // Called even when the stage stays the same, since reach() also sends the letter with its new
    // count and saves. The third dog leads to SILENCE, after which further ones aren't counted.
    reach(progress.count == DOGS ? SILENCE : DOGS_HOWL);
}

Task SongWithoutAnEnd::is_sung() {
    constexpr int WORDS = 9;
    std::vector<std::string> words;
    for (int i = 1; i <= WORDS; ++i) words.push_back(fill_text("RHYME_%d", i));
    const int chosen = co_await ask(MINSTREL, "RHYME_LISTEN", words);
    // The answer is used as an index below. One outside 0 to 8 ends the talk without a reward, and
    // as the stage is still SILENCE, he can ask again.
    if (chosen < 0 || chosen >= WORDS) co_return;
    give(STRAW_HAT, 1, 250, 400);
    // Over before the scene plays, so leaving in the midst of it doesn't let him earn the hat
    // again.
    reach(OVER);
    co_await play(
        "[DELAY value;45]^RHYME_SONG*^[ENTER][SLEEP value;1200][COLOR r;0.97|g;0.87|b;0.6]^" + words[size_t(chosen)] +
        "*^[ENTER][SLEEP value;900][TITLE_IMAGE src;applause]"
    );
    end(MINSTREL, "RHYME_END", STRAW_HAT);
}

}  // namespace practice
