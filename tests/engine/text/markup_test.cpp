/*
 * Turns short marked-up strings into runs with from_markup and compares each result, looks and
 * all, with runs written out by hand. A row that differs is reported and the loop goes on to the
 * next.
 */
#include "engine/text/markup.h"

#include <gtest/gtest.h>

namespace {

constexpr Color GOLD = {1, 0xce / 255.0f, 0};

// Prints the texts alone, so two results that differ just in colour, link or alignment look the
// same in a failure message.
void PrintRuns(const TextRuns& runs, std::ostream& out) {
    for (const TextRun& run : runs) out << '"' << run.text << "\" ";
}

TEST(MarkupTest, KnownTagsGiveLooksAndAllElseIsText) {
    const struct {
        std::string markup;
        TextRuns runs;
    } cases[] = {
        {"", {}},
        {"a[b]b[/b]c", {{.text = "a"}, {.text = "b", .bold = true}, {.text = "c"}}},
        {"[color=#ffce00][url=item:19][s]x[/s]", {{.text = "x", .color = GOLD, .struck = true, .link = "item:19"}}},
        {"[b][color=#ffce00]x[/b]y", {{.text = "x", .bold = true, .color = GOLD}, {.text = "y", .color = GOLD}}},
        {"[center]x", {{.text = "x", .align = Align::centre}}},
        {"x[/color]", {{.text = "x"}}},
        {"[B] [color=red] [color=#12345] [b=1] [url=] [", {{.text = "[B] [color=red] [color=#12345] [b=1] [url=] ["}}},
        {"[[color=#ffce00]x", {{.text = "["}, {.text = "x", .color = GOLD}}},
    };
    for (const auto& [markup, runs] : cases) {
        const TextRuns read = from_markup(markup);
        // Equality covers every field that a row sets, not just the text.
        if (read == runs) continue;
        std::ostringstream seen;
        PrintRuns(read, seen);
        ADD_FAILURE() << markup << " reads as " << seen.str();
    }
}

}  // namespace
