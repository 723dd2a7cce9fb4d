/*
 * Runs the program from its arguments to its exit code: run_application opens the data folder, the
 * log and the window, lets the caller fill the tree and hands over to run_frames. There each turn
 * passes from events through the tree and the layout to drawing, until an exit code is set.
 * draw_now and picture_of_window draw outside that order, by way of the shared open_window, and do
 * nothing while it is null.
 */
#include "engine/application.h"

#include <epoxy/gl.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <filesystem>

#include "engine/core/log.h"
#include "engine/files/last_words.h"
#include "engine/files/log_file.h"
#include "engine/files/resources.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/platform/processor_time.h"
#include "engine/platform/window.h"
#include "engine/render/capture.h"
#include "engine/render/card.h"
#include "engine/render/scene.h"
#include "engine/sound/speakers.h"
#include "engine/ui/control.h"

namespace {

Window* open_window = nullptr;
FrameTimes present_frame;

void draw() {
    const double start = processor_seconds();
    const Vec2 pixels = open_window->pixels();
    draw_views();
    glViewport(0, 0, static_cast<int>(pixels.x), static_cast<int>(pixels.y));
    glClearColor(0.09f, 0.07f, 0.05f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    draw_scene(pixels);
    screen.draw();
    // Added, not set: draw_now may draw further pictures within the same frame.
    present_frame.drawing += processor_seconds() - start;
}

void fit_screen(Window& window) {
    const Vec2 canvas = platform.canvas == Vec2() ? window.desktop_size() : platform.canvas;
    const Vec2 scale = window.pixels() / canvas;
    // The tighter direction decides, so that the whole canvas fits: 1600x720 pixels for a canvas
    // of 1280x720 give 1.25 and 1, and 1 is what interface_scale then multiplies.
    window.pixels_per_unit = std::min(scale.x, scale.y) * window_wishes.interface_scale;
    screen.size = main_view.size = window.canvas();
    screen.pixels_per_unit = main_view.pixels_per_unit = window.pixels_per_unit;
}

// Sleeps away what is left of the frame's time.
void keep_pace(i64 frame_start) {
    if (platform.most_frames_per_second <= 0) return;
    const double passed = double(platform.microseconds() - frame_start) / 1e6;
    if (const double left = 1 / platform.most_frames_per_second - passed; left > 0) platform.sleep(left);
}

void run_frames(Tree& tree, Window& window) {
    i64 last = platform.microseconds();
    double measured = 0;
    int frames = 0;
    while (!platform.exit_code) {
        const i64 start = platform.microseconds();
        // From the start of one frame to the start of the next, so the time that keep_pace slept
        // counts too.
        const double delta = double(start - std::exchange(last, start)) / 1e6, began = processor_seconds();
        window.read_events();
        fit_screen(window);
        tree.frame(delta);
        screen.lay_out();
        draw();
        platform.frame_work = double(platform.microseconds() - start) / 1e6;
        // Taken before show_picture, whose work doesn't belong here. `began` covers the drawing as
        // well, so 9 ms with 4 of drawing leave 5.
        present_frame.game = processor_seconds() - began - present_frame.drawing;
        window.show_picture();
        present_frame.length = double(platform.microseconds() - start) / 1e6;
        // Before the signal, so that its listeners find the finished frame in last_frame; the next
        // one starts from zero.
        last_frame = std::exchange(present_frame, {});
        tree.frame_drawn.emit();
        keep_pace(start);

        ++frames;
        if ((measured += delta) < 1) continue;
        platform.frames_per_second = std::exchange(frames, 0) / std::exchange(measured, 0);
    }
}

// The same program, which an update may have replaced meanwhile, takes the place of this one.
void start_again() {
    std::error_code error;
    // On failure this is empty instead of throwing; execv then fails too, and that is logged.
    std::string program = std::filesystem::read_symlink("/proc/self/exe", error);
    constexpr std::string_view REPLACED = " (deleted)";  // so the system names a file whose place another one has taken
    if (program.ends_with(REPLACED)) program.resize(program.size() - REPLACED.size());
    std::vector<char*> words = {program.data()};
    for (std::string& argument : platform.arguments) words.push_back(argument.data());
    words.push_back(nullptr);
    execv(program.c_str(), words.data());
    log_error("can't start again: %s", std::strerror(errno));
}

}  // namespace

void draw_now() {
    if (!open_window) return;
    screen.lay_out();
    draw();
    open_window->show_picture();
}

Image picture_of_window() {
    if (!open_window) return {};
    screen.lay_out();
    draw();
    const Vec2 pixels = open_window->pixels();
    return captured(int(pixels.x), int(pixels.y));
}

int run_application(
    const ApplicationSettings& settings, std::vector<std::string> arguments, const std::function<void(Tree&)>& start
) {
    platform.arguments = std::move(arguments);
    user_data.open(settings.folder);
    const std::string log_path = user_data.absolute("logs/velmo.log");
    const LogWatch log_file = log_to_file(log_path);
    write_last_words_to(log_path);
    catch_fatal_signals();
    resources.open();
    try {
        // Destroyed in reverse order at the end of the block: the tree goes first, while sound and
        // window are still there.
        Window window(settings.title, settings.size);
        open_window = &window;
        const Speakers speakers;
        log_line("[Video] %s", platform.graphics);
        suit_main_view(platform.graphics);
        if (main_view.plain) platform.most_frames_per_second = 60;  // such drivers don't wait for the screen
        Tree tree;
        tree.input.controls = &screen;
        // Before the caller's start, so that what it builds already finds the size of the screen.
        fit_screen(window);
        start(tree);
        run_frames(tree, window);
    } catch (const NoWindow& reason) {
        std::fprintf(stderr, "%s\n", reason.what());
        platform.quit(1);
    }
    open_window = nullptr;
    // Only here, after the block: execv runs no destructors, so tree, sound and window must be
    // gone already.
    if (platform.restart_wanted) start_again();
    return *platform.exit_code;
}
