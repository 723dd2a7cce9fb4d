// Who has slain whom, the newest below: at most five lines, each for five seconds.
//
//     _feed = add<KillFeed>(pinned({1, 0}), RED);
//     _feed->tell("Ada -> Olaf");
#pragma once

#include <deque>
#include <string>

#include "engine/ui/controls.h"

class KillFeed : public Column, public EveryFrame {
public:
    static constexpr size_t MAX_KILL_FEED = 5;
    KillFeed(Place where, Color color);  // with mouse and keys; fingers leave room beside the map

    void tell(const std::string& line);

private:
    void update(double delta) override;

    struct Line {
        Ref<Label> label;
        double told = 0;
    };
    std::deque<Line> _lines;
    Color _color;
};
