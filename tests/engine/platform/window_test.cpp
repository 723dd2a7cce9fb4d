#include <SDL_events.h>
#include <SDL_keyboard.h>
#include <gtest/gtest.h>

#include "tests/kit/test_window.h"

namespace {

// The field that Enter or a click opens is there only later in the frame, when the next letters have been read already.
TEST(WindowTest, LettersRightAfterEnterOrAClickComeAsText) {
    open_test_window();
    const auto expects_text_after = [](SDL_Event event) {
        SDL_StopTextInput();
        SDL_PushEvent(&event);
        return SDL_IsTextInputActive() == SDL_TRUE;
    };
    SDL_Event key = {SDL_KEYDOWN}, click = {SDL_MOUSEBUTTONUP};
    key.key.keysym.sym = SDLK_w;
    EXPECT_FALSE(expects_text_after(key));
    key.key.keysym.sym = SDLK_RETURN;
    EXPECT_TRUE(expects_text_after(key));
    EXPECT_TRUE(expects_text_after(click));
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    SDL_StopTextInput();
}

}  // namespace
