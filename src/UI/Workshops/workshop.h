// What the workshops have in common: what something is made of, and how likely it is to succeed.
#pragma once

#include "engine/ui/gauges.h"

struct Ingredient {
    int vnum = 0;
    int count = 1;      // as many are needed;
    int have = 0;       // so many are in the player's bag,
    int have_kept = 0;  // and so many in his storage for materials
};

progress_bar chance_bar();
void show_chance(ProgressBar& bar, int percent);
Color color_of_chance(int percent);  // for a text about it
