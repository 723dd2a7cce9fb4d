// Feelings that characters show each other, as the server tells everybody near: "clap 17", "kiss 17 23".
#include "src/Client/server_commands.h"
#include "src/Client/window_ids.h"
#include "src/UI/Character/azioni_ui.h"
#include "src/UI/Character/emote_menu_ui.h"
#include "src/World/Actors/actor.h"

void AzioniUI::wire(GameClient& gc) {
    // This window picks by number and the emote menu by word, but both end in AzioniUI::esegui.
    // Nothing is played here: the commands below do that when the server tells of it.
    azione_scelta.connect(this, [&gc](int action) { esegui(gc, action); });
}
void EmoteMenuUI::wire(GameClient& gc) {
    emote_selected.connect(this, [&gc](const std::string& word) { AzioniUI::esegui(gc, word); });
}

namespace {

const WindowId WINDOWS[] = {
    {"actions", Key::none, &Windows::azioni_ui},  // for fingers
    {"emotes", Key::n, &Windows::emote_menu_ui},
};

using Words = ServerCommand::Words;

void show(Actor& actor, const std::string& clip) {
    log_line("[Emozione] %s su %s", clip, actor.name);
    actor.play_emote(clip);
}

// ---- Alone ----

ServerCommand feeling(std::string_view word, const std::string& clip) {
    // The clip is copied into the lambda, as the row in EMOZIONI outlives this call. An actor who
    // is not here is passed over.
    return {word, 1, [clip](GameClient& gc, const Words& words) {
                if (Actor* actor = gc.actor(words.vid(1))) show(*actor, clip);
            }};
}

// From the server's word to the clip that the actor plays. Several differ in more than the prefix,
// such as "cheer1" and "action_cheers_1", so the clip cannot be built from the word.
const ServerCommand EMOZIONI[] = {
    feeling("clap", "action_clap"),
    feeling("cheer1", "action_cheers_1"),
    feeling("cheer2", "action_cheers_2"),
    feeling("dance1", "action_dance_1"),
    feeling("dance2", "action_dance_2"),
    feeling("dance3", "action_dance_3"),
    feeling("dance4", "action_dance_4"),
    feeling("dance5", "action_dance_5"),
    feeling("dance6", "action_dance_6"),
    feeling("congratulation", "action_congratulation"),
    feeling("forgive", "action_forgive"),
    feeling("angry", "action_angry"),
    feeling("attractive", "action_attractive"),
    feeling("sad", "action_sad"),
    feeling("shy", "action_shy"),
    feeling("cheerup", "action_cheerup"),
    feeling("banter", "action_banter"),
    feeling("joy", "action_joy"),
    feeling("dig_motion", "dig"),
};

// ---- Two together ----

std::string class_of(const Actor& actor) {
    constexpr const char* CLASSI_EMOZIONE[] = {"warrior", "assassin", "sura", "shaman"};
    // Races repeat the four classes in the same order, so the remainder is enough: race 5 gives 1,
    // "assassin". A negative race counts as 0, "warrior", since a negative remainder would index
    // before the array.
    return CLASSI_EMOZIONE[std::max(0, actor.race()) % 4];
}

// Takes a function that picks both clips from the two actors, so that a clip may depend on the
// partner.
template <class ClipWith> ServerCommand encounter(std::string_view word, ClipWith clips) {
    return {word, 2, [clips](GameClient& gc, const Words& words) {
                Actor* first = gc.actor(words.vid(1));
                Actor* second = gc.actor(words.vid(2));
                // Both must be here, or neither moves: one alone would act towards nobody.
                if (!first || !second) return;
                const auto [of_first, of_second] = clips(*first, *second);
                show(*first, of_first);
                show(*second, of_second);
                first->face(*second);
                second->face(*first);
            }};
}

using Clips = std::pair<std::string, std::string>;
// Returns the function that encounter wants, with the kind bound to it. Each clip is named after
// the partner's class, not one's own: when a warrior kisses a shaman, he plays
// "action_kiss_with_shaman" and she "action_kiss_with_warrior".
const auto kiss = [](const std::string& kind) {
    return [kind](const Actor& first, const Actor& second) {
        return Clips(kind + "_with_" + class_of(second), kind + "_with_" + class_of(first));
    };
};

const ServerCommand ENCOUNTERS[] = {
    encounter("kiss", kiss("action_kiss")),
    encounter("french_kiss", kiss("action_french_kiss")),
    encounter("slap", [](const Actor&, const Actor&) { return Clips("action_slap_hurt", "action_slap_hit"); }),
};

}  // namespace
