// A part of the world that isn't there at once. While one below the world isn't complete, the loading screen stays.
#pragma once

struct LoadsSlowly {
    bool completato = false;
};
