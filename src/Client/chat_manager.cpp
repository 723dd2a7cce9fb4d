/*
 * Takes chat in both directions and keeps the last hundred lines. What arrives is stored and
 * passed on by signals to whoever shows it. What the player types goes through send_message(),
 * which parts commands, quick whispers and plain talk; run_command() tries feelings, then
 * COMMANDS, then the trial answers, and leaves the rest to the server. Answers to commands go out
 * by system_message alone and aren't stored, and say() just sends. last_whisper_from links the two
 * directions: an incoming whisper sets it and run_reply() reads it.
 */
#include "src/Client/chat_manager.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/files/json.h"
#include "engine/platform/platform.h"
#include "engine/text/lower_case.h"
#include "engine/text/split.h"
#include "engine/text/trim.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Reports/health_check.h"
#include "src/UI/Developer/debug_profiler_hud.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Display/observer_overlay.h"
#include "src/UI/Social/whisper_ui.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/render_config.h"
#include "src/World/world_manager.h"

namespace {

// ---- Looks ----

struct Look {
    Color color;
    const char* prefix = "";
};
const std::map<int, Look> LOOKS = {
    {ChatManager::WHISPER, {{0, 1, 1}, "[Whisper] "}},
    {ChatManager::SHOUT, {{1, 1, 0}, "[Shout] "}},
    {ChatManager::PARTY, {{0, 1, 0}, "[Party] "}},
    {ChatManager::GUILD, {{1, 165 / 255.0f, 0}, "[Gilda] "}},
    {ChatManager::SYSTEM, {{1, 0, 0}, "[Sistema] "}},
    {ChatManager::INFO, {{100 / 255.0f, 149 / 255.0f, 237 / 255.0f}}},
    {ChatManager::NOTICE, {{1, 105 / 255.0f, 180 / 255.0f}, "[Avviso] "}},
    {ChatManager::BIG_NOTICE, {{1, 215 / 255.0f, 0}}},
    {ChatManager::COMMAND, {{211 / 255.0f, 211 / 255.0f, 211 / 255.0f}}},
};
Look look_of(int type) { return value_in(LOOKS, type); }

// ---- Feelings ----

struct Feeling {
    std::string_view command;  // behind the "/", it is the motion's name too
    const char* text;
};
constexpr Feeling EMOTE_COMMANDS[] = {
    {"/clap", "applaude"},
    {"/cheer", "esulta"},
    {"/kiss", "manda un bacio"},
    {"/angry", "e' arrabbiato"},
    {"/sad", "e' triste"},
    {"/shy", "e' timido"},
    {"/joy", "e' felice"},
};

// Null means that it is no feeling. Expects lower case; "/dance16" still counts, while "/dance17"
// goes on as some other command.
const char* text_of_feeling(const std::string& command) {
    constexpr int DANCES = 16;
    for (int dance = 1; dance <= DANCES; ++dance)
        if (command == "/dance" + std::to_string(dance)) return "balla";
    const auto* feeling = std::ranges::find(EMOTE_COMMANDS, command, &Feeling::command);
    return feeling == std::end(EMOTE_COMMANDS) ? nullptr : feeling->text;
}

// ---- Words ----

double number(const std::string& text, double otherwise, double most) {
    // Typed values are held between 0 and most, so 9 with a limit of 2 gives 2; the default isn't
    // limited.
    return text.empty() ? otherwise : std::clamp(Json(text).as(0.0), 0.0, most);
}

}  // namespace

Color ChatManager::get_chat_color(int type) { return look_of(type).color; }

std::string ChatManager::speaker(const std::string& sender, int type) { return look_of(type).prefix + sender; }

// Whoever plays next has heard none of it.
void ChatManager::entered() {
    // Without this, /r would answer somebody who had written to the character before.
    gc.character_left.connect(this, [this] {
        chat_history.clear();
        last_whisper_from.clear();
    });
}

// ---- What comes in ----

void ChatManager::remember(const std::string& sender, const std::string& message, int type) {
    constexpr size_t MAX_HISTORY = 100;
    const LocalTime time = platform.local_time(platform.unix_time());
    const std::string date = fill_text("%04d-%02d-%02d", time.year, time.month, time.day);
    const std::string clock = fill_text("%02d:%02d:%02d", time.hour, time.minute, time.second);
    chat_history.push_back({sender, message, type, date + " " + clock});
    // The new line is already in, so the 101st pushes out the oldest.
    if (chat_history.size() > MAX_HISTORY) chat_history.pop_front();
}

void ChatManager::receive_chat(const std::string& sender, const std::string& message, ChatType type) {
    if (type == WHISPER) {
        // Set before the signals, so that a listener already finds whom to answer. A whisper sets
        // off both signals, other types just message_received.
        last_whisper_from = sender;
        whisper_received.emit(sender, message);
    }
    remember(sender, message, type);
    message_received.emit(sender, message, type);
}

void ChatManager::receive_system_message(const std::string& message) {
    remember("Sistema", message, SYSTEM);
    // Unlike receive_chat() this ends in system_message, not message_received. Emitting the signal
    // directly, as the commands do, leaves a line out of the history.
    system_message.emit(message);
}

// ---- What goes out ----

void ChatManager::send_message(const std::string& text) {
    // A slash starts a command and a quotation mark a quick whisper, which is passed on without
    // the mark. Empty text does nothing.
    if (text.starts_with('/')) run_command(text);
    else if (text.starts_with('"')) whisper_quickly(text.substr(1));
    else if (!text.empty()) say(NORMAL, text);
}

void ChatManager::say(ChatType type, const std::string& text) {
    constexpr int TALK = 0, TO_PARTY = 3, TO_GUILD = 4, TO_ALL = 6;  // as the server counts
    // Types other than these three go out as plain talk.
    const int kind = type == SHOUT ? TO_ALL : type == PARTY ? TO_PARTY : type == GUILD ? TO_GUILD : TALK;
    gc.network_manager.send_chat(text, kind);
}

void ChatManager::say_to(ChatType type, const std::string& text, const char* usage) {
    if (text.empty()) system_message.emit(usage);
    else say(type, text);
}

void ChatManager::whisper(const std::string& to, const std::string& message) {
    if (to.empty() || message.empty()) return;
    gc.network_manager.send_whisper(to, message);
    // last_whisper_from stays as it is: /r answers whoever wrote last, not the one written to
    // last.
    remember("A " + to, message, WHISPER);
    // Shown in one place: in the whisper window if that talks with him, else in the chat.
    if (gc.whisper_ui && gc.whisper_ui->talks_with(to)) gc.whisper_ui->sent_message(to, message);
    else message_received.emit("A " + to, message, WHISPER);
}

void ChatManager::whisper_quickly(const std::string& text) {
    const auto [to, message] = halves(text);
    // Without a space the message can't be told from the name. "Anna ciao" passes, "Anna" gets the
    // format, and a name followed by mere spaces gets the second answer.
    if (text.find(' ') == text.npos) system_message.emit("Formato whisper: \"nome messaggio");
    else if (trimmed(message).empty()) system_message.emit("Messaggio vuoto");
    else whisper(to, trimmed(message));
}

// ---- Commands ----

const std::vector<ChatManager::Command> ChatManager::COMMANDS = {
    {"/w", &ChatManager::run_whisper, "/w <nome> <msg> - Whisper"},
    {"/whisper", &ChatManager::run_whisper},
    {"/r", &ChatManager::run_reply, "/r <msg> - Rispondi whisper"},
    {"/reply", &ChatManager::run_reply},
    {"/s", &ChatManager::run_shout, "/s <msg> - Shout (costa vazo)"},
    {"/shout", &ChatManager::run_shout},
    {"/p", &ChatManager::run_party, "/p <msg> - Chat party"},
    {"/party", &ChatManager::run_party},
    {"/g", &ChatManager::run_guild, "/g <msg> - Chat gilda"},
    {"/guild", &ChatManager::run_guild},
    {"/help", &ChatManager::run_help},
    {"/weather", &ChatManager::run_weather, "/weather <tipo> - Meteo (rain/snow/storm/clear/foggy)"},
    {"/clear", &ChatManager::run_clear, "/clear - Pulisci chat"},
    {"/fps", &ChatManager::run_fps},
    {"/health", &ChatManager::run_health},
    {"/shake", &ChatManager::run_shake},
    {"/test_observer", &ChatManager::run_observer},
    {"/weather_test", &ChatManager::run_weather_test},
    {"/clouds", &ChatManager::run_clouds},
    {"/seasonal_tint", &ChatManager::run_seasonal_tint},
    {"/preset", &ChatManager::run_preset},
    {"/profile", &ChatManager::run_profile},
};

// What developers may still ask for, though there is nothing to try any more: they only get an answer.
std::string ChatManager::answer_to_trial(std::string_view word, const std::string& argument) {
    struct Trial {
        std::string_view word;
        const char* answer;
        std::string_view no = {}, yes = {};  // arguments that it tells apart
    };
    constexpr Trial TRIALS[] = {
        {"/reload_shaders", "Shader reload non supportato da Velmo runtime"},
        {"/test_auction", "Test auction bid feedback"},
        {"/test_biolog", "Test biolog progress glow"},
        {"/test_marriage", "Test marriage ring effect"},
        {"/test_lottery", "Test lottery wheel (won=%s)", "", "win"},
        {"/test_break_marriage", "Test break marriage effect"},
        {"/test_petition", "Test petition"},
        {"/test_vote", "Test vote (positive=%s)", "no"},
    };
    const auto* trial = std::ranges::find(TRIALS, word, &Trial::word);
    // Empty tells run_command() that the word is unknown here too, so that it goes to the server.
    if (trial == std::end(TRIALS)) return "";
    // Trials with a yes are true for that word alone, the others for whatever isn't their no:
    // "/test_lottery win" and "/test_vote yes" give true, "/test_vote no" false.
    return fill_text(trial->answer, trial->yes.empty() ? argument != trial->no : argument == trial->yes);
}

void ChatManager::run_command(const std::string& text) {
    // "/W Anna ciao bella" gives the word "/w", first "Anna", rest "ciao bella" and all "Anna ciao
    // bella". Just the word is put in lower case; names and messages keep theirs, and the server
    // gets the text as typed.
    const auto [typed, all] = halves(text);
    const auto [first, rest] = halves(all);
    const std::string word = lower_case(typed);
    // The motion is the word without its slash: "/dance3" plays "dance3".
    if (const char* feeling = text_of_feeling(word)) return show_feeling(word.substr(1), feeling, text);
    if (const Command* command = find_in(COMMANDS, word, &Command::word)) (this->*command->run)({first, rest, all});
    else if (const std::string answer = answer_to_trial(word, first); !answer.empty()) system_message.emit(answer);
    else gc.network_manager.send_chat(text);
}

void ChatManager::show_feeling(const std::string& motion, const std::string& words, const std::string& typed) {
    // His own character moves at once, without waiting for the server. If there is none, the rest
    // still happens.
    if (Player* own = gc.player()) own->play_emote(motion);
    gc.network_manager.send_chat(typed);  // all others see it too
    system_message.emit("* " + words);
    emote_requested.emit(motion);
}

void ChatManager::run_whisper(const Arguments& arguments) {
    // An empty rest covers a missing name as well as a missing message.
    if (arguments.rest.empty()) system_message.emit("Uso: /w <nome> <messaggio>");
    else whisper(arguments.first, arguments.rest);
}

// Sends all, not first: "/r a b" has to carry both words.
void ChatManager::run_reply(const Arguments& arguments) {
    if (last_whisper_from.empty()) system_message.emit("Nessun whisper da rispondere");
    else if (arguments.all.empty()) system_message.emit("Uso: /r <messaggio>");
    else whisper(last_whisper_from, arguments.all);
}

void ChatManager::run_help(const Arguments&) {
    system_message.emit("=== Comandi Chat ===");
    // Commands without a help text, such as the long aliases, stay out of the list.
    for (const Command& command : COMMANDS)
        if (command.help) system_message.emit(command.help);
    for (const char* line :
         {"\"nome msg - Whisper veloce",
          "=== Emote ===",
          "/clap /cheer /kiss /angry /sad /shy /joy",
          "/dance1../dance16 - Balli"})
        system_message.emit(line);
}

void ChatManager::run_clear(const Arguments&) {
    // History and display are separate, so both are emptied. last_whisper_from stays, and /r still
    // works.
    chat_history.clear();
    if (gc.game_hud) gc.game_hud->chat->clear();
    // Comes after the clearing, or it would vanish with the rest.
    system_message.emit("Chat pulita");
}

void ChatManager::run_fps(const Arguments&) { system_message.emit(fill_text("FPS: %.0f", platform.frames_per_second)); }

void ChatManager::run_health(const Arguments&) { system_message.emit(HealthCheck::run().summary); }

void ChatManager::run_shake(const Arguments& arguments) {
    auto* camera = gc.world_manager ? gc.world_manager->child<Camera3DController>() : nullptr;
    if (!camera) return system_message.emit("Camera3DController non disponibile");
    // "/shake 5" shakes by 2, the most allowed, for the default 0.5 seconds.
    const double amount = number(arguments.first, 0.3, 2), duration = number(arguments.rest, 0.5, 5);
    camera->shake(float(amount), float(duration));
    system_message.emit(fill_text("Camera shake: amount=%.2f dur=%.1fs", amount, duration));
}

void ChatManager::run_preset(const Arguments& arguments) {
    const std::optional<i64> wanted = Json(arguments.first).whole();
    if (arguments.first.empty()) return system_message.emit("Uso: /preset 0-3");
    // The cast below takes any number, so the range has to be tested first.
    if (!wanted || *wanted < 0 || *wanted > 3) return system_message.emit("Preset valido: 0=LOW 1=MED 2=HIGH 3=ULTRA");
    gc.child<RenderConfig>()->apply_preset(QualityPreset(*wanted));
    system_message.emit(fill_text("Preset: %d applicato", *wanted));
}

void ChatManager::run_profile(const Arguments&) {
    gc.child<DebugProfilerHUD>()->_start_profile_capture();
    system_message.emit("Profile 5s avviato");
}

void ChatManager::run_observer(const Arguments& arguments) {
    // Just the exact "off" switches it off; without an argument it comes on.
    const bool active = arguments.first != "off";
    set_observer_overlay(gc, active);
    system_message.emit(fill_text("Observer overlay: %s", active));
}
