#include "engine/core/tree.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/wait.h"

namespace {
Tree* the_tree = nullptr;
}

Tree& tree() {
    if (!the_tree) throw std::logic_error("there is no tree yet");
    return *the_tree;
}

Tree::Tree() : _root(std::make_unique<Node>("root")) {
    the_tree = this;
    _root->_in_tree = true;
}

Tree::~Tree() {
    for (Node* child : _root->children()) child->free();
    _posted.clear();
    empty_graveyard();
    _root.reset();
    the_tree = nullptr;
}

void Tree::enter_together(const std::vector<Node*>& nodes) {
    for (Node* node : nodes) node->enter();
}

void Tree::frame(double delta) {
    _now += delta;
    ++_frame_number;
    ask_waits(delta);
    update_nodes(delta);
    run_posted();
    empty_graveyard();
}

// ---- Waits ----

void Tree::wait(std::shared_ptr<TaskState> task, std::function<bool(double delta)> over) {
    _waits.push_back({std::move(task), std::move(over)});
}

void Tree::ask_waits(double delta) {
    const size_t count = _waits.size();  // those who come during this frame start with the next
    for (size_t i = 0; i < count; ++i) {
        Waiting& waiting = _waits[i];
        TaskState& task = *waiting.task;
        if (task.done() || task.owner.freed() || task.owner.paused()) continue;
        bool over = true;
        task.running = true;  // a stop() has to wait until the answer is there
        if (!guarded([&] { over = waiting.over(delta); })) task.stop();
        if (over) std::exchange(waiting.task, nullptr)->go_on();
        else task.pause();
    }
    std::erase_if(_waits, [](const Waiting& waiting) { return !waiting.task || waiting.task->done(); });
}

// ---- Updates ----

bool Tree::Updating::before(const Updating& other) const {
    const int own = ability->update_priority(), its = other.ability->update_priority();
    return own != its ? own < its : node->before(*other.node);
}

void Tree::node_entered(Node& node) {
    if (std::exchange(node._known, true)) {  // it had only left for a while
        _updates_sorted = false;
        return;
    }
    if (auto* update = dynamic_cast<EveryFrame*>(&node)) _new_updates.push_back({node, update});
    input.node_entered(node);
}

// Effects and numbers come and go in every frame of a fight, so a few new ones must not cost a sorting of all.
void Tree::sort_updates() {
    const auto gone = [](const Updating& updating) { return !updating.node; };
    const auto in_order = [](const Updating& a, const Updating& b) { return a.before(b); };
    if (_new_updates.empty() && _updates_sorted) return;
    std::erase_if(_updates, gone);
    std::erase_if(_new_updates, gone);
    if (!std::exchange(_updates_sorted, true)) std::ranges::sort(_updates, in_order);
    for (Updating& updating : std::exchange(_new_updates, {}))
        _updates.insert(std::ranges::upper_bound(_updates, updating, in_order), std::move(updating));
}

void Tree::update_nodes(double delta) {
    sort_updates();
    for (const auto& [node, ability] : _updates) {  // those who come meanwhile start with the next frame
        if (node && ability->updating && node->in_tree() && !node->paused())
            guarded([&, ability = ability] { ability->update(delta); });
    }
}

// ---- The end of the frame ----

void Tree::post(std::function<void()> work) {
    const std::lock_guard lock(_posted_lock);
    _posted.push_back(std::move(work));
}

void Tree::run_posted() {
    std::vector<std::function<void()>> work;
    {
        const std::lock_guard lock(_posted_lock);
        work.swap(_posted);
    }
    for (const auto& job : work) guarded(job);
}

void Tree::empty_graveyard() {
    while (!_graveyard.empty()) {  // a destructor may free more
        const auto dead = std::exchange(_graveyard, {});
        for (const auto& node : dead) node->stop_tasks();  // while the nodes that they use still stand
    }
}
