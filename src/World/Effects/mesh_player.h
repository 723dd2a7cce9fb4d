// One mesh entry of a playing effect: geometries that change from frame to frame.
#pragma once

#include "src/World/Effects/effect_description.h"
#include "src/World/Effects/mesh_frames.h"

class DrawList;

class MeshPlayer {
public:
    MeshPlayer(const MeshEntry& entry, std::shared_ptr<const std::vector<MeshFrames>> file);

    bool step(float seconds);  // false: it is over
    void add_to(DrawList& list, const Mat4& effect, float opacity) const;
    bool endless() const { return _entry->endless(); }
    float reach() const;  // centimetres from the effect

private:
    struct Geometry {
        const MeshFrames* mesh;
        MeshLook look;
        std::shared_ptr<const Material> material;
        int texture = 0;
        float to_next_texture;
        bool active = true;  // its textures haven't ended
        bool shown = false;
    };
    void next_frames(float seconds);
    void next_textures(Geometry& geometry, float seconds) const;
    glm::mat3 turn_of(const MeshLook& look, const DrawList& list, const Mat4& effect) const;

    const MeshEntry* _entry;
    std::shared_ptr<const std::vector<MeshFrames>> _file;
    std::vector<Geometry> _geometries;
    float _time = 0;  // since its delay was over
    float _delay;
    float _last_step = 0;
    int _frame = 0;
    float _to_next_frame;
    int _passes_left;
    bool _active = true;
};
