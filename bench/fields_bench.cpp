// What typing costs, and what a line of chat does, by how much text is there already.
//
//     GALLIUM_NOOP=1 build/play/fields_bench   # what the engine itself costs: the driver draws nothing
#include "bench/drawing_main.h"
#include "engine/core/tree.h"
#include "engine/ui/controls.h"

namespace {

// Times what a frame costs around text: a letter typed and deleted, a chat line added, a chat
// scrolled, and one left alone for comparison. Stage ties a tree to the global screen and runs a
// whole frame: tree, layout, drawing. Chat adds a scrolled log with the wanted number of lines.
// The main function comes from bench/drawing_main.h, which opens the window that drawing needs.
const std::string LINE = "Ada: whoever walks north from the village reaches the old bridge before noon\n";

std::string lines(int64_t count) {
    std::string text;
    for (; count > 0; --count) text += LINE;
    return text;
}

class Stage {
public:
    // Input given to the tree reaches the controls only through this pointer.
    Stage() { tree.input.controls = &screen; }
    void frame() {
        tree.frame(1 / 60.0);
        screen.lay_out();
        screen.draw();
    }
    // Declared before layer, whose initial value already uses it.
    Tree tree;
    Layer& layer = tree.root().add<Layer>(1);
};

// Back and forth, so that the text stays as long as it is.
void letter_typed(benchmark::State& state) {
    Stage stage;
    // Without the focus, the typed letter and the backspace wouldn't reach this field.
    screen.focus = stage.layer.add(
        line_edit{.place = top_left({}), .min_size = {400, 0}, .text = lines(state.range(0)), .lines = 10}
    );
    stage.frame();
    // One pass is two frames, so the time shown covers both the letter and its removal.
    for (auto _ : state) {
        stage.tree.input.text("a");
        stage.frame();
        stage.tree.input.key({.key = Key::backspace});
        stage.frame();
    }
}

class Chat : public Stage {
public:
    explicit Chat(int64_t count) {
        // The assignment in the brackets both keeps the log for later and hands it to the scroll
        // as its content.
        layer.add(scroll{.place = top_left({}), .min_size = {400, 200}, .follows_end = true}(log = rich_text{}));
        log->runs = TextRuns(count, {.text = LINE});
        // Lays out and draws the full text once, so that the timed loop starts from a finished
        // chat.
        frame();
    }
    Ref<RichText> log;
};

void chat_line_comes(benchmark::State& state) {
    Chat chat(state.range(0));
    for (auto _ : state) {
        // The text grows by a line each pass and is never cut back.
        chat.log->append({{.text = LINE}});
        chat.frame();
    }
}

void chat_is_scrolled(benchmark::State& state) {
    Chat chat(state.range(0));
    auto& around = *chat.log->ancestor<Scroll>();
    int step = 0;
    for (auto _ : state) {
        // Positions run through 1 to 99 and 0, so each pass moves the text.
        around.scroll_to(float(++step % 100));
        chat.frame();
    }
}

void unchanged_chat(benchmark::State& state) {
    Chat chat(state.range(0));
    for (auto _ : state) chat.frame();
}

BENCHMARK(letter_typed)->Arg(1)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);
// The fixed 200 passes bound that growth: 10 lines end as 210, 4000 as 4200. Otherwise the library
// would choose the number of passes, and with it the length of the text.
BENCHMARK(chat_line_comes)->Arg(10)->Arg(1000)->Arg(4000)->Iterations(200)->Unit(benchmark::kMicrosecond);
BENCHMARK(chat_is_scrolled)->Arg(10)->Arg(1000)->Arg(4000)->Unit(benchmark::kMicrosecond);
BENCHMARK(unchanged_chat)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
