// How the war of the kingdoms goes, at the left edge of the screen: what the first and the third have slain, and how
// many minutes are left.
#pragma once

#include "engine/ui/controls.h"

class KingdomWarUI : public Control, public EveryFrame {
public:
    KingdomWarUI();

    enum Act { BEGINS = 1, SCORES = 2 };  // in any other nothing changes here
    // The limit is how many decide the war; 0: there is none.
    void act(int atto, int s1, int s3, int limite, int minuti);

    bool aperta() const { return _active; }
    std::string punteggio() const;

private:
    void update(double delta) override;
    void show_time();

    bool _active = false;
    int _minutes = 0;
    double _next_minute = 0;
    Ref<Label> _vorhana, _ovrin, _clock;
};
