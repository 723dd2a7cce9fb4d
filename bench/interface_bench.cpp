// What an open screen costs a frame, and how that grows with its controls.
//
//     GALLIUM_NOOP=1 build/play/interface_bench   # what the engine itself costs: the driver draws nothing
#include <epoxy/gl.h>

#include "bench/drawing_main.h"
#include "engine/core/tree.h"
#include "engine/ui/controls.h"
#include "src/UI/Trade/shop_plate.h"

namespace {

// Bags full of slots, each with a number on it, under a title.
class OpenScreen {
public:
    explicit OpenScreen(int controls) {
        // The label goes into its button and is also remembered in _labels, so that one() can
        // reach it later.
        const auto slot = [&](int number) {
            return button{.min_size = {24, 24}}(_labels.emplace_back() = label{.text = std::to_string(number)});
        };
        // Each pass makes one window of 50 buttons with 50 labels and counts it as 100 controls:
        // 500 gives five windows and 250 slots. A remainder still gets a whole window.
        for (int left = controls; left > 0; left -= 100)
            layer.add(panel{.place = top_left({float(left % 1200), float(left % 700)})}(
                column{}(label{.text = "Bag"}, grid{.columns = 10}(each(50, slot)))
            ));
        // The first layout and drawing happen here, so benchmarks that build the screen before
        // their loop don't time them.
        frame();
    }
    void frame() {
        screen.lay_out();
        screen.draw();
    }
    // A label from the middle: of 250 it is number 125, in the third window. There must be at
    // least one window.
    Label& one() { return *_labels[_labels.size() / 2]; }

    // Has to stand before layer, whose initializer uses it.
    Tree tree;
    Layer& layer = tree.root().add<Layer>(1);

private:
    std::vector<Ref<Label>> _labels;
};

// Settings, bars and choices instead, twenty to a group and ten groups to a window.
class MixedScreen {
public:
    explicit MixedScreen(int controls) {
        // One window counts as 200 controls, so 2000 gives ten windows with a hundred groups.
        for (int left = controls; left > 0; left -= 200)
            layer.add(panel{.place = top_left({float(left % 1200), float(left % 700)})}(grid{
                .columns = 5}(each(10, [this](int) { return group(); }))));
        frame();
    }
    void frame() {
        screen.lay_out();
        screen.draw();
    }

    Tree tree;
    Layer& layer = tree.root().add<Layer>(1);
    Ref<ProgressBar> bar;  // of the last group

private:
    // Each call points bar at its own progress bar, so after the constructor it is the one of the
    // last group.
    std::unique_ptr<Column> group() {
        return column{.gap = 2}(
            tabs{.titles = {"One", "Two"}}(label{.text = "Page"}),
            row{}(label{.share = 1, .text = "Volume"}, slider{.value = 30}),
            row{}(
                button{.text = "Names", .style = theme.check_box},
                button{.text = "Chat", .style = theme.toggle_switch}
            ),
            separator{},
            bar = progress_bar{.value = 40, .percentage = true},
            drop_down{.entries = {{.text = "Member", .id = 1}}, .chosen = 1},
            grid{.columns = 2}(button{.text = "Yes"}, button{.text = "No"})
        );
    }
};

// An evening's talk: the log keeps the last 200 lines.
void line_is_said(benchmark::State& state) {
    Tree tree;
    auto& window = tree.root().add<Layer>(1).add(panel{.place = top_left({2, 500}), .min_size = {288, 124}});
    RichText& log = window.add(scroll{.follows_end = true}).add(rich_text{.font_size = 13, .outline = 1});
    int number = 0;
    for (auto _ : state) {
        const std::string words = " : qualcuno viene al mulino? Ho trovato ";
        log.append({{.text = "Selma" + words}, {.text = "[Spada+9]", .link = "item:13:0"}, {.text = "\n"}});
        log.keep_last(201);
        // This comes after the trimming, so every second frame is drawn with one line more, which
        // the next pass cuts off again.
        if (++number % 2 == 0) log.append({{.text = "مرحبا، هل أنت هنا؟\n"}});
        screen.lay_out();
        screen.draw();
    }
}

void mixed_unchanged(benchmark::State& state) {
    MixedScreen open(int(state.range(0)));
    // The figure to compare with mixed_one_bar_changes: same screen, but nothing differs between
    // frames.
    for (auto _ : state) open.frame();
}

void mixed_one_bar_changes(benchmark::State& state) {
    MixedScreen open(int(state.range(0)));
    int value = 0;
    for (auto _ : state) {
        // Runs through 1 to 99 and then 0, so the value differs from that of the frame before.
        open.bar->value = float(++value % 100);
        open.frame();
    }
}

void mixed_opens(benchmark::State& state) {
    // The screen lives for one pass, so building it, its first frame and its destruction are all
    // timed.
    for (auto _ : state) MixedScreen open(int(state.range(0)));
}

void unchanged(benchmark::State& state) {
    OpenScreen open(int(state.range(0)));
    for (auto _ : state) open.frame();
}

void one_label_changes(benchmark::State& state) {
    OpenScreen open(int(state.range(0)));
    int number = 0;
    for (auto _ : state) {
        // Gives 101 to 999, then 100: a new text in each frame, but always three digits long.
        open.one().text = std::to_string(100 + ++number % 900);
        open.frame();
    }
}

void window_is_dragged(benchmark::State& state) {
    OpenScreen open(int(state.range(0)));
    Control& window = *open.layer.children<Control>().front();
    int step = 0;
    for (auto _ : state) {
        // The window shifts by one to the right in each frame and jumps back to 0 after 99; its
        // contents stay the same.
        window.place = top_left({float(++step % 100), 20});
        open.frame();
    }
}

void everything_is_drawn_anew(benchmark::State& state) {
    OpenScreen open(int(state.range(0)));
    for (auto _ : state) {
        // Has to come before the frame it is meant for; without it this would measure the same as
        // unchanged().
        screen.draw_anew();
        open.frame();
    }
}

// A street of shops while one turns the camera: all of them move in every frame.
void shop_signs_move(benchmark::State& state) {
    Tree tree;
    Layer& layer = tree.root().add<Layer>(0);
    std::vector<ShopPlate*> signs;
    for (int i = 0; i < state.range(0); ++i)
        signs.push_back(&layer.add(shop_plate{.style = i % 6, .text = fill_text("Good things of number %d", i)}));
    int step = 0;
    for (auto _ : state) {
        ++step;
        // Braces evaluate from left to right, so ++i is done before i * 6 is read. In step 1 the
        // first sign stands at (98, 6), and each further step moves it by one until it wraps at
        // 1100.
        for (int i = 0; ShopPlate * sign : signs)
            sign->place = top_left({float((++i * 97 + step) % 1100), float(i * 6)});
        screen.lay_out();
        screen.draw();
    }
}

// The work of the software renderer, on all its threads.
void unchanged_with_pixels(benchmark::State& state) {
    OpenScreen open(int(state.range(0)));
    for (auto _ : state) {
        open.frame();
        // Waits until the renderer has finished, so that its work falls into the pass that caused
        // it.
        glFinish();
    }
}

// The number of passes is fixed because a log that is still filling up costs less. At three lines
// in two passes it is full after about 134 of them, which hardly counts among 10,000.
BENCHMARK(line_is_said)->Iterations(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(mixed_unchanged)->Arg(500)->Arg(2000)->Arg(8000)->Unit(benchmark::kMicrosecond);
BENCHMARK(mixed_one_bar_changes)->Arg(500)->Arg(2000)->Arg(8000)->Unit(benchmark::kMicrosecond);
BENCHMARK(mixed_opens)->Arg(500)->Arg(2000)->Arg(8000)->Unit(benchmark::kMicrosecond);
// Counts the processor time of all threads; otherwise that of the renderer's threads would be
// missing from the CPU column.
BENCHMARK(unchanged_with_pixels)->Arg(2000)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK(unchanged)->Arg(500)->Arg(2000)->Arg(8000)->Unit(benchmark::kMicrosecond);
BENCHMARK(one_label_changes)->Arg(500)->Arg(2000)->Arg(8000)->Unit(benchmark::kMicrosecond);
BENCHMARK(window_is_dragged)->Arg(500)->Arg(2000)->Arg(8000)->Unit(benchmark::kMicrosecond);
BENCHMARK(shop_signs_move)->Arg(100)->Unit(benchmark::kMicrosecond);
BENCHMARK(everything_is_drawn_anew)->Arg(500)->Arg(2000)->Arg(8000)->Unit(benchmark::kMicrosecond);

}  // namespace
