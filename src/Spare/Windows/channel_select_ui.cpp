#include "src/Spare/Windows/channel_select_ui.h"

#include <algorithm>

#include "engine/text/fill.h"
#include "src/UI/Intro/intro_style.h"
#include "src/Spare/Windows/picker_looks.h"

using IntroStyle::exactly;

namespace {

constexpr Color GOLD = {0.9f, 0.78f, 0.35f};

ButtonStyle channel_looks(bool current) {
    if (current) return picker_button({0.3f, 0.22f, 0.07f, 0.95f}, GOLD, 2, {1, 0.88f, 0.35f}, 3);
    return picker_button({0.12f, 0.1f, 0.06f, 0.8f}, {0.4f, 0.32f, 0.18f, 0.7f}, 1, {0.8f, 0.75f, 0.6f}, 3);
}

}  // namespace

ChannelSelectUI::ChannelSelectUI() : Control(space{.name = "ChannelSelectUI", .visible = false}) {
    add(panel{.style = BoxStyle{.fill = {0, 0, 0, 0.4f}}});
    BoxStyle frame = picker_window();
    frame.padding = 0;
    Panel& window = add(panel{.place = centred, .min_size = {260, 220}, .style = frame});
    window.add(label{
        .place = exactly({{10, 6}, {240, 22}}),
        .text = "Seleziona Canale",
        .font_size = 14,
        .color = GOLD,
        .align = Align::centre,
    });
    window.add(separator{.place = exactly({{4, 30}, {252, 1}}), .color = PICKER_LINE});
    for (int channel = 1; channel <= MAX_CHANNELS; ++channel) {
        const size_t i = size_t(channel - 1);
        const float y = 38 + float(i) * 38;
        window.add(_buttons[i] = button{
                       .place = exactly({{16, y}, {140, 32}}),
                       .text = fill_text("CH%d", channel),
                       .font_size = 13,
                       .pressed = {this, &ChannelSelectUI::press, channel},
                   });
        window.add(_counts[i] = label{
                       .place = exactly({{164, y + 6}, {86, 20}}),
                       .font_size = 10,
                       .color = {0.7f, 0.68f, 0.55f},
                       .align = Align::right,
                   });
        set_channel_players(channel, 0);
    }
    window.add(button{
        .place = exactly({{80, 192}, {100, 24}}),
        .text = "Chiudi",
        .font_size = 11,
        .style = channel_looks(false),
        .pressed = {this, &ChannelSelectUI::hide_ui},
    });
    set_current_channel(1);
}

void ChannelSelectUI::set_current_channel(int channel) {
    _current = channel;
    for (int i = 0; i < MAX_CHANNELS; ++i) _buttons[size_t(i)]->style = channel_looks(i + 1 == channel);
}

void ChannelSelectUI::set_channel_players(int channel, int count) {
    if (channel >= 1 && channel <= MAX_CHANNELS)
        _counts[size_t(channel - 1)]->text = fill_text("%d giocatori", count);
}

void ChannelSelectUI::set_all_channel_players(const std::vector<int>& counts) {
    for (size_t i = 0; i < counts.size(); ++i) set_channel_players(int(i) + 1, counts[i]);
}

void ChannelSelectUI::press(int channel) {
    if (channel != _current) channel_selected.emit(channel);
}

bool ChannelSelectUI::esc_premuto() {
    hide_ui();
    return true;
}
