// What becomes of the memory that the program has returned.
#pragma once

void keep_returned_memory();     // for the next who needs some; the system gets it only when there is much
void give_up_returned_memory();  // all of it, to the system. It takes some milliseconds.
