// Models, read once from a file and put into the world any number of times.
//
//     const auto horse = read_model(file, "Assets/Models/Monsters/horse.glb");
//     if (horse) meadow.add(horse->instance());
//
// All instances share meshes, materials, bones and clips.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/scene/animation.h"
#include "engine/scene/mesh_node.h"

class Model {
public:
    std::string path;
    std::vector<std::shared_ptr<Material>> materials;  // in the order of the file
    std::vector<std::shared_ptr<const Mesh>> meshes;
    std::vector<std::shared_ptr<const Skin>> skins;
    std::shared_ptr<const Bones> bones;  // null: it has none
    std::shared_ptr<ClipLibrary> clips;  // null: it has none

    // A node for the whole model, with those of the file below, and an AnimationPlayer if it has clips.
    std::unique_ptr<Node3D> instance() const;

    // One node of the file; those above it come first.
    struct Part {
        enum class Kind { plain, mesh, skeleton, attachment } kind = Kind::plain;
        std::string name;
        int parent = -1;  // -1: the whole
        Mat4 transform = Mat4(1);
        int mesh = -1;
        int skin = -1;
        std::string bone = {};  // that an attachment follows
    };
    std::vector<Part> parts;
};

// A GLB or glTF file that holds everything it needs. Null for a damaged one: the log says what is wrong with it.
// Needs no window, and may run on any thread.
std::shared_ptr<const Model> read_model(BytesView file, const std::string& path);
