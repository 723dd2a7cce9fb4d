// Whoever has died chooses where he gets up again, once it is time for that.
//
//     dialog.apri({3, 5, 180});  // seconds until he may here, may in town, and has to
//
// It closes by itself when the server has let him rise. What he opens meanwhile in its place has that for itself, until
// he closes it.
#pragma once

#include <array>
#include <vector>

#include "engine/ui/controls.h"
#include "src/UI/Kit/escape_chain_window.h"

class MovementPackets;

class RestartDialogUI : public Control, public EveryFrame, public EscapeChainWindow {
public:
    explicit RestartDialogUI(MovementPackets& session);

    void apri(const std::vector<int>& tempi);  // one that is missing counts as 0
    Signal<> risen;

    bool esc_premuto() override { return true; }  // there is no way around this

private:
    struct Choice {
        const char* text;
        const char* command;
        Ref<Button> button = {};
        Ref<Label> countdown = {};
        double from = 0;       // when he may press it
        bool offered = false;  // since the dialog was opened
    };
    std::unique_ptr<Row> row_of(Choice& choice);
    void choose(const char* command);
    void update(double) override;
    void show_times();
    bool something_lies_there() const;

    MovementPackets& _session;
    std::array<Choice, 2> _choices = {{{"RESTART_HERE", "/restart_here"}, {"RESTART_TOWN", "/restart_town"}}};
    double _asks_again_at = 0;  // if he still lies there; 0: he hasn't asked
    double _automatic_at = 0;
    Ref<Label> _automatic;
    Ref<Panel> _board;
};
