// The frame in which the game's content counts: centimetres, z up. Its x and z are the world's x and y, its y runs
// against the world's z.
#pragma once

#include <glm/mat3x3.hpp>
#include <glm/trigonometric.hpp>

#include "engine/scene/space.h"
#include "src/Services/metre.h"

inline Vec3 a_kalvo(Vec3 world) { return Vec3(world.x, -world.z, world.y) * METRE; }
inline Vec3 to_world(Vec3 frame) { return Vec3(frame.x, frame.z, -frame.y) / METRE; }

// Directions, of the same length.
inline Vec3 to_scene(Vec3 direction) { return {direction.x, direction.z, -direction.y}; }
inline Vec3 to_frame(Vec3 direction) { return {direction.x, -direction.z, direction.y}; }
inline const Mat4 FRAME_AXES = {{1, 0, 0, 0}, {0, 0, -1, 0}, {0, 1, 0, 0}, {0, 0, 0, 1}};  // does what to_scene() does

// The turn of an object, in degrees: about z by roll, then about x by pitch, then about y by yaw. In the frame,
Quat rotazione(float yaw, float pitch, float roll);
// and in the world.
Quat base_kalvo(float yaw, float pitch, float roll);
