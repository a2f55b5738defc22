#pragma once
#include <glm/common.hpp>
#include <glm/vec2.hpp>

namespace ladle {

/// An upright rectangle, given by its bottom left corner.
struct Rect {
  glm::vec2 corner{0, 0}, size{0, 0};

  static Rect around(glm::vec2 middle, glm::vec2 size) { return {middle - size / 2.f, size}; }

  glm::vec2 end() const { return corner + size; }
  glm::vec2 middle() const { return corner + size / 2.f; }
  bool isEmpty() const { return size.x <= 0 || size.y <= 0; }
  bool contains(glm::vec2 p) const {
    return p.x >= corner.x && p.y >= corner.y && p.x < corner.x + size.x && p.y < corner.y + size.y;
  }
  /// Smaller by so much on every side; larger if negative.
  Rect inset(float by) const { return {corner + by, size - 2 * by}; }
  Rect moved(glm::vec2 by) const { return {corner + by, size}; }
  /// What both cover; empty if nothing.
  Rect common(const Rect& other) const {
    glm::vec2 low = glm::max(corner, other.corner);
    return {low, glm::max(glm::min(end(), other.end()) - low, glm::vec2(0))};
  }
  friend bool operator==(const Rect&, const Rect&) = default;
};

}  // namespace ladle
