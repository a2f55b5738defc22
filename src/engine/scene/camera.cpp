/*
 * Converts between screen pixels and the world for a camera without perspective. All conversions
 * rest on reach(), which fits the view to the screen's shape, and pixelsPerUnit(), which follows
 * from it.
 */
#include "engine/scene/camera.hpp"

#include <algorithm>
#include <cmath>

#include <glm/glm.hpp>

#include "engine/scene/scene.hpp"

namespace ladle {
namespace {

struct ActiveCameras {
  explicit ActiveCameras(Scene&) {}
  std::vector<Camera*> all;
};

constexpr float slimmest = 1080.f / 1920.f;  // width by height of the screen that the game was drawn for

}  // namespace

FIELDS(Camera, size_)

Camera* Camera::of(Scene& scene) {
  auto& cameras = scene.part<ActiveCameras>().all;
  // The camera enabled last wins; once it is disabled, the one before it takes over.
  return cameras.empty() ? nullptr : cameras.back();
}

void Camera::enabled() {
  scene().part<ActiveCameras>().all.push_back(this);
}
void Camera::disabled() {
  std::erase(scene().part<ActiveCameras>().all, this);
}

glm::vec2 Camera::reach() const {
  // At least one pixel each way, so that an empty screen does not divide by zero.
  glm::vec2 screen = glm::max(scene().screen(), 1.f);
  float shape = screen.x / screen.y;
  // With size 8 on 1080 by 2400, shape is 0.45 and height 8 * 0.5625 / 0.45 = 10; the width stays
  // 4.5.
  float height = shape < slimmest ? size_ * slimmest / shape : size_;
  return {height * shape, height};
}

float Camera::pixelsPerUnit() const {
  return scene().screen().y / (2 * reach().y);
}

glm::vec2 Camera::toScreen(const glm::vec3& world) const {
  glm::vec3 seen = glm::vec3(glm::inverse(object().matrix()) * glm::vec4(world, 1));
  return scene().screen() / 2.f + glm::vec2(seen) * pixelsPerUnit();
}

Ray Camera::ray(const glm::vec2& pixel) const {
  glm::vec2 seen = (pixel - scene().screen() / 2.f) / pixelsPerUnit();
  return {object().toWorld({seen, 0}), object().forward()};
}

glm::vec3 Camera::onFloor(const glm::vec2& pixel, float height) const {
  Ray ray = this->ray(pixel);
  // A ray this level hardly ever meets the floor, and the division would explode.
  if (std::abs(ray.direction.y) < 1e-4f) return ray.origin;
  return ray.origin + ray.direction * ((height - ray.origin.y) / ray.direction.y);
}

}  // namespace ladle
