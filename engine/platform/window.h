// The window: a place to draw in with OpenGL ES 3, and the way in for keys, mouse, fingers and game pads.
#pragma once

#include <array>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/core/geometry.h"
#include "engine/core/numbers.h"

struct SDL_Window;
union SDL_Event;

// There is no way to open a window here. What it says is for the player.
struct NoWindow : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// How the player wants it. These may change at any time.
struct WindowWishes {
    bool fullscreen = false;
    bool waits_for_screen = true;          // at most as many pictures as that can show...
    bool shows_late_ones_at_once = false;  // ...but none waits that comes too late, though it may be torn
    float interface_scale = 1;             // 2: everything on it is twice as large
};
inline WindowWishes window_wishes;

inline double screen_rate = 0;  // pictures that the screen shows in a second; 0: not known

class Window {
public:
    Window(const std::string& title, Vec2 size);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    void read_events();   // hands everything that happened to the tree
    void show_picture();  // what was drawn since the last call

    Vec2 pixels() const;        // to draw on
    float pixels_per_unit = 1;  // positions are handed on in units of the interface
    Vec2 canvas() const { return pixels() / pixels_per_unit; }
    Vec2 desktop_size() const;  // fewer than its pixels, on a screen with small ones

private:
    void look_around();  // tells the platform what may have changed
    void resize(Vec2 size);
    void follow_keyboard();
    void follow_wishes();
    void read_program_event(const SDL_Event& event);
    void read_keys(const SDL_Event& event);
    void read_pointer(const SDL_Event& event);
    void read_fingers(const SDL_Event& event);

    SDL_Window* _window = nullptr;
    void* _context = nullptr;
    std::optional<WindowWishes> _granted;
    std::optional<Vec2> _size_afterwards;  // asked for in full screen
    std::array<i64, 10> _fingers;          // the system's names of those that touch the screen
};
