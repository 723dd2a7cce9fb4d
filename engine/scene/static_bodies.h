// Where all static bodies are, so that a search looks only at those nearby.
#pragma once

#include <unordered_map>
#include <vector>

#include "engine/scene/static_body.h"

class StaticBodies {
public:
    static constexpr float CELL = 16;  // metres, along x and z
    static int cell_of(float place);
    static bool can_find(Vec3 point);  // false for places that are no numbers, or lie beyond any world

    const std::vector<StaticBody*>& in_cell(int column, int row) const;
    const std::vector<StaticBody*>& everywhere() const;  // those that concern every cell

private:
    friend class StaticBody;
    void add(StaticBody& body);
    void settle(StaticBody& body);
    void remove(StaticBody& body);
    template <class Change> void change_cells(const StaticBody& body, Change change);

    std::unordered_map<u64, std::vector<StaticBody*>> _cells;
    std::vector<StaticBody*> _everywhere;  // ground, what is very large, and what came in this frame
};

StaticBodies& static_bodies();
