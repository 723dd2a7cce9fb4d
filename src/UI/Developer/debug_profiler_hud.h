// Figures about the running game, and keys that change how it is drawn, for developers who start it with --dev-keys.
// F1 lists the keys, F3 shows the figures. All others may use the same keys.
//
//     gc.child<DebugProfilerHUD>()->_start_profile_capture();  // five seconds, into a file in the folder "profiles"
#pragma once

#include <deque>

#include "engine/core/input.h"
#include "engine/core/wait.h"
#include "engine/files/json.h"
#include "engine/ui/control.h"

class Panel;

class DebugProfilerHUD : public Layer, public EveryFrame, public RawInput {
public:
    DebugProfilerHUD();

    void _start_profile_capture();

private:
    void update(double delta) override;
    bool raw_key(const KeyEvent& event) override;

    void toggle_figures();
    void toggle_corners();
    void take_screenshot();
    void toggle_edges();
    void show_next_way();
    std::string figures() const;
    Task capture();
    Json sample(double since_start) const;

    Ref<Panel> _figures, _help;
    double _since_refresh = 0;
    std::deque<double> _frame_times;  // milliseconds, the latest last
    double _shortest, _longest;       // since they were last shown
    size_t _way = 0;                  // in which the world is shown
    Task _capture;
};
