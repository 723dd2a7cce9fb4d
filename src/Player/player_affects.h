// What works on the player's character for a while -- a potion, a blessing, a skill that is switched on -- as the
// server tells it.
//
//     if (gc.affects.has(skill)) ...  // it is on
//     for (const LastingAffect& affect : gc.affects.all()) show(affect.type, affect.left());
#pragma once

#include <vector>

struct LastingAffect {
    int type = 0;     // as the server counts them; that of a skill is its number
    int seconds = 0;  // in all
    double ends = 0;  // on the game's clock; infinity: when the server says so

    double left() const;
};

class PlayerAffects {
public:
    static constexpr int FOR_EVER = 100'000;  // seconds; what lasts longer ends only when the server says so

    bool has(int type) const;
    const std::vector<LastingAffect>& all() const { return _all; }  // in the order in which they began; some have ended

    // ---- What the server tells ----
    void add(int type, int seconds);  // or it begins again
    void remove(int type);
    void forget() { _all.clear(); }

private:
    std::vector<LastingAffect> _all;
};
