// The dungeons in the social scenario.
//
//     track-teletrasporto:2091     to the dungeon of that boss
//     track-avvisa:1               tell when one opens; with anything else no longer
#include "src/Client/made_windows.h"
#include "src/LiveTest/Scenarios/social.h"
#include "src/UI/Events/timer_dungeon.h"
#include "src/UI/Events/track_ui.h"

namespace {

using Test = LiveTestSociale;
using Step = SocialStep;

TrackUI& tracker(Test& test) { return window(test.gc, test.gc.track_ui); }

const SocialSteps DUNGEONS = {
    {"track-teletrasporto", +[](Test& test, const Step& step) { tracker(test).teletrasporto(Json(step.first).as(0)); }},
    {"track-avvisa", +[](Test& test, const Step& step) { tracker(test)._su_notifica(step.first == "1"); }},
};

}  // namespace

void tell_of_dungeon(LiveTestSociale& test) {
    const TimerDungeon* timer = test.gc.timer_dungeon;
    if (is_shown(timer)) test.log("DUNGEON timer: %s", timer->stato());
}

void tell_of_tracker(LiveTestSociale& test) {
    if (test.gc.track_ui) test.log("TRACK stato: %s", test.gc.track_ui->descrivi());
}
