// The player's whispers: a small window for each one with whom he talks. It takes the place of the whole screen, but
// only these windows get the pointer.
//
//     window(gc, gc.whisper_ui).open_conversation("Ada");
//     window(gc, gc.whisper_ui).receive_message("Ada", "ci vediamo al mulino");
#pragma once

#include <map>
#include <string>

#include "engine/ui/controls.h"
#include "src/UI/Kit/escape_chain_window.h"

class GameClient;

class WhisperUI : public Control, public EscapeChainWindow {
public:
    WhisperUI();
    void wire(GameClient& gc);

    void open_conversation(const std::string& player_name);  // there or new, in front of everything
    void receive_message(const std::string& sender, const std::string& message);
    void sent_message(const std::string& target, const std::string& message);
    void strike_last_line(const std::string& target);  // it didn't go out

    bool talks_with(const std::string& player_name) const { return _conversations.contains(player_name); }
    // Others open only so many windows; he himself opens as many as he likes.
    bool has_room_for(const std::string& sender) const { return talks_with(sender) || _conversations.size() < PLACES; }

    static constexpr size_t PLACES = 5;  // each a little beside the one before; then they begin anew

    Signal<void(const std::string& target, const std::string& message)> whisper_sent;
    Signal<void(const std::string& player_name)> window_closed;

    bool esc_premuto() override;
    bool esc_aperta() const override { return is_shown(this) && !_conversations.empty(); }

private:
    struct Conversation {
        Ref<Control> window;
        Ref<RichText> log;
        Ref<LineEdit> field;
    };

    Conversation& conversation(const std::string& player_name);
    void add_line(const std::string& with, const std::string& speaker, const std::string& message, Color color);
    void send(const std::string& target, const std::string& message);
    void close(const std::string& player_name);

    std::map<std::string, Conversation> _conversations;
    size_t _place = 0;  // of the next one
};
