// Nine of the player's 36 quickslots, on four pages. What they hold is known to others: the bar only shows it.
//
//     hud->quickslots->set_quickslot_icon(12, sword);      // on the second page
//     start_drag(QuickslotDragData{"skill", skill}, ...);  // the player may drop this on a slot
//
// What he lets go on a slot fills it. What he drags from one slot to another changes places with what is there, and
// beside the bar it is gone.
#pragma once

#include <any>
#include <array>
#include <map>
#include <optional>
#include <string>

#include "engine/ui/controls.h"

class PlayerItems;

struct QuickslotDragData {
    std::string type = {};  // "skill", "emotion" or "item"; others can't be dropped here
    int id = 0;
    std::string name = {};
};

// What the player may put into a quickslot, as type and number: a skill, a feeling, or something from his bag. None:
// another thing.
std::optional<std::pair<std::string, int>> quickslot_content(const std::any& thing);

class QuickslotBar : public Row {
public:
    static constexpr int QS_SLOTS_PER_PAGE = 9, QS_PAGES = 4, SLOTS = QS_SLOTS_PER_PAGE * QS_PAGES;

    explicit QuickslotBar(PlayerItems& items);

    Signal<void(int slot)> used;
    Signal<void(int slot, const std::string& type, int id)> assigned;
    Signal<void(int from, int to)> moved;
    Signal<void(int slot)> emptied;

    void set_quickslot_icon(int global_slot, const Picture& icon);
    void set_quickslot_label(int global_slot, const std::string& text);
    void set_quickslot_cooldown(int global_slot, bool is_cooling);

    void use(int index) { used.emit(global(index)); }  // of those that show
    int global(int index) const { return _qs_page * QS_SLOTS_PER_PAGE + index; }
    void show_page(int page);  // 0 to 3; beyond either end it goes on at the other
    int _qs_page = 0;
    std::array<Ref<Button>, QS_SLOTS_PER_PAGE> quickslot_buttons;

private:
    struct Slot {
        std::string label = {};
        Picture icon = {};
        bool cooling = false;
    };
    std::unique_ptr<Button> page_button(int page);
    std::unique_ptr<DropArea> slot(int index);
    void change(int global_slot, const std::function<void(Slot& slot)>& change_it);
    void show_slot(int index);
    void press(int index);
    void drag(int index);
    void drop(int index, const std::any& thing);

    PlayerItems& _items;
    std::array<Slot, SLOTS> _slots;
    std::array<Ref<Button>, QS_PAGES> _qs_page_buttons;
    struct Shown {
        Ref<PictureBox> icon;
        Ref<Label> label, cooldown;
    };
    std::array<Shown, QS_SLOTS_PER_PAGE> _shown;
};
