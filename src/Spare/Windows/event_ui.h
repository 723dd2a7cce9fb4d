// Events of the server: a calendar, a vote for the next buff, and a shop that takes gems.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"

class EventUI : public DraggableWindow {
public:
    EventUI();

    void set_events(const std::vector<bool>& has_event);  // by day, from the first of the month on
    void set_vote_timer(int seconds);
    void set_vote_result(const std::string& buff_name);
    void set_gem_balance(int gems);
    void add_gem_item(const std::string& item_name, int price, int item_id);

    // ("vote", "cast", 0 to 3) or ("gem", "buy", item_id)
    Signal<void(std::string event_type, std::string action, int data)> event_action;

private:
    static constexpr int DAYS = 31;
    std::unique_ptr<Column> calendar();
    std::unique_ptr<Column> vote();
    std::unique_ptr<Column> gems();

    std::array<Ref<Button>, DAYS> _days;
    Ref<Label> _vote_timer, _vote_result, _gem_balance;
    Ref<Column> _gem_items;
};
