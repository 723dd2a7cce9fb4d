// What everybody says, in the lower left corner: the lines in the colours of their kinds, tabs that choose among them,
// and the field in which the player writes. As long as nobody has said anything, it only shows under the pointer.
#pragma once

#include <array>
#include <deque>
#include <optional>
#include <string>

#include "engine/ui/controls.h"

class HudChat : public Panel, public WorldInput, public EveryFrame {
public:
    static constexpr size_t CHAT_MAX_CACHE = 200;  // lines

    explicit HudChat(const Place& chat_place);
    static BoxStyle dark_panel();  // in which lies what comes and goes

    Signal<void(const std::string& message)> message_sent;
    Signal<void(const std::string& link)> link_pressed;  // see chat_links.h

    void add_chat_message(
        const std::string& sender, const std::string& message, int msg_type = 0, std::optional<Color> color = {}
    );
    void clear();
    void set_chat_font_size(int size);  // 10 to 24, and keeps it
    int get_chat_font_size() const;
    void _load_chat_font_size();

    void begin_to_write(const std::string& beginning = "");
    bool stop_writing();  // and forgets what was written; false: the player wasn't writing

    Ref<RichText> chat_log;
    Ref<LineEdit> chat_input;

private:
    void arrange() override;
    void update(double delta) override;
    bool world_key(const KeyEvent& event) override;  // its key leads into the field

    struct Line {
        int type;
        TextRuns runs;
    };
    void append(const TextRuns& line);
    bool wanted() const;
    void _on_chat_submitted(const std::string& text);
    void _set_chat_filter(int type);
    bool shows(const Line& line) const { return _chat_filter < 0 || _chat_filter == line.type; }

    Ref<Scroll> _chat_scroll;
    std::deque<Line> _chat_cache;
    int _chat_filter = -1;  // the kind that shows; -1: all
    float _shown = 1;       // 0 to 1, while it comes or goes
};
