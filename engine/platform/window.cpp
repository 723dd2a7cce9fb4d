/*
 * Opens the SDL window with its OpenGL ES context, connects the platform's screen, clipboard and
 * pointer functions to it, and turns SDL's events into the tree's input and signals. read_events()
 * first brings SDL in line with what the game asked for since the last call, the keyboard and the
 * window wishes, and then hands each waiting event to four readers that pick what concerns them.
 * Key codes pass through the tables and functions at the top; positions are converted to canvas
 * units. The constructor depends on its order: hints before SDL_Init(), attributes before the
 * window, and the driver's names after the context.
 */
#include "engine/platform/window.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <csignal>
#include <map>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "engine/data/image.h"
#include "engine/platform/heap.h"
#include "engine/platform/platform.h"

namespace {

// Keys that write no character, and where they sit on the keyboard.
constexpr std::pair<SDL_Keycode, Key> KEYS[] = {
    {SDLK_ESCAPE, Key::escape},
    {SDLK_TAB, Key::tab},
    {SDLK_RETURN, Key::enter},
    {SDLK_BACKSPACE, Key::backspace},
    {SDLK_INSERT, Key::insert},
    {SDLK_DELETE, Key::del},
    {SDLK_HOME, Key::home},
    {SDLK_END, Key::end},
    {SDLK_PAGEUP, Key::page_up},
    {SDLK_PAGEDOWN, Key::page_down},
    {SDLK_LEFT, Key::left},
    {SDLK_RIGHT, Key::right},
    {SDLK_UP, Key::up},
    {SDLK_DOWN, Key::down},
    {SDLK_CAPSLOCK, Key::caps_lock},
    {SDLK_SCROLLLOCK, Key::scroll_lock},
    {SDLK_NUMLOCKCLEAR, Key::num_lock},
    {SDLK_PRINTSCREEN, Key::print_screen},
    {SDLK_PAUSE, Key::pause},
    {SDLK_APPLICATION, Key::menu},
    {SDLK_LSHIFT, Key::shift},
    {SDLK_RSHIFT, Key::shift},
    {SDLK_LCTRL, Key::ctrl},
    {SDLK_RCTRL, Key::ctrl},
    {SDLK_LALT, Key::alt},
    {SDLK_RALT, Key::alt_gr},
    {SDLK_MODE, Key::alt_gr},
    {SDLK_LGUI, Key::meta},
    {SDLK_RGUI, Key::meta},
    {SDLK_AC_BACK, Key::back},
    {SDLK_KP_0, Key::keypad_0},
    {SDLK_KP_PERIOD, Key::keypad_period},
    {SDLK_KP_DIVIDE, Key::keypad_divide},
    {SDLK_KP_MULTIPLY, Key::keypad_multiply},
    {SDLK_KP_MINUS, Key::keypad_minus},
    {SDLK_KP_PLUS, Key::keypad_plus},
    {SDLK_KP_ENTER, Key::keypad_enter},
    {SDLK_KP_EQUALS, Key::keypad_equals},
};

// Buttons that aren't listed here become Key::none.
constexpr std::pair<int, Key> PAD_BUTTONS[] = {
    {SDL_CONTROLLER_BUTTON_A, Key::pad_a},
    {SDL_CONTROLLER_BUTTON_B, Key::pad_b},
    {SDL_CONTROLLER_BUTTON_X, Key::pad_x},
    {SDL_CONTROLLER_BUTTON_Y, Key::pad_y},
    {SDL_CONTROLLER_BUTTON_BACK, Key::pad_back},
    {SDL_CONTROLLER_BUTTON_GUIDE, Key::pad_guide},
    {SDL_CONTROLLER_BUTTON_START, Key::pad_start},
    {SDL_CONTROLLER_BUTTON_LEFTSTICK, Key::pad_left_stick},
    {SDL_CONTROLLER_BUTTON_RIGHTSTICK, Key::pad_right_stick},
    {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, Key::pad_left_shoulder},
    {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, Key::pad_right_shoulder},
    {SDL_CONTROLLER_BUTTON_DPAD_UP, Key::pad_up},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, Key::pad_down},
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, Key::pad_left},
    {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, Key::pad_right},
};

// Both arguments must agree on the type From, or the call doesn't compile. The search goes row by
// row, which is quick enough for tables this short.
template <class From, size_t count> Key translated(const std::pair<From, Key> (&table)[count], From wanted) {
    const auto found = std::ranges::find(table, wanted, [](const auto& row) { return row.first; });
    return found == std::end(table) ? Key::none : found->second;
}

// The result depends on the player's layout. Runs of neighbouring codes are shifted as a whole, so
// Key must keep f1 to f12 and keypad_1 to keypad_9 in a row: SDLK_F3 becomes f1 + 2. Letters turn
// into capitals, 'a' (97) into 'A' (65).
Key key_of(SDL_Keycode code) {
    const auto in_run = [code](SDL_Keycode first, SDL_Keycode last) { return code >= first && code <= last; };
    if (in_run(SDLK_F1, SDLK_F12)) return Key(u32(Key::f1) + code - SDLK_F1);
    if (in_run(SDLK_KP_1, SDLK_KP_9)) return Key(u32(Key::keypad_1) + code - SDLK_KP_1);
    if (in_run('a', 'z')) return Key(code - 'a' + 'A');
    // Before the general rule below, because Delete has the code 127 and would pass there for a
    // character.
    if (const Key key = translated(KEYS, code); key != Key::none) return key;
    // A character's code is its key as it stands, such as ';' or a letter with an accent. The mask
    // marks keys that have no character; those not in the table end as Key::none, and so do
    // control codes.
    return code > ' ' && !(code & SDLK_SCANCODE_MASK) ? Key(code) : code == ' ' ? Key::space : Key::none;
}

// Where the key sits, named as on an American keyboard.
Key physical_key_of(SDL_Scancode code) {
    // In the order of SDL's scancodes from MINUS to SLASH. The backslash stands twice because the
    // scancode after it belongs to the extra key of other keyboards. SEMICOLON is 6 after MINUS,
    // so SIGNS[6] gives ';'.
    constexpr std::string_view SIGNS = "-=[]\\\\;'`,./";
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z) return Key('A' + code - SDL_SCANCODE_A);
    if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9) return Key('1' + code - SDL_SCANCODE_1);
    // SDL places 0 after 9, so it can't be part of the run from '1'.
    if (code == SDL_SCANCODE_0) return Key::n0;
    if (code >= SDL_SCANCODE_MINUS && code <= SDL_SCANCODE_SLASH) return Key(SIGNS[code - SDL_SCANCODE_MINUS]);
    // Keys outside the block of letters, digits and signs, such as Enter or F1, take their name
    // from the current layout.
    return key_of(SDL_GetKeyFromScancode(code));
}

// Enter may lead into a text field, and so may a click; fast hands write on before the next frame. SDL calls this
// before it looks at the next key, so that their letters come as text; if there is no field, follow_keyboard() ends it
// again. Fingers don't: they write on a keyboard that would show on the screen for a moment.
int expect_text(void*, SDL_Event* event) {
    // key_of() tells the main Enter from the keypad's, which has a key of its own and doesn't
    // count here.
    const bool enter = event->type == SDL_KEYDOWN && key_of(event->key.keysym.sym) == Key::enter;
    if (enter || event->type == SDL_MOUSEBUTTONUP) SDL_StartTextInput();
    // SDL ignores what a watch returns; the event reaches the queue either way.
    return 0;
}

// Marks a free place in _fingers.
constexpr i64 NO_FINGER = -1;

// SDL numbers the middle button 2 and the right one 3; the game has them the other way round. The
// left one stays 1, and further buttons keep their numbers too.
int pointer_button(int sdl_button) {
    switch (sdl_button) {
        case SDL_BUTTON_RIGHT: return 2;
        case SDL_BUTTON_MIDDLE: return 3;
        default: return sdl_button;
    }
}

std::string clipboard() {
    // SDL hands over a copy that belongs to the caller. The string takes its text before
    // SDL_free().
    char* const copied = SDL_GetClipboardText();
    std::string text = copied ? copied : "";
    SDL_free(copied);
    return text;
}

// SDL keeps showing a pointer until it is freed, so the new one comes first.
void set_pointer(const Image& picture, Vec2 tip) {
    // Owns the pointer of the last call, or is null while the system's arrow shows. The arrow
    // itself never gets in here, so it is never freed.
    static SDL_Cursor* shown = nullptr;
    SDL_Cursor* next = nullptr;
    if (!picture.empty()) {
        // The surface only borrows these bytes, so they have to live until it is freed. Each row
        // is width * 4 bytes long, without gaps, and the cursor keeps its own copy of the picture.
        Image pixels = picture.as(Pixels::rgba8);
        SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormatFrom(
            pixels.bytes.data(),
            pixels.width,
            pixels.height,
            32,
            pixels.width * 4,
            SDL_PIXELFORMAT_RGBA32
        );
        next = SDL_CreateColorCursor(surface, static_cast<int>(tip.x), static_cast<int>(tip.y));
        SDL_FreeSurface(surface);
    }
    // An empty picture and a cursor that couldn't be made both lead to the system's arrow.
    SDL_SetCursor(next ? next : SDL_GetDefaultCursor());
    SDL_FreeCursor(std::exchange(shown, next));
}

}  // namespace

Window::Window(const std::string& title, Vec2 size) {
    keep_returned_memory();
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // Input makes a pointer of the first finger itself
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    // Without these names SDL may draw where nobody sees it, and without its condition Wayland complains.
    const bool wayland = !platform.environment("WAYLAND_DISPLAY").empty();
    SDL_SetHint(SDL_HINT_VIDEODRIVER, wayland ? "x11,wayland,KMSDRM" : "x11,KMSDRM");
    if (SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0)
        throw NoWindow("There is no display to open a window on: start the game on a desktop, or set DISPLAY.");
    // Whoever closes the terminal ends the game as he would with Ctrl+C, unless it is to go on without one.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
    // These count only for windows and contexts made afterwards.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    constexpr Uint32 KIND = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    const int width = static_cast<int>(size.x), height = static_cast<int>(size.y);
    _window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, KIND);
    // Without a window there is no context either, so the check of _context below covers both
    // failures.
    if (_window) _context = SDL_GL_CreateContext(_window);
    if (!_context) {
        // Copied first, as the cleaning up may change SDL's message. It has to be done here
        // because a constructor that throws gets no destructor call.
        const std::string reason = SDL_GetError();
        if (_window) SDL_DestroyWindow(_window);
        SDL_Quit();
        throw NoWindow("The graphics driver offers no OpenGL ES 3 (" + reason + ").");
    }
    _fingers.fill(NO_FINGER);
    SDL_StopTextInput();  // until a text field asks for it: an input method would swallow the keys of the game
    // From now on SDL calls expect_text() as events come in, before read_events() sees them.
    SDL_AddEventWatch(expect_text, nullptr);

    // glGetString() needs a current context; SDL_GL_CreateContext() has made this one current.
    const auto said = [](GLenum what) { return std::string(reinterpret_cast<const char*>(glGetString(what))); };
    platform.graphics_maker = said(GL_VENDOR);
    platform.graphics_adapter = said(GL_RENDERER);
    platform.graphics_driver = said(GL_VERSION);
    platform.graphics = platform.graphics_adapter + ", " + platform.graphics_driver;
    platform.clipboard = clipboard;
    platform.set_clipboard = [](const std::string& text) { SDL_SetClipboardText(text.c_str()); };
    platform.set_pointer = set_pointer;
    platform.open_address = [](const std::string& address) { return SDL_OpenURL(address.c_str()) == 0; };
    // This function and move_window hold `this`, so they work only as long as the window lives and
    // stays where it is. While it fills the screen, a wanted size is kept for follow_wishes() to
    // apply on the way back; a later wish replaces an earlier one.
    platform.resize_window = [this](Vec2 wanted) {
        if (_granted && _granted->fullscreen) _size_afterwards = wanted;
        else resize(wanted);
    };
    platform.move_window = [this](Vec2 corner) { SDL_SetWindowPosition(_window, int(corner.x), int(corner.y)); };
    // So the sizes are right before the first event arrives.
    look_around();
}

// In the reverse order of their making: the context needs the window, and both need SDL.
Window::~Window() {
    SDL_GL_DeleteContext(_context);
    SDL_DestroyWindow(_window);
    SDL_Quit();
}

// Runs at the start and at each window event, so moving to another screen updates its size and
// rate too. The safe area is the whole window here.
void Window::look_around() {
    platform.window_size = pixels();
    platform.safe_area = {{}, platform.window_size};
    SDL_DisplayMode mode;
    // The index is negative if SDL can't tell the screen; the first one is asked then. If that
    // fails as well, the earlier screen size and rate stay.
    if (SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(_window)), &mode) != 0) return;
    platform.screen_size = {mode.w, mode.h};
    screen_rate = mode.refresh_rate;
}

// What OpenGL draws on. With a scaled desktop this can be more than desktop_size(), such as 2560
// pixels for 1280 units.
Vec2 Window::pixels() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(_window, &width, &height);
    return {width, height};
}

Vec2 Window::desktop_size() const {
    // Not 0, because read_pointer() divides by the result.
    int width = 1, height = 1;
    SDL_GetWindowSize(_window, &width, &height);
    return {width, height};
}

void Window::resize(Vec2 size) { SDL_SetWindowSize(_window, int(size.x), int(size.y)); }

// Depending on the swap interval that follow_wishes() has set, this may wait for the screen.
void Window::show_picture() { SDL_GL_SwapWindow(_window); }

// Compares the wishes with those of the last call, so SDL is asked only about changes. At the
// first call _granted is empty: the swap interval is set in any case, the fullscreen state only if
// fullscreen is wanted.
void Window::follow_wishes() {
    const WindowWishes wanted = window_wishes;
    if (!_granted || wanted.waits_for_screen != _granted->waits_for_screen ||
        wanted.shows_late_ones_at_once != _granted->shows_late_ones_at_once) {
        constexpr int UNLESS_LATE = -1;  // not every driver can do that
        const bool at_once = wanted.waits_for_screen && wanted.shows_late_ones_at_once;
        // Waiting with late pictures at once tries -1, and falls back to 1 if the driver refuses.
        // Otherwise the wish itself is the interval: true is 1, false is 0.
        if (!at_once || SDL_GL_SetSwapInterval(UNLESS_LATE) != 0) SDL_GL_SetSwapInterval(wanted.waits_for_screen);
    }
    if (wanted.fullscreen != (_granted && _granted->fullscreen)) {
        SDL_SetWindowFullscreen(_window, wanted.fullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
        // A size can only have been noted while the window filled the screen, so this applies it
        // after leaving. The exchange empties it, so that it counts once.
        if (const auto size = std::exchange(_size_afterwards, std::nullopt)) resize(*size);
    }
    // Last, as the comparisons above need the old state. A wish counts as granted even if the
    // driver refused it, so it isn't tried again each time.
    _granted = wanted;
}

void Window::follow_keyboard() {
    const bool wanted = platform.keyboard.has_value();
    // Asks SDL for its actual state rather than remembering one, because expect_text() may have
    // started text input in between.
    if (wanted == static_cast<bool>(SDL_IsTextInputActive())) return;
    if (wanted) SDL_StartTextInput();
    else SDL_StopTextInput();
}

// ---- Events ----

void Window::read_events() {
    // Before the events are fetched: text input begun by expect_text() during the last call has
    // lasted until now, which gave a text field time to ask for the keyboard.
    follow_keyboard();
    follow_wishes();
    for (SDL_Event event; SDL_PollEvent(&event);) {
        // First, so that the readers below and the listeners of their signals find the new sizes.
        if (event.type == SDL_WINDOWEVENT) look_around();
        read_program_event(event);
        read_keys(event);
        read_pointer(event);
        read_fingers(event);
    }
}

void Window::read_program_event(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            // Listeners come first and may set an exit code. value_or() keeps it, say 3, and takes
            // 0 if there is none; the game ends in both cases.
            tree().close_requested.emit();
            platform.quit(platform.exit_code.value_or(0));
            break;
        case SDL_APP_WILLENTERBACKGROUND: tree().went_to_background.emit(); break;
        case SDL_APP_DIDENTERFOREGROUND: tree().came_to_foreground.emit(); break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) {
                // Set before the signal, so that listeners already see the new state; the same
                // holds for losing the focus.
                platform.window_in_front = true;
                tree().gained_focus.emit();
            } else if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                platform.window_in_front = false;
                // Before lost_focus, so nothing counts as held any more when its listeners run.
                tree().input.release_all();
                tree().lost_focus.emit();
            }
    }
}

void Window::read_keys(const SDL_Event& event) {
    Input& input = tree().input;
    switch (event.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            // A key held down arrives as further presses with `repeated` set. What it writes comes
            // separately, as SDL_TEXTINPUT.
            input.key({
                .key = key_of(event.key.keysym.sym),
                .physical = physical_key_of(event.key.keysym.scancode),
                .pressed = event.type == SDL_KEYDOWN,
                .repeated = event.key.repeat != 0,
            });
            break;
        case SDL_TEXTINPUT: input.text(event.text.text); break;
        // Text that an input method is still composing, with the cursor's place in it; the
        // finished text follows as SDL_TEXTINPUT.
        case SDL_TEXTEDITING: input.text_preview(event.edit.text, event.edit.start); break;

        // A pad sends its buttons only once it is opened. SDL also reports those that were plugged
        // in before the start this way.
        case SDL_CONTROLLERDEVICEADDED: SDL_GameControllerOpen(event.cdevice.which); break;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP: {
            // The cast gives both arguments of translated() the same type. A pad has no layout, so
            // the key and its physical place are the same.
            const Key key = translated(PAD_BUTTONS, int(event.cbutton.button));
            input.key({.key = key, .physical = key, .pressed = event.type == SDL_CONTROLLERBUTTONDOWN});
        }
    }
}

void Window::read_pointer(const SDL_Event& event) {
    // SDL gives the mouse in the desktop's units. At 640 of 1280 units across a canvas 1920 wide,
    // x becomes 0.5 * 1920 = 960.
    const auto place = [this](float x, float y) { return Vec2(x, y) / desktop_size() * canvas(); };

    Input& input = tree().input;
    switch (event.type) {
        case SDL_MOUSEMOTION:
            input.pointer({.kind = PointerEvent::motion, .position = place(event.motion.x, event.motion.y)});
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            // SDL counts clicks in a row, so only the second is a double click, both when pressed
            // and when released; a third is a plain one again.
            input.pointer({
                .kind = event.type == SDL_MOUSEBUTTONDOWN ? PointerEvent::press : PointerEvent::release,
                .position = place(event.button.x, event.button.y),
                .button = pointer_button(event.button.button),
                .double_click = event.button.clicks == 2,
            });
            break;
        case SDL_MOUSEWHEEL:
            // The pointer's last known place serves as the position. The precise values keep the
            // fractions that touchpads and fine wheels send.
            input.pointer({
                .kind = PointerEvent::wheel,
                .position = input.pointer_position(),
                .movement = {event.wheel.preciseX, event.wheel.preciseY},
                .button = 0,
            });
    }
}

// SDL's finger ids can be any numbers, so _fingers maps them to small ones: a finger's number is
// the place where its id stands. If ids 7 and 9 press, they become 0 and 1; once 7 is lifted, the
// next finger is 0 while 9 remains 1.
void Window::read_fingers(const SDL_Event& event) {
    constexpr std::pair<int, TouchEvent::Kind> KINDS[] = {
        {SDL_FINGERDOWN, TouchEvent::press},
        {SDL_FINGERMOTION, TouchEvent::motion},
        {SDL_FINGERUP, TouchEvent::release},
    };
    for (const auto& [type, kind] : KINDS) {
        if (int(event.type) != type) continue;
        // The game counts fingers from 0, and a lifted one's number is free again.
        auto finger = std::ranges::find(_fingers, event.tfinger.fingerId);
        // A finger not known yet takes the lowest free place. With all places taken it is ignored.
        if (finger == _fingers.end()) finger = std::ranges::find(_fingers, NO_FINGER);
        if (finger == _fingers.end()) return;
        *finger = kind == TouchEvent::release ? NO_FINGER : event.tfinger.fingerId;
        // The number comes from the place, not from its content, so a release still carries it
        // although the place is already free. SDL gives touches as shares of the window from 0 to
        // 1, so the canvas size alone scales them.
        tree().input.touch({
            .kind = kind,
            .finger = static_cast<int>(finger - _fingers.begin()),
            .position = Vec2(event.tfinger.x, event.tfinger.y) * canvas(),
        });
    }
}
