// What somebody rides: its own model, which runs and waits as its rider does.
#pragma once

#include <string_view>

#include "engine/scene/animation.h"

class Mount : public Node3D {
public:
    static std::unique_ptr<Mount> make(int vnum);  // null: there is no model, not even the pony's

    Node3D& scene() const { return *_scene; }
    void play(std::string_view clip);  // "run", "wait"
    bool waits_for_clip() const { return _player && !_player->playing(); }
    AnimationPlayer* clip_player() const { return _player; }  // null: it doesn't move

private:
    explicit Mount(std::unique_ptr<Node3D> model);

    Ref<Node3D> _scene;
    Ref<AnimationPlayer> _player;
    std::string _asked;
};
