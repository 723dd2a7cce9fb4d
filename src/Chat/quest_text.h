// Texts of the game's servers in the player's language. The server sends the key of a pattern and what fills it:
//
//     "118 Y1500 I27001"                      the number of a text
//     "GOLD_RECEIVED Y1500"                   its key; "@" and four digits may stand before it
//     "Bravo! ^QUEST_REWARD I27001 5*^ Ciao"  keys within a text
//
// What can't be translated stays readable.
#pragma once

#include <string>

namespace QuestText {

std::string traduci_messaggio(const std::string& text);  // in all three forms
std::string traduci_lc(const std::string& text);         // the first
std::string traduci_chiave(const std::string& text);     // the second
std::string traduci(const std::string& text);            // the third
std::string traduci_quest(const std::string& text);      // of the third only the first key
std::string without_breaks(const std::string& text);     // those that a board needs, and nobody else
bool ha_chiavi(const std::string& text);                 // whether the third may be there

// As the server's texts name them.
std::string _nome_oggetto(int vnum);
std::string _nome_mostro(int vnum);
std::string _nome_abilita(int skill);

}  // namespace QuestText
