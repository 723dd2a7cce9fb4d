// Everything that the game asks the machine. Nothing else asks it.
//
// What doesn't change by itself is a value, the rest is a function; tests set both:
//     platform.mobile = true;
//     platform.unix_time = [] { return 1'700'000'000.0; };
#pragma once

#include <functional>
#include <optional>
#include <stop_token>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/core/numbers.h"

struct Image;

struct LocalTime {
    int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;
    int weekday = 4;  // 0 is Sunday
};

struct Memory {  // in bytes
    i64 in_use = 0;
    i64 peak = 0;
    i64 process = 0;  // what the system has given to this process; 0: not known
    i64 machine = 0;
    i64 available = 0;  // of the machine's, to whoever asks for it; 0: not known
};

// How the program ended earlier. Only Android remembers that, and not always in a form that can be read.
struct EarlierExits {
    struct Exit {
        int process_id = 0, reason = 0, status = 0, importance = 0;
        i64 proportional_kb = 0, resident_kb = 0, unix_ms = 0;
        std::optional<std::string> description = {};
        std::string trace = {};  // as it comes: some of it is text
    };
    std::vector<Exit> exits = {};
    int count = 0;             // also of those that can't be read
    std::string text = {};     // all of them, as the system writes them
    std::string problem = {};  // why there is none
};

struct Platform {
    // ---- How the game was started ----
    std::vector<std::string> arguments;                                // without the program's name
    bool has_argument(std::string_view name) const;                    // "--touch-ui"
    std::optional<std::string> argument(std::string_view name) const;  // of "--fov=60" the "60"; the last one counts
    std::function<std::string(const std::string& name)> environment;   // a missing variable is empty

    std::string program_folder;  // where it lies
    bool debug_build = false;    // made to find mistakes
    bool exported = false;       // made for players, rather than run from its sources

    // ---- Time ----
    std::function<i64()> microseconds;  // since the start; never goes back
    i64 milliseconds() const { return microseconds() / 1000; }
    std::function<double()> unix_time;  // seconds since 1970
    std::function<LocalTime(double unix_time)> local_time;
    std::function<void(double seconds)> sleep;  // for threads of one's own, never for the main one
    // A worker's pause: true as soon as the worker is to stop.
    std::function<bool(std::stop_token stop, double seconds)> stopped_within;

    // ---- Chance ----
    std::function<double()> random;  // from 0 to just below 1
    int random_whole(int from, int to) const { return from + static_cast<int>(random() * (to - from + 1)); }

    // ---- The device ----
    bool mobile = false;
    std::string system;  // "Linux"
    std::string system_version;
    std::string model;  // of the device
    std::string processor;
    std::string language;   // "de_DE"
    std::string device_id;  // stays the same for good; empty if the system doesn't tell
    int processors = 1;
    int process_id = 0;
    std::function<bool(int process_id)> process_runs;
    std::function<Memory()> memory;
    std::function<EarlierExits(int process_id, int most)> earlier_exits;  // of any process with 0
    std::function<void()> kill_itself;                                    // at once, without any last words

    // ---- The screen; the window keeps these up to date ----
    Vec2 screen_size = {1280, 720};          // of the whole screen, in pixels
    Vec2 window_size = {1280, 720};          // in pixels
    Rect safe_area = {{0, 0}, {1280, 720}};  // of the window: free of notches and round corners
    std::string graphics;                    // adapter and driver
    std::string graphics_maker, graphics_adapter, graphics_driver;
    bool window_in_front = true;  // otherwise the desktop may show it seldom, or not at all
    double frames_per_second = 0;
    double frame_work = 0;              // seconds that the last frame took, without waiting for the screen
    double most_frames_per_second = 0;  // 0: as many as the screen shows
    // The interface is stretched from this size, and gets more room on the window's longer side. Without one its units
    // are the desktop's own.
    Vec2 canvas = {};
    std::function<void(Vec2 size)> resize_window;    // both in the desktop's units
    std::function<void(Vec2 position)> move_window;  // of its top left corner

    // ---- The on-screen keyboard ----
    enum class Keyboard { text, number, password };
    double keyboard_height = 0;        // 0 while hidden
    std::optional<Keyboard> keyboard;  // which kind was asked for, while one is wanted
    void show_keyboard(Keyboard kind) { keyboard = kind; }
    void hide_keyboard() { keyboard = {}, keyboard_height = 0; }

    // The mouse pointer is this picture from now on, with its tip there; an empty one: the system's own arrow.
    std::function<void(const Image& picture, Vec2 tip)> set_pointer;

    // ---- Asking for something ----
    std::function<std::string()> clipboard;
    std::function<void(const std::string& text)> set_clipboard;
    std::function<bool(const std::string& address)> open_address;  // in the browser, or a file with its program
    // The system's own window to choose one of the player's files. Gives the reason why it doesn't open, or nothing;
    // where there is none, this is empty.
    std::function<std::string(
        const std::string& title, const std::string& patterns, std::function<void(const std::string& path)> chosen
    )>
        choose_file;
    std::function<std::string(const std::vector<std::string>& command)> run;  // what it printed; no shell between
    std::optional<int> exit_code;                                             // set once the game is to end
    void quit(int code = 0) { exit_code = code; }
    bool restart_wanted = false;  // start again with the same arguments once it has ended
};

Platform real_platform();
inline Platform platform = real_platform();
