/*
 * Turns a chat line that is nothing but an emoticon into an effect at the height of the speaker's
 * model: the text is looked up in a table, and its place there is the index by which emoticon()
 * attaches the effect.
 */
#include "src/World/Actors/emoticon.h"

#include <limits>

#include "engine/core/tree.h"
#include "src/Services/metre.h"
#include "src/World/Effects/effetti_attore.h"

namespace {

struct Emoticon {
    const char* text;
    const char* effect;
};
constexpr Emoticon EMOTICON[] = {
    {":sweat:", "sweat"},
    {":money:", "money"},
    {":happy:", "happy"},
    {":love_s:", "love_s"},
    {":love_l:", "love_l"},
    {":angry:", "angry"},
    {":aha:", "aha"},
    {":gloom:", "gloom"},
    {":sorry:", "sorry"},
    {"(!)", "!_mix_back"},
    {"(?)", "question"},
    {":fish:", "fish"},
};

struct LastEmoticon {  // a note of the actor's effects
    Ref<EffettoKalvo> effect = {};
    double shown_at = -std::numeric_limits<double>::infinity();
};

// A line begins with the speaker's name, a blank, a colon and another blank.
std::string without_name(const std::string& line) {
    const size_t colon = line.find(':');
    // "Ada : :happy:" has its first colon at 4, so the text begins at 6. A line without a colon,
    // or one that ends with its first, is compared whole.
    return colon == line.npos || colon + 1 >= line.size() ? line : line.substr(colon + 2);
}

}  // namespace

bool emoticon_da_chat(Actor& actor, const std::string& text) {
    const auto meant = std::ranges::find(EMOTICON, without_name(text), &Emoticon::text);
    if (meant == std::end(EMOTICON)) return false;
    emoticon(actor, int(meant - EMOTICON));
    return true;
}

void emoticon(Actor& actor, int index) {
    constexpr double PAUSE = 1;  // seconds
    if (index < 0 || index >= int(std::size(EMOTICON))) return;
    auto& effetti = EffettiAttore::di(actor);
    auto& last = effetti.notes.get_or_add<LastEmoticon>();
    // While the last effect is there, or less than a second after it began, another request is
    // dropped; emoticon_da_chat() returns true all the same.
    if (last.effect || now() - last.shown_at < PAUSE) return;
    const std::string file = fill_text("d:/orvu work/effect/etc/emoticon/%s.mse", EMOTICON[index].effect);
    last = {effetti.aggancia(file, "", {0, 0, effetti.altezza_modello() * METRE}), now()};
}
