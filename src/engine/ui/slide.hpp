#pragma once
#include <glm/vec2.hpp>

#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle {

/// Brings a panel in over an edge of its parent, with a small bounce, and takes it out again. Outside it is switched
/// off. It begins as the data has switched it: on is in.
class Slide final : public Component {
 public:
  enum class Edge { Left, Right, Bottom, Top };
  friend ENUM(Edge, Left, Right, Bottom, Top);

  void open();
  void close();
  /// Also while it still comes; no longer when it goes.
  bool isOpen() const { return isOpen_; }
  /// It has arrived: true inside, false outside.
  Event<bool>& arrived() { return arrived_; }

 private:
  DESCRIBED(Slide);
  void created() override;
  /// 0 is outside, 1 in its place, more is beyond.
  void show(float way);
  void start(float to, double seconds, const Easing& easing);

  Edge edge_ = Edge::Bottom;
  float beyond_ = 100;  // so much sticks out of the panel's rectangle and must go too
  bool isOpen_ = false, hasPlace_ = false;
  glm::vec2 place_{0, 0};
  float way_ = 0;
  Tween tween_;
  Event<bool> arrived_;
};

}  // namespace ladle
