// Crowds of actors that stand still and look the same, such as stones, are drawn together: a square of the map with
// eight or more of them costs as much as one.
//
//     GruppiStatici::registra(*this, *modello_3d);  // once its model is there; one that moves by clips is left alone
//     GruppiStatici::sgancia(*this);                // it is about to fade away
#pragma once

#include <array>
#include <map>
#include <tuple>
#include <vector>

#include "engine/scene/instanced_mesh.h"
#include "engine/scene/mesh_node.h"

class GruppiStatici : public Node3D, public EveryFrame {
public:
    static constexpr size_t MIN_ISTANZE = 8;
    static constexpr float LATO_CELLA = 32;
    static constexpr double CONTROLLO_OGNI = 0.25;

    GruppiStatici() : Node3D(node3d{.name = "GruppiStatici"}) {}

    static GruppiStatici* di(Node* world);  // that of a world, made by its first use; null without one
    static void registra(Node3D& actor, Node3D& model);
    static void sgancia(const Node3D& actor);

    void sospendi(bool v);             // true: everybody draws himself
    std::array<int, 3> stato() const;  // groups, things that they draw, and things that are registered

private:
    struct Member {
        Ref<MeshNode> mesh;
        u32 layers;          // its own, while the group hides it
        bool drawn = false;  // by the group
    };
    using Look = std::tuple<const Mesh*, const Material*, bool, u32, float, float, int, int>;
    struct Group {
        std::vector<size_t> members = {};  // places in the list of all
        Ref<InstancedMesh> together = {};
    };

    void update(double delta) override;
    int update_priority() const override { return 1000; }  // once all have moved
    static Look look_of(const Member& member);
    void sort_into_groups();
    void draw(Group& group);
    static void show_itself(Member& member);

    std::vector<Member> _members;
    std::map<Look, Group> _groups;
    double _since_sorting = 0;
    bool _suspended = false;
};
