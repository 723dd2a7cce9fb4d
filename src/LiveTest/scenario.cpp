/*
 * Gives the scenarios their common ground: a clock, waits measured on it, finger strokes,
 * questions about the world and its actors, and the reading of options. In each frame update()
 * moves the clock and calls each_frame(), but only while clock_runs() agrees; at(), and pause()
 * built on it, compare with that same clock, so a waiting task stands still whenever the clock
 * does. The longer moves, such as drag() and walk_to(), are tasks made of these waits. Much of
 * what they reach through the game client may be null, so it is asked for first.
 */
#include "src/LiveTest/scenario.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/application.h"
#include "engine/core/find.h"
#include "engine/data/image_files.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/text/split.h"
#include "engine/text/trim.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/live_protocol_test.h"
#include "src/LiveTest/long_play.h"
#include "src/LiveTest/told_players.h"
#include "src/Network/network_manager.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

std::string time_of_day() {
    const LocalTime time = platform.local_time(platform.unix_time());
    return fill_text("%02d:%02d:%02d", time.hour, time.minute, time.second);
}

void tell_live_test(std::string_view text) { log_line("[LIVETEST %s] %s", time_of_day(), text); }

std::string take_picture(const std::string& path) {
    // Counted before anything can fail, so a picture that could not be saved counts too.
    ++pictures_taken;
    const Image picture = picture_of_window();
    const bool saved = !picture.empty() && user_data.write_unsynced(path, as_text(encode_png(picture)));
    return saved ? user_data.absolute(path) : "";
}

std::string text_of(Vec2 point) { return fill_text("(%.1f, %.1f)", point.x, point.y); }
std::string text_of(Vec3 place) { return fill_text("(%.2f, %.2f, %.2f)", place.x, place.y, place.z); }
std::string text_of(const Rect& area) {
    return fill_text("%s %.0fx%.0f", text_of(area.position), area.size.x, area.size.y);
}

// Without "=" the answer tells three cases apart: a value, "" for the bare option, and nullopt for
// none. With "=" the bare form is never asked about.
std::optional<std::string> live_test_option(std::string_view name) {
    if (name.ends_with('=')) return platform.argument(name.substr(0, name.size() - 1));
    if (auto value = platform.argument(name)) return value;
    return platform.has_argument(name) ? std::optional<std::string>("") : std::nullopt;
}

std::string given_live_test_options() {
    constexpr std::string_view BEGINNING = "--live-test-";
    std::vector<std::string> options;
    for (const std::string& argument : platform.arguments)
        if (argument.starts_with(BEGINNING)) options.push_back(argument.substr(BEGINNING.size()));
    return Json(options).to_text();
}

// Trims before it tests for emptiness, so a piece of mere blanks is dropped as well: "level 20|
// |attendi" at '|' gives "level 20" and "attendi".
std::vector<std::string> pieces(std::string_view text, char separator) {
    std::vector<std::string> found;
    for (const std::string_view piece : split(text, separator))
        if (std::string plain = trimmed(piece); !plain.empty()) found.push_back(std::move(plain));
    return found;
}

std::vector<TimedStep> timed_steps(std::string_view text) {
    std::vector<TimedStep> steps;
    // Cuts at the last '@', so the action may hold one itself: "chat:a@b@5" becomes "chat:a@b" at
    // 5. The steps keep the order in which they were written; nothing sorts them by time.
    for (const std::string& step : pieces(text, ';'))
        if (const size_t at = step.rfind('@'); at != step.npos)
            steps.push_back({step.substr(0, at), Json(step.substr(at + 1)).as(0.0)});
    return steps;
}

// The blank belongs to the tag, since log() puts it straight before the text; without a tag no
// line begins with a stray blank.
Scenario::Scenario(GameClient& game_client, std::string tag)
    : gc(game_client), _tag(tag.empty() ? "" : std::move(tag) + " ") {}

// ---- Time ----

bool Scenario::clock_runs() const { return in_world(); }

void Scenario::update(double delta) {
    if (!clock_runs()) return;
    // The clock moves first, so each_frame() already sees the time of its own frame.
    _clock += delta;
    each_frame(delta);
}

Wait Scenario::at(double time) const {
    // is_over lets a time that is already past go by without waiting. The condition holds `this`,
    // so the scenario must outlive the wait.
    return {.over = [=, this](double) { return _clock >= time; }, .is_over = _clock >= time};
}

Wait Scenario::within(double seconds, std::function<bool()> reached) const {
    // The end is fixed at the call. The wait doesn't say which of the two ended it; a caller who
    // needs to know must ask again.
    return until([this, reached = std::move(reached), end = _clock + seconds] { return reached() || _clock >= end; });
}

// The work lies in until_done itself: it is called at `first` and again after each pause, until it
// gives true. Each pause counts from the frame in which the last one ended, so the calls come at
// least `between` apart.
Task Scenario::repeat(double first, double between, std::function<bool()> until_done) {
    co_await at(first);
    while (!until_done()) co_await pause(between);
}

// ---- Fingers ----

Vec2 Scenario::touch_button(std::string_view id) const {
    const TouchButton* button = gc.mobile_controls ? gc.mobile_controls->button(id) : nullptr;
    return button ? button->center : NOWHERE;
}

Task Scenario::hold_finger(Vec2 point, double seconds, int finger) {
    put_finger(point, finger);
    co_await pause(seconds);
    lift_finger(point, finger);
}

Task Scenario::drag(Stroke stroke) {
    const double start = clock();
    put_finger(stroke.from);
    for (int step = 1; step <= stroke.steps; ++step) {
        // Reckoned from the start and not from the step before, so late frames don't add up. With
        // 4 steps and the usual times they fall at 0.1, 0.15, 0.2 and 0.25 seconds, and the second
        // brings the finger half of the way.
        co_await at(start + stroke.first + stroke.between * (step - 1));
        drag_finger(stroke.from + stroke.way * (float(step) / float(stroke.steps)));
    }
    // If `lasts` is shorter than the steps took, this time is past and the finger is lifted at
    // once.
    co_await at(start + stroke.lasts);
    lift_finger(stroke.from + stroke.way);
}

// ---- From map to map ----

bool Scenario::in_world() const { return gc.is_in_game && gc.player(); }

Scenario::WorldMark Scenario::world_mark() const { return gc.world_manager ? gc.world_manager->alive_mark() : nullptr; }

bool Scenario::arrived_from(const WorldMark& earlier) const {
    // The marks are compared by address. As long as the caller holds the earlier one, its object
    // lives on and no new world's mark can have the same address.
    if (!in_world() || world_mark() == earlier || gc.network_manager._is_warping) return false;
    const auto* objects = gc.world_manager->child<BuildingLoader>();
    // A world without a building loader counts as ready; with one, its loading must be complete.
    return !objects || objects->completato;
}

void Scenario::take_over() {
    // Does nothing unless the scenario hangs directly below a live test.
    if (auto* live_test = dynamic_cast<LiveProtocolTest*>(parent())) live_test->_done = true;
}

void Scenario::end_game(bool passed) {
    // Within a long play the result isn't passed on; only elsewhere does it become the exit code,
    // 0 for passed.
    if (auto* play = ancestor<LongPlay>()) play->end_chapter();
    else platform.quit(passed ? 0 : 1);
}

// ---- Whom one sees ----

std::vector<Entity*> Scenario::actors_named(std::string_view name) const {
    // Keeps the order of entities(), on which press_in_menu() relies when it takes the last one.
    std::vector<Entity*> found = gc.world_manager ? gc.world_manager->entities() : std::vector<Entity*>();
    const auto other = [name](const Entity* actor) {
        return actor->entity_name != name || actor->notes.get<ShopSign>();  // a shop has its owner's name
    };
    std::erase_if(found, other);
    return found;
}

// Nothing here leaves out the player's own character; that is up to `fits`.
Entity* Scenario::nearest(const std::function<bool(const Entity&)>& fits) const {
    if (!in_world()) return nullptr;
    std::vector<Entity*> found = gc.world_manager->entities();
    std::erase_if(found, [&fits](const Entity* actor) { return !fits(*actor); });
    const auto way = [this](const Entity* actor) { return distance(*actor); };
    // Compares by distance through the projection; of two equally near the first wins. An empty
    // list gives end(), hence the null.
    const auto nearest = std::ranges::min_element(found, {}, way);
    return nearest == found.end() ? nullptr : *nearest;
}

// Reads the player without asking whether there is one: call it only while in_world().
float Scenario::distance(const Entity& actor) const { return glm::distance(actor.position, gc.player()->position); }

Task Scenario::walk_to(Ref<Entity> actor, double longest) {
    constexpr float ARM = 2.5f;
    const double since = clock();
    co_await until([this, actor, since, longest] {
        // An actor who has gone ends the walk. If only the world is away, the wait goes on, and
        // the time limit isn't looked at either.
        if (!actor || !in_world()) return !actor;
        // Ordered anew at each check, so the character follows someone who moves.
        gc.world_manager->walk_to(actor->position);
        if (distance(*actor) > ARM && clock() - since <= longest) return false;
        // Ends the walk here, within arm's length or out of time, instead of letting it run on to
        // the actor's own place.
        gc.world_manager->click_moving = false;
        return true;
    });
}

bool Scenario::press_in_menu(const std::string& subject, const std::string& name, const std::string& key) {
    const std::vector<Entity*> found = actors_named(name);
    if (found.empty()) return log("%s%s: %s non e' in vista", subject, key, name), false;
    const u32 vid = found.back()->entity_id;
    // The menu call takes no target, so the selection has to come first.
    gc.targets.select(vid);
    const std::vector<TargetMenuEntry> menu = gc.targets.aggiorna_menu_bersaglio();
    // Told before the search, so a missing entry can be compared with what was offered.
    log("%smenu bersaglio %s: %s", subject, name, keys_of(menu));
    const TargetMenuEntry* entry = find_in(menu, key, &TargetMenuEntry::key);
    if (!entry) return log("%s%s non c'e' nel menu", subject, key), false;
    log("%spremo %s su %s (vid %d)", subject, key, name, vid);
    // `entry` points into the local `menu`, which must live until the action has run. True then
    // means that the action was called, not that it had an effect.
    entry->action();
    return true;
}
