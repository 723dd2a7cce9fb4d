// Reads pictures and models before anybody needs them, and keeps them. Nobody makes one: what a map needs is read
// behind its loading screen.
//
//     auto& warm = gc.add<ResourceWarmup>();
//     warm.clear_cache();
#pragma once

#include <memory>
#include <vector>

#include "engine/core/wait.h"

class ResourceWarmup : public Node {
public:
    ResourceWarmup() : Node("ResourceWarmup") {}

    size_t get_cache_size() const { return _kept.size(); }
    void clear_cache() { _kept.clear(); }

private:
    void entered() override { load(); }
    Task load();

    std::vector<std::shared_ptr<const void>> _kept;
};
