#pragma once
#include <vector>

#include <glm/vec2.hpp>

#include "engine/ui/graphic.hpp"
#include "kernel/colour.hpp"

namespace ladle {

/// A tail that ends in a point where its object was in its parent a moment ago. Switched off, it forgets that way.
/// Touches pass.
class CanvasTrail final : public Graphic {
 public:
  CanvasTrail() { catchesTouches_ = false; }
  void paint(Painter& painter, const Rect& room) override;

 private:
  struct Mark {
    glm::vec2 position;
    double time;
  };
  DESCRIBED(CanvasTrail);
  void lateUpdate() override;
  void disabled() override { marks_.clear(); }

  float seconds_ = 0.1f;  // how long ago
  float width_ = 24;      // at its head
  Colour colour_;

  std::vector<Mark> marks_;  // the newest first
};

}  // namespace ladle
