// The live test's small checks: what each of them does, and when, its option tells. They act as the player's controls
// do, and say what they did and saw; none of them passes or fails.
//
//     --live-test-gm="item 80 1|attendi|level 20" --live-test-indossa=80 --live-test-foto-pg=10
//
// The table of all options stands at the top of one_shot_checks.cpp.
#pragma once

#include "src/LiveTest/scenario.h"

class LiveFight;
class LiveProtocolTest;

class OneShotChecks : public Scenario {
public:
    OneShotChecks(GameClient& game_client, const LiveProtocolTest& live_test, const LiveFight& fight);

private:
    struct Check {
        std::string_view option;
        Task (OneShotChecks::*run)(std::string value);
    };
    static const std::vector<Check> CHECKS;

    void entered() override;
    bool clock_runs() const override;

    // ---- Things ----
    Task wear_first_items(std::string);
    Task use_item(std::string cell);
    Task drop_items(std::string cells);
    Task wear_items(std::string vnums);
    Task open_bag(std::string);

    // ---- Skills and horses ----
    Task fill_quickslots(std::string positions);
    Task use_skills(std::string);
    Task ride(std::string);
    Task dismount(std::string when);

    // ---- Other players ----
    Task choose_pk_mode(std::string mode);
    Task ask_for_duel(std::string whom);
    Task attack_player(std::string whom);
    Task follow_player(std::string whom);
    std::vector<struct TargetMenuEntry> menu_of(const Entity& other);

    // ---- The game itself ----
    Task give_commands(std::string);
    Task choose_air(std::string option);
    Task die(std::string);
    Task lose_connection(std::string when);

    // ---- What one sees: sights.cpp ----
    Task watch_motions(std::string);
    Task watch_labels(std::string options);
    Task watch_map(std::string);
    Task watch_npcs(std::string);
    Task tell_textures(std::string);
    Task tell_characters(std::string);
    Task turn_around(std::string when);
    void tell_neighbours();

    double after_commands() const { return 1.5 * double(_commands.size()); }

    const LiveProtocolTest& _live_test;
    const LiveFight& _fight;
    std::vector<std::string> _commands;  // of a game master
    size_t _quickslots = 0;              // that were filled
};
