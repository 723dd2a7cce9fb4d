// Rows to choose from. In a `scroll` it may be as long as it likes:
//
//     scroll{.share = 1}(_files = item_list{.pressed = {this, &MarkDialog::_on_file}})
//     _files->items = {{.text = "falcon.jpg", .value = path}, ...};
#pragma once

#include "engine/core/signal.h"
#include "engine/text/text.h"
#include "engine/ui/control.h"

struct ListItem {
    std::string text = "";
    int id = 0;
    std::string value = "";  // for the code; nobody sees it
    Picture icon = {};
    std::optional<Color> color = {};
    bool selected = false;
    friend bool operator==(const ListItem&, const ListItem&) = default;
};

struct item_list {
    CONTROL_OPTIONS(ItemList, stop)
    Watched<std::vector<ListItem>> items = {};
    bool several = false;  // each press adds a row to the selection, or takes it away
    Watched<float> font_size = theme.font_size;
    Visual<ItemListStyle> style = theme.item_list;
    Signal<void(int row)> pressed = {};  // the selection has changed already
};
class ItemList : public Live<item_list> {
public:
    using Live::Live;
    void select(int row, bool selected = true);  // silent
    std::vector<int> selected() const;           // rows, from the top
    void press(int row);                         // as if the player did

private:
    Vec2 content_size() const override;
    void draw(const Canvas& canvas) const override;
    bool pointer_input(const PointerEvent& event) override;
    bool key_input(const KeyEvent& event) override;
    bool takes_keys() const override { return !items->empty(); }
    int count() const { return static_cast<int>(items->size()); }
    int row_at(float height) const;
    float row_height() const;
    Rect row_place(int row) const { return {{0, float(row) * row_height()}, {size().x, row_height()}}; }

    int _under_pointer = -1;
    mutable std::vector<Text> _shaped;
};
