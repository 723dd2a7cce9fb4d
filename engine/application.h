// The program around the game: opens the window and runs one frame after the other until the game is to end.
//
//     int main(int count, char** arguments) {
//         return run_application({.title = "Quenmar World", .folder = "quenmar-world"}, {arguments + 1, arguments +
//         count},
//             [](Tree& tree) { tree.root().add<GameClient>(); });
//     }
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/tree.h"
#include "engine/data/image.h"

struct ApplicationSettings {
    std::string title;
    std::string folder = {};  // name of the player's data folder
    Vec2 size = {1280, 720};
};

// Returns what the process should exit with.
int run_application(
    const ApplicationSettings& settings, std::vector<std::string> arguments, const std::function<void(Tree&)>& start
);

// Draws the present state at once, without letting time pass: for a bar that fills while a handler still works.
void draw_now();

// What the last frame took, in seconds.
struct FrameTimes {
    double length = 0;   // until its picture was shown
    double game = 0;     // that the processor worked for it,
    double drawing = 0;  // and for its pictures
};
inline FrameTimes last_frame;

Image picture_of_window();  // as it looks now; empty where there is no window
