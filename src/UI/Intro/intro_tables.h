// What the screens before the game say about classes, races and kingdoms.
//
// A race, as servers number them, is a class in one of the sexes: 0 is the male warrior, 4 the female one.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/ui/picture.h"

namespace IntroStyle {

struct Classe {
    const char* file;          // in the names of its faces
    const char* calligrafia;   // its name as a picture, in "names/"
    const char* chiave;        // the text with its name
    const char* descrizione;   // a file of pages; empty: there is none
    std::array<int, 2> razze;  // the male one and the female one; -1: there is none
    std::array<int, 4> stat;   // with which it begins, in the order of STAT_COLORI
};
inline constexpr Classe CLASSI[] = {
    {"warrior", "name_warrior", "JOB_WARRIOR", "jobdesc_warrior.txt", {0, 4}, {4, 3, 6, 3}},
    {"assassin", "name_assassin", "JOB_ASSASSIN", "jobdesc_assassin.txt", {5, 1}, {3, 3, 4, 6}},
    {"sura", "name_sura", "JOB_SURA", "jobdesc_sura.txt", {2, 6}, {3, 5, 5, 3}},
    {"shaman", "name_shaman", "JOB_SHAMAN", "jobdesc_shaman.txt", {7, 3}, {4, 6, 3, 3}},
    {"wolfman", "name_wolf", "JOB_WOLFMAN", "", {8, -1}, {6, 2, 6, 2}},
};
inline constexpr int NUM_CLASSI = 4;  // that new characters can have: the first ones

// Vitality, intelligence, strength, dexterity.
inline constexpr Color STAT_COLORI[] = {
    {0xd0 / 255.0f, 0x47 / 255.0f, 0x3f / 255.0f},
    {0xd6 / 255.0f, 0x6f / 255.0f, 0xb0 / 255.0f},
    {0x9a / 255.0f, 0x5f / 255.0f, 0xd6 / 255.0f},
    {0x4f / 255.0f, 0x86 / 255.0f, 0xd8 / 255.0f},
};

struct Regno {
    const char* chiave;  // the text with its name
    Color colore;
    const char* bandiera;
    const char* sfondo;
    const char* lettera;      // in the names of its pictures on the map
    const char* descrizione;  // a file of pages
};
inline constexpr Regno REGNI[] = {
    {"", {}, "", "select_bg.jpg", "", ""},  // none yet
    {"EMPIRE_A", {1, 0, 0}, "empire/flag_a.png", "empire/empire_vorhel.jpg", "a", "empiredesc_a.txt"},
    {"EMPIRE_B", {1, 1, 0}, "empire/flag_b.png", "empire/empire_kestiv.jpg", "b", "empiredesc_b.txt"},
    {"EMPIRE_C", {0, 0, 1}, "empire/flag_c.png", "empire/empire_ovrin.jpg", "c", "empiredesc_c.txt"},
};
inline constexpr int NUM_REGNI = 3;

// A race that doesn't exist counts as the male warrior.
int classe_di_race(int race);
bool race_donna(int race);
std::string nome_classe(int classe);
Picture faccia(int race);
Picture calligrafia(int classe);

// The pages of a file of the player's language; none where there is no text.
std::vector<std::string> pagine_evento(const std::string& file);

}  // namespace IntroStyle
