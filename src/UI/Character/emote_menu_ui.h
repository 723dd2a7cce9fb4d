// The emotes, as buttons.
#pragma once

#include <string>

#include "src/UI/Kit/draggable_window.h"

class GameClient;

class EmoteMenuUI : public DraggableWindow {
public:
    EmoteMenuUI();
    void wire(GameClient& gc);
    // Carries the key of the pressed button, not the caption written on it.
    Signal<void(std::string emote_name)> emote_selected;  // "dance3"
};
