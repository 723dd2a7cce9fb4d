// Looks up items and monsters. It knows nothing itself: whoever hears `wiki_search` answers by set_search_results().
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"

// An item or a monster. What is empty isn't known, or doesn't apply.
struct WikiEntry {
    struct Stat {
        std::string name = {}, value = {};
    };
    struct Chance {
        std::string name = {}, chance = "?";  // in percent
    };
    std::string name = "???";
    std::string type = {};
    std::string level = {};
    std::vector<Stat> stats = {};
    std::vector<Chance> drops = {};  // of a monster; of an item, the monsters that drop it

    // ---- Of monsters ----
    std::string rank = {}, element = {};
    std::string hp = "?", attack = "?", defense = "?", exp = "?";
};

class WikiUI : public DraggableWindow {
public:
    enum Tab { TAB_ITEMS, TAB_MONSTERS };
    static constexpr int VISIBLE_RESULTS = 8;

    WikiUI();

    void set_search_results(const std::vector<WikiEntry>& results);
    void show_item_detail(const WikiEntry& item);
    void show_monster_detail(const WikiEntry& monster);
    void clear();  // as at the beginning, and hidden

    Signal<void(std::string keyword, int tab)> wiki_search;

    bool esc_premuto() override { return hide_window(), true; }

private:
    struct Detail {
        std::string icon = {}, title = {}, subtitle = {}, stats = {}, drops = {}, drops_header = "Dove trovarlo";
    };
    void show(const Detail& detail);
    void _refresh_result_rows();
    void _change_tab(int tab);
    void _search();
    void _scroll(int rows);
    void _choose(int row);

    struct Row {
        Ref<Button> button;
        Ref<Label> name, info;
    };
    Ref<Tabs> _tabs;
    std::array<Row, VISIBLE_RESULTS> _rows;
    Ref<LineEdit> _keyword;
    Ref<Label> _nothing, _icon, _title, _subtitle, _drops_header, _stats, _drops;

    std::vector<WikiEntry> _results;
    int _offset = 0;  // of the first row
};
