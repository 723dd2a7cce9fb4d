/*
 * Shows two scores and a countdown in minutes. act() takes the server's news: the beginning sets
 * everything and makes the panel visible, later scores touch only the two numbers. Between them
 * update() counts the minutes down by the local clock, without further news.
 */
#include "src/UI/Social/kingdom_war_ui.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/touch_ui.h"

namespace {

constexpr double MINUTE = 60;

std::unique_ptr<Row> line(const std::string& picture, Ref<Label>& text, const char* first) {
    return row{.gap = 8}(
        picture_box{.place = centred, .picture = "Assets/Textures/UI/kingdoms_war/" + picture + ".png"},
        text = label{.share = 1, .text = first, .font_size = 12}
    );
}

}  // namespace

KingdomWarUI::KingdomWarUI()
    : Control(space{
          .name = "KingdomWarUI",
          .place = pinned({0, 0.5f}, {4, 0}),
          .visible = false,
      }) {
    constexpr float FOR_FINGERS = 1.4f;
    if (is_touch_ui()) scale = FOR_FINGERS;
    // It grows from the middle of its left edge, so a larger scale doesn't push it off the screen
    // there.
    pivot = Vec2(0, 0.5f);
    add(panel{
        .min_size = {135, 115},
        .pointer = Pointer::ignore,
        .style = BoxStyle{.padding = 16, .picture = "Assets/Textures/UI/mobile/thinboard_9slice.png", .kept = 16},
    }(column{.place = centred, .gap = 8}(
        line("flag_vorhana", _vorhana, "0"),
        line("flag_ovrin", _ovrin, "0"),
        line("clock", _clock, "0 min(s) left")
    )));
}

void KingdomWarUI::act(int atto, int s1, int s3, int limite, int minuti) {
    if (atto != BEGINS && atto != SCORES) return;
    // 12 slain with a limit of 50 reads "12/50", without a limit just "12".
    const auto score = [limite](int slain) {
        return limite > 0 ? fill_text("%d/%d", slain, limite) : std::to_string(slain);
    };
    _vorhana->text = score(s1);
    _ovrin->text = score(s3);
    // `minuti` counts only at the beginning; with a score the running clock is left alone.
    if (atto != BEGINS) return;
    _minutes = minuti;
    _next_minute = now() + MINUTE;
    _active = visible = true;
    move_to_end();
    show_time();
}

void KingdomWarUI::update(double) {
    if (!_active || now() < _next_minute) return;
    // Counted from the last deadline, not from now, so late frames don't add up: due at 160 and
    // drawn at 160.3, the next is still due at 220. After a long halt it catches up by one minute
    // a frame.
    _next_minute += MINUTE;
    _minutes = std::max(_minutes - 1, 0);
    show_time();
}

void KingdomWarUI::show_time() { _clock->text = fill_text(interfaccia("KW_TIME"), _minutes); }

std::string KingdomWarUI::punteggio() const {
    return fill_text("Vorhana %s, Ovrin %s, %s", *_vorhana->text, *_ovrin->text, *_clock->text);
}
