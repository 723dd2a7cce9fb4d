// What a function says about each point of a grid, row after row; all cores work on it.
//
//     const std::vector<float> heights = grid({1025, 1025}, [&](Vec2 at) { return land.height(at); });
#pragma once

#include <atomic>
#include <thread>
#include <vector>

#include "engine/core/geometry.h"

namespace practice {

template <class Function> auto grid(glm::ivec2 size, const Function& of) {
    std::vector<decltype(of(Vec2()))> values(size_t(size.x) * size_t(size.y));
    std::atomic<int> next_row = 0;
    const auto work = [&] {
        for (int y; (y = next_row++) < size.y;)
            for (int x = 0; x < size.x; ++x) values[size_t(y) * size_t(size.x) + size_t(x)] = of(Vec2(x, y));
    };
    std::vector<std::jthread> others;
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); ++i) others.emplace_back(work);
    work();
    others.clear();
    return values;
}

}  // namespace practice
