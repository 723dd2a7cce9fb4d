// Meshes of effects that change from frame to frame, as a converter leaves them.
//
//     const std::vector<MeshFrames> slash = read_mesh_frames(AssetIO::read_bytes("Assets/EffettiKalvo/slash.mde"));
//     if (!slash.empty()) show(slash[0].frames[5].mesh);
//
// The meshes count in centimetres, with the world's axes. What a damaged file doesn't hold is left out.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/scene/mesh.h"

struct MeshFrames {  // one geometry
    struct Frame {
        float opacity = 0;
        std::shared_ptr<const Mesh> mesh = {};  // null: there is nothing to see; frames may share one
    };
    std::vector<std::string> textures;
    std::vector<Frame> frames;
};

std::vector<MeshFrames> read_mesh_frames(BytesView file);
