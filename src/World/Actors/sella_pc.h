// Keeps a rider in the saddle while both skeletons move: the rider's root bone goes to the mount's saddle bone, and the
// rider tilts as the saddle does.
//
//     actor.modello_3d->position.y = PCModels::altezza_sella(mount.scene());
//     SellaPC::aggancia(actor);
#pragma once

#include "engine/scene/skeleton.h"

class Actor;

bool is_saddle(const Bone& bone);  // of a mount

class SellaPC : public Node, public EveryFrame {
public:
    static void aggancia(Actor& portatore);  // in place of an earlier one
    static void stacca(Actor& portatore);    // and the rider stands on the ground again

    explicit SellaPC(Actor& portatore);

    void allinea();
    // Heights of the rider's root bone and of the saddle, counted from the actor; {-1, -1}: there are no such bones.
    Vec2 quote();

private:
    void update(double) override { allinea(); }
    int update_priority() const override { return 1000; }  // once the frame's poses are there

    bool find_bones();
    void put_back();
    Mat4 from_actor(const Skeleton& skeleton, const Mat4& bone) const;

    Actor& _portatore;
    Ref<Node3D> _rider;
    Quat _rider_turn = {};
    Vec3 _rider_place = {};
    Ref<Skeleton> _rider_bones;

    Ref<Node3D> _mount;
    Ref<Skeleton> _mount_bones;
    int _saddle = -1;
    Quat _saddle_rest = {};  // in the actor's space
};
