#pragma once
#include <optional>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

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

/// A component that knows how much room it needs: a text, a row of things.
class Sized {
 public:
  /// `width` is what it will have; endless where it may choose.
  virtual glm::vec2 contentSize(float width) const = 0;

 protected:
  ~Sized() = default;
};

/// Makes a rectangle another size than its anchors give it: as large as its content, or of a fixed shape. It must not
/// ask for the size of anything above.
class Sizer {
 public:
  virtual glm::vec2 sizeFor(glm::vec2 given) const = 0;

 protected:
  ~Sizer() = default;
};

/// The room an object has in the interface, in canvas units.
///
/// Its corners hang on two anchors, shares of the parent's room from the bottom left: (0,0) to (1,1) stretches with the
/// parent, two equal ones keep their distance to a point. The position is that of the pivot, counted from the anchors;
/// the size is what is added to the room between the anchors. Anchors may cross: the room is as wide as they lie apart.
/// It is worked out when somebody asks, also while nothing is shown.
///
/// Prefabs have two short forms: "anchor": [0, 1] is both anchors and the pivot, "insets": [left, bottom, right, top]
/// covers the parent but for those edges.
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

  /// Without what lies above: the size it has between equal anchors.
  glm::vec2 ownSize() const;

  // For components that lay out. At most one each; taken back with nullptr.
  void setArranger(Arranger* arranger);
  void setSizer(const Sizer* sizer);
  /// Says that a layout would come out differently now, since a text or a layout's setting is another.
  static void changed();

  static Rectangle* of(const Object& object);

  void afterRead();

 private:
  DESCRIBED(Rectangle);
  /// What was worked out at such a moment holds until something changes its size, comes or goes.
  struct Moment {
    unsigned changes = 0, tree = 0;
    bool operator==(const Moment&) const = default;
  };
  Moment now() const;
  void attached() override;
  void detached() override;
  void settle(Object& object) override;
  void moved(Object& object, const glm::vec3& position) override;
  void arrangeAbove() const;
  glm::vec2 anchorPoint() const;

  glm::vec2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f};
  glm::vec2 position_{0, 0}, sizeDelta_{100, 100};
  std::optional<glm::vec2> anchor_;  // the short forms, between reading and afterRead()
  std::optional<glm::vec4> insets_;

  Arranger* arranger_ = nullptr;
  const Sizer* sizer_ = nullptr;
  mutable Moment arrangedAt_, sizedAt_;
  mutable glm::vec2 size_{0, 0};
  mutable bool isArranging_ = false;
};

}  // namespace ladle
