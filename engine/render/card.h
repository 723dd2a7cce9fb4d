// The graphics card can be reached as long as the window is open. What lives longer, such as the models that a game
// keeps to its end, was freed with the window and has to leave it alone.
#pragma once

bool card_there();
