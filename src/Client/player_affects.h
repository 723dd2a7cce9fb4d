// What works on the player's character for a while -- a potion, a blessing, a skill that is switched on -- as the
// server tells it.
//
//     if (gc.affects.has(skill)) ...  // it is on
//     gc.affects.added.connect(this, [this](int type, int seconds) { ... });
#pragma once

#include <map>

#include "engine/core/signal.h"

class PlayerAffects {
public:
    static constexpr int FOR_EVER = 100'000;  // seconds; what lasts longer ends only when the server says so

    Signal<void(int type, int seconds)> added;  // or begins again
    Signal<void(int type)> removed;
    bool has(int type) const;

    // ---- What the server tells ----
    void add(int type, int seconds);
    void remove(int type);
    void forget();

private:
    std::map<int, double> _ends;  // by type, on the game's clock
};
