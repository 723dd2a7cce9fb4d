#include "tests/kit/test_window.h"

#include <cstdlib>

#include "engine/files/resources.h"
#include "engine/platform/window.h"
#include "engine/render/card.h"

void open_test_window() {
    if (card_there()) return;
    resources.open();  // for the shaders
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    static Window* const window = new Window("Tests", {64, 64});  // closed by the end of the process
    (void)window;
}
