// What the player writes: talk, whispers, lines for his party or his guild, feelings, and commands for the client
// itself.
//
//     gc.chat.send_message("/p arrivo");  // "/help" lists them all
//     gc.chat.send_message("/ride");      // what the client doesn't know is for the server
//
// What he gets back is for the chat log, which hears these signals.
#pragma once

#include <deque>
#include <string>

#include "engine/core/geometry.h"
#include "engine/core/signal.h"

class GameClient;

class ChatManager : public Node {
public:
    enum ChatType { NORMAL, WHISPER, SHOUT, PARTY, GUILD, SYSTEM, INFO, NOTICE, BIG_NOTICE, COMMAND };

    explicit ChatManager(GameClient& game_client) : Node("ChatManager"), gc(game_client) {}

    Signal<void(const std::string& sender, const std::string& message, int chat_type)> message_received;
    Signal<void(const std::string& sender, const std::string& message)> whisper_received;
    Signal<void(const std::string& message)> system_message;
    Signal<void(const std::string& emote_name)> emote_requested;

    void send_message(const std::string& text);
    void receive_chat(const std::string& sender, const std::string& message, ChatType type);
    void receive_system_message(const std::string& message);

    static Color get_chat_color(int type);
    static std::string speaker(const std::string& sender, int type);  // "[Whisper] Ada"

    struct Entry {
        std::string sender, message;
        int type;
        std::string time;  // "2027-01-31 18:05:09"
    };
    std::deque<Entry> chat_history;  // the last 100, the oldest first
    std::string last_whisper_from;   // empty: nobody yet

private:
    void entered() override;

    // "/w Ada ci vediamo": the first word behind the command, what follows that, and both.
    struct Arguments {
        std::string first, rest, all;
    };
    struct Command {
        std::string_view word;
        void (ChatManager::*run)(const Arguments& arguments);
        const char* help = nullptr;  // none: others are named first
    };
    static const std::vector<Command> COMMANDS;

    void run_command(const std::string& text);
    static std::string answer_to_trial(std::string_view word, const std::string& argument);  // "": it isn't one
    void show_feeling(const std::string& motion, const std::string& words, const std::string& typed);
    void say(ChatType type, const std::string& text);
    void say_to(ChatType type, const std::string& text, const char* usage);
    void whisper(const std::string& to, const std::string& message);
    void whisper_quickly(const std::string& text);
    void remember(const std::string& sender, const std::string& message, int type);

    void run_whisper(const Arguments& arguments);
    void run_reply(const Arguments& arguments);
    void run_shout(const Arguments& arguments) { say_to(SHOUT, arguments.all, "Uso: /s <messaggio>"); }
    void run_party(const Arguments& arguments) { say_to(PARTY, arguments.all, "Uso: /p <messaggio>"); }
    void run_guild(const Arguments& arguments) { say_to(GUILD, arguments.all, "Uso: /g <messaggio>"); }
    void run_help(const Arguments&);
    void run_clear(const Arguments&);
    void run_fps(const Arguments&);
    void run_health(const Arguments&);
    void run_shake(const Arguments& arguments);
    void run_observer(const Arguments& arguments);
    void run_preset(const Arguments& arguments);
    void run_profile(const Arguments&);

    // ---- chat_world_commands.cpp ----
    void run_weather(const Arguments& arguments);
    void run_weather_test(const Arguments& arguments);
    void run_clouds(const Arguments& arguments);
    void run_seasonal_tint(const Arguments& arguments);

    GameClient& gc;
};
