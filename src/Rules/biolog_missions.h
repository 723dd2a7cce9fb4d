// What the biologist wants, one mission after the other.
#pragma once

#include <string_view>
#include <utility>
#include <vector>

struct BiologMission {
    int level;                                              // from which the player may take part
    int item, count;                                        // what he brings, and how many of them
    int stone;                                              // what he has to find at last
    std::vector<std::pair<std::string_view, int>> bonuses;  // by name, at most four
    bool by_choice = false;                                 // one of them, rather than all
};

const BiologMission* biolog_mission(int number);  // from 1 on; null: there is none
