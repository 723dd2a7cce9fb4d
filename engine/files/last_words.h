// What a dying process still tells.
//
//     write_last_words_to(user_data.absolute("logs/velmo.log"));
//     catch_fatal_signals();
//
// On a fatal signal these files get the lines below, then the process ends from that same signal:
//
//     crashed with signal 11
//     [0] Shop::buy(int) (shop.cpp:12)
//
// An exception that nobody catches is logged before that, as "FATAL: ...". Where memory runs out, "ERROR: out of
// memory" comes first, whether the program outlives it or not.
#pragma once

#include <string>

// Files that are written at the same time have to be open for appending.
void write_last_words_to(const std::string& path);

// Signals that somebody handles already, such as a sanitiser, stay with him. A thread that wants to be heard after
// it has used up its stack calls this for itself.
void catch_fatal_signals();
