// The effects that belong to an actor: a child node of his, made when somebody first asks for it.
//
//     EffettiAttore::di(actor).aggancia(effects::STUNNED.file, "Bip01 Head");
//     EffettiAttore::nel_mondo(world, effects::CLICK, place);  // free in the world
//
// Both answer with the effect, or null: the content lacks it, or the actor has no model yet.
#pragma once

#include "src/World/Effects/effetto_kalvo.h"

class Actor;

class EffettiAttore : public Node {
public:
    explicit EffettiAttore(Actor& actor) : Node("EffettiAttore"), attore(actor) {}
    static EffettiAttore& di(Actor& actor);

    Actor& attore;

    // On that bone, if his skeleton has it, or else on his model. The offset is in the frame of the content:
    // centimetres, z up. A root stands for another model than his, such as what he rides.
    EffettoKalvo* aggancia(
        const std::string& path, const std::string& bone = "", Vec3 offset = {}, Node3D* root = nullptr
    );

    static EffettoKalvo* nel_mondo(Node& world, const std::string& path, Vec3 position, float yaw_degrees = 0);
};
