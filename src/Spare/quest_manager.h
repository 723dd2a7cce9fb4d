// Counts what a quest asks for: beasts slain, things collected, people talked to. Nothing tells it anything: the server
// keeps the player's quests itself.
//
//     quests.accept_quest(7, parse_json(R"({"objectives": [{"type": "kill", "target_id": 101, "count": 2}]})").value);
//     quests.on_monster_killed(101);
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/signal.h"
#include "engine/files/json.h"

enum class QuestState { AVAILABLE, ACTIVE, COMPLETED, FAILED };

struct ObjectiveData {
    std::string type;  // "kill", "collect" or "talk"
    int target_id = 0;
    std::string target_name;
    int required_count = 1;
    int current_count = 0;
    bool completed = false;
};

struct QuestData {
    int id = 0;
    std::string name, description;
    QuestState state = QuestState::AVAILABLE;
    std::vector<ObjectiveData> objectives;
    Json rewards;
    int npc_id = 0;
    int level_required = 1;
};

struct QuestProgress {
    int objective_index, current, required;
    bool completed, quest_completed;
};

class QuestManager : public Node {
public:
    QuestManager() : Node("QuestManager") {}

    Signal<void(int quest_id)> quest_accepted, quest_completed, quest_abandoned;
    Signal<void(int quest_id, const QuestProgress& progress)> quest_updated;

    bool accept_quest(int quest_id, const Json& info);  // false: he has it already
    void update_quest_progress(int quest_id, int objective_index, int count);
    Json complete_quest(int quest_id);  // gives its rewards
    void abandon_quest(int quest_id);

    void on_monster_killed(int vnum) { advance("kill", vnum); }
    void on_item_collected(int vnum) { advance("collect", vnum); }
    void on_npc_talked(int vnum) { advance("talk", vnum); }

    const QuestData* get_quest(int quest_id) const;  // null: it isn't active
    const std::map<int, QuestData>& get_active_quests() const { return active_quests; }
    bool is_quest_active(int quest_id) const { return active_quests.contains(quest_id); }
    bool is_quest_completed(int quest_id) const;

    std::map<int, QuestData> active_quests;
    std::vector<int> completed_quests;  // in the order in which he has

private:
    void advance(std::string_view type, int target);
};
