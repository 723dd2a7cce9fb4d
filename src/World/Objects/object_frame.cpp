/*
 * Multiplies three turns, the rightmost first; the frame's y is the world's -z, so a yaw of 30
 * turns by -30 there.
 */
#include "src/World/Objects/object_frame.h"

#include <glm/ext/quaternion_float.hpp>
#include <glm/gtc/quaternion.hpp>

Quat rotazione(float yaw, float pitch, float roll) {
    return turn_y(glm::radians(yaw)) * turn_x(glm::radians(pitch)) * turn_z(glm::radians(roll));
}

Quat base_kalvo(float yaw, float pitch, float roll) {
    return turn_z(glm::radians(-yaw)) * turn_x(glm::radians(pitch)) * turn_y(glm::radians(roll));
}
