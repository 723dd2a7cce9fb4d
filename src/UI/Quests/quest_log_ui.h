// The quests that the server counts as begun. The player reads about one at a time, and marks the one that he follows.
//
//     log.update_quest(12, 0, 1, "Il pesce che parla");
//     log.update_quest(12, 0, 0, "");  // it is over
#pragma once

#include <map>

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"

class QuestLogUI : public DraggableWindow {
public:
    QuestLogUI();

    void update_quest(
        int quest_id, int c_index, int flag, const std::string& quest_name
    );  // without one it keeps its own
    int get_quest_count() const { return int(_quests.size()); }
    void toggle() { toggle_window(); }
    void show_window() override;

    Signal<void(int quest_id)> tracking_changed;  // -1: none any more
    Signal<void(int quest_id)> quest_abandon_requested;

private:
    struct QuestLogEntry {
        std::string name = {};
        int flag = 0;  // as the server last sent it
        int c_index = 0;
    };
    static constexpr int NONE = -1;

    std::string marked(int quest_id, const char* others) const;
    void _refresh_list();
    void _show_detail();
    void _on_quest_selected(int row);
    void _on_track_pressed();
    void _on_abandon_pressed();

    std::map<int, QuestLogEntry> _quests;
    int _selected_id = NONE, _tracked_id = NONE;

    Ref<ItemList> _list;
    Ref<Label> _detail;
    Ref<Button> _track, _abandon;
};
