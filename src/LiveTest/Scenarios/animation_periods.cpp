// Whether looping clips run as fast as they are meant to: every ten seconds the log tells how long a round of each
// should take, and how long it really took. The player's character is watched, his mount, and the six actors next to
// him with theirs.
//
//     --live-test-vel-anim=20    from 20 seconds on; without a number from 8 on
#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/platform/platform.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/scenario.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

// Measures a round as the time between two moments at which a clip's position falls back. watch
// therefore has to see each player in every frame, while tell only now and then compares the
// median with the clip's length divided by its speed.
class LiveTestVelAnim : public Scenario {
public:
    explicit LiveTestVelAnim(GameClient& game_client) : Scenario(game_client, "VELANIM") {}

private:
    // Holds a bare pointer and is meant for the frame in which observed() made it; what lasts
    // longer is kept in Rounds with a Ref.
    struct Observed {
        std::string label;
        AnimationPlayer* player;
    };
    struct Rounds {  // of the clip that plays
        Ref<AnimationPlayer> player;
        std::string clip = {};
        double position = 0;
        // Empty until the clip first starts over: watching begins somewhere in its middle, and
        // that partial round must not count.
        std::optional<double> began_at = {};
        std::vector<double> periods = {};
    };

    void entered() override;
    bool clock_runs() const override { return true; }
    void each_frame(double delta) override;
    std::vector<Observed> observed() const;
    Rounds& rounds_of(AnimationPlayer& player);
    void watch(AnimationPlayer& player);
    void tell(const Observed& one);

    double _from = 8, _next = 0;
    std::vector<Rounds> _rounds;
};

void LiveTestVelAnim::entered() {
    if (const auto wanted = live_test_option("--live-test-vel-anim=")) _from = Json(*wanted).as(_from);
    // With 20 as the start, the first report comes at 30 seconds.
    _next = _from + 10;
}

void LiveTestVelAnim::each_frame(double) {
    constexpr double REPORT_EVERY = 10;
    if (clock() < _from) return;
    const std::vector<Observed> all = observed();
    // Stands before the check for the report, because rounds are measured in every frame.
    for (const Observed& one : all) watch(*one.player);
    if (clock() < _next) return;
    _next = clock() + REPORT_EVERY;
    for (const Observed& one : all) tell(one);
}

std::vector<LiveTestVelAnim::Observed> LiveTestVelAnim::observed() const {
    constexpr size_t NEAREST = 6;
    std::vector<Observed> found;
    const Player* own = gc.player();
    if (!own) return found;
    const auto add = [&found](const std::string& label, AnimationPlayer* player) {
        // Actors without a clip player and those without a mount drop out here.
        if (player) found.push_back({label, player});
    };
    const auto mount_of = [](const Actor& actor) {
        return actor._mount_node ? actor._mount_node->clip_player() : nullptr;
    };
    add("PG", own->clip_player());
    add("cavalcatura", mount_of(*own));

    std::vector<Entity*> others = gc.world_manager->entities();
    const auto way = [own](const Entity* actor) { return glm::distance(actor->position, own->position); };
    std::ranges::sort(others, {}, way);
    // With four others around, four stay; resizing to six would append null pointers.
    others.resize(std::min(others.size(), NEAREST));
    for (const Entity* actor : others) {
        add(fill_text("%s %d (%.0f m)", actor->entity_name, actor->entity_vnum, way(actor)), actor->clip_player());
        add("  sua cavalcatura", mount_of(*actor));
    }
    return found;
}

LiveTestVelAnim::Rounds& LiveTestVelAnim::rounds_of(AnimationPlayer& player) {
    // Forgets players that are gone before addresses are compared, as a new player may get the
    // address of an old one. This and the insertion can move the records, so a returned reference
    // holds only until the next call.
    std::erase_if(_rounds, [](const Rounds& rounds) { return !rounds.player; });
    const auto known = std::ranges::find_if(_rounds, [&](const Rounds& rounds) { return rounds.player == &player; });
    return known == _rounds.end() ? _rounds.emplace_back(Rounds{player}) : *known;
}

void LiveTestVelAnim::watch(AnimationPlayer& player) {
    constexpr double ROUNDING = 0.0001;
    const double now = double(platform.microseconds()) / 1e6, position = player.position();
    Rounds& rounds = rounds_of(player);
    // Another clip begins a new record, and the periods of the former one are dropped.
    if (rounds.clip != player.current()) {
        rounds = {.player = player, .clip = player.current()};
    } else if (position + ROUNDING < rounds.position) {
        // Falling back at 12.0 and again at 13.2 seconds gives a period of 1.2. The first time
        // only sets the start.
        if (rounds.began_at) rounds.periods.push_back(now - *rounds.began_at);
        rounds.began_at = now;
    }
    rounds.position = position;
}

void LiveTestVelAnim::tell(const Observed& one) {
    constexpr double SLOWEST = 0.01;
    const AnimationPlayer& player = *one.player;
    // Below, the current clip is looked up and its length read without a test, so one has to be
    // playing.
    if (!player.playing()) return log("%s: nessuna clip", one.label);
    // Sorted for the median, which a single stutter hardly moves: 1.19, 1.20 and 1.90 give 1.20.
    // It is a copy, so the record keeps its order.
    std::vector<double> periods = rounds_of(*one.player).periods;
    std::ranges::sort(periods);
    const double length = player.clips->find(player.current())->length, speed = player.playing_speed();
    log("%s: %s durata clip %.3f s, velocita' %.2f, periodo atteso %.3f s, misurato %s (%d giri)",
        one.label,
        player.current(),
        length,
        speed,
        length / std::max(SLOWEST, speed),
        periods.empty() ? "-" : fill_text("%.3f s", periods[periods.size() / 2]),
        periods.size());
}

// Instantiated here because the class is defined only in this source file.
template MadeScenario made<LiveTestVelAnim>(GameClient& gc);
