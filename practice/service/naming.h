// What players call themselves, their guilds and their shops. Others know them by it, so it is what it seems to be.
//
//     const std::string name = what_it_is_called("Wolves ");  // "Wolves"
#pragma once

#include <string>

namespace practice {

bool fits_somebody(const std::string& name);               // one word, by which others can whisper to him
std::string what_it_is_called(const std::string& wanted);  // one line, tidied up; empty: it won't do
std::string letters_of(const std::string& name);           // "Odo!" is still Odo

// "Selma", "selma" and "SeIma", or the same in letters of another alphabet: nobody could tell who is who.
bool look_alike(const std::string& one, const std::string& other);

}  // namespace practice
