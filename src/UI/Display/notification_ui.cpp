/*
 * Stacks short messages in a column, with a look chosen by type. Every message is a label that
 * runs its own life as a coroutine: it starts when the label enters the tree, fades in, waits,
 * fades out and frees itself. The column therefore needs no timers, and its children are the only
 * list of what is showing.
 */
#include "src/UI/Display/notification_ui.h"

#include "engine/core/wait.h"
#include "engine/ui/texts.h"

namespace {

constexpr int ABOVE_WINDOWS = 40;
constexpr size_t MAX_NOTIFS = 5;
constexpr double FADE_IN = 0.3, HOLD = 2.5, FADE_OUT = 0.6;  // seconds

label look_of(int type) {
    switch (type) {
        case NotificationUI::LEVEL_UP:
            return {
                .font_size = 28,
                .color = {1, 0.9f, 0.2f},
                .outline = 3,
                .outline_color = {0.4f, 0.2f, 0},
                .shadow = {2, 2},
                .shadow_color = {0.5f, 0.3f, 0, 0.9f},
            };
        case NotificationUI::CRITICAL:
            return {.font_size = 22, .color = {1, 0.2f, 0.2f}, .outline = 2, .outline_color = {0.6f, 0, 0}};
        case NotificationUI::NOTICE:
            return {.font_size = 18, .color = {1, 0.65f, 0.1f}, .outline = 2, .outline_color = {0.4f, 0.2f, 0}};
        case NotificationUI::DROP:
            return {.font_size = 16, .color = {0.4f, 1, 1}, .outline = 1, .outline_color = {0, 0.3f, 0.4f}};
        case NotificationUI::SYSTEM: return {.font_size = 15, .color = {0.9f, 0.9f, 0.9f}};
        // An unlisted type still gets a notice, in the label's default look.
        default: return {};
    }
}

class Notice : public Label {
public:
    Notice(label look, bool grows) : Label(std::move(look)) {
        pivot = Vec2(0.5f);
        // Invisible until the first step of the fade.
        tint = Color(1, 1, 1, 0);
        _grows = grows;
    }

private:
    void entered() override { live(); }

    Task live() {
        const auto fade = [this](double alpha) { tint = Color(1, 1, 1, float(alpha)); };
        co_await slide(0, 1, FADE_IN, [this, fade](double part) {
            fade(part);
            // Grows from 0.7 to full size around the centre set as pivot; halfway through it
            // stands at 0.85.
            if (_grows) scale = float(0.7 + 0.3 * part);
        });
        co_await seconds(HOLD);
        co_await slide(1, 0, FADE_OUT, fade);
        free();
    }

    bool _grows;
};

}  // namespace

NotificationUI::NotificationUI() : Layer(ABOVE_WINDOWS, "NotificationUI") {
    _active = add(column{.place = stretched({0.2f, 0.35f}, {0.8f, 1}), .gap = 6});
}

void NotificationUI::show_notification(const std::string& text, int type) {
    const std::vector<Notice*> shown = _active->children<Notice>();
    // One call adds one notice, so with five there only the oldest has to go, even if its time
    // isn't up.
    if (shown.size() >= MAX_NOTIFS) shown.front()->free();
    label look = look_of(type);
    look.min_size = {0, 30};
    look.text = text;
    look.align = Align::centre;
    look.wrap = true;  // a long one has to stay on the screen
    _active->add<Notice>(std::move(look), type == LEVEL_UP);
}
