/*
 * Shows the server's quests in a list, with the text of the chosen one beside it. update_quest
 * changes _quests; _refresh_list builds the rows from it and then renews the detail through
 * _show_detail, and choosing or tracking a quest goes the same way. Selection and tracking hold
 * quest ids, with NONE for no quest, since rows shift when a quest comes or goes.
 */
#include "src/UI/Quests/quest_log_ui.h"

#include "src/Chat/testi_gioco.h"
#include "src/Services/locale.h"
#include "src/Services/touch_ui.h"
#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

// Not above the stick for fingers.
QuestLogUI::QuestLogUI()
    : DraggableWindow({
          .name = "QuestLogUI",
          .place = is_touch_ui() ? centred : top_left({200, 150}),
          .visible = false,
      }) {
    add(board{
        .min_size = {420, 340},
        .title = interfaccia("CHARACTER_QUEST"),
        .close = {this, &QuestLogUI::hide_window},
    }(row{.gap = 10}(
        scroll{.min_size = {160, 0}}(
            _list = item_list{.font_size = FONT_SIZE, .pressed = {this, &QuestLogUI::_on_quest_selected}}
        ),
        separator{},
        column{.share = 1, .gap = 8}(
            _detail = label{.share = 1, .upright = Upright::top, .wrap = true},
            _track = button{.pressed = {this, &QuestLogUI::_on_track_pressed}},
            _abandon =
                button{
                    .text = translated("QUEST_ABANDON"),
                    .pressed = {this, &QuestLogUI::_on_abandon_pressed},
                }
        )
    )));
    // Gives the track button its text and disables both buttons, as nothing is chosen yet.
    _show_detail();
}

void QuestLogUI::update_quest(int quest_id, int c_index, int flag, const std::string& quest_name) {
    if (flag == 0) {
        _quests.erase(quest_id);
        // marked looks the id up with at, which throws for a quest that is gone.
        if (_selected_id == quest_id) _selected_id = NONE;
    } else {
        QuestLogEntry& quest = _quests[quest_id];
        if (!quest_name.empty()) quest.name = quest_name;
        quest.flag = flag;
        quest.c_index = c_index;
    }
    // A hidden window can skip this, for show_window refreshes anyway.
    if (visible) _refresh_list();
}

void QuestLogUI::show_window() {
    // The button shows only when somebody listens to its signal.
    _abandon->visible = quest_abandon_requested.is_heard();
    DraggableWindow::show_window();
    _refresh_list();
}

std::string QuestLogUI::marked(int quest_id, const char* others) const {
    return (quest_id == _tracked_id ? "★ " : others) + _quests.at(quest_id).name;
}

void QuestLogUI::_refresh_list() {
    constexpr Color LIGHT_BLUE = {0.6f, 0.8f, 1};
    std::vector<ListItem> items;
    for (const auto& [id, quest] : _quests) {
        const bool selected = id == _selected_id;
        // Only the first line of a name goes into the list; the detail shows it whole.
        const std::string entry = marked(id, "• "), title = entry.substr(0, entry.find('\n'));
        ListItem item = {.text = title, .id = id, .selected = selected};
        if (id == _tracked_id) item.color = GOLD;
        else if (selected) item.color = LIGHT_BLUE;
        items.push_back(item);
    }
    _list->items = std::move(items);
    _show_detail();
}

void QuestLogUI::_show_detail() {
    const bool chosen = _selected_id != NONE;
    _detail->text = chosen ? marked(_selected_id, "") : _quests.empty() ? translated("QUEST_LOG_EMPTY") : "";
    _track->text = translated(chosen && _selected_id == _tracked_id ? "QUEST_UNTRACK" : "QUEST_TRACK");
    _track->disabled = _abandon->disabled = !chosen;
}

void QuestLogUI::_on_quest_selected(int row) {
    // Read before _refresh_list replaces the items.
    _selected_id = (*_list->items)[size_t(row)].id;
    _refresh_list();
}

void QuestLogUI::_on_track_pressed() {
    // With 7 tracked and 12 chosen, 12 is sent and no signal tells of 7; pressing again sends -1.
    _tracked_id = _selected_id == _tracked_id ? NONE : _selected_id;
    tracking_changed.emit(_tracked_id);
    _refresh_list();
}

// The quest stays in the list until update_quest comes with flag 0.
void QuestLogUI::_on_abandon_pressed() { quest_abandon_requested.emit(_selected_id); }
