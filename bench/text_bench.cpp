// What texts cost: making them, giving them their room, and turning them into rectangles.
#include <benchmark/benchmark.h>

#include "engine/text/glyph_pages.h"
#include "engine/text/quads.h"

namespace {

// All letters of the nine languages in the sizes of the interface, with outlines. The first here: it starts with no
// pages.
void pages_for_all_languages(benchmark::State& state) {
    const Text letters(
        {{.text = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789.,:;!?+-/()[]%"
                  "ÀÈÉÌÒÙàèéìòùÄÖÜäöüßÑñ¿¡ĄĆĘŁŃÓŚŹŻąćęłńóśźżÃÕÇãõçÂÊÔâêôĂÎȘȚăîșțĞİŞğış\n"
                  "ا ب ت ث ج ح خ د ذ ر ز س ش ص ض ط ظ ع غ ف ق ك ل م ن ه و ي ببب تتت ججج سسس ععع ففف ككك ممم ههه ييي"}}
    );
    for (auto _ : state)
        for (const float size : {9, 10, 11, 12, 13, 14, 16, 18, 22}) quads_of(letters, size / 14, {.outline = 2});
    state.counters["megabytes"] = glyph_pages.count() * GlyphPages::SIZE * GlyphPages::SIZE / 1e6;
}
BENCHMARK(pages_for_all_languages)->Iterations(1)->Unit(benchmark::kMillisecond);

std::vector<TextRuns> labels() {
    std::vector<TextRuns> labels;
    for (int i = 0; i < 2000; ++i) labels.push_back({{.text = "Pozione rossa " + std::to_string(i)}});
    return labels;
}

std::vector<Text> made(const std::vector<TextRuns>& labels) {
    std::vector<Text> texts;
    for (const TextRuns& label : labels) texts.emplace_back(label);
    return texts;
}

void shape_2000_labels(benchmark::State& state) {
    const auto all = labels();
    for (auto _ : state) benchmark::DoNotOptimize(made(all));
}
BENCHMARK(shape_2000_labels)->Unit(benchmark::kMillisecond);

void wrap_2000_labels(benchmark::State& state) {
    std::vector<Text> texts = made(labels());
    float width = 60;
    for (auto _ : state) {
        width = 110 - width;  // each label has to be wrapped anew
        for (Text& text : texts) text.fit({.width = width, .wrap = true});
    }
}
BENCHMARK(wrap_2000_labels)->Unit(benchmark::kMillisecond);

void quads_of_2000_labels(benchmark::State& state) {
    const std::vector<Text> texts = made(labels());
    for (auto _ : state)
        for (const Text& text : texts) benchmark::DoNotOptimize(quads_of(text, 1, {.outline = 2}));
}
BENCHMARK(quads_of_2000_labels)->Unit(benchmark::kMillisecond);

// One more line in a log of so many.
void chat_line(benchmark::State& state) {
    Text log;
    log.fit({.width = 300, .wrap = true});
    const TextRuns line = {
        {.text = "\nAda: ", .bold = true},
        {.text = "vendo Spada Lunare+9 a 500.000 Yang, chi la vuole?"}};
    for (int i = 0; i < state.range(0); ++i) log.append(line);
    for (auto _ : state) log.append(line);
}
BENCHMARK(chat_line)->Arg(200)->Arg(5000)->Iterations(200)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
