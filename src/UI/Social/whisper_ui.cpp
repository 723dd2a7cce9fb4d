/*
 * Holds one window for each player he whispers with, found by that player's name. Lines that come
 * in, lines that are sent and openings all go through conversation(), which makes the window when
 * it is first needed; only open_conversation() takes the keyboard focus. What he types goes from
 * the field to send(), which shows the line and then emits it. Closing drops the entry together
 * with its text, so the next message from the same player starts an empty window.
 */
#include "src/UI/Social/whisper_ui.h"

#include <algorithm>

#include "engine/text/trim.h"
#include "src/Chat/chat_codes.h"
#include "src/UI/Kit/catena_esc.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

constexpr Vec2 WINDOW_SIZE = {280, 220}, FIRST_PLACE = {100, 400}, WINDOW_OFFSET = {30, 30};
constexpr float CHAT_HEIGHT = 190;  // from the lower edge of the screen, with what lies below it
constexpr int MOST_CHARACTERS = 250;
constexpr size_t MOST_LINES = 200;  // of a conversation; the oldest go
constexpr Color THEIRS = {0.898f, 0.698f, 0.898f}, OWN = {0.698f, 0.898f, 1};

// On a low screen all of them lie higher, or the player couldn't use the chat.
Vec2 place_of(size_t number) {
    constexpr Vec2 FOR_FINGERS = {260, 90};  // beside what shows the player's health, and above his thumbs
    if (is_touch_ui()) return FOR_FINGERS + float(number) * WINDOW_OFFSET;
    const float lowest = FIRST_PLACE.y + float(WhisperUI::PLACES - 1) * WINDOW_OFFSET.y + WINDOW_SIZE.y;
    // It is how far the lowest window would reach into the chat. If 50 are missing, all windows
    // lie 50 higher and the first stands at 350 instead of 400. It isn't negative on a high
    // screen, and it stops at 400, so that the first window doesn't leave the upper edge.
    const float too_low = std::clamp(lowest + CHAT_HEIGHT - screen.size.y, 0.0f, FIRST_PLACE.y);
    return FIRST_PLACE + float(number) * WINDOW_OFFSET - Vec2(0, too_low);
}

// A click anywhere on it brings it before the others.
class WhisperWindow : public Control {
    using Control::Control;
    bool pointer_input(const PointerEvent& event) override {
        if (event.kind == PointerEvent::press) move_to_end();
        return event.kind == PointerEvent::press;
    }
};

}  // namespace

WhisperUI::WhisperUI() : Control({.name = "WhisperUI", .pointer = Pointer::ignore}) {}

WhisperUI::Conversation& WhisperUI::conversation(const std::string& player_name) {
    const auto [known, is_new] = _conversations.try_emplace(player_name);
    Conversation& its = known->second;
    if (!is_new) return its;
    auto& window = add<WhisperWindow>(control{.place = top_left(place_of(_place)), .min_size = WINDOW_SIZE});
    its.window = window;
    // The places go round: after PLACES windows the next one stands where the first did. Closing a
    // window doesn't give its place back.
    _place = (_place + 1) % PLACES;
    window.add(Kalvo2Ui::board{
        .pointer = Pointer::pass,
        .title = player_name,
        .title_color = THEIRS,
        .close = {this, &WhisperUI::close, player_name},
    }(column{.gap = 6}(
        scroll{.share = 1, .follows_end = true}(its.log = rich_text{.font_size = 12, .hanging = CHAT_HANGING}),
        its.field =
            line_edit{
                .most_characters = MOST_CHARACTERS,
                .font_size = 12,
                .submitted = {this, &WhisperUI::send, player_name},
            }
    )));
    enlarge_for_fingers(window);
    // The new window was added last and so lies in front, perhaps only because a message came in.
    for (const auto& [name, other] : _conversations)
        if (screen.focus == other.field) other.window->move_to_end();  // he goes on writing in front of it
    CatenaEsc::in_cima(*this);
    return its;
}

// conversation() may have put the window he is writing in before the others, so this one is
// brought forward only afterwards, and the focus comes last.
void WhisperUI::open_conversation(const std::string& player_name) {
    const Conversation& its = conversation(player_name);
    its.window->move_to_end();
    move_to_end();
    CatenaEsc::in_cima(*this);
    screen.focus = its.field;
}

// ---- Lines ----

void WhisperUI::add_line(const std::string& with, const std::string& speaker, const std::string& message, Color color) {
    RichText& log = *conversation(with).log;
    log.append(spoken({{.text = speaker + ":", .color = color}}, {{.text = message}}));
    log.append({{.text = "\n"}});
    log.keep_last(MOST_LINES + 1);  // the last one is where the next will stand
}

// Codes are taken out of what others write only; his own text is shown as it was sent.
void WhisperUI::receive_message(const std::string& sender, const std::string& message) {
    add_line(sender, sender, without_codes(message), THEIRS);
}

void WhisperUI::sent_message(const std::string& target, const std::string& message) {
    add_line(target, "Tu", message, OWN);
}

// Goes back from the newest piece of text to the nearest bold one, which itself stays as it is.
// With an empty log nothing is struck.
void WhisperUI::strike_last_line(const std::string& target) {
    conversation(target).log->runs.change([](TextRuns& runs) {
        for (auto part = runs.rbegin(); part != runs.rend() && !part->bold; ++part) part->struck = true;
    });
}

void WhisperUI::send(const std::string& target, const std::string& message) {
    if (trimmed(message).empty()) return;
    const std::string said = message;  // it is the field's own text
    // The entry must exist, or at() throws; the field that calls this belongs to one. The line is
    // shown before the signal goes out, so a strike_last_line() from a handler already finds it.
    _conversations.at(target).field->text = "";
    sent_message(target, said);
    whisper_sent.emit(target, said);
}

// ---- Closing ----

void WhisperUI::close(const std::string& player_name) {
    // The entry leaves the map first, but the extracted node keeps its name and window alive until
    // the end. The signal therefore uses the node's key, and doesn't rely on a name that may have
    // belonged to the freed window. An unknown name does nothing and emits nothing.
    const auto closed = _conversations.extract(player_name);
    if (closed.empty()) return;
    closed.mapped().window->free();
    window_closed.emit(closed.key());
}

// The last child is the one in front, so each Escape closes one conversation, from the front
// backwards. False says that there was none to close.
bool WhisperUI::esc_premuto() {
    const std::vector<Control*> windows = children<Control>();
    const auto topmost = std::ranges::find_if(_conversations, [&](const auto& entry) {
        return !windows.empty() && entry.second.window == windows.back();
    });
    if (topmost == _conversations.end()) return false;
    close(std::string(topmost->first));
    return true;
}
