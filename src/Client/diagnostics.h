// Looks at the running game from outside: with --dump-env the log tells every 8 seconds what lights the world, how its
// first actors are drawn and what lies over the screen; with --autoshot=SECONDS a picture is saved now and then.
#pragma once

class GameClient;

void start_diagnostics(GameClient& game_client);
