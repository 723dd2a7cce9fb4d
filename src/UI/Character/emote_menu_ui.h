// The emotes, as buttons.
#pragma once

#include <string>

#include "src/UI/Kit/draggable_window.h"

class EmoteMenuUI : public DraggableWindow {
public:
    EmoteMenuUI();
    Signal<void(std::string emote_name)> emote_selected;  // "dance3"
};
