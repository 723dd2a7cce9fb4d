// How much memory the program has taken, and what becomes of what it has returned.
#pragma once

#include "engine/core/numbers.h"

void keep_returned_memory();     // for the next who needs some; the system gets it only when there is much
void give_up_returned_memory();  // all of it, to the system. It takes some milliseconds.

// In bytes. What it has returned lies in gaps between the rest, so the system still counts much of that.
i64 taken_memory();  // also takes some milliseconds
