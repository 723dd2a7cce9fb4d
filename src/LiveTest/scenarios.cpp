/*
 * Turns the player's arguments into scenarios, by two tables. play_as_options_say() asks
 * BEGINNINGS once and leaves a hook in the node tree for each row that is wanted; the hook adds
 * the scenario below a node as soon as one with the right name appears. start_scenarios() is
 * handed a live test's node and the time so far, and adds to it whatever rows of SCENARIOS are
 * due. Both tables describe their options with StartedBy, and both make their nodes through a
 * plain function pointer, so a row costs nothing until it is used.
 */
#include "src/LiveTest/scenarios.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/platform/platform.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/asset_self_test.h"

namespace {

// What starts a scenario: one of the player's arguments that is so, begins so, or begins so and says something more.
struct StartedBy {
    // The whole argument, letter for letter: "--live-test" here isn't set off by
    // "--live-test-esc".
    std::vector<std::string_view> is = {};
    // A beginning is enough, whatever follows: "--live-test-gilda-" takes every option that goes
    // on from there, so a new option with the same beginning starts the same scenario.
    std::vector<std::string_view> begins = {};
    // Something must follow: "--live-test-lingua=de" counts, "--live-test-lingua=" alone doesn't.
    std::vector<std::string_view> says = {};

    // One argument that fits one entry of one list is enough; with all three lists empty nothing
    // ever fits.
    bool given() const {
        return std::ranges::any_of(platform.arguments, [this](const std::string& argument) {
            const auto starts = [&](std::string_view beginning) { return argument.starts_with(beginning); };
            const auto goes_on = [&](std::string_view beginning) { return starts(beginning) && argument != beginning; };
            return find_in(is, argument) || std::ranges::any_of(begins, starts) || std::ranges::any_of(says, goes_on);
        });
    }
};

// `make` has no room for captures: made<T> fits, and so does a lambda that captures nothing.
struct Beginning {
    std::string_view place;  // the name of a node: it begins in each one that comes
    StartedBy options;
    MadeScenario (*make)(GameClient& gc);
};

// The name becomes the node's name and is also how start_scenarios() finds what it has already
// started, so no two rows may share one.
struct Row {
    std::string name;
    double from;  // seconds in the world
    StartedBy options;
    MadeScenario (*make)(GameClient& gc);
};

}  // namespace

// Declared here because they are used inside a lambda, where `class LongPlay` would declare a
// local class of that name. The other rows can write made<class X> in place: at this level it
// declares the global class. For the same reason the tables must not move into the unnamed
// namespace above.
class LiveProtocolTest;
class LongPlay;

const std::vector<Beginning> BEGINNINGS = {
    {"PacketHandler",
     {.is = {"--live-test"}},
     [](GameClient& gc) {
         // The option chooses only between the two kinds of play; "--live-test" itself must be
         // given as well, or the row is never reached.
         return platform.argument("--live-test-programma") ? made<LongPlay>(gc) : made<LiveProtocolTest>(gc);
     }},
    {"GameClient",
     {.is = {"--asset-selftest"}},
     [](GameClient&) -> MadeScenario { return std::make_unique<AssetSelfTest>(); }},
    {"CharacterSelectUI", {.begins = {"--intro-demo"}}, made<class IntroDemo>},
    {"MobileHUD", {.is = {"--mobile-ui-tour"}}, made<class MobileUITour>},
};

// Within a live test. Some options start two of them.
const std::vector<Row> SCENARIOS = {
    {"LiveTestCommercio",
     6,
     {.begins =
          {"--live-test-vendi=",
           "--live-test-raffina=",
           "--live-test-compra=",
           "--live-test-magazzino-",
           "--live-test-itemshop",
           "--live-test-scrigno="}},
     made<class LiveTestCommercio>},
    {"ProveSistemiExtra",
     0,
     {.begins =
          {"--live-test-biologo",
           "--live-test-switchbot=",
           "--live-test-bonus67=",
           "--live-test-npc-mappa",
           "--live-test-catchking"}},
     made<class ProveSistemiExtra>},
    {"LiveTestGilda",
     2,
     {.begins = {"--live-test-gilda-", "--live-test-mercatino=", "--live-test-cerca=", "--live-test-stemmi"}},
     made<class LiveTestGilda>},
    {"LiveTestMioMercatino", 2, {.begins = {"--live-test-mio-mercatino="}}, made<class LiveTestMioMercatino>},
    {"LiveTestGildaCartelli",
     2,
     {.is = {"--live-test-mia-gilda", "--live-test-cartelli"}, .begins = {"--live-test-fonda-gilda="}},
     made<class LiveTestGildaCartelli>},
    {"LiveTestAzioni",
     2,
     {.is = {"--live-test-lancio"},
      .begins = {"--live-test-azioni", "--live-test-lontano", "--live-test-pagine", "--live-test-camera"}},
     made<class LiveTestAzioni>},
    {"LiveTestInterfaccia",
     0,
     {.begins = {"--live-test-interfaccia", "--live-test-usa-vnum="}},
     made<class LiveTestInterfaccia>},
    {"LiveTestWarp", 0, {.begins = {"--live-test-warp="}}, made<class LiveTestWarp>},
    {"LiveTestPrestazioni", 0, {.begins = {"--live-test-prest="}}, made<class LiveTestPrestazioni>},
    {"LiveTestMappe", 0, {.begins = {"--live-test-mappe="}}, made<class LiveTestMappe>},
    {"LiveTestVisti", 0, {.begins = {"--live-test-visti"}}, made<class LiveTestVisti>},
    {"LiveTestAttacco", 0, {.begins = {"--live-test-colpi="}}, made<class LiveTestAttacco>},
    {"LiveTestVelAnim",
     0,
     {.is = {"--live-test-vel-anim"}, .begins = {"--live-test-vel-anim="}},
     made<class LiveTestVelAnim>},
    {"LiveTestCavallo",
     2,
     {.begins =
          {"--live-test-ombra",
           "--live-test-inv",
           "--live-test-monta",
           "--live-test-giro",
           "--live-test-spazio",
           "--live-test-bottone",
           "--live-test-usa-vnum",
           "--live-test-shamano"}},
     made<class LiveTestCavallo>},
    {"LiveTestSociale",
     2,
     {.begins =
          {"--live-test-gruppo=",
           "--live-test-amico=",
           "--live-test-domanda=",
           "--live-test-esci-gruppo",
           "--live-test-passi=",
           "--live-test-foto=",
           "--live-test-guerra=",
           "--live-test-exp"}},
     made<class LiveTestSociale>},
    {"LiveTestScambio", 2, {.begins = {"--live-test-scambio"}}, made<class LiveTestScambio>},
    {"LiveTestFinestre",
     2,
     {.is = {"--live-test-duello-foto"}, .begins = {"--live-test-speciale", "--live-test-pietra", "--live-test-mall"}},
     made<class LiveTestFinestre>},
    {"LiveTestDialogo", 2, {.begins = {"--live-test-dialogo="}}, made<class LiveTestDialogo>},
    {"LiveTestLingua", 2, {.says = {"--live-test-lingua="}}, made<class LiveTestLingua>},
    {"LiveTestEsc", 2, {.is = {"--live-test-esc"}}, made<class LiveTestEsc>},
};

void play_as_options_say(GameClient& gc) {
    for (const Beginning& row : BEGINNINGS) {
        // Asked once, at the call: a row that isn't wanted leaves no hook behind.
        if (!row.options.given()) continue;
        // The hook keeps a reference to its row, which holds because BEGINNINGS is constant and
        // lives as long as the program.
        tree().node_added.connect(&gc, [&gc, &row](Node& node) {
            if (node.name == row.place) node.add(row.make(gc));
        });
    }
}

// Meant to be called again and again as `elapsed` grows: a row with 6 is passed over at 5.9 and
// starts at the first call from 6 on.
void start_scenarios(Node& live_test, GameClient& gc, double elapsed) {
    for (const Row& row : SCENARIOS) {
        // The child of that name is the only memory of a start. A scenario that left the tree
        // would be made anew at the next call, so a finished one has to stay. The options come
        // last, since they mean a walk through all arguments.
        if (elapsed < row.from || live_test.child(row.name) || !row.options.given()) continue;
        MadeScenario scenario = row.make(gc);
        // Named before it is added, so that the node_added hooks and the search above find it
        // under its name.
        scenario->name = row.name;
        live_test.add(std::move(scenario));
    }
}
