// How the game's windows look, with the pictures of the practice world.
#include "engine/files/resources.h"
#include "src/Services/asset_registry.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/pager.h"
#include "src/UI/Kit/questions.h"
#include "tests/kit/picture_test.h"

using namespace Kalvo2Ui;

namespace {

// The texts of one storage window. The constants below fill it by position and every field is a
// string, so a changed order here would compile and put words in the wrong places.
struct Words {
    std::string title, name, rank, master, note, take, store, close;
};

// A window made for the pictures, built completely in its constructor. The same layout gets words
// of different length and direction, which shows where a text needs more room than another.
class StorageUI : public DraggableWindow {
public:
    StorageUI(const Words& words, Vec2 corner) : DraggableWindow({.place = top_left(corner)}) {
        // A key and its value. The key takes at least 96, so that the values of short keys begin
        // at the same place, and the value gets the rest of the row.
        const auto line = [](const std::string& key, const std::string& value) {
            return row{.gap = 8}(
                panel{.min_size = {96, 20}, .pointer = Pointer::ignore, .style = BoxStyle{}}(small_text(key)),
                panel{.share = 1, .style = slot_bar()}(small_text(value))
            );
        };
        // Equal shares make the three buttons divide the row evenly, however long their words are.
        const auto command = [](const std::string& text, bool disabled = false) {
            return button{
                .share = 1,
                .text = text,
                .font_size = FONT_SIZE,
                .style = pulsante_sub("large_button_0"),
                .disabled = disabled,
            };
        };
        add(board{.title = words.title, .close = {this, &StorageUI::hide_window}}(column{.gap = 8}(
            line(words.name, "Aldermar"),
            line(words.rank, words.master),
            barra_orizzontale{},
            grid{.columns = 9, .gap = 2}(each(
                27,
                [](int cell) {
                    // Cells 1, 9, 17 and 25 get a tick. In rows of nine these are the second of
                    // the first row, both ends of the second and the last but one of the third.
                    // The others get an empty picture.
                    const auto ticked = cell % 8 == 1 ? sub_public("check_image") : Picture();
                    return picture_box{
                        .picture = sub_public("Slot_Base")}(picture_box{.place = centred, .picture = ticked});
                }
            )),
            pager{.pages = 4},
            label{.text = words.note, .font_size = FONT_SIZE, .wrap = true},
            row{.gap = 8}(command(words.take), command(words.store), command(words.close, true))
        )));
    }
};

const Words ITALIAN = {
    "Magazzino della gilda",
    "Nome",
    "Grado",
    "Maestro",
    "Chi prende un oggetto lo riporta entro la sera.",
    "Prendi",
    "Deposita",
    "Chiudi",
};
const Words GERMAN = {
    "Lagerhaus der Gilde",
    "Name",
    "Dienstgrad",
    "Gildenmeister",
    "Wer einen Gegenstand entnimmt, bringt ihn bis zum Abend zurück.",
    "Herausnehmen",
    "Einlagern",
    "Schließen",
};
const Words ARABIC = {
    "مخزن النقابة",
    "الاسم",
    "الرتبة",
    "سيد النقابة",
    "من يأخذ غرضا يعيده قبل المساء.",
    "أخذ",
    "إيداع",
    "إغلاق",
};

class WindowPictures : public PictureTest {
protected:
    // The pictures have to be mounted before a test builds its windows; the destructor takes the
    // folder away again, so the next test doesn't find it.
    WindowPictures() { resources.mount("practice/content"); }
    ~WindowPictures() override { resources.unmount("practice/content"); }
};

TEST_F(WindowPictures, InThreeLanguages) {
    screen.size = {1120, 372};
    layer.add<StorageUI>(ITALIAN, Vec2(20, 20));
    layer.add<StorageUI>(GERMAN, Vec2(380, 20));
    layer.add<StorageUI>(ARABIC, Vec2(750, 20));
    // Drawing comes before waiting, since it is the drawing that asks for the pictures. Only then
    // is the result compared.
    draw();
    wait_for_pictures();
    expect_picture("windows", 1.5f);
}

TEST_F(WindowPictures, Question) {
    screen.size = {440, 260};
    layer.add<StorageUI>(ITALIAN, Vec2(20, 20));
    const std::string text = "Quanto vuoi offrire a |cffffc700Aldermar|r per la sua spada?";
    // Nobody answers here, so the amount goes nowhere. The name stands between |c with a colour
    // and |r, which have to colour it and not appear themselves.
    ask_amount(layer, text, {.first = 100, .most = 2500}, [](i64) {}).no_after(30);
    frame();
    draw();
    wait_for_pictures();
    expect_picture("question");
}

TEST_F(WindowPictures, Items) {
    screen.size = {390, 270};
    auto& registry = root.add<AssetRegistry>();
    // The sizes say how many cells an item covers. 401 and 9999 have no entry, so the grid must
    // also cope with items it knows nothing about.
    registry.item_proto = {{10, {.size = 2}}, {100, {.size = 3}}, {200, {.size = 2}}};
    PlayerItems items;
    auto& bag = layer.add(item_grid{.place = top_left({10, 10}), .columns = 5, .rows = 6});
    bag.follow(items, ItemPlace::bag);
    const std::vector<ItemRecord> things =
        {{.vnum = 401, .count = 10}, {.vnum = 100}, {.vnum = 10}, {.vnum = 200}, {.vnum = 9999}};
    for (int cell = 0; cell < std::ssize(things); ++cell) items.put({ItemPlace::bag, cell}, things[size_t(cell)]);
    // Cell 25 begins the last of six rows, and the item has size 3, so it would reach beyond the
    // grid.
    items.put({ItemPlace::bag, 25}, {.vnum = 100});
    // Cell 2 holds item 10, which is now shown as the one being carried.
    items.in_hand = CarriedItem{.from = {ItemPlace::bag, 2}};
    // One mark lies on an item, in cell 3, the other on the empty last cell, where it also has a
    // text.
    bag.mark(3, {.tint = {0.4f, 0.4f, 0.4f}});
    bag.mark(29, {.tint = {0.6f, 0.6f, 0.6f}, .text = "X"});

    // Places instead of columns and rows, as for worn things. 82 is two cells of 40 with a gap of
    // 2, and 124 is three with two gaps, which suits the sizes 2 and 3 of the items shown below.
    // The third place stays empty.
    const std::vector body = {Rect{{50, 0}, {40, 82}}, Rect{{0, 0}, {40, 124}}, Rect{{100, 20}, {56, 56}}};
    auto& worn = layer.add(item_grid{.place = top_left({230, 10}), .places = body});
    worn.show(0, &things[3]);
    worn.show(1, &things[1]);
    frame();
    draw();
    wait_for_pictures();
    expect_picture("items", 1.5f);
}

}  // namespace
