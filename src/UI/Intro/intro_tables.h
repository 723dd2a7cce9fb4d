// What the screens before the game say about classes, races and kingdoms.
#pragma once

#include <string>
#include <vector>

#include "engine/ui/picture.h"
#include "src/Rules/classes.h"

namespace IntroStyle {

// In the order of Classe::stat.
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

std::string nome_classe(int classe);
Picture faccia(int race);
Picture calligrafia(int classe);

// The pages of a file of the player's language; none where there is no text.
std::vector<std::string> pagine_evento(const std::string& file);

}  // namespace IntroStyle
