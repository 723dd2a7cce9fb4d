// What the loading screen looks like: a picture, and below it a band with what goes on, a bar and a tip.
#pragma once

#include "engine/ui/controls.h"

class LoadingWindow : public Control {
public:
    LoadingWindow();

    Ref<PictureBox> slide;
    Ref<Label> title, step, percentage, tip, escape_hint;
    Ref<Button> way_back;  // what Escape does, for fingers
    void show_percent(double percent);

private:
    void arrange() override;
    void paint_bar(const Canvas& canvas, Vec2 size) const;

    Ref<Panel> _band, _edge;
    Ref<Painting> _bar;
    double _percent = 0;
};
