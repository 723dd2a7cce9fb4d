// What the character does in a live test in place of the fight, if one of these options asks for it:
//
//     --live-test-vai=X,Z      walks there first, and fights then
//     --live-test-confronto    makes the same steps and blows at the same moments, to compare two runs by their lines
//     --live-test-autocaccia   hunts by itself, as the game does it for players; --dump-mesh tells what one sees then
//     --live-test-fermo        only stands
#pragma once

#include "src/LiveTest/scenario.h"

class LiveProtocolTest;

class InsteadOfFight : public Scenario {
public:
    InsteadOfFight(GameClient& game_client, const LiveProtocolTest& live_test);
    bool lead();  // in every frame; false: he may fight

private:
    bool clock_runs() const override;
    bool walks_to_goal();
    Task compare();
    Task hunt_by_itself();
    Task dump_meshes();

    const LiveProtocolTest& _live_test;
    bool _arrived = false;  // at the goal; or there is none
    double _tells_way_at = 0;
    bool _leading = false;  // a mode has begun
};
