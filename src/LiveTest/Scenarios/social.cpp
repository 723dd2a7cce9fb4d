// The options. Times are seconds of the scenario's clock.
//
//     --live-test-gruppo=NAME        from 10 on, invites him into the party
//     --live-test-amico=NAME         from 14 on, asks him to be a friend
//     --live-test-domanda=no         answers what others ask; with anything else it agrees
//     --live-test-guerra=no          answers declarations of war in the same way
//     --live-test-esci-gruppo        at 40, leaves the party
//     --live-test-foto=20,35         takes pictures
//     --live-test-exp                tells of his experience too
//     --live-test-passi="chat:ciao@5;amici-togli:Ada@20"
#include "src/LiveTest/Scenarios/social.h"

#include <boost/algorithm/string/replace.hpp>

#include "engine/platform/platform.h"
#include "src/Client/made_windows.h"
#include "src/LiveTest/heard_line.h"
#include "src/LiveTest/told_players.h"
#include "src/Network/network_manager.h"
#include "src/Packets/together_fields.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Social/messenger_ui.h"
#include "src/World/Actors/entity.h"
#include "src/World/Player/player.h"

namespace {

// Plays one account's part in groups, friendships and wars, and logs what comes of it. entered()
// listens to the packets, then starts the repeated tries, the pictures, the timed steps and
// report(). A step is cut up by SocialStep and its word looked up in SocialSteps::known(), which
// tables such as TALK and FRIENDS fill before the scenario starts. each_frame() answers questions,
// report() tells how things stand, and hear() tells what the server sends. The free functions get
// the scenario as their first argument and hold no state.
constexpr double BETWEEN_TRIES = 5, BETWEEN_REPORTS = 10;

// Splits at the first such letter: "a:b:c" gives "a" and "b:c". Without one, all is in the first
// part and the second is empty. Both are views into text, which must outlive them.
std::pair<std::string_view, std::string_view> cut(std::string_view text, char at) {
    const size_t end = std::min(text.find(at), text.size());
    return {text.substr(0, end), text.substr(std::min(end + 1, text.size()))};
}

}  // namespace

SocialStep::SocialStep(const std::string& action) {
    const auto [its_word, behind] = cut(action, ':');
    const auto [its_first, its_second] = cut(behind, ':');
    // The views are copied into strings here, so the step no longer needs action.
    // "gruppo-ruolo:Runa:2" gives rest "Runa:2", first "Runa" and second "2"; second keeps further
    // colons, and parts not given are empty.
    word = its_word, rest = behind, first = its_first, second = its_second;
}

// ---- What it does, and when ----

void LiveTestSociale::entered() {
    // Connected before anything is sent, so that the answers to the first actions are heard too.
    gc.network_manager.packet_received.connect(this, &LiveTestSociale::hear);
    log("SOCIALE prove attive: %s", given_live_test_options());

    // Three cases: without the option there is no value and each_frame() leaves questions
    // standing, "no" refuses, and other text agrees.
    _answers = live_test_option("--live-test-domanda=");
    _answers_wars = live_test_option("--live-test-guerra=");
    // The lambda keeps a copy of the name, because it is called long after this variable is gone.
    if (const auto name = live_test_option("--live-test-gruppo="))
        repeat(10, BETWEEN_TRIES, [this, who = *name] { return press_in_menu(who, "TARGET_MENU_INVITE_PARTY"); });
    if (const auto name = live_test_option("--live-test-amico="))
        repeat(14, BETWEEN_TRIES, [this, who = *name] { return press_in_menu(who, "TARGET_MENU_FRIEND"); });
    // Goes by chat command with his own id and needs no menu or actor near by, so it reports
    // success at once.
    if (live_test_option("--live-test-esci-gruppo"))
        repeat(40, BETWEEN_TRIES, [this] {
            log("GRUPPO esco dal gruppo (/party_remove)");
            gc.network_manager.send_chat(fill_text("/party_remove %d", gc.game_manager.player_id));
            return true;
        });
    take_pictures(live_test_option("--live-test-foto=").value_or(""));
    for (const auto& [action, time] : timed_steps(live_test_option("--live-test-passi=").value_or("")))
        run(action, time);
    report();
}

// It goes on while he comes to another map.
bool LiveTestSociale::clock_runs() const { return gc.is_in_game; }

void LiveTestSociale::each_frame(double) {
    // Looked for in every frame, since a question can come at any time. It finds those that hang
    // directly on gc, whatever they ask.
    if (_answers) answer(gc, *_answers != "no");
    if (_answers_wars) answer_war(*this, *_answers_wars != "no");
}

Task LiveTestSociale::run(std::string action, double time) {
    co_await at(time);
    log("PASSO %s", action);
    const SocialStep step(action);
    const auto known = SocialSteps::known().find(step.word);
    // A word that no table has leaves just its PASSO line.
    if (known != SocialSteps::known().end()) known->second(*this, step);
}

Task LiveTestSociale::take_pictures(std::string times) {
    // One coroutine takes them in the order given, so the times must rise: in "35,20" the second
    // is not reached before 35.
    for (const std::string& time : pieces(times, ',')) {
        const double when = Json(time).as(0.0);
        co_await at(when);
        const std::string account = platform.argument("--user").value_or("");
        // Whole seconds go into the name: 20.2 and 20.7 would both write "_20.png".
        log("FOTO %s", take_picture(fill_text("sociale_%s_%d.png", account, int(when))));
    }
}

// ---- What a player does ----

void LiveTestSociale::answer(Node& asker, bool yes) {
    auto* question = asker.child<Question>();
    // No question is the usual case, as this is called in each frame.
    if (!question) return;
    // Line breaks are replaced so that the question stays one line in the log.
    const std::string text = boost::replace_all_copy(question->text(), "\n", " / ");
    log("DOMANDA '%s': premo %s", text, yes ? "Si" : "No");
    // Choice 0 agrees; a refusal goes through esc_premuto() instead of another choice.
    if (yes) question->answer(0);
    else question->esc_premuto();
}

// ---- Steps ----

namespace {

using Test = LiveTestSociale;
using Step = SocialStep;

std::string list_of(const std::set<std::string>& keys) { return Json(std::vector(keys.begin(), keys.end())).to_text(); }

// Presses nothing: it sets the other's state beside one's own, with the duel, pvp and gvg lists,
// to show what the menu had to go by. No line comes if no actor has that name.
void tell_why_menu_is_so(Test& test, const Step& step) {
    const GameClient& gc = test.gc;
    for (const Entity* actor : test.actors_named(step.first))
        test.log(
            "PASSO debug menu %s: tipo %d vid %d stato %s | io %s vid %d | duel %d %s | pvp %s | gvg %s",
            step.first,
            int(actor->entity_type),
            actor->entity_id,
            text_of(actor->stato_pc),
            text_of(gc.player()->stato_pc),
            gc.game_manager.player_id,
            gc._duel_mode,
            Json(gc._duel_vids).to_text(),
            list_of(gc._pvp_chiavi),
            list_of(gc._gvg_chiavi)
        );
}

// Nobody reads TALK itself; building it puts the rows into known(). Words must differ across all
// tables, because insert() keeps the row that came first, and the order between files is not
// fixed. "menu" takes the key before the name, as in "menu:TARGET_MENU_FRIEND:Ada". "chat" sends
// rest, so colons in the text survive.
const SocialSteps TALK = {
    {"menu", +[](Test& test, const Step& step) { test.press_in_menu(step.second, step.first); }},
    {"debug-menu", tell_why_menu_is_so},
    {"chat", +[](Test& test, const Step& step) { test.gc.network_manager.send_chat(step.rest); }},
    {"chat-tipo",
     +[](Test& test, const Step& step) { test.gc.network_manager.send_chat(step.second, Json(step.first).as(0)); }},
    {"sussurro", +[](Test& test, const Step& step) { test.gc.network_manager.send_whisper(step.first, step.second); }},
    {"finestra", +[](Test& test, const Step& step) { test.gc.mobile_toggle_window(step.first); }},
};

// ---- Friends ----

MessengerUI& contacts(Test& test) { return window(test.gc, test.gc.messenger_ui); }

void choose(Test& test, const Step& step) {
    // The outcome is logged and not handed back; the callers press their button either way.
    test.log("PASSO seleziona %s: %s", step.first, contacts(test).seleziona(step.first));
}

void remove_friend(Test& test, const Step& step) {
    choose(test, step);
    contacts(test).premi_cancella();
    // This question hangs on the messenger window and not on gc, where each_frame() looks, so it
    // is answered here, with yes whatever --live-test-domanda says.
    test.answer(contacts(test), true);
}

void whisper_to_friend(Test& test, const Step& step) {
    choose(test, step);
    contacts(test).premi_sussurra();
}

void add_friend(Test& test, const Step& step) {
    MessengerUI& window = contacts(test);
    window.show_window();
    window.premi_aggiungi();
    const Ref<Question> question = window.child<Question>();
    // The name must be in the field before choice 0 confirms the question.
    question->descendant<LineEdit>()->text = step.first;
    question->answer(0);
    test.log("PASSO Aggiungi amico '%s': OK premuto", step.first);
}

const SocialSteps FRIENDS = {
    {"amici-apri", +[](Test& test, const Step&) { contacts(test).show_window(); }},
    {"amici-togli", remove_friend},
    {"amici-sussurra", whisper_to_friend},
    {"amici-aggiungi", add_friend},
};

// ---- How things stand ----

void tell_of_friends(Test& test) { test.log("AMICI stato: %s", contacts(test).descrivi()); }

void tell_of_experience(Test& test) {
    if (!live_test_option("--live-test-exp")) return;
    constexpr const char* LINE = "EXP stato: livello %d exp %d st %d ht %d punti stato %d";
    const PlayerPoints& points = test.gc.points;
    // The indexes stand in the order of the words in LINE; change both together.
    test.log(LINE, points[1], points[3], points[12], points[13], points[26]);
}

}  // namespace

Task LiveTestSociale::report() {
    // The order here is the order of the lines in the log. A new one needs the same signature and
    // a row.
    constexpr void (*REPORTS[])(LiveTestSociale&) = {
        tell_of_party,
        tell_of_friends,
        tell_of_dungeon,
        tell_of_experience,
        tell_of_tracker,
        tell_of_board,
        tell_of_mark,
        tell_of_wars,
    };
    while (true) {
        // Waits first, so the first report comes ten seconds after entering.
        co_await pause(BETWEEN_REPORTS);
        for (const auto tell : REPORTS) tell(*this);
    }
}

// ---- What the server says meanwhile ----

namespace {

void tell_of_invitation(Test& test, const PartyInvite& p) {
    test.log("GRUPPO server GC_PARTY_INVITE dal vid %d", p.leader);
}
void tell_of_new_member(Test& test, const PartyAdd& p) {
    test.log("GRUPPO server GC_PARTY_ADD pid %d '%s'", p.pid, p.name);
}
void tell_of_lost_member(Test& test, const PartyRemove& p) { test.log("GRUPPO server GC_PARTY_REMOVE pid %d", p.pid); }
void tell_of_shares(Test& test, const Packet<2>& p) {
    // Leaves out the first byte and widens the others to int, so that they are told as numbers and
    // not as letters.
    const std::vector<int> bytes(p.packet.begin() + 1, p.packet.end());
    test.log("GRUPPO server GC_PARTY_PARAMETER %s", Json(bytes).to_text());
}
void tell_of_contacts(Test& test, const ContactNews& p) {
    std::string told(as_text(p.packet.subspan(4)));
    // Control characters would spoil the log line. The cast matters: where char is signed, a byte
    // such as 0xE8 would be -24, less than a blank, and letters beyond ASCII would be lost.
    std::erase_if(told, [](char letter) { return u8(letter) < ' '; });
    test.log("AMICO server GC_MESSENGER sub=%d (%d byte): %s", p.kind, p.length(), told);
}
// The 7 goes with the last index read here, 6; reading further needs a larger number.
void tell_of_requests(Test& test, const Packet<7>& p) {
    constexpr auto LINE = "BACHECA server GC_GUILD_REQUEST sub %d scheda %d (%d byte)";
    test.log(LINE, p.packet[5], p.packet[6], p.length());
}

// The second parameter of each function decides as what its packet is read.
const PacketTable<Test> TOLD = {
    {GC_MESSENGER, tell_of_contacts},
    {GC_PARTY_INVITE, tell_of_invitation},
    {GC_PARTY_ADD, tell_of_new_member},
    {GC_PARTY_REMOVE, tell_of_lost_member},
    {GC_PARTY_PARAMETER, tell_of_shares},
    {GC_GUILD_REQUEST, tell_of_requests},
};

}  // namespace

void LiveTestSociale::hear(int opcode, BytesView data) {
    // What the table takes is not read as a line as well, so it is told once.
    if (!TOLD.receive(*this, data)) hear_line({opcode, data});
}

void LiveTestSociale::hear_line(const HeardLine& line) {
    // Hides the packet table of the same name within this function. These are beginnings, upper
    // and lower case counting: "PartyX" is told, "party" is not.
    constexpr std::string_view TOLD[] = {"messenger_auth", "OpenGuildRequest", "Party", "Track", "Dungeon", "War"};
    const auto begins = [&line](std::string_view word) { return line.text.starts_with(word); };
    if (line.kind == HeardLine::command && std::ranges::any_of(TOLD, begins)) log("SERVER comando: %s", line.text);
    // Information is told whatever it says, commands only by their beginning; other kinds are
    // passed over.
    if (line.kind == HeardLine::information) log("SERVER chat info: %s", line.text);
}

template MadeScenario made<LiveTestSociale>(GameClient& gc);
