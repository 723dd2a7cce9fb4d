// One line of text in a dark band near the lower edge of the screen, for what is told rather than said. Nobody tells
// anything yet.
//
//     gc.child<SubtitleOverlay>()->show_subtitle("In Ovrin, many years ago ...");
//     gc.child<SubtitleOverlay>()->queue_subtitle("... there was a baker.");  // once that one has gone
#pragma once

#include <deque>
#include <string>

#include "engine/core/wait.h"
#include "engine/ui/control.h"

class Label;
class Panel;

class SubtitleOverlay : public Layer {
public:
    SubtitleOverlay();

    void show_subtitle(const std::string& text, double duration = 3.5);  // in place of the present one
    void queue_subtitle(const std::string& text, double duration = 3.5);
    void clear();

private:
    struct Entry {
        std::string text;
        double duration;
    };
    Task show(Entry subtitle);
    void fade(double part);

    Ref<Panel> _band;
    Ref<Label> _label;
    std::deque<Entry> _queue;
    Task _showing;
};
