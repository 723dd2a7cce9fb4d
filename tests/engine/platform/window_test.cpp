#include <SDL_events.h>
#include <SDL_keyboard.h>
#include <gtest/gtest.h>

#include "tests/kit/test_window.h"

namespace {

// The field that Enter opens is there only later in the frame, when the next letters have been read already.
TEST(WindowTest, LettersRightAfterEnterComeAsText) {
    open_test_window();
    SDL_StopTextInput();
    for (const auto& [key, is_text] : {std::pair(SDLK_w, false), {SDLK_RETURN, true}}) {
        SDL_Event pressed = {SDL_KEYDOWN};
        pressed.key.keysym.sym = key;
        SDL_PushEvent(&pressed);
        EXPECT_EQ(SDL_IsTextInputActive(), is_text ? SDL_TRUE : SDL_FALSE) << key;
    }
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    SDL_StopTextInput();
}

}  // namespace
