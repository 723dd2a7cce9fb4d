// The live test on its way from map to map, and what becomes of it when the way or the line breaks.
#include "src/LiveTest/Scenarios/warp.h"

#include "src/UI/Display/loading_overlay.h"
#include "src/World/world_manager.h"
#include "tests/kit/live_run_test.h"

namespace {

using Texts = std::vector<std::string>;

// Where no beast is near: one that hunts has nowhere to go.
const std::string MOOR = "2560 598", VILLAGE = "506 489";

struct Journey {
    std::string name;
    Texts options;        // those of the journey without their beginning
    Texts told;           // one after the other
    Texts mistakes = {};  // that the service notices
};
void PrintTo(const Journey& journey, std::ostream* out) { *out << journey.name; }

const Journey JOURNEYS[] = {
    // He stands still after a warp, whatever he did before.
    {"Walks", {"=cammina", "-xy=" + VILLAGE}, {"FINE PASS"}},
    {"Hunts", {"=caccia", "-xy=" + VILLAGE}, {"FINE PASS"}},
    {"HoldsTheStick", {"=joystick", "-xy=" + VILLAGE, "--touch-ui"}, {"vel=8.00 anim=run", "FINE PASS"}},
    {"GoesToSomebody", {"=bersaglio", "-xy=" + VILLAGE}, {"FINE PASS"}},
    {"LeadsNowhere",
     {"=fermo", "-xy=1 1500"},
     {"FINE FAIL warp mai completato: skill=false"},
     {"[practice] Arvid: wants to go to \"1 1500\", where nothing is"}},

    {"SeesAreas", {"=aree"}, {"FINE aree: [("}},
    {"SeesBlows",
     {"=combo", "--live-test-gm=combo 2"},
     {"COMBO tipo catena 2, combo_attiva true", "COMBO FUNC_COMBO inviati ["}},
    {"SeesThePictureShrink", {"=scala"}, {"MEM FINE scala: texture "}},
    {"SeesTheSky", {"=cielo", "-xy=" + MOOR}, {"CIELO FINE"}},

    // He comes back after a warp that leads astray, and after a lost line.
    {"IsRefused", {"=guasto", "-guasto=rifiutata", "-xy=" + MOOR}, {"GUASTO FINE PASS"}},
    {"FindsNobody", {"=guasto", "-guasto=muta", "-xy=" + MOOR}, {"GUASTO FINE PASS"}},
    {"IsUnknown",
     {"=guasto", "-guasto=login", "-xy=" + MOOR},
     {"GUASTO FINE PASS"},
     {"[practice] somebody: login refused: BESAMEKEY"}},
    {"LosesTheLine", {"=caduta", "-caduta=socket"}, {", armato=true", "CADUTA FINE PASS"}},
    {"LosesTheNetwork", {"=caduta", "-caduta=muta"}, {"CADUTA FINE PASS"}},
    {"Sleeps", {"=caduta", "-caduta=background"}, {"CADUTA FINE PASS"}},
    {"WaitsForTheServer", {"=caduta", "-caduta=shutdown"}, {"CADUTA FINE PASS"}},
    {"IsCutOff", {"=caduta", "-caduta=comando", "-comando=/lose_line"}, {"CADUTA FINE PASS"}},
    {"LeavesOnPurpose",
     {"=caduta", "-caduta=comando", "-comando=/logout", "-caduta-atteso=login"},
     {"CADUTA FINE PASS"}},
};

class JourneyTest : public LiveRunTest, public testing::WithParamInterface<Journey> {};

TEST_P(JourneyTest, Ends) {
    Texts options = GetParam().options;
    for (std::string& option : options)
        if (!option.starts_with("--")) option = "--live-test-warp" + option;
    start("guest", options);
    for (const std::string& line : GetParam().told) play_until(line, 150);
    EXPECT_EQ(mistakes(), GetParam().mistakes) << told();
}
INSTANTIATE_TEST_SUITE_P(Warp, JourneyTest, testing::ValuesIn(JOURNEYS), [](const auto& run) {
    return run.param.name;
});

TEST_F(LiveRunTest, WalksIntoThingsOnItsTour) {
    start(
        "guest",
        {"--live-test-warp=memoria",
         "--live-test-warp-giro=" + MOOR + "||" + VILLAGE + "|" + MOOR,
         "--live-test-warp-gm-tappe=ride;corpo;unmount||attendi;usa:0",
         "--live-test-warp-tocchi=muro|edificio|blocco|3,4",
         "--live-test-warp-caccia=0"}
    );
    play_until("WARP MEM FINE", 200);
    for (const char* line : {
             "WARP CORPO piedi=(",
             "WARP MEM comandi GM della tappa 0 inviati: ",
             " urto=MuroProva",
             "WARP TOCCO raggio verso il muro: MuroProva; strati muro 1",
             "WARP TOCCO urto fisico con MuroProva (WorldManager)",
             "WARP MEM arrivato (tappa 1)",
             "WARP usato l'oggetto della casella 0",
             "WARP MEM tappa 3 map_b2 dopo 0 s di caccia",
             "WARP MEM dopo svuotamento 7",
         })
        EXPECT_TRUE(logged(line)) << line << " in\n" << told();
    EXPECT_EQ(mistakes(), Texts()) << told();
}

}  // namespace
