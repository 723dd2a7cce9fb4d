// The channels of a server, with how many play on each.
#pragma once

#include <array>
#include <vector>

#include "engine/ui/controls.h"
#include "src/UI/Kit/escape_chain_window.h"

class ChannelSelectUI : public Control, public EscapeChainWindow {
public:
    static constexpr int MAX_CHANNELS = 4;
    ChannelSelectUI();

    void show_ui() { visible = true; }
    void hide_ui() { visible = false; }
    void set_current_channel(int channel);  // 1 to 4
    void set_channel_players(int channel, int count);
    void set_all_channel_players(const std::vector<int>& counts);  // from channel 1 on
    Signal<void(int channel)> channel_selected;                    // another one than the current
    bool esc_premuto() override;

private:
    void press(int channel);

    int _current = 1;
    std::array<Ref<Button>, MAX_CHANNELS> _buttons;
    std::array<Ref<Label>, MAX_CHANNELS> _counts;
};
