/*
 * Fades subtitles in and out over a dark band, one after the other. A single task, _showing,
 * handles the present text and then works through the queue, so it is done only when nothing is
 * left to show. Showing directly replaces that task; queueing adds to its list, or starts it if it
 * has ended.
 */
#include "src/UI/Display/subtitle_overlay.h"

#include "engine/ui/controls.h"

namespace {

constexpr int BELOW_LOADING_SCREEN = 98;
constexpr float TOP = 0.82f, BOTTOM = 0.95f;  // parts of the screen's height
constexpr float BAND_ALPHA = 0.55f;
constexpr Color HIDDEN = {1, 1, 1, 0};

}  // namespace

SubtitleOverlay::SubtitleOverlay() : Layer(BELOW_LOADING_SCREEN, "SubtitleOverlay") {
    _band = add(panel{
        .place = stretched({0, TOP}, {1, BOTTOM}),
        .pointer = Pointer::ignore,
        .tint = HIDDEN,
        .style = BoxStyle{.fill = {0, 0, 0}},
    });
    _label = add(label{
        .place = stretched({0.1f, TOP}, {0.9f, BOTTOM}),
        .tint = HIDDEN,
        .font_size = 22,
        .color = {1, 1, 0.92f},
        .align = Align::centre,
        .wrap = true,
        .outline = 5,
        .outline_color = {0, 0, 0, 0.95f},
    });
}

void SubtitleOverlay::show_subtitle(const std::string& text, double duration) {
    if (text.empty()) return;
    // The old task must stop first, or two would fade the same label. Queued texts are kept and
    // follow this one.
    _showing.stop();
    _showing = show({text, duration});
}

void SubtitleOverlay::queue_subtitle(const std::string& text, double duration) {
    if (!_showing.done()) _queue.push_back({text, duration});
    else show_subtitle(text, duration);
}

void SubtitleOverlay::clear() {
    _queue.clear();
    _showing.stop();
    // The stopped task can't finish its fade, so text and band are hidden here.
    fade(0);
}

void SubtitleOverlay::fade(double part) {
    _label->tint = Color(1, 1, 1, float(part));
    _band->tint = Color(1, 1, 1, float(part) * BAND_ALPHA);
}

Task SubtitleOverlay::show(Entry subtitle) {
    constexpr double FADE_IN = 0.25, FADE_OUT = 0.5;
    const auto apply = [this](double part) { fade(part); };
    while (true) {
        _label->text = subtitle.text;
        // Starting from the present alpha avoids a jump when a text is replaced halfway.
        co_await slide(_label->tint->a, 1, FADE_IN, apply);  // the one before may still be there
        co_await seconds(subtitle.duration);
        co_await slide(1, 0, FADE_OUT, apply);
        if (_queue.empty()) co_return;
        subtitle = std::move(_queue.front());
        _queue.pop_front();
    }
}
