// Keeps the large textures of models, so that the next actor doesn't wait until they are read again.
//
//     material.texture = service<TextureStreamer>()->load_texture_fs("Assets/Models/Characters/armor_normal.png");
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/node.h"
#include "engine/core/numbers.h"
#include "engine/scene/material_texture.h"

class TextureStreamer : public Node {
public:
    static constexpr size_t MAX_ENTRIES = 256;
    static constexpr i64 MIN_SIZE_BYTES = 1 << 20;  // smaller ones are read quickly

    TextureStreamer() : Node("TextureStreamer") {}

    std::shared_ptr<MaterialTexture> load_texture_fs(const std::string& path);  // null: there is none
    void clear_cache() { _kept.clear(); }                                       // materials go on using theirs

    struct Stats {
        size_t entries = 0;
        double total_mb = 0;
    };
    Stats get_stats() const;

private:
    std::vector<std::shared_ptr<MaterialTexture>> _kept;  // the one that was asked for last at the end
};
