/*
 * Converts between Euler degrees, quaternions, directions and matrices. Roll is applied first,
 * then pitch, then yaw: fromEuler() sets that order and toEuler() reads it back. lookAlong() goes
 * through yawOf() and fromEuler(), so its turns have no roll. toMatrix() and toPose() treat a
 * matrix's first three columns as the turned axes times their scale, and the fourth as the
 * position.
 */
#include "engine/space/space.hpp"

#include <algorithm>
#include <cmath>

#include <glm/ext/quaternion_trigonometric.hpp>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace ladle {

glm::quat fromEuler(const glm::vec3& degrees) {
  glm::vec3 angle = glm::radians(degrees);
  glm::quat turn = glm::angleAxis(angle.y, glm::vec3(0, 1, 0));
  if (angle.x != 0) turn *= glm::angleAxis(angle.x, glm::vec3(1, 0, 0));  // most things only turn on the spot
  if (angle.z != 0) turn *= glm::angleAxis(angle.z, glm::vec3(0, 0, 1));
  return turn;
}

glm::vec3 toEuler(const glm::quat& q) {
  glm::mat3 m = glm::mat3_cast(q);
  float down = std::clamp(-m[2][1], -1.f, 1.f);
  glm::vec3 angle(std::asin(down), 0, 0);
  if (std::abs(down) < 0.99999f) {
    angle.y = std::atan2(m[2][0], m[2][2]);
    angle.z = std::atan2(m[0][1], m[1][1]);
  } else {
    // At a pitch near 90 degrees m[2][0] and m[2][2] are both near 0, so yaw is read from the x
    // axis and roll stays 0.
    angle.y = std::atan2(-m[0][2], m[0][0]);  // looking straight down or up: all turning is yaw
  }
  return glm::degrees(angle);
}

glm::quat lookAlong(const glm::vec3& direction) {
  float length = glm::length(direction);
  if (length < 1e-6f) return {1, 0, 0, 0};
  return fromEuler({glm::degrees(std::asin(std::clamp(-direction.y / length, -1.f, 1.f))), yawOf(direction), 0});
}

float yawOf(const glm::vec3& direction) {
  return glm::degrees(std::atan2(direction.x, direction.z));
}

float turnBetween(float fromDegrees, float toDegrees) {
  float turn = toDegrees - fromDegrees;
  // From 350 to 10 the difference is -340, which becomes 20. A half turn keeps its sign: 0 to 180
  // gives 180, 180 to 0 gives -180.
  return std::abs(turn) <= 180 ? turn : std::remainder(turn, 360.f);
}

glm::mat4 toMatrix(const Pose& pose) {
  glm::mat3 turn = glm::mat3_cast(pose.rotation);
  return {glm::vec4(turn[0] * pose.scale.x, 0), glm::vec4(turn[1] * pose.scale.y, 0),
          glm::vec4(turn[2] * pose.scale.z, 0), glm::vec4(pose.position, 1)};
}

Pose toPose(const glm::mat4& matrix) {
  glm::mat3 axes(matrix);
  Pose pose;
  pose.position = glm::vec3(matrix[3]);
  pose.scale = {glm::length(axes[0]), glm::length(axes[1]), glm::length(axes[2])};
  // Lengths lose the sign, so a mirrored matrix gets it on x, whichever axis was mirrored.
  // Dividing by it below leaves a proper rotation for quat_cast.
  if (glm::determinant(axes) < 0) pose.scale.x = -pose.scale.x;
  for (int i = 0; i < 3; ++i) {
    if (pose.scale[i] == 0) return pose;  // flattened: no rotation can be read
    axes[i] /= pose.scale[i];
  }
  pose.rotation = glm::normalize(glm::quat_cast(axes));
  return pose;
}

}  // namespace ladle
