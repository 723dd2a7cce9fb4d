/*
 * Turns the steps of a story into pages and letters for the client, and keeps a player's stories
 * together. A story's talk() sends a page and waits with co_await on the signal that brings the
 * answer; reach() then moves its stage, tells the client and saves. Stories passes a talk to its
 * children in turn until one speaks, and holds that one conversation, so a new one takes the place
 * of the old. Deeds go to all of them.
 */
#include "practice/service/story.h"

#include <algorithm>

#include "engine/core/find.h"
#include "practice/service/service.h"
#include "practice/service/stories/fish_with_tusks.h"
#include "practice/service/stories/hen_with_a_plan.h"
#include "practice/service/stories/invitation.h"
#include "practice/service/stories/small_talk.h"
#include "practice/service/stories/song_without_an_end.h"
#include "practice/service/stories/tower_chest.h"

namespace practice {

namespace {

std::string text_of(const std::string& key) { return "^" + key + "*^"; }

constexpr std::pair<u32, std::string_view> PORTRAITS[] = {
    {HEN_KEEPER, "hen_keeper"},
    {FISHERMAN, "fisherman"},
    {MINSTREL, "minstrel"},
};

// The speaker with his name, and what he says.
std::string said(u32 speaker, const std::string& text) {
    // People without a portrait still get their name, from the number in the MOB tag.
    const auto* portrait = find_in(PORTRAITS, speaker, &std::pair<u32, std::string_view>::first);
    const std::string face = !portrait ? "" : fill_text("[LEFTIMAGE src;%s]", portrait->second);
    constexpr std::string_view NAME = "[MOB value;%d][COLOR r;0.97|g;0.87|b;0.6]:[/COLOR][ENTER][ENTER]";
    return face + fill_text(NAME, speaker) + text_of(text) + "[ENTER][ENTER]";
}

}  // namespace

// progress is a reference into the character's quests, so is_over() in another story sees a change
// at once. It is declared before player and therefore set first, which is why it is taken from
// its_player.
Story::Story(Player& its_player, int its_number, const std::string& its_name)
    : number(its_number), progress(its_player.character.quests[its_name]), player(its_player), _name(its_name) {}

// ---- How far one has come ----

void Story::reach(int stage) {
    progress.stage = stage;
    for (Story* story : parent()->children<Story>()) {  // the end of one may begin another
        // Read before tell_state(), which overwrites it. Only a letter that wasn't there before is
        // announced: when FISH ends, BEAST gets one and the player hears of it, while a letter
        // that merely changes comes quietly.
        const bool had_letter = story->_has_letter;
        story->tell_state();
        if (story->_has_letter && !had_letter) player.hear("^LETTER_CAME*^");
    }
    player.map.service.save();
}

std::string Story::letter() const {
    // For HEN this gives "HEN_LETTER" at stage 0, "HEN_DO_1" at stage 1 and nothing at 100.
    if (progress.stage == OVER || !may_begin()) return "";
    return progress.stage == NOT_YET ? _name + "_LETTER" : fill_text("%s_DO_%d", _name, progress.stage);
}

void Story::tell_state() {
    const std::string title = text_of(_name + "_TITLE"), says = letter();
    _has_letter = !says.empty();
    const std::string sent = _has_letter ? "[QUESTBUTTON idx;%d|name;%s]" : "[QUESTBUTTON_CLOSE idx;%d|name;%s]";
    player.line.send(say::script(fill_text(sent, number, title), SILENT));
    // A letter that only invites has its button but no entry in the list of quests; an empty text
    // is sent for it, as for a story without a letter.
    const bool is_in_list = _has_letter && says != _name + "_LETTER";
    player.line.send(say::quest(number, is_in_list ? title + "\n" + text_of(says) : ""));
}

void Story::read_letter() {
    const std::string says = letter();
    // The number comes from outside, and the story may have no letter now, so it is worked out
    // afresh instead of trusting the button.
    if (says.empty()) return player.line.mistake("reads letter %d, which isn't there", number);
    send("[BGIMAGE src;letter][COLOR r;0.23|g;0.14|b;0.07]" + text_of(says) + "[ENTER][ENTER][DONE]", LETTER);
}

// ---- Pages ----

void Story::send(const std::string& script, Skin skin) {
    // Marks the story as the one that took up the talk, which Stories::talk() looks at.
    spoke = true;
    player.line.send(say::script(script, skin));
}

Signal<void(int choice)>& Story::ask(u32 speaker, const std::string& text, const std::vector<std::string>& choices) {
    std::string question = "[QUESTION ";
    // The page counts from 1, the stories compare from 0. HEN_YES and HEN_NO become "[QUESTION
    // 1;^HEN_YES*^|2;^HEN_NO*^|]".
    for (size_t i = 0; i < choices.size(); ++i) question += fill_text("%d;%s|", i + 1, text_of(choices[i]));
    send(said(speaker, text) + question + "]");
    return answered;
}

Signal<void(const std::string& text)>& Story::ask_to_write(u32 speaker, const std::string& text) {
    send(said(speaker, text) + "[INPUT]");
    return typed;
}

Signal<void(int choice)>& Story::play(const std::string& scene) {
    // The screen stays black until end() lights it, so a conversation that plays a scene has to
    // finish with end().
    _is_dark = true;
    send("[FADE_OUT]" + scene + "[ENTER][NEXT]", CINEMA);
    return answered;
}

void Story::count_down(u32 speaker, const std::string& text, int seconds) {
    send(said(speaker, text) + fill_text("[TEXT_HORIZONTAL_ALIGN_CENTER][CONFIRM_WAIT timeout;%d]", seconds));
}
void Story::stop_counting() { send("[END_CONFIRM_WAIT]", SILENT); }

void Story::end(u32 speaker, const std::string& text, u32 item) {
    const std::string shown = fill_text("[INSERT_IMAGE index;0|total;1|image_type;item|idx;%d][ENTER]", item);
    // Reads the flag and clears it, so the light comes on once for each scene.
    const std::string light = std::exchange(_is_dark, false) ? "[FADE_IN speed;0.015]" : "";
    send(light + said(speaker, text) + (item ? shown : "") + "[DONE]");
}

// What has no room in his bag, lies at his feet.
void Story::give(u32 item, u32 count, i64 gold, i64 exp) {
    const Item reward = {&player.map.service.world.items.at(item), count};
    if (!player.take(reward)) player.map.drop(player.at, reward);
    player.character.gold += gold;
    player.gain_exp(exp);
}

// ---- All of them ----

Stories::Stories(Player& player) {
    for (const Invitation::Kind& kind : Invitation::ALL) add<Invitation>(player, kind);  // thanks come before all else
    add<HenWithAPlan>(player);
    add<FishWithTusks>(player);
    add<SongWithoutAnEnd>(player);
    add<TowerChest>(player);
    // Last, because the first story that speaks wins. Placed earlier, it would answer for the
    // fisherman each time, and the stories he has a part in would never hear of him.
    add<SmallTalk>(player);
}

void Stories::entered() {
    for (Story* story : children<Story>()) story->tell_state();
}

bool Stories::talk(u32 person) {
    for (Story* story : children<Story>()) {
        story->spoke = false;
        // This relies on a conversation running up to its first wait before talk() returns; by
        // then it has sent its page and set spoke.
        const Task conversation = story->talk(person);
        if (!story->spoke) continue;
        // The old conversation ends only when a new one has spoken, so a person with nothing to
        // say doesn't break it off. Left running, it would wait beside the new one and could take
        // the same answer.
        std::exchange(_conversation, conversation).stop();
        _teller = story;
        return true;
    }
    return false;
}

void Stories::read_letter(u32 number) {
    for (Story* story : children<Story>())
        if (story->number == int(number)) story->read_letter();
}

void Stories::done(const std::string& deed) {
    for (Story* story : children<Story>()) story->done(deed);
}

}  // namespace practice
