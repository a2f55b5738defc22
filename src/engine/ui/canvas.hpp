#pragma once
#include <glm/vec2.hpp>

#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle {

/// The root of a part of the interface. On the screen it covers all of it, in units that make the screen at least 1080
/// wide and 1920 high; in the world its middle stands where its object does and it always faces the viewer, one canvas
/// unit being as large as the object's scale says. One inside another canvas is drawn on its own, in its own order.
class Canvas final : public Component {
 public:
  enum class Space { Screen, World };

  Space space() const { return space_; }
  /// Canvases with higher numbers lie above; those in the world lie below all on the screen.
  int order() const { return order_; }
  void setOrder(int order) { order_ = order; }
  /// Lays it above the others of its scene that have the same order.
  void raise();

  /// Where a canvas point lies on the screen in pixels, and back.
  struct Frame {
    glm::vec2 middle{0};  // of the root's origin
    float scale = 1;      // pixels for each unit
  };
  Frame frame() const;
  /// The outermost canvas it lies in, which may be itself.
  const Canvas& root() const;

  /// From a point of the screen into the space of something on a canvas, and back.
  static glm::vec2 toLocal(const Object& object, glm::vec2 pixel);
  static glm::vec2 toScreen(const Object& object, glm::vec2 local);

  /// Pixels for each unit of a canvas on a screen of that size.
  static float scaleOn(glm::vec2 screen);

 private:
  friend class Interface;
  friend ENUM(Space, Screen, World);
  DESCRIBED(Canvas);
  void attached() override;
  void detached() override;
  void fit();

  Space space_ = Space::Screen;
  int order_ = 0;
};

}  // namespace ladle
