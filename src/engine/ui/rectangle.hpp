#pragma once
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "engine/paint/rect.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "kernel/describe.hpp"

namespace ladle {

class Rectangle;

/// Places the children of a rectangle: rows, columns, grids. It sets their anchors, positions and sizes.
class Arranger {
 public:
  virtual void arrange() = 0;

 protected:
  ~Arranger() = default;
};

/// The room an object has in the interface, in canvas units.
///
/// Its corners hang on two anchors, shares of the parent's room from the bottom left: (0,0) to (1,1) stretches with the
/// parent, two equal ones keep their distance to a point. The position is that of the pivot, counted from the anchors;
/// the size is what is added to the room between the anchors. Anchors may cross: the room is as wide as they lie apart.
/// It is worked out when somebody asks, also while nothing is shown.
class Rectangle final : public Component, private Placement {
 public:
  glm::vec2 anchorMin() const { return anchorMin_; }
  glm::vec2 anchorMax() const { return anchorMax_; }
  glm::vec2 pivot() const { return pivot_; }
  glm::vec2 anchoredPosition() const { return position_; }
  glm::vec2 sizeDelta() const { return sizeDelta_; }
  void setAnchors(glm::vec2 min, glm::vec2 max);
  void setAnchor(glm::vec2 both) { setAnchors(both, both); }
  void setPivot(glm::vec2 pivot);
  void setAnchoredPosition(glm::vec2 position);
  void setSizeDelta(glm::vec2 size);
  /// Changes the size delta so that it is this large now.
  void setSize(glm::vec2 size);
  /// Covers its parent, less so much at the left and bottom, and at the right and top.
  void stretch(glm::vec2 leftBottom = {0, 0}, glm::vec2 rightTop = {0, 0});
  glm::vec2 offsetMin() const;
  glm::vec2 offsetMax() const;
  void setOffsets(glm::vec2 min, glm::vec2 max);

  glm::vec2 size() const;
  /// Around the object's own origin, which is the pivot.
  Rect rect() const;
  /// The upright frame around it in the space of its canvas.
  Rect rectIn(const Object& canvas) const;
  Rectangle* above() const;

  /// At most one; taken back with nullptr.
  void setArranger(Arranger* arranger) { arranger_ = arranger; }
  /// How often anything in this program's interfaces changed its room: what was worked out at the same count and the
  /// same Scene::treeVersion() still holds.
  static unsigned changes();

  static Rectangle* of(const Object& object);

 private:
  DESCRIBED(Rectangle);
  void attached() override;
  void settle(Object& object) override;
  void moved(Object& object, const glm::vec3& position) override;
  void changed();
  void arrangeAbove() const;
  glm::vec2 anchorPoint() const;

  glm::vec2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f};
  glm::vec2 position_{0, 0}, sizeDelta_{100, 100};
  Arranger* arranger_ = nullptr;
  mutable bool isArranging_ = false;
};

}  // namespace ladle
