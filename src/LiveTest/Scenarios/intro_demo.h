// Shows the screens between the login and the world by itself, at a pace at which one can follow: the kingdoms, the
// creation of a character where the account has none, and the way into the game.
//
//     quenmar-world --intro-demo                  // a male sura, named VelmoDemo
//     quenmar-world --intro-demo=Mirela:3:d       // a class from 0 to 3; "d" for a woman
//     quenmar-world --intro-demo=view             // only looks around in the creation
#pragma once

#include <string>

#include "engine/core/wait.h"

class CharacterSelectUI;
class GameClient;

class IntroDemo : public Node {
public:
    static constexpr double PAUSA = 4.5;  // seconds on each step

    // If the player's arguments want it; once in a run.
    static void start_once(GameClient& gc, CharacterSelectUI& selection);

    IntroDemo(GameClient& game_client, CharacterSelectUI& screen, const std::string& options);

private:
    void entered() override { play(); }
    Task play();
    Task look_around();
    Task create();
    Task choose_kingdom(int kingdom);
    bool has_characters() const;

    GameClient& gc;
    CharacterSelectUI& _selection;
    std::string _name = "VelmoDemo";
    int _class = 2;
    bool _woman = false;
};
