// The game's texts in the player's language: names by number, texts by key.
//
//     LocaleClient::nome_oggetto(27001)     // "Pozione rossa"
//     LocaleClient::testo("CHAT_ALL")
//
// A missing text is empty. Windows mostly want to see its key instead: src/Chat/testi_gioco.h.
//
// Each table is read when somebody first asks for it, once for each language.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace LocaleClient {

std::string lingua();
void forza_lingua(const std::string& code);  // whatever the player has chosen; a code that we don't have ends it
int codice_server();                         // the language as the server counts it

// ---- Names by number ----
std::string nome_oggetto(int vnum);
bool esiste_oggetto(int vnum);
const std::map<int, std::string>& nomi_oggetti();  // of a range of items that share a name, only the first
std::string descrizione_oggetto(int vnum);
std::string riassunto_oggetto(int vnum);
std::string nome_mob(int vnum);
std::string nome_abilita(int skill, int grade = 0);
std::string descrizione_abilita(int skill);
std::vector<std::string> condizioni_abilita(int skill);

// ---- Texts by key ----
std::string testo(std::string_view key);
std::string interfaccia(std::string_view key);
std::string quest(std::string_view key);  // patterns of what quests and the server say
std::string lc(std::string_view id);      // patterns of the server's numbered texts
bool ha_testo(std::string_view key);
bool ha_interfaccia(std::string_view key);
bool ha_quest(std::string_view key);
bool ha_lc(std::string_view id);

std::string file_testo(const std::string& name);  // a whole file of the language's folder, "jobdesc_warrior.txt"

}  // namespace LocaleClient
