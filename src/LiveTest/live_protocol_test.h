// The live test: a run in which nobody sits at the controls. The client brings a character into the world, fights there
// and rises after each death, carries out what further options ask for, and ends with a line that says PASS or FAIL.
//
//     quenmar-world --user=guest --pass=guest --live-test --live-test-seconds=60
//
// What else it can do: one_shot_checks.cpp lists its small checks, instead_of_fight.h what takes the place of the
// fight, scenarios.cpp whole areas of the client.
#pragma once

#include "src/LiveTest/scenario.h"

class CaptchaHandOff;
class InsteadOfFight;
class LiveFight;
class OneShotChecks;

class LiveProtocolTest : public Scenario {
public:
    static constexpr double LIVE_TEST_SECONDS = 420;  // in the world

    explicit LiveProtocolTest(GameClient& game_client);

    bool _done = false;  // the run is over: the verdict is told, or he has left the game before

private:
    void entered() override;
    bool clock_runs() const override { return !_done; }
    void each_frame(double delta) override;

    bool sees_world() const;
    void arrive();
    void left();
    void tell_verdict();
    void end();
    void talk();

    double elapsed() const { return clock() - _arrived_at; }

    double _live_seconds = LIVE_TEST_SECONDS;
    double _arrived_at = 0;
    int _disconnects = 0;
    bool _chat_sent = false;

    CaptchaHandOff& _captcha;
    LiveFight& _fight;
    Ref<OneShotChecks> _checks;  // once he is in the world
    Ref<InsteadOfFight> _instead_of_fight;
};
