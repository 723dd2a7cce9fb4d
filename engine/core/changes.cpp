/*
 * Joins many calls of emit into one posted call; the shared flag also tells whether the table
 * still lives.
 */
#include "engine/core/changes.h"

#include <utility>

#include "engine/core/tree.h"

void Changes::emit() const {
    if (!is_heard() || std::exchange(*_awaited, true)) return;
    tree().post([this, awaited = std::weak_ptr(_awaited)] {
        if (awaited.expired()) return;  // and so is the table
        *awaited.lock() = false;
        Signal<>::emit();
    });
}
