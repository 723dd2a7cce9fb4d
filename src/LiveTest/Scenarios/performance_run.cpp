/*
 * Measures how smoothly the game runs at one place: it stays or warps there, counts frames for a
 * set time, tells the results and ends the game. play() leads through the run and moves _phase
 * from loads to measures to is_over. each_frame() goes on beside it, reads _phase to know whether
 * and where a frame counts, and fills _since_sample, told every half second, and _windows, told
 * once at the end. set_off() starts each way and has to come before the arrival is waited for,
 * since it notes the earlier world and the time.
 */
#include "src/LiveTest/Scenarios/performance_run.h"

#include <glm/geometric.hpp>

#include "engine/platform/platform.h"
#include "engine/render/card.h"
#include "engine/render/draw_list.h"
#include "engine/scene/label3d.h"
#include "engine/text/trim.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/effect_watch.h"
#include "src/Network/network_manager.h"
#include "src/UI/Trade/cartello_mercatino.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/Objects/gruppi_statici.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

constexpr double SETTLED = 4, LONGEST_WAY = 60, SAMPLE_EVERY = 0.5;

bool given(std::string_view option) { return live_test_option(option).has_value(); }

// The calls for shadows are already within draw_calls, those for the interface are not and must be
// added.
int all_draw_calls() { return scene_figures.draw_calls + scene_figures.for_interface; }

template <class T> int count_shown(const std::vector<T*>& all) {
    return int(std::ranges::count_if(all, [](const T* one) { return one->visible_in_tree(); }));
}

}  // namespace

void LiveTestPrestazioni::entered() {
    // Never less than five seconds: "3" becomes 5, "20" stays 20.
    if (const auto seconds = live_test_option("--live-test-prest-secondi="))
        _seconds = std::max(5.0, Json(*seconds).as(0.0));
    if (auto* effects = parent()->child<EffectWatch>()) effects->takes_pictures = false;  // each takes a long frame
    play();
}

Task LiveTestPrestazioni::play() {
    co_await until([this] { return in_world() && clock() >= SETTLED; });
    take_over();
    std::string target = trimmed(live_test_option("--live-test-prest=").value_or(""));
    if (target.empty()) target = "qui";
    // Goes round twice at most: once to the target and, if the shops are asked for, once more to
    // their middle. A way that takes too long leaves the loop with _phase still at loads, which is
    // how the code below knows that there is nothing to tell.
    for (bool to_shops = given("--live-test-prest-mercatini");; to_shops = false) {
        set_off(target);
        co_await within(LONGEST_WAY, [this] { return arrived_from(_earlier_world); });
        if (!arrived_from(_earlier_world)) break;
        _phase = measures;
        _arrived_at = clock();
        log("ARRIVO dopo %.1fs", _arrived_at - _set_off_at);
        if (!to_shops) break;
        co_await pause(4);
        target = middle_of_shops();
        // No shops, or already among them: the run goes on from the first arrival, and the windows
        // filled so far are kept.
        if (target.empty()) break;
        // Only the second place is to be judged, so the frames of the first one are thrown away.
        _windows.clear();
    }
    if (_phase == measures) {
        const std::string tag = live_test_option("--live-test-prest-tag=").value_or("prest");
        if (given("--live-test-prest-tocca")) {
            co_await at(_arrived_at + 6);
            touch_sign();
        }
        // A run shorter than ten seconds gets just the picture at its end.
        if (_seconds >= 10) {
            co_await at(_arrived_at + 10);
            photograph(tag + "_10s");
        }
        co_await at(_arrived_at + _seconds);
        // Set before the picture, the census and the profile, whose long frames would otherwise
        // spoil the figures.
        _phase = is_over;
        photograph(tag + "_fine");
        tell_windows();
        log("CENSIMENTO %s", census());
        log("PROFILO %s", profile());
        if (given("--live-test-prest-confronto")) co_await compare_signs();
        else if (given("--live-test-prest-ab")) co_await toggle_kinds();
    } else {
        log("TIMEOUT warp");
    }
    _phase = is_over;
    log("FINE");
    // photograph() isn't waited for and takes its picture 0.3 s later; without this pause the game
    // could end before it.
    co_await pause(1);
    end_game(true);
}

// ---- The way there ----

void LiveTestPrestazioni::set_off(const std::string& target) {
    // To stay where one is, no earlier world is noted. For a warp the present one is, so that
    // standing in it still isn't taken for the arrival.
    _earlier_world = target == "qui" ? nullptr : world_mark();
    _phase = loads;
    _set_off_at = clock();
    // Samples start afresh with each way, so none mixes frames from before and after the start.
    _next_sample = clock() + SAMPLE_EVERY;
    _since_sample = {};
    if (target == "qui") return log("INIZIO senza teletrasporto");
    if (gc.world_manager) gc.world_manager->click_moving = false;
    log("INIZIO /warp %s", target);
    gc.network_manager.send_chat("/warp " + target);
}

// Where to warp to, in whole metres, or empty if there is no need. Shops at x 100 and 110, both at
// z 40, have their middle at (105, 40): from x 150 that is 45 m away and gives "105 40", from x
// 101 it is 4 m and gives nothing.
std::string LiveTestPrestazioni::middle_of_shops() {
    constexpr float AMONG_THEM = 15;
    Vec3 sum = {};
    int shops = 0;
    if (!in_world()) return "";
    for (const Entity* actor : gc.world_manager->entities())
        if (actor->notes.get<ShopSign>()) sum += actor->position, ++shops;
    // Also keeps the division below from having zero shops.
    if (shops == 0) return "";
    const Vec3 middle = sum / float(shops), own = gc.player()->position;
    // Height is left out, since the warp takes only x and z.
    const float away = glm::distance(Vec2(middle.x, middle.z), Vec2(own.x, own.z));
    constexpr auto TOLD = "negozi=%d baricentro=(%.0f, %.0f) m distanza dal PG %.0f m";
    log(TOLD, shops, middle.x, middle.z, away);
    return away > AMONG_THEM ? fill_text("%d %d", int(middle.x), int(middle.z)) : "";
}

// ---- Frames ----

void LiveTestPrestazioni::Frames::add(double milliseconds, int calls) {
    ++count;
    sum += milliseconds;
    longest = std::max(longest, milliseconds);
    draw_calls += calls;
    most_draw_calls = std::max(most_draw_calls, calls);
    // Adds one for each frame above 50 ms.
    long_ones += milliseconds > 50;
}

void LiveTestPrestazioni::each_frame(double delta) {
    // The time between two calls is measured by the platform's clock. Only the very first frame
    // has no earlier one and must take delta.
    const i64 present = platform.microseconds(), earlier = std::exchange(_last_frame, present);
    const double milliseconds = earlier > 0 ? double(present - earlier) / 1000 : delta * 1000;
    const Phase phase = std::exchange(_phase_before, _phase);  // when the frame began that ends now
    if (phase != loads && phase != measures) return;
    // Has to come before _before is written anew, as it compares the figures of the last frame
    // with those of now.
    if (milliseconds > 100) tell_long_frame(milliseconds);
    const WorldManager* world = gc.world_manager;
    _before = {world ? world->entities().size() : 0, Node::count(), world_mark()};

    const double since = clock() - _arrived_at;
    // While loading, the time since arrival means nothing yet, so the phase is asked first. After
    // that, 7.2 s falls into "5-15s"; each limit belongs to the later window.
    const char* window = phase == loads ? "caricamento" : since < 5 ? "0-5s" : since < 15 ? "5-15s" : "15s-fine";
    for (Frames* frames : {&_since_sample, &_windows[window]}) frames->add(milliseconds, all_draw_calls());
    if (clock() < _next_sample) return;
    // Counted from now and not from when the sample was due, so a frame of two seconds is followed
    // by one sample and not by four.
    _next_sample = clock() + SAMPLE_EVERY;
    tell_sample();
}

void LiveTestPrestazioni::tell_long_frame(double milliseconds) {
    const WorldManager* world = gc.world_manager;
    log("LUNGO %.0f ms t=%.2f entita %d->%d nodi %d->%d mondo_nuovo=%s",
        milliseconds,
        clock() - _set_off_at,
        _before.actors,
        world ? world->entities().size() : 0,
        _before.nodes,
        Node::count(),
        world_mark() != _before.world);
}

void LiveTestPrestazioni::tell_sample() {
    // Takes the frames out and leaves an empty count for the next half second. At least one is in
    // it, because each_frame() adds before it calls this.
    const Frames frames = std::exchange(_since_sample, {});
    const WorldManager* world = gc.world_manager;
    const std::vector<Entity*> actors = world ? world->entities() : std::vector<Entity*>();
    const auto of = [&](EntityType type) { return std::ranges::count(actors, type, &Entity::entity_type); };
    const auto has_shop = [](const Entity* actor) { return actor->notes.get<ShopSign>() != nullptr; };
    // 5242880 bytes are told as 5.
    const auto mib = [](i64 bytes) { return double(bytes) / (1 << 20); };
    const SceneFigures& seen = scene_figures;
    const auto* groups = world ? world->child<GruppiStatici>() : nullptr;
    log("t=%.1f fps=%.0f ms_medio=%.1f ms_max=%.0f draw_max=%d draw3d=%d ombre=%d draw2d=%d obj=%d prim=%d "
        "video=%.0fMB tex=%.0fMB pc=%d mob=%d npc=%d negozi=%d etichette3d=%d cartelli=%d nodi=%d gruppi=%s",
        clock() - _set_off_at,
        platform.frames_per_second,
        frames.mean(),
        frames.longest,
        frames.most_draw_calls,
        seen.draw_calls - seen.for_shadows,
        seen.for_shadows,
        seen.for_interface,
        seen.objects,
        seen.triangles,
        mib(card_memory.textures + card_memory.buffers),
        mib(card_memory.textures),
        of(EntityType::PLAYER),
        of(EntityType::MONSTER),
        of(EntityType::NPC),
        std::ranges::count_if(actors, has_shop),
        count_shown(tree().root().descendants<Label3D>()),
        gc.shop_signs ? count_shown(gc.shop_signs->children<Cartello>()) : 0,
        Node::count(),
        text_of(groups, "-"));
}

void LiveTestPrestazioni::tell_windows() {
    // Named one by one to tell them in the order of time. A window the run never reached, such as
    // the last one in a run of 5 s, has no frames and is passed over, which also keeps the
    // division below from zero.
    for (const char* name : {"caricamento", "0-5s", "5-15s", "15s-fine"}) {
        const Frames& frames = _windows[name];
        if (frames.count == 0) continue;
        log("RIASSUNTO %s fotogrammi=%d ms_medio=%.1f ms_max=%.0f draw_medio=%.0f draw_max=%d lunghi_50ms=%d",
            name,
            frames.count,
            frames.mean(),
            frames.longest,
            frames.draw_calls / frames.count,
            frames.most_draw_calls,
            frames.long_ones);
    }
}

std::string LiveTestPrestazioni::text_of(const GruppiStatici* groups, const char* none) {
    if (!groups) return none;
    const auto [all, drawn, registered] = groups->stato();
    return fill_text("[%d, %d, %d]", all, drawn, registered);
}

// As one sees the world at the start of a game.
void LiveTestPrestazioni::look_as_at_start() const {
    auto* camera = gc.world_manager ? gc.world_manager->child<Camera3DController>() : nullptr;
    if (!camera) return;
    camera->rotazione_x = -Camera3DController::PITCH_INIZIALE;
    camera->rotazione_y = 0;
    camera->distanza_zoom = Camera3DController::DISTANZA_INIZIALE;
}

// The camera is turned first, and the pause lets some frames be drawn from there before the
// picture is taken. The name comes by value, since the task goes on after the caller's text is
// gone.
Task LiveTestPrestazioni::photograph(std::string name) {
    look_as_at_start();
    co_await pause(0.3);
    const std::string file = "prest/" + name + ".png";
    if (!take_picture(file).empty()) log("foto %s", file);
}

template MadeScenario made<LiveTestPrestazioni>(GameClient& gc);
