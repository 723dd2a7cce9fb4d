/*
 * Offers the dead player two ways to rise, each behind its own countdown, and sends his choice as
 * a chat command. apri sets the times and shows the dialog; from then on update runs each frame,
 * refreshes the countdowns and closes the dialog once the session no longer counts him as dead.
 * Pressing a button doesn't close anything, since only the server can let him rise.
 */
#include "src/UI/Display/restart_dialog_ui.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "src/Network/movement_packets.h"
#include "src/Services/locale.h"
#include "src/UI/Intro/intro_style.h"
#include "src/UI/Kit/catena_esc.h"
#include "src/UI/Kit/draggable_window.h"

using namespace IntroStyle;

namespace {

constexpr float COUNTDOWN = 50;  // wide

}  // namespace

RestartDialogUI::RestartDialogUI(MovementPackets& session)
    : Control(space{.name = "RestartDialogUI", .visible = false}), _session(session) {
    _board = add(tavola({.place = top_centre(0.14f), .min_size = {340, 0}})(column{.gap = 8}(
        space{.min_size = {0, 4}},  // the panel's own edge is narrow above, where others have a title
        row_of(_choices[0]),
        row_of(_choices[1]),
        _automatic = etichetta({.font_size = 16, .color = C_TEXT, .align = Align::centre})
    )));
}

// Builds one line and stores its button and countdown in the given choice, which apri and
// show_times use later.
std::unique_ptr<Row> RestartDialogUI::row_of(Choice& choice) {
    return row{.gap = 10}(
        space{.min_size = {COUNTDOWN, 0}},  // keeps the button in the middle
        choice.button = bottone(
            "conferma",
            {.min_size = {250, 46}, .font_size = 18, .pressed = {this, &RestartDialogUI::choose, choice.command}}
        ),
        choice.countdown = etichetta(
            {.min_size = {COUNTDOWN, 0}, .font_size = 18, .color = C_GOLD, .align = Align::centre}
        )
    );
}

void RestartDialogUI::apri(const std::vector<int>& tempi) {
    const auto delay = [&](size_t i) { return i < tempi.size() ? tempi[i] : 0; };
    for (size_t i = 0; i < _choices.size(); ++i) {
        Choice& choice = _choices[i];
        choice.button->text = translated(choice.text);
        choice.button->disabled = true;
        choice.from = now() + delay(i);
        choice.offered = false;
    }
    // Drops a question left from an earlier death, which would otherwise offer the buttons anew.
    _asks_again_at = 0;
    _automatic->visible = delay(2) > 0;
    _automatic_at = now() + delay(2);
    visible = _board->visible = true;
    show_times();  // without asking whether he lives: the news of his death may be underway
}

// The server may refuse, without a word. Then he can ask again a little later.
void RestartDialogUI::choose(const char* command) {
    constexpr double FOR_AN_ANSWER = 5;
    // Both are locked, so that one question is underway at a time.
    for (const Choice& choice : _choices) choice.button->disabled = true;
    _asks_again_at = now() + FOR_AN_ANSWER;
    _session.send_chat(command);
}

void RestartDialogUI::update(double) {
    if (!visible) return;
    if (!_session.player_dead) {
        visible = false;
        return risen.emit();
    }
    // Only the board is hidden; the dialog itself stays visible, as update would otherwise stop at
    // its first line and never bring the board back.
    _board->visible = !something_lies_there();
    show_times();
}

// This dialog is drawn above all windows, and would cover their crosses.
bool RestartDialogUI::something_lies_there() const {
    const auto area = [](const Control& board) {
        const Vec2 corner = board.on_screen();
        // Both corners are converted to the screen, so the size is right even if the board is
        // scaled.
        return Rect{corner, board.on_screen(board.size()) - corner};
    };
    return std::ranges::any_of(CatenaEsc::opened_after(*this), [&](Node* later) {
        auto* window = dynamic_cast<DraggableWindow*>(later);
        return window && area(window->shown_board()).meets(area(*_board));
    });
}

void RestartDialogUI::show_times() {
    constexpr double AS_GOOD_AS_NOW = 0.1;
    if (_asks_again_at > 0 && now() >= _asks_again_at) {
        _asks_again_at = 0;
        // Lets the loop below enable the buttons once more, after five seconds without rising.
        for (Choice& choice : _choices) choice.offered = false;
    }
    for (Choice& choice : _choices) {
        const double left = choice.from - now();
        choice.countdown->text = left > AS_GOOD_AS_NOW ? fill_text("%.1f", left) : "";
        // Enables a button once per offer. Without the flag, the next frame would undo the lock
        // set by choose.
        if (left <= AS_GOOD_AS_NOW && !std::exchange(choice.offered, true)) choice.button->disabled = false;
    }
    // Whole seconds, never below zero: 179.9 shows as 02:59. Nothing is sent when it runs out.
    const int left = int(std::max(_automatic_at - now(), 0.0));
    _automatic->text = translated("REVIVE_AUTO_TOWN_MESSAGE", fill_text("%02d:%02d", left / 60, left % 60));
}
