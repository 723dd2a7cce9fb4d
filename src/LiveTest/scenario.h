// The client plays one of its areas by itself, and tells in the log what it does and what it sees.
//
//     class LiveTestEsc : public Scenario {
//     public:
//         explicit LiveTestEsc(GameClient& game_client) : Scenario(game_client, "ESC") {}
//
//     private:
//         void entered() override { play(); }
//         Task play() {
//             co_await at(2);  // seconds of its clock
//             press_key(Key::i);  // hands.h has more of these
//             co_await pause(1.5);
//             log("aperto: %s", is_shown(gc.inventory_ui));  // [LIVETEST 14:03:07] ESC aperto: true
//             log("foto %s", take_picture("esc/open.png"));
//         }
//     };
//
// Which option starts it, stands in scenarios.cpp. Whatever it needs may be missing in the running game: then it says
// so, or leaves the step out.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/wait.h"
#include "src/LiveTest/hands.h"
#include "src/LiveTest/scenarios.h"

class Entity;
class GameClient;

void tell_live_test(std::string_view text);  // "[LIVETEST 14:03:07] ..."
std::string time_of_day();                   // "14:03:07"

// Of the window, into the player's folder. Gives the whole path; empty: there is no window.
std::string take_picture(const std::string& path);
inline int pictures_taken = 0;  // each takes longer than the game around it

std::string text_of(Vec2 point);  // "(640.0, 96.5)"
std::string text_of(Vec3 place);
std::string text_of(const Rect& area);  // "(640.0, 96.5) 48x48"

// ---- The command line. A name that ends with "=" needs a value behind it; others may have one. ----
std::optional<std::string> live_test_option(std::string_view name);      // of several the last; the bare one is ""
std::string given_live_test_options();                                   // all of them, without their beginning
std::vector<std::string> pieces(std::string_view text, char separator);  // without empty ones, nor blanks around them

// "chat:ciao@5;foto:uno@6.5": what is to be done, and at which time of the clock. What has no time is left out.
struct TimedStep {
    std::string action;
    double time;
};
std::vector<TimedStep> timed_steps(std::string_view text);

class Scenario : public Node, public EveryFrame {
public:
    explicit Scenario(GameClient& game_client, std::string tag = "");
    double clock() const { return _clock; }
    bool fight_rests = false;  // the live test's, while this scenario leads the character

protected:
    GameClient& gc;

    template <class... Values> void log(std::string_view pattern, const Values&... values) const {
        tell_live_test(_tag + fill_text(pattern, values...));
    }

    // ---- Time ----
    virtual bool clock_runs() const;              // in this frame; while one is in the world
    virtual void each_frame(double /*delta*/) {}  // in which it runs
    Wait at(double time) const;                   // none, once it is past
    Wait pause(double seconds) const { return at(_clock + seconds); }
    Wait within(double seconds, std::function<bool()> reached) const;  // until that, but no longer
    Task repeat(double first, double between, std::function<bool()> until_done);

    // ---- Fingers ----
    // The middle of one of the touch controls: "attack". NOWHERE: there is none.
    Vec2 touch_button(std::string_view id) const;
    Task hold_finger(Vec2 point, double seconds, int finger = 0);  // and lift it then

    struct Stroke {  // of the first finger
        Vec2 from, way;
        int steps;
        double lasts;           // seconds, until it is lifted
        double first = 0.1;     // when it makes its first step,
        double between = 0.05;  // and how much later the next one
    };
    Task drag(Stroke stroke);

    // ---- From map to map: each time the world is made anew ----
    using WorldMark = std::shared_ptr<const bool>;  // of a world's life; no other ever has the same
    bool in_world() const;
    WorldMark world_mark() const;                       // null: there is no world
    bool arrived_from(const WorldMark& earlier) const;  // in another world, where everything stands by now
    void take_over();                                   // from now on nobody else leads the character
    void end_game(bool passed);                         // or only the chapter, in a long play

    // ---- Whom one sees ----
    std::vector<Entity*> actors_named(std::string_view name) const;
    Entity* nearest(const std::function<bool(const Entity&)>& fits) const;  // null: nobody does
    float distance(const Entity& actor) const;                              // from the player's character
    // Until he stands before him, has tried for so many seconds, or the other has gone.
    Task walk_to(Ref<Entity> actor, double longest = 30);
    // Targets him, and chooses that entry of what one can do with him. False: one can't, yet. `subject` begins the
    // lines.
    bool press_in_menu(const std::string& subject, const std::string& name, const std::string& key);

private:
    void update(double delta) override;

    const std::string _tag;
    double _clock = 0;
};

template <class T> MadeScenario made(GameClient& gc) { return std::make_unique<T>(gc); }
