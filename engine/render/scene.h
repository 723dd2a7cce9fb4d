// Draws the 3D worlds. All of it comes before the interface, which then lies above.
//
// Colours are given as one sees them. The scene is worked out in amounts of light, because only those can be added,
// and the last step makes colours again: see engine/render/light_amounts.h.
#pragma once

#include "engine/render/scene_target.h"
#include "engine/scene/material.h"
#include "engine/scene/view3d.h"

void draw_views();             // first: those off the screen that somebody has asked for
void draw_scene(Vec2 pixels);  // then: the world of the window, if there is a camera in it

// The frame that first draws something has to wait until the card is ready for it. These do so before: for the last
// steps of the window's picture, which only some settings take,
void warm_up_last_steps();

// and for the triangles and pictures of a model. Without a window it does nothing.
void send_to_card(const Node3D& model);

// One picture of a world, if there is a camera in it. The target is made anew whenever it doesn't fit any more.
void draw_world(const View3D* view, std::unique_ptr<SceneTarget>& target, u32 framebuffer, Vec2 pixels);
