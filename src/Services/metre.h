// The server and the content count in centimetres, the world in metres.
//
//     const Vec2 place = Vec2(gate.x, gate.y) / METRE;
//     actor.add(node3d{.scale = Vec3(CENTIMETRE)}).add(std::move(model));
#pragma once

constexpr float METRE = 100;         // in centimetres
constexpr float CENTIMETRE = 0.01f;  // in metres
