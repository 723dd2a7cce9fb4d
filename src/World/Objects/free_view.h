// Keeps the view of the player's character free. What stands on a map makes way while it
//  - hides a good part of him, or
//  - is so close to the eye that it fills a good part of the picture.
// It goes softly and as a whole, but its shadow stays. Nothing is ever cut, and nothing is left in the air: what hangs
// on others, such as the arch between two towers, goes with them, and they with it.
//
//     free_view.watch(*house, FreeView::Kind::built);  // it never moves
//     free_view.update(delta);                         // in every frame
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/core/node.h"
#include "engine/scene/camera.h"
#include "engine/scene/mesh_node.h"
#include "src/World/Objects/rough_body.h"

class FreeView {
public:
    enum class Kind { grown, built };

    void watch(Node3D& thing, Kind kind);
    void accompany(Visual3D& effect);  // such as a lantern's flame: it goes with what stands at the very same place
    void update(double delta);

private:
    struct Line {
        Vec3 from, to;
    };
    struct Gaze {  // of the eye that follows the character
        explicit Gaze(const Camera& eye);
        std::vector<Line> at_character, at_what_is_close;
        Vec3 middle;  // of a ball that holds all these lines
        float reach;
    };
    struct Thing {
        Ref<Node3D> node;
        Box box;
        bool can_carry;  // others
        bool hangs;
        float fills;  // the part of the picture that is too much for it
        bool makes_way = false;
        float gone = 0;  // 1: it has made way
    };

    void look_around();
    void take_along_what_hangs();
    bool is_in_the_way(const Thing& thing, const Gaze& gaze);
    float part_hidden(const std::vector<Line>& lines, const Node3D& behind);
    const RoughBody& body_of(const std::shared_ptr<const Mesh>& mesh);
    void fade(Thing& thing, float step);

    std::vector<Ref<Visual3D>> _effects;
    std::vector<Thing> _things;
    std::vector<size_t> _moving;  // places in this list, of those that aren't whole or won't be for long
    std::map<std::weak_ptr<const Mesh>, RoughBody, std::owner_less<>> _bodies;
    double _since_look = 0;
};
