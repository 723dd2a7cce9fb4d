// What is wrong with the texts that show on the screen, in the language of the moment: keys that have no text, texts
// that have no room, words that are broken, and what lies beyond the screen's edge.
//
//     for (const std::string& fault : text_faults()) log("testo: %s", fault);  // cut off: "Schadenszah..."
#pragma once

#include <string>
#include <vector>

std::vector<std::string> text_faults();
