/*
 * Holds the active quests by id and raises their objectives as events come in. The on_ functions
 * lead to advance(), which picks the matching objectives and hands each to
 * update_quest_progress(), the place where counts, completion and the update signal are settled. A
 * quest whose objectives are all met stays among the active ones until complete_quest() takes it
 * out.
 */
#include "src/Spare/quest_manager.h"

#include <algorithm>

#include "engine/core/find.h"

// Entries that the JSON lacks get defaults: an empty objective becomes one kill of target 0. Only
// an active quest is refused; a completed one can be taken again.
bool QuestManager::accept_quest(int quest_id, const Json& info) {
    if (is_quest_active(quest_id)) return false;
    QuestData quest = {
        .id = quest_id,
        .name = info.get("name", fill_text("Quest %d", quest_id)),
        .description = info.get("description", ""),
        .state = QuestState::ACTIVE,
        .objectives = {},
        .rewards = info["rewards"],
        .npc_id = info.get("npc_id", 0),
        .level_required = info.get("level", 1),
    };
    for (const Json& objective : info["objectives"].items())
        quest.objectives.push_back({
            .type = objective.get("type", "kill"),
            .target_id = objective.get("target_id", 0),
            .target_name = objective.get("target_name", "Target"),
            .required_count = objective.get("count", 1),
        });
    // Stored before the signal, so listeners can already look the quest up.
    active_quests[quest_id] = std::move(quest);
    quest_accepted.emit(quest_id);
    return true;
}

void QuestManager::update_quest_progress(int quest_id, int objective_index, int count) {
    const auto found = active_quests.find(quest_id);
    if (found == active_quests.end()) return;
    QuestData& quest = found->second;
    if (objective_index < 0 || objective_index >= int(quest.objectives.size())) return;
    ObjectiveData& objective = quest.objectives[size_t(objective_index)];
    // The count is a new total, not an addition, and is capped: 5 of a required 2 is kept as 2.
    objective.current_count = std::min(count, objective.required_count);
    objective.completed = objective.current_count >= objective.required_count;
    // The index check above ensures at least one objective, so this can't be true for an empty
    // list.
    const bool all = std::ranges::all_of(quest.objectives, &ObjectiveData::completed);
    if (all) quest.state = QuestState::COMPLETED;
    const QuestProgress progress = {
        objective_index,
        objective.current_count,
        objective.required_count,
        objective.completed,
        all,
    };
    quest_updated.emit(quest_id, progress);
}

void QuestManager::advance(std::string_view type, int target) {
    std::vector<std::pair<int, int>> wanted;  // whoever hears of one may change the others
    for (const auto& [id, quest] : active_quests)
        for (size_t i = 0; i < quest.objectives.size(); ++i) {
            const ObjectiveData& objective = quest.objectives[i];
            if (!objective.completed && objective.type == type && objective.target_id == target)
                wanted.push_back({id, int(i)});
        }
    // Looked up again each time, since a listener to an earlier update may have removed the quest.
    // For a kill objective with count 2, the first kill passes 0 + 1 = 1, the second 1 + 1 = 2 and
    // completes it.
    for (const auto& [id, i] : wanted)
        if (const QuestData* quest = get_quest(id))
            update_quest_progress(id, i, type == "talk" ? 1 : quest->objectives[size_t(i)].current_count + 1);
}

Json QuestManager::complete_quest(int quest_id) {
    // Taking the entry out keeps its rewards alive for the return, while listeners already see the
    // quest as no longer active. An id that isn't active gives an empty object and no signal.
    const auto found = active_quests.extract(quest_id);
    if (!found) return Json::object();
    completed_quests.push_back(quest_id);
    quest_completed.emit(quest_id);
    return found.mapped().rewards;
}

void QuestManager::abandon_quest(int quest_id) {
    if (active_quests.erase(quest_id) > 0) quest_abandoned.emit(quest_id);
}

const QuestData* QuestManager::get_quest(int quest_id) const { return find_in(active_quests, quest_id); }

bool QuestManager::is_quest_completed(int quest_id) const { return find_in(completed_quests, quest_id); }
