// What one presses: buttons, toggles, check boxes, switches, slots and tabs. They differ only in their style.
//
//     button{.text = interfaccia("SHOP_BUY"), .pressed = {this, &ShopUI::_on_buy}}
//     button{.text = "Shadows", .style = theme.check_box, .down = true, .toggled = {this, &Settings::_on_shadows}}
//     button{.style = picture_looks("close.png", "close_hover.png"), .pressed = {this, &ShopUI::close}}
#pragma once

#include <memory>

#include "engine/core/signal.h"
#include "engine/text/text.h"
#include "engine/ui/control.h"

struct Image;

enum class IconSide { left, right, above };

// Of these buttons at most one is down. Share it among them: `const auto kinds = std::make_shared<ButtonGroup>();`
struct ButtonGroup {
    bool may_be_empty = false;  // a press on the one that is down lets it go
    Ref<class Button> down = {};
};

void down_was_set(Control& button);
struct button {
    CONTROL_OPTIONS(Button, stop)
    Watched<std::string> text = "";
    Watched<float> font_size = theme.font_size;
    Watched<std::string> font = theme.font;
    Watched<bool> bold = false;
    Visual<Align> align = Align::centre;
    Watched<bool> ellipsis = false;  // it doesn't ask for room for its whole text
    Visual<float> outline = 0;
    Watched<Picture> icon = {};
    Watched<Vec2> icon_size = Vec2();  // none: that of the picture
    Visual<IconSide> icon_side = IconSide::left;
    Watched<ButtonStyle> style = theme.button;
    std::shared_ptr<const Image> shape = {};  // stretched over it; where that is transparent, the button is like air
    bool focusable = true;                    // the Tab key stops at it
    Visual<bool> disabled = false;
    Option<bool, down_was_set> down = false;
    std::shared_ptr<ButtonGroup> group = {};
    Signal<> pressed = {};
    Signal<void(bool down)> toggled = {};  // a button that somebody hears this of stays down until the next press
    Signal<> pulled = {};                  // the player wants to drag it somewhere: see engine/ui/dragging.h
    Signal<void(const PointerEvent& event)> pointed = {};  // anything, before the button does its own part
};
class Button : public Live<button> {
public:
    explicit Button(button options = {});
    void press();  // as if the player did; a disabled button does nothing

private:
    friend void down_was_set(Control& button);
    struct Parts {
        Rect mark, icon, text;
    };
    Vec2 content_size() const override;
    void draw(const Canvas& canvas) const override;
    void draw_mark(const Canvas& canvas, Rect place) const;
    const ButtonStyle::Look& look() const;
    const Text& shaped() const;
    Vec2 mark_size() const;
    Vec2 shown_icon_size() const;
    Vec2 parts_size(Vec2 text_size) const;
    Parts parts(Rect inside) const;

    bool pointer_input(const PointerEvent& event) override;
    bool key_input(const KeyEvent& event) override;
    bool takes_keys() const override { return focusable && !disabled; }
    bool takes(Vec2 own_point) const override;
    bool toggles() const { return toggled.is_heard() || group || style->mark.kind != MarkStyle::none; }

    std::optional<Vec2> _pressed_at;  // until it is released, or pulled
    mutable Text _shaped;
};

// Titles above pages: `tabs{.titles = {"Things", "Members"}}(things_page, members_page)`. Without children it is only
// the titles, and somebody hears `changed`.
void titles_were_set(Control& tabs);
struct tabs {
    CONTROL_OPTIONS(Tabs, ignore)
    Option<std::vector<std::string>, titles_were_set> titles = {};
    Watched<int> chosen = 0;
    Watched<float> gap = 8;  // between titles and pages
    ButtonStyle style = theme.tab;
    Signal<void(int tab)> changed = {};
};
class Tabs : public Live<tabs> {
public:
    explicit Tabs(tabs options = {});
    Button& title(int tab) const { return *_bar->children<Button>()[size_t(tab)]; }  // to press it

private:
    friend void titles_were_set(Control& tabs);
    Vec2 content_size() const override;
    void arrange() override;
    void choose(int tab);
    std::vector<Control*> pages() const;

    Ref<Control> _bar;
};
