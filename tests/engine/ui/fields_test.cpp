// Texts, fields, lists and what scrolls, as the player sees and uses them.
#include "engine/text/markup.h"
#include "tests/kit/picture_test.h"

namespace {

constexpr Color GOLD = {0.97f, 0.87f, 0.6f};

class FieldsPictures : public PictureTest {
protected:
    // Set while the tree of controls is built, so that the test can fill these controls and point
    // at them afterwards.
    Ref<LineEdit> _focused;
    Ref<ItemList> _list;
    Ref<RichText> _log;

    // Static, so that a lambda which captures nothing, like the one for the windows further down,
    // can call it.
    static auto title(const std::string& text) {
        return label{
            .text = text,
            .font_size = 18,
            .font = "Noto Serif",
            .bold = true,
            .color = GOLD,
            .align = Align::centre};
    }
};

TEST_F(FieldsPictures, EveryStateLooksFinished) {
    screen.size = {760, 500};
    // One text, too long for a line, goes through each way of dealing with that: a field of
    // several lines, wrapping, dots, and a plain cut at the edge.
    const std::string longer = "Whoever walks north from the village reaches the old bridge before noon.";
    layer.add(row{.place = top_left({16, 16}), .gap = 16}(
        panel{.min_size = {356, 468}}(column{.gap = 8}(
            title("Fields"),
            line_edit{.placeholder = "Account name"},
            _focused = line_edit{.text = "Selected words"},
            line_edit{.text = "secret", .masked = true},
            line_edit{.text = "Search", .clear_button = true},
            line_edit{.text = "Read only", .read_only = true, .align = Align::centre},
            line_edit{.text = longer, .lines = 3},
            label{.text = longer, .wrap = true},
            label{.text = longer, .ellipsis = true},
            label{.clipping = Clipping::rect, .text = longer},
            label{.text = "Outlined", .font_size = 20, .color = GOLD, .align = Align::right, .outline = 4},
            label{.text = "With a shadow", .font_size = 20, .shadow = {2, 2}}
        )),
        panel{.min_size = {356, 468}}(column{.gap = 12}(
            scroll{.min_size = {0, 156}}(_list = item_list{}),
            scroll{.share = 1, .follows_end = true}(_log = rich_text{})
        ))
    ));
    Image coin(12, 12);
    // Goes through all 144 pixels row by row: 13, for example, is the second pixel of the second
    // row.
    for (int i = 0; i < 144; ++i) coin.set_color(i % 12, i / 12, GOLD);
    _list->items = {
        {.text = "Aldermar"},
        {.text = "Ada", .selected = true},
        {.text = "Falcon", .color = Color{0.6f, 0.85f, 0.5f}},
        {.text = "Żółta łódź", .icon = Picture(coin)},
        {.text = "Orso"},
        {.text = "Vento"},
        {.text = "Luna"},
    };
    // Each round adds one message to what is already there, as a chat does. The link lies within
    // the colour, so its run must have both.
    for (int hour = 1; hour < 9; ++hour)
        _log->append(from_markup(fill_text(
            "[color=#8f8578]%d:00[/color] [b]Ada[/b]: the [s]sword[/s] "
            "[color=#ffce00][url=item:19]Spada+9[/url][/color] "
            "is mine, and so is the shield\n",
            hour
        )));
    // The last message ended with a line break, so this begins a paragraph of its own. Only
    // therefore can it be centred while the messages before it stay where they are.
    _log->append(from_markup("[center]★ the newest line ★[/center]"));
    // The controls need a frame to get their places before anything can be focused or pointed at.
    // The selection is made last, when the field already has the focus.
    frame();
    screen.focus = _focused;
    frame();
    _focused->select_all();
    // Counted from the corner of the list and not from that of the screen, so the pointer stays
    // over the same row if the window around it moves.
    move(_list->on_screen({20, 70}));
    expect_picture("fields");
}

// The tables below fill these by position. All are strings, so the compiler would not notice if
// two of them were swapped: their order has to be the same in every language.
struct Words {
    std::string title, question, name, message, reply, send, cancel;
};
// The three put different strains on one layout: the German words are long, and the Arabic ones
// run from right to left and join their letters.
const Words LANGUAGES[] = {
    {
        "Lettera",
        "A chi vuoi scrivere? Il messaggero parte al tramonto e non aspetta nessuno.",
        "Nome",
        "Ti aspetto al ponte vecchio.",
        "Nessuna risposta",
        "Invia",
        "Annulla",
    },
    {
        "Nachricht",
        "Wem möchtest du schreiben? Der Bote bricht bei Sonnenuntergang auf und wartet auf niemanden.",
        "Empfänger",
        "Ich warte an der alten Brücke auf dich.",
        "Noch keine Antwort",
        "Abschicken",
        "Abbrechen",
    },
    {
        "رسالة",
        "إلى من تريد أن تكتب؟ ينطلق الرسول عند الغروب ولا ينتظر أحدا.",
        "الاسم",
        "أنتظرك عند الجسر القديم.",
        "لا يوجد رد",
        "إرسال",
        "إلغاء",
    },
};

TEST_F(FieldsPictures, OneWindowInThreeLanguages) {
    screen.size = {900, 330};
    // The width is the same for all, but the least height is 0, so each window grows as tall as
    // its own question needs when wrapped.
    const auto window = [](const Words& words) {
        return panel{.min_size = {280, 0}}(column{.gap = 10}(
            title(words.title),
            label{.text = words.question, .align = Align::centre, .wrap = true},
            row{.gap = 8}(label{.text = words.name}, line_edit{.share = 1, .text = "Ada"}),
            line_edit{.text = words.message, .lines = 3},
            label{.text = words.reply, .color = {0.6f, 0.56f, 0.5f}, .align = Align::centre},
            row{.gap = 8}(button{.share = 1, .text = words.send}, button{.share = 1, .text = words.cancel})
        ));
    };
    Row& side_by_side = layer.add(row{.place = centred, .gap = 14});
    for (const Words& words : LANGUAGES) side_by_side.add(column{}(window(words)));
    // At this scale, a length in whole units often falls between two pixels, which brings out
    // uneven edges and gaps.
    expect_picture("languages", 1.25f);
}

}  // namespace
