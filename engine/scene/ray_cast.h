// What a ray meets first: static bodies and characters.
//
//     if (const auto hit = cast_ray(eye.ray(pointer))) walk_to(hit->point);
#pragma once

#include <optional>

#include "engine/scene/static_body.h"

struct RayRules {
    float length = 1000;
    u32 mask = ~0u;  // meets bodies that have one of these layers
    Bodies exceptions = {};
};
struct RayHit {
    Node3D* body = nullptr;
    Vec3 point = {};
    float distance = 0;
};

// What the ray begins in isn't hit.
std::optional<RayHit> cast_ray(const Ray& ray, const RayRules& rules = {});
