// The controls that windows are made of. A window is written as the tree that the player sees: options in
// braces, children in parentheses.
//
//     add(column{.gap = 8}(
//         label{.text = interfaccia("SHOP_TITLE"), .align = Align::centre},
//         _buy = button{.text = interfaccia("SHOP_BUY"), .pressed = {this, &ShopUI::_on_buy}}
//     ));
//     _buy->disabled = true;
//
// The small letter describes, the capital lives (`Ref<Button> _buy`). Options are given in the order in which
// they are listed, the common ones (CONTROL_OPTIONS) first. What code sets stays silent: signals tell only what
// the player did.
#pragma once

#include "engine/core/signal.h"
#include "engine/text/text.h"
#include "engine/ui/control.h"
#include "engine/ui/item_list.h"
#include "engine/ui/line_edit.h"
#include "engine/ui/scrolling.h"
#include "engine/ui/texts.h"

struct button {
    CONTROL_OPTIONS(Button, stop)
    Watched<std::string> text = "";
    Watched<float> font_size = theme.font_size;
    Watched<ButtonStyle> style = theme.button;
    Visual<bool> disabled = false;
    Visual<bool> down = false;
    Signal<> pressed = {};
    Signal<void(bool down)> toggled = {};  // a button that somebody hears this of stays down until the next press
};
class Button : public Live<button> {
public:
    using Live::Live;
    void press();  // as if the player did; a disabled button does nothing

private:
    Vec2 content_size() const override;
    void draw(const Canvas& canvas) const override;
    const ButtonStyle::Look& look() const;
    bool pointer_input(const PointerEvent& event) override;
    bool key_input(const KeyEvent& event) override;
    bool takes_keys() const override { return !disabled; }
    mutable Text _shaped;
};

// ---- Containers ----

// A box just large enough for its content.
struct panel {
    CONTROL_OPTIONS(Panel, stop)
    Watched<BoxStyle> style = theme.panel;
};
class Panel : public Live<panel> {
    using Live::Live;
    void draw(const Canvas& canvas) const override;
    Sides padding() const override { return style->padding; }
};

struct row {
    CONTROL_OPTIONS(Row, ignore)
    Watched<float> gap = 4;
};
class Row : public Live<row> {
    using Live::Live;
    Vec2 content_size() const override;
    void arrange() override;
};

struct column {
    CONTROL_OPTIONS(Column, ignore)
    Watched<float> gap = 4;
};
class Column : public Live<column> {
    using Live::Live;
    Vec2 content_size() const override;
    void arrange() override;
};

struct grid {
    CONTROL_OPTIONS(Grid, ignore)
    Watched<int> columns = 1;
    Watched<float> gap = 2;
};
class Grid : public Live<grid> {
    using Live::Live;
    Vec2 content_size() const override;
    void arrange() override;
};

// Many children at once: `grid{.columns = COLS}(each(SHOP_SLOTS, [this](int cell) { return button{...}; }))`
template <class Make> auto each(int count, Make make) {
    std::vector<decltype(make(0))> several;
    for (int i = 0; i < count; ++i) several.push_back(make(i));
    return several;
}
