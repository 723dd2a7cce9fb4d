// Faces that somebody shows in place of words:
//
//     if (emoticon_da_chat(speaker, "Ada : :happy:")) return;  // it was one; there is nothing to read
#pragma once

#include <string>

class Actor;

bool emoticon_da_chat(Actor& actor, const std::string& text);
void emoticon(Actor& actor, int index);  // 0 to 11
