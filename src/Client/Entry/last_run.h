// Remembers in "lastrun.json" how this run ended, so that the next one can tell.
#pragma once

#include "engine/files/json.h"

class GameClient;

void _save_lastrun_state(const GameClient& gc, bool clean_shutdown);
Json load_lastrun_state();  // null: there was no run before

// What the log begins with: the version, and what is known of the last run.
void _spawn_version_banner();
void _check_lastrun_prompt();
void _check_crash_recovery_banner();
