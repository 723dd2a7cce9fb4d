/*
 * Keeps the list of hearers behind a signal, where disconnecting only marks an entry and the next
 * add() sweeps out those no longer wanted.
 */
#include "engine/core/signal.h"

#include <algorithm>

void Hearers::disconnect(const Node* owner) {
    if (!_hearers) return;
    // Copies of the list share these objects, so the mark also reaches an emit under way.
    for (const auto& hearer : *_hearers)
        if (hearer->owner == owner) hearer->done = true;
}

bool Hearers::is_heard() const {
    return _hearers && std::ranges::any_of(*_hearers, [](const auto& hearer) { return hearer->wanted(); });
}

bool Hearers::is_heard_by(const Node* owner) const {
    return _hearers && std::ranges::any_of(*_hearers, [owner](const auto& hearer) {
               return hearer->wanted() && hearer->owner == owner;
           });
}

void Hearers::add(std::shared_ptr<Hearer> hearer) {
    using List = std::vector<std::shared_ptr<Hearer>>;
    if (!_hearers) _hearers = std::make_shared<List>();
    if (_hearers.use_count() > 1) _hearers = std::make_shared<List>(*_hearers);  // an emit is using this one
    // Has to follow the copy, or it would erase from the list that an emit is walking.
    std::erase_if(*_hearers, [](const auto& known) { return !known->wanted(); });
    _hearers->push_back(std::move(hearer));
}
