// Characters: upright capsules that walk, and slide along what stands in their way.
//
//     class Player : public CharacterBody ...
//     velocity = direction * 8.0f;
//     slide(delta);
//     for (const Contact& contact : contacts()) log_line("%s", contact.body->name);
//
// A character stands on its node's place. It follows the ground up and down with its feet, exactly; ground steeper
// than 45 degrees stops it like a wall. Who was put inside of something, or deep below the ground, walks out freely.
// Its velocity is all that moves it: nothing pulls it down.
#pragma once

#include <vector>

#include "engine/scene/listed.h"
#include "engine/scene/static_body.h"

struct character_body {
    NODE3D_OPTIONS(CharacterBody)
    u32 layers = 1;  // what rays that look for it share with it
    u32 mask = 1;    // the layers of static bodies that stop it
    float radius = 0.3f;
    float height = 1.8f;
    Bodies exceptions = {};  // that don't stop it
};

struct Contact {
    Ref<StaticBody> body;
    Vec3 normal = {};  // out of the body
};

class CharacterBody : public Live3D<character_body>, public Listed<CharacterBody> {
public:
    using Live3D::Live3D;

    Vec3 velocity = {};        // metres a second, in the world
    void slide(double delta);  // moves by the velocity, which loses what something stopped
    const std::vector<Contact>& contacts() const { return _contacts; }  // what stopped or turned the last slide
    bool would_touch(Vec3 way) const;                                   // something, if it went there

    Capsule capsule() const { return {world_position(), radius, height}; }

private:
    std::vector<Contact> _contacts;
};
