#pragma once
#include <glm/ext/quaternion_float.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

/// The game's space is left-handed: x right, y up, z forward. Rotations in data are Euler degrees (pitch, yaw, roll) =
/// (x, y, z); positive yaw turns clockwise seen from above, positive pitch looks down.
namespace ladle {

glm::quat fromEuler(const glm::vec3& degrees);
glm::vec3 toEuler(const glm::quat& rotation);

/// Where something that looks along the direction is turned to; no direction means no turn.
glm::quat lookAlong(const glm::vec3& direction);
/// Degrees clockwise from forward, seen from above.
float yawOf(const glm::vec3& direction);
/// The shortest way from one angle to another, -180 to 180.
float turnBetween(float fromDegrees, float toDegrees);

/// A place in a parent's space.
struct Pose {
  glm::vec3 position{0};
  glm::quat rotation{1, 0, 0, 0};
  glm::vec3 scale{1};
  bool operator==(const Pose&) const = default;
};
glm::mat4 toMatrix(const Pose& pose);
/// The pose that gives such a matrix, as far as position, rotation and scale can.
Pose toPose(const glm::mat4& matrix);

}  // namespace ladle
