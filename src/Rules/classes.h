// The classes of characters, and their races.
//
// A race, as servers number them, is a class in one of the sexes: 0 is the male warrior, 4 the female one.
#pragma once

#include <array>

struct Classe {
    const char* file;          // in the names of its faces
    const char* calligrafia;   // its name as a picture, in "names/"
    const char* chiave;        // the text with its name
    const char* descrizione;   // a file of pages; empty: there is none
    std::array<int, 2> razze;  // the male one and the female one; -1: there is none
    std::array<int, 4> stat;   // with which it begins: vitality, intelligence, strength, dexterity
};
inline constexpr Classe CLASSI[] = {
    {"warrior", "name_warrior", "JOB_WARRIOR", "jobdesc_warrior.txt", {0, 4}, {4, 3, 6, 3}},
    {"assassin", "name_assassin", "JOB_ASSASSIN", "jobdesc_assassin.txt", {5, 1}, {3, 3, 4, 6}},
    {"sura", "name_sura", "JOB_SURA", "jobdesc_sura.txt", {2, 6}, {3, 5, 5, 3}},
    {"shaman", "name_shaman", "JOB_SHAMAN", "jobdesc_shaman.txt", {7, 3}, {4, 6, 3, 3}},
    {"wolfman", "name_wolf", "JOB_WOLFMAN", "", {8, -1}, {6, 2, 6, 2}},
};
inline constexpr int NUM_CLASSI = 4;  // that new characters can have: the first ones

// A race that doesn't exist counts as the male warrior.
int classe_di_race(int race);
bool race_donna(int race);
