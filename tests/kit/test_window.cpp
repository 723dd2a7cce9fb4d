#include "tests/kit/test_window.h"

#include <cstdlib>

#include "engine/files/resources.h"
#include "engine/platform/window.h"
#include "engine/render/card.h"

// The software renderer's threads never end, and now and then bring the leak checker down at the end of a test that
// has passed. So tests that draw go without it.
extern "C" int __lsan_is_turned_off();
int __lsan_is_turned_off() { return card_there(); }

void open_test_window() {
    if (card_there()) return;
    resources.open();  // for the shaders
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    static Window* const window = new Window("Tests", {64, 64});  // closed by the end of the process
    (void)window;
}
