// What players do together: groups, friends, whispers, guilds. Other accounts may play the other side, each with
// options of its own; which they are stands at the top of social.cpp.
//
// Its timed steps come from tables, a file for each subject. One more is a function and its row:
//
//     void whisper(LiveTestSociale& test, const SocialStep& step) {  // "sussurro:Ada:ciao@20"
//         test.gc.network_manager.send_whisper(step.first, step.second);
//     }
//     const SocialSteps TALK = {{"sussurro", whisper}, ...};
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "src/LiveTest/scenario.h"

struct HeardLine;
class LiveTestSociale;

struct SocialStep {
    explicit SocialStep(const std::string& action);  // "gruppo-ruolo:Runa:2"
    std::string word, first, second;
    std::string rest;  // all behind the word
};

class SocialSteps {
public:
    using Run = void (*)(LiveTestSociale& test, const SocialStep& step);
    SocialSteps(std::initializer_list<std::pair<const std::string_view, Run>> rows) { known().insert(rows); }
    static std::map<std::string_view, Run>& known() {  // in a function, because the files' tables come in any order
        static std::map<std::string_view, Run> steps;
        return steps;
    }
};

// How things stand, in a line or none.
void tell_of_party(LiveTestSociale& test);
void tell_of_dungeon(LiveTestSociale& test);
void tell_of_tracker(LiveTestSociale& test);
void tell_of_board(LiveTestSociale& test);
void tell_of_mark(LiveTestSociale& test);
void tell_of_wars(LiveTestSociale& test);

void show_guild_page(LiveTestSociale& test, const std::string& page);
void answer_war(LiveTestSociale& test, bool yes);  // if one is declared

class LiveTestSociale : public Scenario {
public:
    explicit LiveTestSociale(GameClient& game_client) : Scenario(game_client) {}
    using Scenario::actors_named, Scenario::gc, Scenario::log;

    bool press_in_menu(const std::string& name, const std::string& key) {
        return Scenario::press_in_menu("SOCIALE ", name, key);
    }
    void answer(Node& asker, bool yes);  // if it asks something

private:
    void entered() override;
    bool clock_runs() const override;
    void each_frame(double) override;

    Task run(std::string action, double time);
    Task take_pictures(std::string times);
    Task report();
    void hear(int opcode, BytesView data);
    void hear_line(const HeardLine& line);

    std::optional<std::string> _answers, _answers_wars;  // what others ask: "no", or anything else for a yes
};
