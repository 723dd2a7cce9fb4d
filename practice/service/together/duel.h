// Two players who want to fight each other. One challenges, and when the other one does too, it begins; whoever dies or
// goes away has lost, and may take revenge for a while.
//
//     Duel::challenge(player, other);
//     if (Duel* duel = Duel::between(player, other); duel && duel->fights()) ...
#pragma once

#include "engine/core/wait.h"
#include "practice/service/service.h"
#include "src/Packets/together_fields.h"

namespace practice {

class Duel : public Node, public EveryFrame {
public:
    Duel(Player& challenger, Player& challenged);
    static Duel* between(const Player& one, const Player& other);  // null: they have nothing against each other
    static void challenge(Player& player, Player& other);

    bool fights() const { return _stage == FIGHTS; }

private:
    struct Fighter {
        u32 vid;
        std::string name;
    };
    enum Stage { ASKED, COUNTS_DOWN, FIGHTS, LOST };

    void update(double delta) override;
    void leaving() override { tell(Pvp::END); }
    Task begin();
    void end(size_t loser);
    void lapse();  // nobody has answered in time, or one of them is gone
    void wait_for_answer(Pvp::Mode what);
    bool waits() const { return _stage == ASKED || _stage == LOST; }
    void tell(Pvp::Mode what) const { _map.tell_all(packet_of(GC_PVP, _two[0].vid, _two[1].vid, what)); }
    void tell_both(const std::string& command) const;

    GameMap& _map;
    std::array<Fighter, 2> _two;  // the first one has challenged, or won
    Stage _stage = ASKED;
    double _until = 0;  // an answer is awaited
};

}  // namespace practice
